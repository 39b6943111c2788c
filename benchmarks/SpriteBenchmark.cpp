// What the engine adds to the frame that films consist of: two photos that cover the screen, one fading over the other.

#include "benchmarks/Films.h"
#include "benchmarks/Ratio.h"
#include "gl2/graphics/ProgramLinker.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "graphics/GraphicsStatistics.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Sprites.h"

#include <array>
#include <random>

using namespace morvik;
using namespace morvik::tilano;

namespace {

using bench::kFilmHeight;
using bench::kFilmWidth;

// Covers the whole film frame, so each photo fills the picture just as the fan in BareCrossFade
// does.
constexpr RectangleI kScreen{0, 0, kFilmWidth, kFilmHeight};

// Turns a corner with y downwards into clip space with y upwards: (0, 0) lands on (-1, 1), the top
// left, and (1, 1) on (1, -1).
constexpr std::array kVertexShader = {R"(
    attribute vec2 corner;
    varying vec2 uv;
    void main() { uv = corner; gl_Position = vec4(2.0 * corner.x - 1.0, 1.0 - 2.0 * corner.y, 0.0, 1.0); })"};
constexpr std::array kFragmentShader = {R"(
    precision mediump float;
    uniform sampler2D photo;
    uniform float opacity;
    varying vec2 uv;
    void main() { vec4 color = texture2D(photo, uv); gl_FragColor = vec4(color.rgb, color.a * opacity); })"};
constexpr std::array kAttributes = {"corner"};
// The corners go round the rectangle, as the triangle fan needs; another order would leave part of
// it undrawn.
constexpr Vector2 kCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};

// The same picture by hand. The device is told of the state only so that it does not lose track of it.
class BareCrossFade {
public:
    BareCrossFade(GraphicsDeviceGL2& device, GLuint back, GLuint front)
        : m_device(device), m_back(back), m_front(front) {
        // m_program is already set here, because default member initializers run before the
        // constructor's body. Uniform locations exist only once the program is linked.
        gl::LinkProgram(m_program, kVertexShader, kFragmentShader, kAttributes);
        m_opacity = glGetUniformLocation(m_program, "opacity");
    }

    void operator()() const {
        glClear(GL_COLOR_BUFFER_BIT);
        m_device.SetActiveShaderProgram(m_program);
        glEnableVertexAttribArray(0);
        // The corners are read straight from client memory, which holds as long as no buffer is
        // bound to GL_ARRAY_BUFFER; otherwise the pointer would count as an offset.
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, kCorners);
        Draw(m_back, 1);
        Draw(m_front, 0.5f);
        // Waits for the GPU, as Finish does in DrawFrame, so both timings include the drawing
        // itself.
        glFinish();
    }

private:
    void Draw(GLuint photo, RealFloat opacity) const {
        // The back photo at 1 simply overwrites, and the front at 0.5 blends over it.
        m_device.SetBlendingEnabled(opacity < 1);
        glBindTexture(GL_TEXTURE_2D, photo);
        glUniform1f(m_opacity, opacity);
        glDrawArrays(GL_TRIANGLE_FAN, 0, std::size(kCorners));
    }

    GraphicsDeviceGL2& m_device;
    GLuint m_back;
    GLuint m_front;
    GLuint m_program = glCreateProgram();
    GLint m_opacity;
};

void DrawFrame(GraphicsDevice& device, Timeline& scene) {
    scene.UpdateSynchronous(device, 0);
    device.BeginScene();
    device.DrawSetup(&scene);
    device.EndScene(/*clear=*/true);
    // Sprites that are still collected in a batch must reach GL before the wait, and before
    // MeasureBatching reads the counter.
    device.FlushBatchedDraws();
    device.Finish();
}

Ref<TextureGL2> MakePhoto(std::mt19937& noise) {
    const auto colorAt = [&](int, int) { return noise() | test::colors::kBlack; };
    return dynamic_pointer_cast<TextureGL2>(test::MakeTexture(kFilmWidth, kFilmHeight, colorAt));
}

void MeasureCrossFade(test::GraphicsEngine& engine) {
    // The default seed repeats the same noise in every run, and one generator for both photos
    // makes them differ.
    std::mt19937 noise;
    const auto front = MakePhoto(noise);
    const auto back = MakePhoto(noise);
    const auto scene = test::MakeScene(kFilmWidth, kFilmHeight);
    test::AddSprite(*scene, kScreen, front)->Opacity = 0.5f;
    test::AddSprite(*scene, kScreen, back);

    const auto throughEngine = [&] { DrawFrame(engine.Device(), *scene); };
    const test::Picture picture = engine.Draw(throughEngine);  // gives the photos their GL names
    const BareCrossFade bare(engine.Device(), back->GetGLTexture(), front->GetGLTexture());
    bench::Require(picture.Matches(engine.Draw(bare)), "the same picture from both");
    bench::CompareWithYardstick("cross-fade at 720p / the same in bare GL", 1.15, throughEngine, bare);
}

void MeasureBatching(GraphicsDeviceGL2& device) {
    const auto texture = test::MakeQuadrants(16, 16);
    const auto scene = test::MakeScene(kFilmWidth, kFilmHeight);
    for (int index = 0; index < 1000; ++index) {
        // A grid of 40 by 25 without overlaps: index 999 gives x = 39 * 32 = 1248 and y = 24 * 28
        // = 672, so the last sprite ends at (1264, 688).
        const int x = index % 40 * 32;
        const int y = index / 40 * 28;
        test::AddSprite(*scene, {x, y, x + 16, y + 16}, texture);
    }
    device.EnableBatching(true);
    const int before = stats::Graphics_DrawCalls.GetCurrentValue();
    DrawFrame(device, *scene);
    const int draws = stats::Graphics_DrawCalls.GetCurrentValue() - before;
    // A counter that stands still would give 0, which would pass for a perfect result.
    bench::Require(draws > 0, "draws that are counted");
    bench::Report("draws for 1,000 batched sprites", draws, 1);
}

}

int main() {
    GraphicsDevice::SetUseDepthBuffer(false);  // as the host has it, and the yardstick clears none
    GraphicsDevice::SetClearDepthBuffer(false);
    test::GraphicsEngine engine{kFilmWidth, kFilmHeight};
    MeasureCrossFade(engine);
    MeasureBatching(engine.Device());
}
