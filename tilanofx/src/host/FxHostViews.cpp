// The list of hosted views, and what they tell the host.

#include "core/diagnostics/Assert.h"
#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "host/SpriteRelinkVisitor.h"
#include "scene/Dirty.h"
#include "view/FxView.h"

namespace morvik::fx {

using namespace tilano;

bool FxHost::AddView(const Ref<FxView>& view) {
    if (!view) {
        Debug::Trace(TraceLevel::Error, "FxHost::AddView(): Cannot add null view\n");
        return false;
    }
    AutoHostLock lock;
    if (m_views.Contains(view.get())) {
        Debug::Trace(TraceLevel::Error, "FxHost::AddView(): Cannot add view to host twice\n");
        return false;
    }
    HostedView hosted{.frameCounter = MakeRef<FrameCounter>()};
    // A surface that the view already has is taken over here, because the handler connected below
    // reports only later changes.
    if (view->HasSurface()) {
        hosted.surface = view->GetSurface();
    }
    m_views.Add(view.get(), hosted);
    // Connected after the view is in the list, since OnViewSurfaceChanged() ignores a view it
    // cannot find there.
    view->m_onSurfaceChanged = {this, &FxHost::OnViewSurfaceChanged};
    view->m_onRenderStateChanged = {this, &FxHost::OnViewRenderStateChanged};
    m_viewsChangedEvent.Signal();
    m_onViewAdded(view);
    return true;
}

bool FxHost::RemoveView(FxView* view, uint32_t timeoutMs) {
    if (!view) {
        Debug::Trace(TraceLevel::Error, "FxHost::RemoveView(): Cannot remove null view\n");
        // True means that the view is not hosted afterwards, which also holds for null and for a
        // view that was never added.
        return true;
    }
    AutoHostLock lock;
    view->m_onSurfaceChanged = nullptr;
    view->m_onRenderStateChanged = nullptr;
    HostedView* hosted = m_views.Find(view);
    if (!hosted) {
        if (!IsRunningOnRenderThread()) {
            Debug::Trace(TraceLevel::Error, "FxHost::RemoveView(): Cannot remove view that is not hosted\n");
        }
        return true;
    }
    ClearViewSurface(*hosted);
    // Remove() ends the life of the entry behind `hosted`, so the counter is kept by a reference
    // of its own. The posted task holds another, and signals the counter's frames with false.
    const Ref<FrameCounter> frameCounter = hosted->frameCounter;
    m_views.Remove(view);
    Post(Rule::RenderThread, [frameCounter] { frameCounter->SignalAllFrames(false); });
    // The render thread must not wait here, as it would be waiting for itself.
    const bool waits = GetRenderThread().IsValid() && !IsRunningOnRenderThread();
    if (waits) {
        // Reset before the change is signalled. The other way round, a quick answer from the
        // render thread could be wiped out and the wait would run to its timeout.
        m_viewsProcessedEvent.Reset();
    }
    m_viewsChangedEvent.Signal();
    m_onViewRemoved(view);
    lock.Unlock();
    if (waits) {
        WaitForViewsProcessed(timeoutMs);
    }
    return true;
}

// Lets go of the host lock meanwhile. A caller that holds it more than once is not made to wait, for the render thread
// could not go on.
void FxHost::WaitForViewsProcessed(uint32_t timeoutMs) {
    // RemoveView() has already given up its own hold. If its caller holds the lock once more, that
    // hold is released, the wait takes place and the lock is taken back. If the caller holds it
    // twice, it is still held after the one Unlock() and the wait is skipped.
    const bool heldByCaller = HoldingHostLock();
    if (heldByCaller) {
        GetHostLock()->Unlock();
    }
    if (!HoldingHostLock()) {
        m_viewsProcessedEvent.Wait(timeoutMs);
    }
    if (heldByCaller) {
        GetHostLock()->Lock();
    }
}

bool FxHost::IsHosted(const FxView* view) const {
    AutoHostLock lock;
    return m_views.Contains(view);
}

Ref<FrameCounter> FxHost::GetFrameCounter(const FxView* view) const {
    AutoHostLock lock;
    const HostedView* hosted = m_views.Find(view);
    return hosted ? hosted->frameCounter : nullptr;
}

List<Ref<FxView>> FxHost::GetViews() const {
    List<Ref<FxView>> views;
    AutoHostLock lock;
    CollectViews_HostLocked(views);
    return views;
}

// Leaves out a view whose destructor is running further up the stack.
void FxHost::CollectViews_HostLocked(List<Ref<FxView>>& views) const {
    for (const auto& [view, hosted] : m_views) {
        if (view->TryAddRef()) {
            // TryAddRef() has already counted this reference, so the Ref takes it over. Counting
            // it again would keep the view alive for good.
            views.push_back(Ref<FxView>(view, /*addRef=*/false));
        }
    }
}

void FxHost::Accept(NodeVisitor& visitor) {
    for (const auto& view : GetViews()) {
        view->Accept(visitor);
    }
}

void FxHost::RelinkTexture(bool onlyMissing) {
    CallAndWait(Rule::HostLock, [=, this] {
        SpriteRelinkVisitor visitor(onlyMissing);
        Accept(visitor);
    });
}

void FxHost::OnViewSurfaceChanged(FxView* view) {
    AutoHostLock lock;
    HostedView* hosted = m_views.Find(view);
    if (!hosted) {
        return;
    }
    if (!view->HasSurface()) {
        ClearViewSurface(*hosted);
    } else {
        hosted->surface = view->GetSurface();
        // Only a device that is not set up for the new surface needs the warm-up count to start
        // over and a tick to act on it.
        if (m_device && !IsSetUpFor(hosted->surface)) {
            m_warmUpFrames = 0;
            m_tickEvent.Signal();
        }
    }
    m_surfaceChangedEvent.Signal();
    Dirty::SetDirty();
}

void FxHost::ClearViewSurface(HostedView& hosted) {
    // The view forgets its window in any case. The rest is only for the window that the host is
    // drawing to, so losing another view's window does not disturb the device.
    const Ref<WindowHandle> window = std::exchange(hosted.surface.window, nullptr);
    if (!window || !m_device || !IsEqual(window, m_surface.window)) {
        return;
    }
    m_surface = {};
    Post(Rule::RenderThread, [this] {
        // Checked again when the task runs: m_surface may have a new window by then, and detaching
        // the device would take that one away.
        if (m_device && !m_surface.window) {
            m_device->ResetWindow(nullptr);
        }
    });
    m_tickEvent.Signal();  // another window may be captured next
}

void FxHost::OnViewRenderStateChanged(FxView* view) {
    if (view) {
        m_viewRenderStateEvent.Signal();
        Dirty::SetDirty();
    }
}

bool FxHost::WaitForGraphicsReady(uint32_t timeoutMs) {
    // Waiting with the host lock held would keep out the threads that need it to get the graphics
    // ready.
    MORVIK_ASSERT(!HoldingHostLock());
    if (GetViews().empty()) {
        Debug::Trace(TraceLevel::Error,
                     "FxHost::WaitForGraphicsReady(): No views hosted: graphics will never be ready!\n");
        return false;
    }
    return m_graphicsReady.Wait(timeoutMs);
}

}
