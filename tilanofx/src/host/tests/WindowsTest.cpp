#include "graphics/GraphicsDevice.h"
#include "graphics/MediaCodecWindow.h"
#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "scene/Dirty.h"
#include "testing/TestWindow.h"
#include "testing/fx/RunningHost.h"
#include "view/FxView.h"

#include <GLES2/gl2.h>
#include <gmock/gmock.h>
#include <unistd.h>

namespace morvik::fx {
namespace {

class WindowsTest : public ::testing::Test {
protected:
    Ref<FxView> AddView(const test::TestWindow& window, const Color& color) {
        const Ref<FxView> view = host.AddView(window);
        AutoHostLock lock;
        view->SetClearColor(color);
        return view;
    }

    test::RunningHost host{test::RunningHost::Graphics::Real};
    test::TestWindow small{8, 6};
    test::TestWindow large{20, 10};
};

TEST_F(WindowsTest, everyViewIsDrawnIntoItsOwnWindowOnceAFrame) {
    const auto red = AddView(small, {1, 0, 0, 1});
    const auto blue = AddView(large, {0, 0, 1, 1});
    const auto withoutSurface = FxView::CreateInstance();
    host.Step(0);
    const int64_t before = large.Screen().FrameCount();

    host.Step(0.1f, 3);

    EXPECT_EQ(large.Screen().FrameCount() - before, 3);
    EXPECT_EQ(small.PixelAt(7, 5), 0xff0000ffu);
    EXPECT_EQ(large.PixelAt(19, 9), 0x0000ffffu);
}

TEST_F(WindowsTest, aQueryLeavesTheDeviceOnTheWindowThatWasDrawnLast) {
    const auto red = AddView(small, {1, 0, 0, 1});
    const auto blue = AddView(large, {0, 0, 1, 1});
    host.Step(0);

    const auto picture = host->CaptureBackBuffer();

    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width.Value(), 20);
    EXPECT_THAT(std::span(picture->Pixels.Value().Pointer(), 4), testing::ElementsAre(0, 0, 255, 255));
}

TEST_F(WindowsTest, theDeviceFollowsAViewThatGrowsInTheSameViewport) {
    const auto view = host.AddView(small);
    ViewSurface surface = view->GetSurface();
    surface.viewSize = {16, 12};

    view->SetSurface(surface);
    host.Step(0);

    AutoHostLock lock;
    EXPECT_EQ(host->GetGraphicsDevice()->GetSize(), surface.viewSize);
}

TEST_F(WindowsTest, aWindowHasTheColoursOfItsViewsFormat) {
    const auto view = AddView(small, {30 / 255.0f, 60 / 255.0f, 221 / 255.0f, 1});
    ViewSurface surface = view->GetSurface();
    for (const auto& [format, pixel] :
         {std::pair{tilano::DeviceFormat::RGB565, 0x213cdeffu}, {tilano::DeviceFormat::RGB888, 0x1e3cddffu}}) {
        surface.format = format;
        view->SetSurface(surface);
        host.Step(0);
        EXPECT_EQ(small.PixelAt(0, 0), pixel);
    }
}

TEST_F(WindowsTest, aSurfaceGoesAndComesBack) {
    const auto view = AddView(small, {0, 1, 0, 1});
    const ViewSurface surface = view->GetSurface();
    view->ReleaseSurface();
    const int64_t before = small.Screen().FrameCount();
    host.Step(0.1f);
    EXPECT_EQ(small.Screen().FrameCount(), before);

    view->SetSurface(surface);
    host.Step(0.1f);

    EXPECT_EQ(small.PixelAt(0, 0), 0x00ff00ffu);
    const auto picture = host->CaptureBackBuffer();
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width.Value(), 8);
}

TEST_F(WindowsTest, onlyFramesThatUpdateMoveAFilmsTimeOn) {
    const auto film = MakeRef<tilano::MediaCodecWindow>(small.Window(), /*ownsWindow=*/false);
    const auto view = FxView::CreateInstance();
    view->SetSurface({film, tilano::DeviceFormat::RGBA8888, {8, 6}, {8, 6}});
    host.Step(0);
    host.Step(0.25f, 2);
    const int64_t frames = small.Screen().FrameCount();

    host->RenderFrameOnly();

    ASSERT_TRUE(small.Screen().WaitForFrames(frames + 1, std::chrono::seconds(20)));
    EXPECT_EQ(small.Screen().Newest().timeNs, 500'000'000);
}

TEST_F(WindowsTest, aViewAtRestDrawsItsNewClearColour) {
    const auto view = AddView(small, {1, 0, 0, 1});
    host->ResumeRendering();
    while (tilano::Dirty::IsDirty()) {
        host.Settle();
    }
    host.Settle();
    const int64_t before = small.Screen().FrameCount();

    CallAndWait(Rule::HostLock, [&] { view->SetClearColor({0, 0, 1, 1}); });

    ASSERT_TRUE(small.Screen().WaitForFrames(before + 1, std::chrono::seconds(20)));
    EXPECT_EQ(small.PixelAt(0, 0), 0x0000ffffu);
}

// Has the driver compile a program that it has not seen yet, after every frame.
void KeepTheCompilerBusy(int round = 0) {
    const GLuint program = glCreateProgram();
    const std::string color =
        "void main() { gl_FragColor = vec4(sin(gl_FragCoord.x * " + std::to_string(round) + ".0)); }";
    for (const auto& [kind, source] :
         {std::pair{GL_VERTEX_SHADER, "void main() { gl_Position = vec4(0, 0, 0, 1); gl_PointSize = 4.0; }"},
          {GL_FRAGMENT_SHADER, color.c_str()}}) {
        const GLuint shader = glCreateShader(kind);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    glUseProgram(program);
    glDrawArrays(GL_POINTS, 0, 1);
    PostLater(Rule::RenderDispatcher, [round] { KeepTheCompilerBusy(round + 1); });
}

// The driver is torn down as the process exits, whatever other threads are doing.
TEST(WindowsDeathTest, theJvmExitsCleanlyWhileFramesAreDrawn) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWhileDrawing = [] {
        setenv("MESA_SHADER_CACHE_DISABLE", "true", /*overwrite=*/1);
        dup2(STDERR_FILENO, STDOUT_FILENO);  // where the JVM reports a crash, which need not change the exit code
        jni::VM::Set(test::StartJvm());
        test::RunningHost host(test::RunningHost::Graphics::Real);
        test::TestWindow window(64, 48);
        const auto view = host.AddView(window);
        host->SetUnlockFramerate(true);
        host->ResumeRendering();
        host->SetRenderOnDemand(FxHost::RenderOnDemandState::Off);
        Post(Rule::RenderDispatcher, [] { KeepTheCompilerBusy(); });
        jni::SystemExit(window.Screen().WaitForFrames(5, std::chrono::seconds(20)) ? 0 : 1);
    };
    for (int attempt = 0; attempt < 8; ++attempt) {
        EXPECT_EXIT(exitWhileDrawing(), testing::ExitedWithCode(0), testing::Not(testing::HasSubstr("fatal error")));
    }
}

}
}
