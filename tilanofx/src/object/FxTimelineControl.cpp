// The control's hold on its timeline, and its part in the life of a scene.

#include "object/FxTimelineControl.h"

#include "animation/FxTimelineAnimation.h"
#include "host/FxHost.h"
#include "object/TypeRegistry.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxTimelineControl> registration;

}

Ref<FxTimelineControl> FxTimelineControl::CreateInstance(FxObject* parent) {
    return CreateControl<FxTimelineControl>(parent);
}

// The controller gets a plain pointer back to the control, so the two do not keep each other
// alive.
FxTimelineControl::FxTimelineControl(FxObject* parent)
    : FxType(parent), m_controller(MakeRef<EventListenerController>(this)) {}

FxTimelineControl::~FxTimelineControl() {
    CancelSnapshot();
    DetachController();
    // The controller is reference-counted and can outlive the control wherever a Ref to it
    // remains. With its pointer cleared, a late UpdateTimeline does nothing.
    m_controller->ForgetControl();
}

// ---- The timeline

void FxTimelineControl::SetTimeline(const Ref<Timeline>& timeline) {
    // Binding the same timeline again leaves playback, set-aside requests and markers untouched,
    // and so does null when none is bound.
    if (timeline == GetTimeline()) {
        return;
    }
    // This has to come before SetNode: GetTimeline reads the node, so afterwards the old timeline
    // could no longer be reached and would keep the controller.
    DetachController();
    m_playingEvent.Reset();
    m_pausedWhilePlaying = false;
    m_setAside.RemoveAll();
    m_timelineAnimations.RemoveAll();

    SetNode(timeline);
    DeleteMarkerCache();
    if (timeline) {
        AttachController();
        SetAsync_HostLocked(*timeline, true);
    }
}

void FxTimelineControl::AttachController() {
    if (const Ref<Timeline> timeline = GetTimeline()) {
        timeline->SetCustomController(m_controller);
    }
}

// A scene shares its timeline with the control that the root of its file asks for.
void FxTimelineControl::DetachController() {
    const Ref<Timeline> timeline = GetTimeline();
    // Another control may have put its own controller on the shared timeline since then, and that
    // one must stay.
    if (timeline && timeline->GetCustomController().get() == m_controller.get()) {
        timeline->SetCustomController(nullptr);
    }
}

void FxTimelineControl::EventListenerController::UpdateTimeline(Timeline* timeline, RealFloat dt, RealFloat /*start*/,
                                                                RealFloat /*end*/, RealFloat frame) {
    // The Ref keeps the control alive until OnFrameReached returns.
    if (const Ref<FxTimelineControl> control = HoldIfAlive(m_control)) {
        control->OnFrameReached(*timeline, dt, frame);
    }
}

void FxTimelineControl::EventListenerController::Emit(MemoryTracer* tracer) {
    tracer->EmitAllocation(sizeof(*this), MemoryType::Control);
}

void FxTimelineControl::SetAsync(bool async) {
    Request([async](Timeline& timeline) { SetAsync_HostLocked(timeline, async); });
}

void FxTimelineControl::SetAsync_HostLocked(Timeline& timeline, bool async) {
    timeline.Synchronous = !async;
    if (async) {
        timeline.Stop();
    }
}

SizeF FxTimelineControl::GetSize() const {
    return Ask(SizeF(), [](const Timeline& timeline) { return ToSizeF(timeline.Dimensions.Value()); });
}

// ---- The life of a scene

void FxTimelineControl::PostLoad() {
    // Filling the cache now spares the first marker look-up its wait for the render thread.
    PopulateMarkerCache();
    FxNodeControl::PostLoad();
}

void FxTimelineControl::OnUnload() {
    CancelSnapshot();
    // Requests still queued are dropped before the timeline goes, and so are the ends not yet
    // told.
    FxHost::Instance().CancelOperations(this);
    m_untoldEnds.clear();
    m_playbackCompleteSource.End();
    SetTimeline(nullptr);
    FxNodeControl::OnUnload();
}

void FxTimelineControl::OnPauseRendering() {
    // Only a timeline that was playing is marked, so resuming does not start one that had already
    // stopped. SetTimeline clears the mark, which belongs to the old timeline.
    if (const Ref<Timeline> timeline = GetTimeline(); timeline && IsPlaying()) {
        timeline->Stop();
        m_playingEvent.Reset();
        m_pausedWhilePlaying = true;
    }
    FxNodeControl::OnPauseRendering();
}

void FxTimelineControl::OnResumeRendering() {
    if (const Ref<Timeline> timeline = GetTimeline(); timeline && m_pausedWhilePlaying) {
        Run(*timeline);
    }
    FxNodeControl::OnResumeRendering();
}

void FxTimelineControl::SaveStateForReset() {
    FxNodeControl::SaveStateForReset();
    m_savedFrame = GetFrame();
    m_savedFrozen = IsFrozen();
}

void FxTimelineControl::Reset() {
    FxNodeControl::Reset();
    m_playbackCompleteSource.UnbindAll();
    // Without this, TakeUp could go on with a request from before the reset.
    m_setAside.RemoveAll();
    SetFrame(m_savedFrame);
    RestoreFreezing();
}

void FxTimelineControl::SuppressProcess(bool suppress) {
    // Unlike Request, this needs no timeline: the flag is set even when none is bound, and it
    // survives a change of timeline.
    Post(Rule::HostLock, Ref(this), [this, suppress] { m_suppressProcess = suppress; });
}

void FxTimelineControl::Process(GraphicsDevice* device) {
    const Ref<Timeline> timeline = GetTimeline();
    if (timeline && timeline->RenderEnabled() && !timeline->IsChildrenUpdateSkipped() && !m_suppressProcess) {
        FxNodeControl::Process(device);
    }
}

void FxTimelineControl::Emit(MemoryTracer* tracer) {
    FxNodeControl::Emit(tracer);
    // The base has reported its own part, so only the difference is added: with sizes of 900 and
    // 600 bytes, 300.
    tracer->EmitAllocation(sizeof(FxTimelineControl) - sizeof(FxNodeControl), MemoryType::Control);
    m_controller->Emit(tracer);

    // Look-ups on other threads may fill or read the cache meanwhile.
    const AutoLock lock(m_markerMutex);
    if (m_markerCache) {
        for (const Marker& marker : *m_markerCache) {
            marker.Emit(tracer);
        }
    }
}

}
