/*
 * Looks up the host's render thread on each call, runs work at once when already there, and
 * otherwise hands it to the host's dispatcher.
 */
#include "gl2/graphics/RenderThreadRule.h"

#include "content/IHostInterface.h"
#include "scene/Dirty.h"

#include "core/threads/dispatch/Dispatcher.h"

namespace morvik::tilano {
namespace {

ThreadId GetRenderThread() {
    const IHostInterface* host = GetHostInterface();
    return host ? host->GetRenderThread() : ThreadId();
}

}

bool RenderThreadRule::HasRenderThread() {
    return GetRenderThread().IsValid();
}

bool RenderThreadRule::InRenderThread() {
    return GetRenderThread().IsCurrent();
}

Dispatcher* RenderThreadRule::GetDispatcher() {
    const IHostInterface* host = GetHostInterface();
    return host ? host->GetRenderDispatcher() : nullptr;
}

bool RenderThreadRule::RunOnRenderThread(function<void()> work) {
    // Comes first, so that nested calls run in place and are done before the caller's next
    // statement, not behind queued work.
    if (InRenderThread()) {
        work();
        return true;
    }
    Dispatcher* dispatcher = HasRenderThread() ? GetDispatcher() : nullptr;
    if (!dispatcher) {
        return false;
    }
    dispatcher->Enqueue(std::move(work));
    Dirty::SetDirty();
    return true;
}

}
