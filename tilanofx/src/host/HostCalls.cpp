/*
 * Decides whether work may run on the calling thread and, if not, supplies the queue and the wait
 * behind the templates of HostCalls.h. Post asks MayRunInline first; what it refuses goes through
 * DispatcherOf and OnQueued, and a synchronous caller ends up in WaitFor.
 */
#include "host/HostCalls.h"

#include "core/diagnostics/Assert.h"
#include "host/FxHost.h"
#include "host/HostStatistics.h"
#include "scene/Dirty.h"

namespace morvik::fx {

bool MayRunInline(Rule rule) {
    // No rule lets work run without the host lock, not even on the render thread.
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
            // Phases are compared by their order: work posted in a phase before Render is queued,
            // even by the render thread.
            return host.IsRunningOnRenderThread() && host.GetRenderPhase() >= RenderPhase::Render;
        case Rule::RenderDispatcher:
            return host.IsRunningOnRenderThread() && host.GetRenderLoopHasRendered();
    }
    return false;
}

void CallWhenShown(const FxView* view, const function<void(bool shown)>& callback) {
    const Ref<tilano::FrameCounter> frameCounter = FxHost::Instance().GetFrameCounter(view);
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
    return rule == Rule::RenderDispatcher ? host->GetRenderDispatcher() : &host->GetHostDispatcher();
}

// The other queue wakes the render thread by itself.
void OnQueued(Rule rule) {
    if (rule == Rule::RenderDispatcher) {
        tilano::Dirty::SetDirty();
    }
}

bool WaitFor(OperationBase& operation, uint32_t timeoutMs) {
    // The render thread needs the lock to get to the queued work, so a holder waiting here would
    // block both. CallAndWaitAtMost runs a holder's work directly instead.
    MORVIK_ASSERT(!HoldingHostLock());
    const TimeLog::ConditionalScope timing(FxHost::Instance().IsRunningOnJavaUiThread(),
                                           stats::FxHost_ExternalAppWaits);
    return operation.Wait(timeoutMs);
}

}

}
