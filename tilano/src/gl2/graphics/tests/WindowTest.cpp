/*
 * Moves one device between windows, off-screen surfaces and no surface at all, and checks that its
 * context, frames and fences behave. The early tests swap surfaces under a running device and then
 * draw or read back to prove that the context is still current. Others start a device afresh, with
 * another format or multisampling. The fence tests cover one released on another thread, whose GL
 * work waits for the render queue, and one that outlives its device.
 */
#include "gl2/graphics/tests/Quads.h"

#include "core/callables/ScopeExit.h"
#include "core/threads/Timeout.h"
#include "gl2/graphics/FenceSyncGL2.h"
#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/egl/EGLGraphicsContext.h"
#include "graphics/MediaCodecWindow.h"
#include "graphics/OffScreenWindow.h"
#include "scene/Dirty.h"
#include "testing/CapturedTraces.h"
#include "testing/TestWindow.h"

#include <thread>

namespace morvik::tilano {
namespace {

struct WindowTest : QuadTest {
    template <class Handle>
    static Ref<Handle> HandleOf(const test::TestWindow& window) {
        // The TestWindow keeps the native window, so the handle must not release it.
        return MakeRef<Handle>(window.Window(), /*ownsWindow=*/false);
    }

    void Show(const Color& color, RealFloat frameTime = 0) {
        Device().SetClearColor(color);
        Device().Clear();
        Device().Present(frameTime);
    }
};

TEST_F(WindowTest, oneContextServesWindowAfterWindow) {
    const test::TestWindow first(64, 48);
    const test::TestWindow second(64, 48);
    MaterialProperty material = MakeMaterial(materials::kTexture, MakeTexture({kGreen}));
    engine.Draw([&] { DrawWithMaterial(material, kSurface); });  // from now on only GL has the pixels

    ASSERT_TRUE(Device().ResetWindow(HandleOf<SurfaceWindow>(first)));
    Show(kRedColor);
    ASSERT_TRUE(Device().ResetWindow(HandleOf<SurfaceWindow>(second)));
    // The texture's pixels are only in GL by now, so green in the second window shows that the
    // context and its objects survived the change.
    DrawWithMaterial(material, kSurface);
    Device().Present(0);
    EXPECT_EQ(first.PixelAt(5, 5), kRed);
    EXPECT_EQ(second.PixelAt(5, 5), kGreen);

    ASSERT_TRUE(Device().ResetWindow(MakeRef<OffScreenWindow>(64, 48)));
    EXPECT_TRUE(engine.Draw([&] { DrawWithMaterial(material, kSurface); }).Shows(60, 5, kGreen));
}

TEST_F(WindowTest, theContextStaysCurrentWithoutAUsableWindow) {
    struct Case {
        const char* what;
        Ref<WindowHandle> window;
        bool succeeds;
    };
    const test::CapturedTraces traces;
    // A missing window or one without area counts as success, since a device may be left without a
    // surface. Only sizes that cannot be made fail. After either outcome a clear and a read must
    // still work.
    for (const auto& [what, window, succeeds] :
         std::initializer_list<Case>{{"no window", nullptr, true},
                                     {"no native window", MakeRef<SurfaceWindow>(nullptr), true},
                                     {"no height", MakeRef<OffScreenWindow>(64, 0), true},
                                     {"no width", MakeRef<OffScreenWindow>(0, 48), true},
                                     {"an impossible size", MakeRef<OffScreenWindow>(-1, 8), false},
                                     {"too large", MakeRef<OffScreenWindow>(1'000'000, 1'000'000), false}}) {
        SCOPED_TRACE(what);
        EXPECT_EQ(Device().ResetWindow(window), succeeds);
        Show(kBlueColor);
        // Starts as zero, so the blue byte can become 0xff only through the read.
        std::array<uint8_t, 4> pixel{};
        EXPECT_TRUE(Device().ReadPixels({0, 0, 1, 1}, pixel.data()));
        EXPECT_EQ(pixel[2], 0xff);
    }
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "eglCreatePbufferSurface failed. Error = 0x300c.\n"));
}

TEST_F(WindowTest, anEncodersFramesCarryTheirTimesBetweenItsHooks) {
    const test::TestWindow window(16, 16);
    const auto handle = HandleOf<MediaCodecWindow>(window);
    std::vector<int64_t> framesBefore;
    std::vector<int64_t> timesAfter;
    // Runs before the swap, so it counts the frames without the current one: 0, 1, 2.
    handle->SetPreSwapHook([&] { framesBefore.push_back(window.Screen().FrameCount()); });
    handle->SetPostSwapHook([&] {
        // Runs after the swap, when the newest frame is already the current one and carries its
        // time.
        timesAfter.push_back(window.Screen().Newest().timeNs);
        return true;
    });
    ASSERT_TRUE(Device().ResetWindow(handle));
    for (const RealFloat frameTime : {0.5f, 0.25f, 4.0f}) {
        Show(kRedColor, frameTime);
    }
    EXPECT_EQ(framesBefore, (std::vector<int64_t>{0, 1, 2}));
    // The first frame is at 0 whatever its duration, and each later one adds its own: 0.25 s, then
    // 0.25 + 4 = 4.25 s. In nanoseconds that needs 64 bits.
    EXPECT_EQ(timesAfter, (std::vector<int64_t>{0, 250'000'000, 4'250'000'000}));
}

TEST_F(WindowTest, aDeviceStartsOnlyOnAWindowAndTakesAnUnknownFormatAs565) {
    // The engine's device makes way for the one below, and the traces start after that, so they
    // hold nothing of its shutdown.
    engine.StopDevice();
    const test::CapturedTraces traces;
    const test::TestWindow window(16, 16);
    GraphicsDeviceGL2 device;
    EXPECT_FALSE(device.Initialize(nullptr, DeviceFormat::RGB888, {16, 16}, 0, {}));
    EXPECT_FALSE(device.Initialize(MakeRef<WindowHandle>(), DeviceFormat::RGB888, {16, 16}, 0, {}));

    ASSERT_TRUE(device.Initialize(HandleOf<SurfaceWindow>(window), DeviceFormat{7}, {16, 16}, 0, {}));
    EXPECT_TRUE(traces.Contains("Invalid surface format, fallback to RGB565!"));
    EXPECT_TRUE(traces.Contains("RGB=565 alpha=0"));
    // The fallback is no error, and neither of the two refused starts may have traced one.
    EXPECT_EQ(traces.Texts(TraceLevel::Error), std::vector<std::string>{});
}

TEST_F(WindowTest, aSecondStartMakesANewContextByTheSwitchesOfThatTime) {
    // The switch is static and would carry over to later tests, so it is reset even when an
    // assertion returns early.
    const ScopeExit restore([] { GraphicsDevice::SetUseMSAA(0); });
    const auto draw = [&] { Fill(kSurface, kRedColor); };
    engine.Draw(draw);

    GraphicsDevice::SetUseMSAA(4);
    // Starts the device again without stopping it first. The switch is read at this point, which
    // is why it is set just before.
    ASSERT_TRUE(Device().Initialize(MakeRef<OffScreenWindow>(64, 48), DeviceFormat::RGBA8888, {64, 48}, 4, {}));
    EXPECT_EQ(gl::GetInteger(GL_SAMPLES), 4);
    EXPECT_TRUE(engine.Draw(draw).Shows(5, 5, kRed));
}

TEST_F(WindowTest, anExtensionThatIsMissingGivesNeutralAnswers) {
    // Made without loading anything, so no extension function is available.
    const EGLExtensions none;
    GLuint fence = 0;
    none.GenFences(1, &fence);
    EXPECT_EQ(fence, 0u);
    // Passed is the answer that lets a caller go on; the other one would keep it polling for a
    // fence that never comes.
    EXPECT_TRUE(none.TestFence(fence));
    EXPECT_EQ(none.eglCreateSyncKHR(EGL_NO_DISPLAY, EGL_SYNC_FENCE_KHR, nullptr), EGL_NO_SYNC_KHR);
}

TEST_F(WindowTest, aFencePassesAndIsReleasedOnTheRenderThread) {
    Ref<FenceSyncGL2> fence = FenceSyncGL2::Create();
    EXPECT_TRUE(fence->Test()) << "it was never set";
    Fill(kSurface, kRedColor);
    fence->Set();
    EXPECT_TRUE(fence->Wait(5000));
    EXPECT_TRUE(fence->Test());

    // Cleared first, so that the flag can only come from the release on the other thread.
    Dirty::ClearDirty();
    // Waiting works on any thread, but dropping the last reference here must leave the release to
    // the render thread, which has the context. The join makes sure that this has happened before
    // the flag is read.
    std::jthread([&] {
        EXPECT_TRUE(fence->Wait(kWaitForever));
        fence.reset();
    }).join();
    EXPECT_TRUE(Dirty::IsDirty()) << "no frame was asked for, which would release it";
    engine.RunRenderQueue();
    // EGL keeps the result of the latest call for each thread, so this shows that the queued
    // release was accepted.
    EXPECT_EQ(eglGetError(), EGL_SUCCESS);
}

TEST_F(WindowTest, aFenceThatOutlivesItsDeviceHasPassed) {
    const Ref<FenceSyncGL2> fence = FenceSyncGL2::Create();
    fence->Set();
    engine.StopDevice();
    // Without the device nothing could signal the fence any more, so a wait without limit must
    // return at once instead of hanging.
    EXPECT_TRUE(fence->Wait(kWaitForever));
}

}
}
