/*
 * Plays a skeletal animation over time by pairing the weight fade of AnimTrack with a play state
 * that keeps the position. Playing makes the track active and starts the play state, at once or
 * after a delay; stopping lets the weight fade out. The play state reports back through handlers
 * bound to this object, which is why both constructors connect them.
 */
#include "drawables/meshes/AsyncAnimTrack.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

AsyncAnimTrack::AsyncAnimTrack() {
    ConnectPlayState();
}

AsyncAnimTrack::AsyncAnimTrack(const AsyncAnimTrack& other)
    : AnimTrack(other),
      m_name(other.m_name),
      m_duration(other.m_duration),
      m_enabledByDefault(other.m_enabledByDefault),
      m_defaultPercentage(other.m_defaultPercentage) {
    // The play state is not copied: its handlers must lead to this object, not to the other one.
    // Only the default position is carried over, and only for a track enabled by default.
    ConnectPlayState();
    if (m_enabledByDefault) {
        m_playState->SetPercentage(m_defaultPercentage);
    }
}

void AsyncAnimTrack::ConnectPlayState() {
    m_playState->OnIteration.connect(this, &AsyncAnimTrack::PlayStateLooped);
    m_playState->OnCompletion.connect(this, &AsyncAnimTrack::PlayStateEnd);
    m_playState->OnDelay.connect(this, &AsyncAnimTrack::PlayStateDelayEnd);
}

void AsyncAnimTrack::SetAnimation(const Ref<SkeletalAnimation>& animation) {
    AnimTrack::SetAnimation(animation);
    // A length of 60 at a framerate of 30 lasts 2 seconds. Without an animation or a framerate the
    // duration is 0, which avoids the division.
    m_duration = animation && animation->GetFramerate() > 0 ? animation->GetLength() / animation->GetFramerate() : 0;
}

void AsyncAnimTrack::PlayRange(RealFloat start, RealFloat end, AnimationPlayMode::Enum mode, RealFloat speed,
                               Interpolate::EasingFunction easing, RealFloat delay) {
    // Repeating over an empty range or at no speed would never move, so the start is shown at
    // once, without the delay. Once is let through to the play state.
    if (mode != AnimationPlayMode::Once && (start == end || speed == 0)) {
        Debug::Trace(TraceLevel::Warning,
                     "Attempting to play Ping-Pong or Looped mode with start == end!  "
                     "Calling SetPlaybackPercentage instead\n");
        SetPlaybackPercentage(start);
        return;
    }
    // With a delay the track is not made active here, so its weight does not rise while nothing
    // plays yet.
    if (delay <= 0) {
        SetActive(true);
    }
    m_playState->PlayRange(m_duration, start, end, speed, mode, easing, delay);
}

void AsyncAnimTrack::SetPlaybackPercentage(RealFloat percentage) {
    SetActive(true);
    m_playState->SetPercentage(percentage);
}

void AsyncAnimTrack::Stop() {
    // The play state is stopped at once, while the weight goes on fading in the updates that
    // follow.
    SetActive(false);
    m_playState->Stop();
}

// What was asked for since then, and still waits for its delay, is to come.
void AsyncAnimTrack::OnEaseOut() {
    if (!m_playState->IsDelayed()) {
        m_playState->Stop();
    }
}

void AsyncAnimTrack::Update(RealFloat dt, RealFloat time) {
    // The fade goes first: if it ends in this update, OnEaseOut stops the play state before it
    // would be moved on.
    AnimTrack::Update(dt, time);
    m_playState->Update(dt, time);
}

bool AsyncAnimTrack::Save(Serializer& out) {
    return AnimTrack::Save(out) && out.Write("Name", m_name.empty() ? String() : m_name) &&
           out.Write("DefaultEnabled", m_enabledByDefault) && out.Write("DefaultPlaybackPercent", m_defaultPercentage);
}

bool AsyncAnimTrack::Load(Deserializer& in) {
    AnimTrack::Load(in);
    if (!in.Read("Name", m_name) || !in.Read("DefaultEnabled", m_enabledByDefault) ||
        !in.Read("DefaultPlaybackPercent", m_defaultPercentage)) {
        return false;
    }
    // SetPlaybackPercentage also makes the track active, so a track enabled by default begins its
    // fade in as soon as it is loaded.
    if (m_enabledByDefault) {
        SetPlaybackPercentage(m_defaultPercentage);
    }
    return true;
}

void AsyncAnimTrack::Emit(MemoryTracer* tracer) {
    AnimTrack::Emit(tracer);
    tracer->EmitAllocation(sizeof(AnimationPlayState));
    tracer->EmitAllocation(m_name);
}

}
