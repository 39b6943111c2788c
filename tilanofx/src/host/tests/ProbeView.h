#pragma once

#include "graphics/OffScreenWindow.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "host/ids/NativeIdReferenced.h"
#include "view/FxView.h"

#include <functional>

namespace morvik::fx {

// A view that tells a test what the frame loop does to it.
class ProbeView : public FxView {
public:
    static Ref<ProbeView> Create() { return MakeRef<NativeIdReferenced<ProbeView>>(); }

    // Ends it as soon as the test lets go of it, so that its callbacks may use what is on the test's stack.
    int32_t Release() const override {
        const AutoHostLock betweenPasses;
        return FxView::Release();
    }

    // Hosts it, rendering and with a surface, between two passes.
    void Show(const SizeI& size = {8, 8}) {
        CallAndWait(Rule::HostLock, [&] {
            FxHost::Instance().AddView(this);
            SetSurface({MakeRef<tilano::OffScreenWindow>(8, 8), tilano::DeviceFormat::RGBA8888, size, size});
            ResumeRendering();
        });
    }

    void Update(tilano::GraphicsDevice& /*device*/, RealFloat frameTime) override {
        time += frameTime;
        if (onUpdate) {
            onUpdate();
        }
    }

    void Process(tilano::GraphicsDevice* /*device*/) override {
        framesProcessed += FxHost::Instance().GetRenderLoopHasRendered();
        if (onProcess) {
            onProcess();
        }
    }

    std::atomic<RealFloat> time = 0;
    std::atomic<int> framesProcessed = 0;  // after being drawn
    std::function<void()> onUpdate;        // set these under the host lock
    std::function<void()> onProcess;
};

}
