// What a material costs for each draw of a sprite, once its variant is selected. Nothing is drawn.

#include "benchmarks/Allocations.h"
#include "benchmarks/Ratio.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/material/MaterialRenderScopeGL2.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Materials.h"

#include <GLES2/gl2.h>

using namespace morvik;
using namespace morvik::tilano;

namespace {

// Zeros will do, because GL reads vertex arrays only when something is drawn.
constexpr Vector3 kCorners[4] = {};
constexpr Vector2 kUVs[4] = {};

// The GL calls that the same values take by hand, for the current program.
class BareCalls {
public:
    // Needs a current program, and asks that one for its uniforms. A name that the program lacks
    // gives -1, and glUniform calls ignore that location without an error.
    explicit BareCalls(GLuint texture) : m_texture(texture) {
        GLint program = 0;
        glGetIntegerv(GL_CURRENT_PROGRAM, &program);
        m_matrix = glGetUniformLocation(program, "WorldToView_var");
        m_opacity = glGetUniformLocation(program, "Opacity_var");
        m_sampler = glGetUniformLocation(program, "DiffuseMap_var");
    }

    // Sets the same values as the sprite in main: corners, UVs, an opacity of 0.5 and the texture.
    // A change to one side has to be made to the other, or the ratio compares different work.
    void operator()() const {
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 0, kCorners);
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, 0, kUVs);
        glUniformMatrix4fv(m_matrix, 1, GL_FALSE, Matrix4().m.data());
        glUniform1f(m_opacity, 0.5f);
        // A sampler takes the number of a texture unit, here 0 for GL_TEXTURE0, and not the name
        // of the texture.
        glUniform1i(m_sampler, 0);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, m_texture);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    }

private:
    GLuint m_texture;
    GLint m_matrix;
    GLint m_opacity;
    GLint m_sampler;
};

}

int main() {
    test::GraphicsEngine engine{8, 8};
    const uint32_t white = 0xffffffff;
    const auto texture = MakeRef<TextureGL2>();
    texture->Initialize(1, 1, TextureFormat::RGBA8888, &white, sizeof white);

    MaterialProperty sprite;
    sprite.SetMaterial(materials::kTexture);
    test::SwitchStandardStagesOff(sprite);
    sprite.SetEnabled(switches::kOpacity, true);
    sprite.SetFragmentParameter(blocks::kOpacity, 0.5f);
    sprite.SetTexture(blocks::kDiffuseMap, texture);
    sprite.SetPerVertexAttribute<Vector3>(blocks::kPosition, kCorners);
    sprite.SetPerVertexAttribute<Vector2>(blocks::kUV, kUVs);

    // The scope ends as soon as it is made, so its destructor is timed as well.
    const auto bind = [&] { const MaterialRenderScopeGL2 scope(engine.Device(), sprite); };
    // Runs before the comparison, so the material has been bound by the time BareCalls looks for
    // the current program.
    bench::ReportAllocations("allocations in a draw of an unchanged variant", bind);
    // At 100 ns for the calls by hand, the scope may take 300 ns.
    bench::CompareWithYardstick("render scope / the same GL calls by hand", 3, bind,
                                BareCalls(texture->GetGLTexture()));
}
