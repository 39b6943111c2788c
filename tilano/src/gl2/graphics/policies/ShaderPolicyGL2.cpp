/*
 * Compiles shader variants on demand, fills in their uniforms, attributes and textures, and issues
 * the draws. EnsureConfig has to come first: it makes the program current and stores the locations
 * that the uniform setters use. DrawItem then takes one item through ConfigShader, where the
 * derived policy supplies attributes and samplers. The members that GetProgramIndex reads must not
 * change in between, or the locations would be those of another variant.
 */
#include "gl2/graphics/policies/ShaderPolicyGL2.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/material/ShaderProgramGL2.h"
#include "graphics/RenderObject.h"
#include "scene/TransformNode.h"

namespace morvik::tilano {

// After the division by w, front-to-back depth is 2 * ZOffset - 1, which maps 0..1 to clip space's
// -1..1: an offset of 0.25 gives -0.5.
const char ShaderPolicyGL2::s_vertexEnding[] = R"(#ifdef FRONT_TO_BACK
    gl_Position = vec4(NDCPosition_local.x, NDCPosition_local.y, (((2.000000 * NDCPosition_local.w) * ZOffset_var) - NDCPosition_local.w), NDCPosition_local.w);
#else
    gl_Position = NDCPosition_local;
#endif
}
)";

// Each version lays a over b and keeps b's alpha. With a = 0.2 at alpha 0.5 and an opaque b = 0.8,
// multiply gives 0.08 + 0.4 = 0.48 and normal 0.1 + 0.4 = 0.5. Highlight doesn't scale a by its
// alpha, so it gives 0.2 + 0.4 = 0.6.
const char ShaderPolicyGL2::s_overlaySource[] = R"(#ifdef OVERLAY_MULTIPLY
vec4 ApplyColorOverlay(vec4 ApplyColorOverlay_a, vec4 ApplyColorOverlay_b)
{
    vec4 ApplyColorOverlay_color = ApplyColorOverlay_a * ApplyColorOverlay_a.a * ApplyColorOverlay_b;
    ApplyColorOverlay_color += (1.0 - ApplyColorOverlay_a.a) * ApplyColorOverlay_b;
    return vec4(ApplyColorOverlay_color.rgb, ApplyColorOverlay_b.a);
}
#endif
#ifdef OVERLAY_NORMAL
vec4 ApplyColorOverlay(vec4 ApplyColorOverlay_a, vec4 ApplyColorOverlay_b)
{
    vec4 ApplyColorOverlay_color = ApplyColorOverlay_a * ApplyColorOverlay_a.a + (1.0 - ApplyColorOverlay_a.a) * ApplyColorOverlay_b;
    return vec4(ApplyColorOverlay_color.rgb, ApplyColorOverlay_b.a);
}
#endif
#ifdef OVERLAY_HIGHLIGHT
vec4 ApplyColorOverlay(vec4 ApplyColorOverlay_a, vec4 ApplyColorOverlay_b)
{
    return vec4(ApplyColorOverlay_a.rgb * ApplyColorOverlay_b.a + (1.0 - ApplyColorOverlay_a.a) * ApplyColorOverlay_b.rgb, ApplyColorOverlay_b.a);
}
#endif
)";

ShaderPolicyGL2::OverlayType::Enum ShaderPolicyGL2::ConvertToOverlayType(const TransformNode& node) {
    // A highlight wins over any overlay the node has as well.
    if (node.HasHighlight()) {
        return OverlayType::Highlight;
    }
    switch (node.HasOverlay() ? node.GetOverlayMode() : BlenderAlgorithm::None) {
        case BlenderAlgorithm::Normal:
            return OverlayType::Normal;
        case BlenderAlgorithm::Multiply:
            return OverlayType::Multiply;
        default:
            return OverlayType::None;
    }
}

bool ShaderPolicyGL2::EnsureConfig(GraphicsDeviceGL2& device) {
    // Indexed by Uniform, so the order must match the enum's. A name left out would be null.
    constexpr std::array<const char*, kUniformCount> kUniformNames = {
        "WorldToView_var",  "ZOffset_var",     "Opacity_var",    "ColorOverlay_var",    "DiffuseColor_var",
        "ShadowOffset_var", "ShadowColor_var", "DiffuseMap_var", "DiffuseMap_alpha_var"};

    Variant& variant = m_variants[GetProgramIndex()];
    if (!variant.program) {
        GLName program = gl::CreateProgram();
        if (!Compile(program.Get())) {
            return false;
        }
        for (size_t uniform = 0; uniform < kUniformCount; ++uniform) {
            // GL gives -1 for a uniform that the variant lacks, and ignores values set at -1.
            variant.locations[uniform] = glGetUniformLocation(program.Get(), kUniformNames[uniform]);
        }
        // Stored last, so a variant with a program also has its locations.
        variant.program = std::move(program);
    }
    // Draws still waiting in the batch belong to the previous program and must go out before it is
    // replaced.
    device.FlushBatchedDraws();
    device.SetActiveShaderProgram(variant.program.Get());
    return true;
}

bool ShaderPolicyGL2::DrawItem(GraphicsDeviceGL2& device, const RenderItem& item) const {
    auto* texture = static_cast<TextureGL2*>(item.texture.get());
    if (texture) {
        texture->PreRender();
    }
    const bool configured = ConfigShader(device, item, texture);
    if (configured) {
        item.vertexData->Draw();
    }
    // Runs after a failure too, since ConfigShader enables the attributes before it looks at the
    // sampler. Policies must number their attributes from 0 without gaps.
    for (GLuint location = 0; location < m_attributeCount; ++location) {
        glDisableVertexAttribArray(location);  // they point into the item, which may end
    }
    if (texture) {
        texture->PostRender();
    }
    return configured;
}

bool ShaderPolicyGL2::ConfigShader(GraphicsDeviceGL2& device, const RenderItem& item, const TextureGL2* texture) const {
    ConfigAttribute(item);
    if (!ConfigSampler(texture)) {
        return false;
    }
    // Premultiplied colours already contain their alpha. White at alpha 0.5 adds 0.5 either way:
    // 0.5 * 1 or 1 * 0.5.
    device.SetBlendFuncSeparate({.sourceRGB = static_cast<GLenum>(m_premultiplied ? GL_ONE : GL_SRC_ALPHA)});
    return true;
}

void ShaderPolicyGL2::ConfigNode(const TransformNode& node) const {
    SetUniform(WorldToView, node.GetToNDCMatrix());
    glUniform1f(GetLocation(ZOffset), node.GetZOffset());
    SetUniform(ColorOverlay, node.GetOverlayColor());
}

void ShaderPolicyGL2::SetTextureCoordinates(GLuint location, const RenderItem& item) const {
    const List<Vector2>& uvs = item.vertexData->uvs;
    const Matrix3* transform = item.texture ? item.texture->GetUVTransform() : nullptr;
    if (!transform) {
        SetAttribute(location, uvs.data());
        return;
    }
    m_transformedUVs.clear();
    for (const Vector2& uv : uvs) {
        // The third coordinate of 1 lets the matrix move the coordinates as well as turn and scale
        // them.
        const Vector3 transformed = *transform * Vector3{uv.x, uv.y, 1};
        m_transformedUVs.push_back({transformed.x, transformed.y});
    }
    // GL keeps only the pointer and reads it at the draw, so the coordinates live in a member. The
    // next transformed item overwrites them.
    SetAttribute(location, m_transformedUVs.data());
}

void ShaderPolicyGL2::SetUniform(Uniform uniform, const Color& color) const {
    glUniform4f(GetLocation(uniform), color.r, color.g, color.b, color.a);
}

void ShaderPolicyGL2::SetUniform(Uniform uniform, const Matrix4& matrix) const {
    // GLES2 accepts no transposing here, so the matrix has to be stored column by column.
    glUniformMatrix4fv(GetLocation(uniform), 1, GL_FALSE, matrix.m.data());
}

// The name comes separately, so a second GL texture can be bound with the same target and wrap
// mode. Wrap modes apply to the bound texture, so they follow the bind.
void ShaderPolicyGL2::SetSampler(Uniform sampler, GLint unit, GLuint name, const TextureGL2& texture) const {
    glUniform1i(GetLocation(sampler), unit);
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(texture.GetGLTextureType(), name);
    ShaderProgramGL2::SetTextureWrapMode(GL_TEXTURE_WRAP_S, texture.GetWrapMode());
    ShaderProgramGL2::SetTextureWrapMode(GL_TEXTURE_WRAP_T, texture.GetWrapMode());
}

}
