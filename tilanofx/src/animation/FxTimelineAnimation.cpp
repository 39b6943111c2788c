/*
 * Turns playback requests into calls on a timeline control, confined to the frames of one marker,
 * and turns the control's completion messages back into stop and loop reports. Each posted request
 * asks GetControl anew, because the control may end between the call and the work. Percentages
 * become frames, and frames percentages, by way of the marker's first frame and its span. Whether
 * Play or Proceed has run before is remembered, as it decides where a Proceed begins.
 */
#include "animation/FxTimelineAnimation.h"

#include "core/diagnostics/Trace.h"
#include "host/ids/NativeIdReferenced.h"
#include "object/TypeRegistry.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxTimelineAnimation> registration;

// From its first frame to its last.
RealFloat SpanOf(const Marker& marker) {
    // A marker from frame 30 to frame 90 spans 60. One with a single frame spans 0, which must not
    // be divided by.
    return static_cast<RealFloat>(marker.EndFrame()) - static_cast<RealFloat>(marker.startFrame);
}

}

Ref<FxTimelineAnimation> FxTimelineAnimation::CreateAnimation(const Ref<FxTimelineControl>& control,
                                                              const String& markerName) {
    if (!control) {
        return nullptr;
    }
    const AutoHostLock lock;
    return MakeRef<NativeIdReferenced<FxTimelineAnimation>>(control, markerName);
}

FxTimelineAnimation::FxTimelineAnimation(const Ref<FxTimelineControl>& control, const String& markerName)
    : m_control(control), m_markerName(markerName) {
    // The control is kept as a bare pointer, so its end has to be heard: LetGoOf then calls End,
    // which clears the pointer.
    EndWith(*control);
    control->GetPlaybackCompleteSource().Bind(&m_completeListener);
    AddNodePtr(control->GetNode());
}

void FxTimelineAnimation::End() {
    m_control = nullptr;
    IFxAnimation::End();
}

// One without a timeline, which does nothing, stands in for a control that has ended.
Ref<FxTimelineControl> FxTimelineAnimation::GetControl() const {
    // The Ref keeps the control alive for as long as the caller works with it.
    const Ref<FxTimelineControl> control = HoldIfAlive(m_control);
    return control ? control : FxTimelineControl::CreateInstance(nullptr);
}

// ---- Playing

void FxTimelineAnimation::PlayInner(const AnimationRequest& request) {
    Debug::Trace(TraceLevel::Debug, "%s (%d) start: %f end: %f speed: %f mode: %d fn: %d this: 0x%08x\n", __func__,
                 __LINE__, request.start, request.end, request.speed, request.mode, request.function, this);
    Post(Rule::Timeline, Ref(this), [this, request] {
        // For a timeline that stands outside the marker, the share of the whole timeline counts.
        const RealFloat place = IsOnItsWay() ? GetPlaybackPercentage() : GetControl()->GetPlaybackPercentage();
        const AnimationRequest play = request.StartedAt(place);
        // From now on Proceed continues from where the timeline stands and no longer goes to the
        // beginning first.
        m_started = true;
        PlayMarker(play);
        SourceHelperPlayStart(ReportStart(play));
    });
}

void FxTimelineAnimation::PlayMarker(const AnimationRequest& play) {
    GetControl()->PlayRange(m_markerName, play.start, play.end, play.speed, /*notify=*/true, play.delay, play.mode,
                            play.function);
}

void FxTimelineAnimation::Pause() {
    Post(Rule::Timeline, Ref(this), [this] {
        const Ref<FxTimelineControl> control = GetControl();
        if (control->IsPlaying()) {
            control->Stop();
            SourceHelperPlayStop(ReportControl(FxAnimationAction::Pause));
        }
    });
}

void FxTimelineAnimation::Proceed() {
    Post(Rule::Timeline, Ref(this), [this] {
        const Ref<FxTimelineControl> control = GetControl();
        if (!control->IsActive()) {
            return;
        }
        // Reads the old value and sets the new one in one step. It comes after the check for an
        // active control, so a Proceed that does nothing does not use up the first time.
        const bool isFirst = !std::exchange(m_started, true);
        if (!control->TakeUp(m_markerName)) {
            // The control could not take up the marker, so it is played with a default request.
            PlayMarker({});
        } else {
            // The timeline may stand anywhere in the marker through other use of the control, and
            // a first Proceed has to begin at 0.
            if (isFirst) {
                SetPlaybackPercentage(0);
            }
            control->Continue();
        }
        SourceHelperPlayStart(ReportControl(FxAnimationAction::Proceed));
    });
}

void FxTimelineAnimation::Stop() {
    StopAt(1, FxAnimationAction::Stop);
}

void FxTimelineAnimation::Reset() {
    StopAt(0, FxAnimationAction::Reset);
}

// Stop comes here with 1 and Reset with 0. For a marker from frame 30 to 90, Stop leaves the
// timeline at 30 + 60 * 1 = 90 and Reset at 30 + 60 * 0 = 30.
void FxTimelineAnimation::StopAt(RealFloat percentage, FxAnimationAction::Enum action) {
    Post(Rule::Timeline, Ref(this), [=, this] {
        const Ref<FxTimelineControl> control = GetControl();
        if (control->IsActive()) {
            SetPlaybackPercentage(percentage);
            SourceHelperPlayStop(Report(action, control->GetPlaybackSpeed(), AnimationPlayMode::Stopped));
        }
    });
}

FxAnimationPlaybackInfo FxTimelineAnimation::ReportControl(FxAnimationAction::Enum action) {
    const Ref<FxTimelineControl> control = GetControl();
    return Report(action, control->GetPlaybackSpeed(), static_cast<Mode>(control->GetPlaybackMode()));
}

// The control tells all its animations of each of its requests.
void FxTimelineAnimation::OnCompleteCallback(const Message<FxPlaybackInfo>& message) {
    const FxPlaybackInfo& end = message.payload;
    // Without this check, animations of different markers on one control would report each other's
    // ends.
    if (!end.m_markerName.EqualsCaseless(m_markerName)) {
        return;
    }
    const auto mode = static_cast<Mode>(end.m_playbackMode);
    // Any result but Completed counts as a pause, which lets listeners tell a play that reached
    // its end from one that did not.
    const auto action = end.m_result == PlaybackResult::Completed ? FxAnimationAction::Stop : FxAnimationAction::Pause;
    // Filled in directly because Report would give the function of this animation's last Play,
    // while the message carries that of the play it is about.
    const FxAnimationPlaybackInfo info{this, end.m_playbackSpeed, mode, end.m_function, action};

    // In the repeating modes a message marks a turn of the loop, and in the other two the end of
    // the play. A mode that is none of these four raises nothing.
    if (mode == AnimationPlayMode::Loop || mode == AnimationPlayMode::PingPong) {
        SourceHelperPingPongLooped(info);
    } else if (mode == AnimationPlayMode::Once || mode == AnimationPlayMode::Stopped) {
        SourceHelperPlayStop(info);
    }
}

// ---- Where it stands

void FxTimelineAnimation::SetPlaybackPercentage(RealFloat percentage) {
    Post(Rule::Timeline, Ref(this), [this, percentage] {
        const Ref<FxTimelineControl> control = GetControl();
        const std::optional<Marker> marker = control->GetMarker(m_markerName);
        if (!marker || !control->GetTimeline()) {
            return;
        }
        control->TakeUp(m_markerName);  // so that it proceeds from there
        if (percentage == GetPlaybackPercentage()) {
            control->Stop();  // and keeps its easing and its delay
            return;
        }
        // With a marker from frame 30 to 90, 0.25 leads to frame 30 + 60 * 0.25 = 45.
        control->StopAtFrame(static_cast<RealFloat>(marker->startFrame) + SpanOf(*marker) * percentage);
    });
}

RealFloat FxTimelineAnimation::GetPlaybackPercentage() {
    return CallAndWait(Rule::Timeline, [this] {
        const Ref<FxTimelineControl> control = GetControl();
        const std::optional<Marker> marker = control->GetMarker(m_markerName);
        // The marker is tested before SpanOf reads it, and the span before it becomes the divisor.
        if (!marker || !control->GetTimeline() || SpanOf(*marker) <= 0) {
            return kNoPercentage;
        }
        // The result leaves the range of 0 to 1 when the timeline stands outside the marker: for
        // frames 30 to 90, frame 60 gives 0.5 and frame 120 gives 1.5.
        return (control->GetFrame() - static_cast<RealFloat>(marker->startFrame)) / SpanOf(*marker);
    });
}

RealFloat FxTimelineAnimation::GetDuration() const {
    return CallAndWait(Rule::Timeline, [this] { return GetControl()->GetDuration(m_markerName); });
}

String FxTimelineAnimation::GetName() const {
    return CallAndWait(Rule::Timeline, [this] { return Format(u"[%s/%s]", GetControl()->GetName(), m_markerName); });
}

}
