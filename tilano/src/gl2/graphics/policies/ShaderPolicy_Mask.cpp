/*
 * Fills the shape of a mask's item with one flat colour, using a single GLES2 program that reads
 * nothing but positions. Draw has the program made ready first, then sets the mask's colour and
 * matrix on it, and then hands the item to DrawItem.
 */
#include "gl2/graphics/policies/ShaderPolicy_Mask.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/ProgramLinker.h"

namespace morvik::tilano {
namespace {

// Each enumerator is the index of its name in kAttributes, so the two must keep the same order.
enum Attribute { kPosition };
constexpr std::array kAttributes = {"Position_in_in"};

constexpr char s_vertexSource[] = R"(attribute vec3 Position_in_in;
uniform mat4 WorldToView_var;

void main()
{
    gl_Position = (WorldToView_var * vec4(Position_in_in, 1.000000));
}
)";

constexpr char s_fragmentSource[] = R"(#ifdef GL_ES
precision mediump float;
#endif

uniform vec4 DiffuseColor_var;

void main()
{
    gl_FragColor = DiffuseColor_var;
}
)";

}

ShaderPolicy_Mask::ShaderPolicy_Mask() : ShaderPolicyGL2(1, kAttributes.size()) {}

bool ShaderPolicy_Mask::Draw(GraphicsDevice& device, TransformNode*, RenderObject* object) {
    auto& deviceGL2 = static_cast<GraphicsDeviceGL2&>(device);
    const auto& mask = static_cast<MaskRenderObjectGL2&>(*object);
    if (!EnsureConfig(deviceGL2)) {
        return false;
    }
    SetUniform(DiffuseColor, mask.color);
    SetUniform(WorldToView, mask.matrix);
    return DrawItem(deviceGL2, *mask.item);
}

size_t ShaderPolicy_Mask::GetProgramIndex() const {
    return 0;
}

bool ShaderPolicy_Mask::Compile(GLuint program) const {
    return gl::LinkProgram(program, std::array{s_vertexSource}, std::array{s_fragmentSource}, kAttributes);
}

void ShaderPolicy_Mask::ConfigAttribute(const RenderItem& item) const {
    SetAttribute(kPosition, item.vertexData->positions.data());
}

// The program declares no sampler, so an item may come with or without a texture.
bool ShaderPolicy_Mask::ConfigSampler(const TextureGL2*) const {
    return true;
}

}
