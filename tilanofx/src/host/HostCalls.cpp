#include "host/HostCalls.h"

#include "core/diagnostics/Assert.h"
#include "host/FxHost.h"
#include "host/HostStatistics.h"
#include "scene/Dirty.h"
#include "scene/FrameCounter.h"

namespace morvik::fx {

bool MayRunInline(Rule rule) {
    if (!HoldingHostLock()) {
        return false;
    }
    const FxHost& host = FxHost::Instance();
    switch (rule) {
        case Rule::HostLock:
            return true;
        case Rule::RenderThread:
            return host.IsRunningOnRenderThread();
        case Rule::Timeline:
            return host.IsRunningOnRenderThread() && host.GetRenderPhase() >= RenderPhase::Render;
        case Rule::RenderDispatcher:
            return host.IsRunningOnRenderThread() && host.GetRenderLoopHasRendered();
    }
    return false;
}

void CallWhenShown(const function<void(bool shown)>& callback) {
    const Ref<tilano::FrameCounter> frameCounter = FxHost::Instance().GetFrameCounter();
    if (callback && frameCounter) {
        frameCounter->AddFrameCompleteSignal(callback);
    } else {
        callback(false);
    }
}

namespace hostcalls {

Dispatcher* DispatcherOf(Rule rule) {
    FxHost* host = FxHost::GetHost();
    if (!host) {
        return nullptr;
    }
    switch (rule) {
        case Rule::Timeline:
            return &host->GetTimelineDispatcher();
        case Rule::RenderDispatcher:
            return host->GetRenderDispatcher();
        default:
            return &host->GetHostDispatcher();
    }
}

// The other two queues wake the render thread by themselves.
void OnQueued(Rule rule) {
    if (rule == Rule::RenderDispatcher) {
        tilano::Dirty::SetDirty();
    }
}

bool WaitFor(OperationBase& operation, uint32_t timeoutMs) {
    MORVIK_ASSERT(!HoldingHostLock());
    const TimeLog::ConditionalScope timing(FxHost::Instance().IsRunningOnJavaUiThread(),
                                           stats::FxHost_ExternalAppWaits);
    return operation.Wait(timeoutMs);
}

}

}
