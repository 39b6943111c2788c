#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "testing/RunningHost.h"
#include "testing/TestWindow.h"
#include "view/FxView.h"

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

// The driver is torn down as the process exits, whatever other threads are doing.
TEST(WindowsDeathTest, theProcessExitsCleanlyWhileFramesAreDrawn) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWhileDrawing = [] {
        test::RunningHost host(test::RunningHost::Graphics::Real);
        test::TestWindow window(1280, 720);
        const auto view = host.AddView(window);
        host->SetUnlockFramerate(true);
        host->ResumeRendering();
        host->SetRenderOnDemand(FxHost::RenderOnDemandState::Off);
        std::exit(window.Screen().WaitForFrames(5, std::chrono::seconds(20)) ? 0 : 1);
    };
    EXPECT_EXIT(exitWhileDrawing(), testing::ExitedWithCode(0), "");
}

}
}
