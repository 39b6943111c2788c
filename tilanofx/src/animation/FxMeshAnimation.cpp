/*
 * Passes playback requests on to a mesh track and tells listeners what came of them. Requests are
 * posted under the timeline rule, each with a Ref that keeps the animation alive until it has run,
 * while the getters wait for their answer. The track's own end and loop events come back through
 * TrackEnd and TrackLooped, so listeners also hear of an end that nobody requested. Apart from the
 * start, reports take their speed from the track at the moment they are made.
 */
#include "animation/FxMeshAnimation.h"

#include "host/HostCalls.h"
#include "host/ids/NativeIdReferenced.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxMeshAnimation> registration;

AnimEaseFunction::Enum GetEaseFunction(Interpolate::Function function) {
    return function == Interpolate::InOutCubic ? AnimEaseFunction::Cubic : AnimEaseFunction::Linear;
}

}

Ref<FxMeshAnimation> FxMeshAnimation::CreateInstance(const Ref<AsyncAnimTrack>& track) {
    const AutoHostLock lock;
    return MakeRef<NativeIdReferenced<FxMeshAnimation>>(track);
}

FxMeshAnimation::FxMeshAnimation(const Ref<AsyncAnimTrack>& track) : m_track(track) {
    m_track->OnEnd.connect(this, &FxMeshAnimation::TrackEnd);
    m_track->OnLooped.connect(this, &FxMeshAnimation::TrackLooped);
}

FxMeshAnimation::~FxMeshAnimation() {
    // The track knows this object by a bare pointer and may outlive it through other Refs, so both
    // connections have to go before the animation does.
    m_track->OnEnd.disconnect(this, &FxMeshAnimation::TrackEnd);
    m_track->OnLooped.disconnect(this, &FxMeshAnimation::TrackLooped);
}

// ---- Playing

void FxMeshAnimation::PlayInner(const AnimationRequest& request) {
    TracePlay(__func__, request);
    Post(Rule::Timeline, Ref(this), [this, request] {
        // Read when the work runs and not when Play is called, because the track may have moved in
        // between.
        const AnimationRequest play = request.StartedAt(m_track->GetPlaybackPercentage());
        m_track->PlayRange(play.start, play.end, play.mode, play.speed, Interpolate::GetFunction(play.function),
                           play.delay);
        SourceHelperPlayStart(ReportStart(play));
    });
}

void FxMeshAnimation::Pause() {
    Post(Rule::Timeline, Ref(this), [this] {
        // Listeners hear of a pause only when the track says that it took effect; Proceed follows
        // the same rule.
        if (m_track->Pause()) {
            SourceHelperPlayStop(ReportTrack(FxAnimationAction::Pause));
        }
    });
}

void FxMeshAnimation::Proceed() {
    Post(Rule::Timeline, Ref(this), [this] {
        if (m_track->Proceed()) {
            SourceHelperPlayStart(ReportTrack(FxAnimationAction::Proceed));
        }
    });
}

void FxMeshAnimation::Stop() {
    EaseOut(FxAnimationAction::Stop);
}

void FxMeshAnimation::Reset() {
    EaseOut(FxAnimationAction::Reset);
}

// Stop and Reset differ only in the action that listeners are told. The track gets the same call
// for both, and an idle track gets none and causes no report.
void FxMeshAnimation::EaseOut(FxAnimationAction::Enum action) {
    Post(Rule::Timeline, Ref(this), [this, action] {
        if (m_track->IsActive() || m_track->IsPlaying()) {  // it plays, but is off, until its delay is over
            m_track->Stop();
            Dirty::SetDirty();
            SourceHelperPlayStop(Report(action, m_track->GetPlaybackSpeed(), AnimationPlayMode::Stopped));
        }
    });
}

FxAnimationPlaybackInfo FxMeshAnimation::ReportTrack(FxAnimationAction::Enum action) {
    return Report(action, m_track->GetPlaybackSpeed(), m_track->GetPlaybackMode());
}

// A natural end is told as Stop with the mode the track gives at that moment, whereas EaseOut
// states Stopped outright.
void FxMeshAnimation::TrackEnd() {
    SourceHelperPlayStop(ReportTrack(FxAnimationAction::Stop));
}

void FxMeshAnimation::TrackLooped() {
    SourceHelperPingPongLooped(ReportTrack(FxAnimationAction::None));
}

// ---- Where it stands

void FxMeshAnimation::SetPlaybackPercentage(RealFloat percentage) {
    Post(Rule::Timeline, Ref(this), [this, percentage] { m_track->SetPlaybackPercentage(percentage); });
}

RealFloat FxMeshAnimation::GetPlaybackPercentage() {
    // The caller waits until the work is done, so the work needs no Ref of its own.
    return CallAndWait(Rule::Timeline, [this] { return m_track->GetPlaybackPercentage(); });
}

RealFloat FxMeshAnimation::GetDuration() const {
    return CallAndWait(Rule::Timeline, [this] { return m_track->GetDuration(); });
}

String FxMeshAnimation::GetName() const {
    return CallAndWait(Rule::Timeline, [this] { return m_track->GetName(); });
}

// ---- Its weight

void FxMeshAnimation::SetWeightBlendMode(AnimBlendMode::Enum mode) {
    Post(Rule::Timeline, Ref(this), [this, mode] {
        m_track->SetBlendMode(mode);
        Dirty::SetDirty();
    });
}

void FxMeshAnimation::SetWeightEasingParameters(Easing easeIn, RealFloat easeInLength, Easing easeOut,
                                                RealFloat easeOutLength) {
    Post(Rule::Timeline, Ref(this), [=, this] {
        // For example, InOutCubic over 300 in and another function over 150 out reach the track as
        // Cubic over 300 ms and Linear over 150 ms.
        m_track->SetEaseParameters(GetEaseFunction(easeIn), easeInLength, GetEaseFunction(easeOut), easeOutLength);
    });
}

}
