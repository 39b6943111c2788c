/*
 * Starts a paused host, adds views to it and drives it frame by frame. Step and Settle take turns,
 * so that calls posted during one frame have run before the next begins. The exported functions at
 * the end let Java code drive the same host.
 */
#include "testing/fx/RunningHost.h"

#include "graphics/OffScreenWindow.h"
#include "graphics/SurfaceWindow.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "testing/DeviceRoot.h"
#include "testing/TestWindow.h"
#include "view/FxView.h"

namespace morvik::test {

using fx::FxHost;
using fx::FxView;

namespace {

Ref<FxView> AddViewOn(const Ref<tilano::WindowHandle>& window, const SizeI& size) {
    const Ref<FxView> view = FxView::CreateInstance();
    view->SetSurface({window, tilano::DeviceFormat::RGBA8888, size, size});
    RunningHost::Step(0);
    return view;
}

}

RunningHost::RunningHost(Graphics graphics) {
    DeviceRoot();
    // Any host from before ends first, so that the graphics choice is made before GetHost is
    // called.
    FxHost::Shutdown();
    FxHost::SetNullGraphicsDevice(graphics == Graphics::Null);
    FxHost::GetHost()->PauseRendering();
}

RunningHost::~RunningHost() {
    FxHost::Shutdown();
    // The setting is static and outlives the host, so it is put back for whoever starts one next.
    FxHost::SetNullGraphicsDevice(false);
}

FxHost* RunningHost::operator->() const {
    return &FxHost::Instance();
}

Ref<FxView> RunningHost::AddView(int width, int height) {
    return AddViewOn(MakeRef<tilano::OffScreenWindow>(width, height), {width, height});
}

Ref<FxView> RunningHost::AddView(const TestWindow& window) {
    ANativeWindow* native = window.Window();
    // Takes a reference for the SurfaceWindow, besides the one that the TestWindow relies on.
    ANativeWindow_acquire(native);
    return AddViewOn(MakeRef<tilano::SurfaceWindow>(native),
                     {ANativeWindow_getWidth(native), ANativeWindow_getHeight(native)});
}

void RunningHost::Step(float seconds, int frames) {
    Settle();
    for (int frame = 0; frame < frames; ++frame) {
        // A failed assertion returns from Step only: the remaining frames are dropped, but the
        // caller goes on unless it checks.
        ASSERT_FALSE(FxHost::Instance().GetViews().empty()) << "only views are stepped";
        ASSERT_TRUE(FxHost::Instance().StepRendering(seconds));
        Settle();
    }
}

void RunningHost::Settle() {
    constexpr int kLongestChain = 8;  // of calls that post one another

    for (int link = 0; link < kLongestChain; ++link) {
        // Each round waits for an empty call to get its turn. Calls that ran before it may have
        // posted others, which the next round waits for; a chain longer than the limit may still
        // be unfinished on return.
        fx::CallAndWait(fx::Rule::HostLock, [] {});
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_testing_SteppedHost_step(JNIEnv*, jclass, jfloat seconds,
                                                                          jint frames) {
    RunningHost::Step(seconds, frames);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_testing_SteppedHost_settle(JNIEnv*, jclass) {
    RunningHost::Settle();
}

}
