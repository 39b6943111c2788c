// Pictures of the timeline: shown in its place while it is frozen, or handed out as snapshots.

#include "object/FxTimelineControl.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Platform.h"
#include "graphics/Texture.h"
#include "host/FxHost.h"

namespace morvik::fx {

using namespace tilano;

// ---- Freezing

void FxTimelineControl::Freeze(RealFloat scale) {
    ExpectFreezeFrame();
    // The event is reset before the work is queued. In the other order the work could signal first
    // and the reset would wipe that out.
    RequestLater([this, scale] { FreezeInner(scale); });
}

void FxTimelineControl::Thaw(bool keepResources) {
    RequestLater([this, keepResources] { ThawInner(keepResources); });
}

void FxTimelineControl::PulseFreeze() {
    ExpectFreezeFrame();
    RequestLater([this] { PulseFreezeInner(); });
}

// On the asking thread, so that its WaitForFreeze cannot be answered by an earlier picture.
void FxTimelineControl::ExpectFreezeFrame() {
    Timeline::FlagForPendingFreeze();
    m_freezeEnqueuedEvent.Reset();
}

void FxTimelineControl::RequestLater(function<void()> work) {
    // The captured reference keeps the control alive until the work has run, since the work itself
    // holds a bare this.
    PostLater(Rule::Timeline, [held = Ref(this), work = std::move(work)] { work(); }, this);
}

void FxTimelineControl::FreezeInner(RealFloat scale) {
    Debug::Trace(TraceLevel::Debug, "[TimelineControl][%s](%p) FreezeInner(%f)\n", GetName(), this, scale);
    SetTouchFilter(true);
    OnFreeze();
    if (const Ref<Timeline> timeline = GetTimeline()) {
        timeline->Freeze(scale);
        FxHost::Instance().ExpectPicture();
        // Signalled after the engine has been asked to freeze, so a thread in WaitForFreeze goes
        // on to wait for a picture that is really on its way.
        m_freezeEnqueuedEvent.Signal();
    }
}

void FxTimelineControl::ThawInner(bool keepResources) {
    Debug::Trace(TraceLevel::Debug, "[TimelineControl][%s](%p) ThawInner(%d)\n", GetName(), this, keepResources);
    OnThaw();
    if (const Ref<Timeline> timeline = GetTimeline()) {
        timeline->Thaw();
        // Kept resources stay with the timeline until ReleaseFreezeResources is called.
        if (!keepResources) {
            timeline->ReleaseFreezeResources();
        }
        SetTouchFilter(false);
    }
}

// Unlike FreezeInner, this leaves the touch filter alone and does not call OnFreeze.
void FxTimelineControl::PulseFreezeInner() {
    if (const Ref<Timeline> timeline = GetTimeline()) {
        timeline->PulseFreeze();
        FxHost::Instance().ExpectPicture();
        m_freezeEnqueuedEvent.Signal();
    }
}

// The time is for both waits together: for the request to run, and for the picture.
bool FxTimelineControl::WaitForFreeze(uint32_t milliseconds) {
    // With 100 ms given and the request run after 30, 70 are left for the picture.
    const int64_t start = Platform::GetMonotonicMilliseconds();
    if (!m_freezeEnqueuedEvent.Wait(milliseconds)) {
        Debug::Trace(TraceLevel::Warning, "Wait for freeze enqueue timeout: %u\n", milliseconds);
        return false;
    }
    // A time of 0 only polls: elapsed is then taken as 0, so a millisecond that passes in between
    // does not turn success into a timeout.
    const auto elapsed = static_cast<uint32_t>(milliseconds == 0 ? 0 : Platform::GetMonotonicMilliseconds() - start);
    // The event may come in time and the clock still read later than the limit. Without this check
    // the unsigned subtraction below would wrap to a huge wait.
    if (elapsed > milliseconds) {
        Debug::Trace(TraceLevel::Warning, "Freeze enqueue elapsed time(%u) over expected time(%u)\n", elapsed,
                     milliseconds);
        return false;
    }
    return Timeline::WaitForFrozenTimelineProcessing(milliseconds - elapsed);
}

bool FxTimelineControl::IsFrozen() const {
    return Ask(false, [](const Timeline& timeline) { return timeline.IsFrozen(); });
}

void FxTimelineControl::ReleaseFreezeResources() {
    Request([](Timeline& timeline) { timeline.ReleaseFreezeResources(); });
}

// Brings the timeline to the state in m_savedFrozen. Frozen and meant to be: a pulse. Frozen but
// not meant to be: a thaw that keeps the resources. Not frozen but meant to be: a freeze at scale
// 1. Neither: nothing.
void FxTimelineControl::RestoreFreezing() {
    const bool frozen = IsFrozen();
    if (frozen && m_savedFrozen) {
        PulseFreeze();
    } else if (frozen) {
        Thaw(/*keepResources=*/true);
    } else if (m_savedFrozen) {
        Freeze(1);
    }
}

void FxTimelineControl::SetStill(bool still) {
    Post(Rule::HostLock, Ref(this), [this, still] {
        if (const Ref<Timeline> timeline = GetTimeline()) {
            timeline->SetStill(still);
        }
    });
}

// ---- Snapshots

// Only when its turn has come can it share a pending one, which may be taken before what was asked for until then. A
// holder of the host lock cannot wait for that turn, but the request does.
Ref<PendingSnapshot::TextureFuture> FxTimelineControl::GetSnapshot(const RectangleI& rectangle, RealFloat scale) {
    Ref<PendingSnapshot::TextureFuture> future = CallAndWait(Rule::Timeline, [&] {
        const Ref<PendingSnapshot> snapshot = GetPendingSnapshot_HostLocked();
        // Taken before the request is made, because a snapshot gives up its future when it is
        // answered.
        Ref<PendingSnapshot::TextureFuture> picture = snapshot->GetFuture();
        // The lambda copies the rectangle, the scale and the snapshot reference, so it does not
        // depend on the caller's arguments or on m_snapshot still being the same.
        Post(Rule::Timeline, Ref(this), [=, this] { snapshot->Request(GetTimeline(), rectangle, scale); });
        return picture;
    });
    // An empty result is replaced by a future already resolved with null, so the caller can wait
    // on it without a check.
    return future ? future : PendingSnapshot::TextureFuture::Resolved(nullptr);
}

void FxTimelineControl::GetSnapshot(PendingSnapshot::SnapshotCallbackHolder callback, const RectangleI& rectangle,
                                    RealFloat scale) {
    Post(Rule::Timeline, Ref(this), [=, this] {
        const Ref<PendingSnapshot> snapshot = GetPendingSnapshot_HostLocked();
        // Must come before Request, which answers at once when there is no timeline. A callback
        // added after that would miss the answer.
        snapshot->AddCallback(callback);
        // If the snapshot is shared and the engine already has it, this does nothing, and the
        // rectangle and scale of the first request hold for everyone.
        snapshot->Request(GetTimeline(), rectangle, scale);
    });
}

// Shares the current snapshot while it is pending and starts a new one after it has been answered
// or cancelled.
Ref<PendingSnapshot> FxTimelineControl::GetPendingSnapshot_HostLocked() {
    if (!m_snapshot || !m_snapshot->IsPending()) {
        m_snapshot = MakeRef<PendingSnapshot>();
    }
    return m_snapshot;
}

void FxTimelineControl::CancelSnapshot() {
    // The member is emptied first, because Cancel runs callbacks. One that asks for a snapshot
    // then stores a new one here, and it is not overwritten.
    if (const Ref<PendingSnapshot> snapshot = std::exchange(m_snapshot, nullptr)) {
        snapshot->Cancel();
    }
}

}
