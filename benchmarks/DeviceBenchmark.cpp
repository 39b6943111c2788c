// A frame that is one photo: what the device and a material add to the GL calls that draw it.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "gl2/graphics/FullscreenQuad.h"
#include "gl2/graphics/ProgramLinker.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Materials.h"

#include <random>

namespace {

using namespace morvik;
using namespace morvik::tilano;

using bench::kFilmHeight;
using bench::kFilmWidth;

// Draws the same photo in two ways, through GraphicsDeviceGL2 with a material and with bare GL
// calls, checks that the pictures match and then compares the times. Both share one texture and
// one engine, so the GL state that one leaves behind meets the other. The photo is noise from a
// generator with its default seed: it is the same in each run, and a shifted or flipped picture
// would not match.
Ref<TextureGL2> MakePhoto() {
    std::vector<uint32_t> pixels(kFilmWidth * kFilmHeight);
    std::ranges::generate(pixels, std::mt19937());
    const auto photo = MakeRef<TextureGL2>();
    photo->Initialize(kFilmWidth, kFilmHeight, TextureFormat::RGBA8888, pixels.data(), kFilmWidth * sizeof(uint32_t));
    photo->CreateGLTexture();
    return photo;
}

// DrawBare relies on the order of the attribute names: place is attribute 0 and uv is attribute 1.
GLName MakeBareProgram() {
    constexpr std::array vertex = {
        "attribute vec2 place; attribute vec2 uv; varying vec2 v;"
        "void main() { v = uv; gl_Position = vec4(place, 0.0, 1.0); }"};
    constexpr std::array fragment = {
        "precision mediump float; varying vec2 v; uniform sampler2D photo;"
        "void main() { gl_FragColor = texture2D(photo, v); }"};
    GLName program = gl::CreateProgram();
    gl::LinkProgram(program.Get(), vertex, fragment, std::array{"place", "uv"});
    return program;
}

// Blending is as the device has left it. So are, afterwards, the depth mask and the arrays.
void DrawBare(GLuint program, GLuint texture) {
    // These arrays may live on the stack, since GL reads them during glDrawArrays, and both
    // attributes are disabled before they go out of scope.
    constexpr GLfloat places[] = {-1, -1, -1, 1, 1, -1, 1, 1};
    constexpr GLfloat uvs[] = {0, 0, 0, 1, 1, 0, 1, 1};
    // glClear obeys the depth mask, so without this the depth buffer would keep its old values.
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glDepthMask(GL_FALSE);
    glUseProgram(program);
    glBindTexture(GL_TEXTURE_2D, texture);
    glEnableVertexAttribArray(0);
    glEnableVertexAttribArray(1);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, places);
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, 0, uvs);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    glDisableVertexAttribArray(0);
    glDisableVertexAttribArray(1);
    // Without waiting for GL, the time would cover little more than queueing the calls.
    glFinish();
}

// The scene is closed empty with clear set, as the counterpart of glClear in DrawBare, and the
// quad follows. Pending rendering is processed before Finish, so that it counts too.
void DrawThroughDevice(GraphicsDeviceGL2& device, MaterialProperty& material) {
    device.BeginScene();
    device.EndScene(/*clear=*/true);
    DrawFullscreenQuad(device, material);
    device.ProcessPendingRendering(PendingRenderingMode::All);
    device.Finish();
    device.EndFrame(/*rendered=*/true);
}

}

int main() {
    constexpr double kGoal = 1.1;
    test::GraphicsEngine engine(kFilmWidth, kFilmHeight);
    const Ref<TextureGL2> photo = MakePhoto();
    const GLName program = MakeBareProgram();
    MaterialProperty material;
    material.SetMaterial(materials::kTexture);
    // With the standard stages off and an identity matrix, the material should draw what the bare
    // shaders do: the texture on unchanged corners.
    test::SwitchStandardStagesOff(material);
    material.SetVertexParameter(blocks::kWorldToView, Matrix4::Identity);
    material.SetTexture(blocks::kDiffuseMap, photo);

    const auto throughDevice = [&] { DrawThroughDevice(engine.Device(), material); };
    const auto bare = [&] { DrawBare(program.Get(), photo->GetGLTexture()); };
    // C++17 evaluates the object of a member call before its arguments, so the device draws first.
    // DrawBare needs that, as it takes over the device's blending.
    bench::Require(engine.Draw(throughDevice).Matches(engine.Draw(bare)), "the same picture from both");
    bench::CompareWithYardstick("720p textured quad through the device / bare GL", kGoal, throughDevice, bare);
}
