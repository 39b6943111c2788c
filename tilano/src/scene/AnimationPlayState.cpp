/*
 * Moves a percentage through a range over time, with easing, a delay and events. Update may run
 * several times in a frame but calls Advance once per frame number; Advance first sends the events
 * noted earlier, then counts the delay or moves m_state. m_state holds the plain position, and
 * GetPercentage bends it by the easing over the range that PlayRange stored.
 */
#include "scene/AnimationPlayState.h"

#include "scene/Dirty.h"

#include "core/memory/Ref.h"
#include "core/statistics/Statistics.h"

#include <utility>

namespace morvik::tilano {

void AnimationPlayState::PlayRange(RealFloat duration, RealFloat from, RealFloat to, RealFloat speed,
                                   AnimationPlayMode::Enum mode, Interpolate::EasingFunction easing, RealFloat delay) {
    SetDelay(delay);
    // The eased position becomes the plain one while the old easing and range still apply, so
    // m_state stands where the animation visibly stood.
    m_state.SetPercentage(GetPercentage());
    m_state.PlayRange(duration, from, to, speed, mode);
    m_easing = easing ? easing : Interpolate::Linear;
    m_easedFrom = m_state.GetFrom();
    m_easedLength = m_state.GetTo() - m_state.GetFrom();
    Dirty::SetDirty();
}

// Asked to stand where it stands, it keeps its easing and its delay for Proceed.
void AnimationPlayState::SetPercentage(RealFloat percentage) {
    Dirty::SetDirty();
    if (percentage == GetPercentage()) {
        Pause();
        return;
    }
    SetDelay(0);
    // Taken before the jump, so that the next Update finds a different position and reports the
    // change.
    m_lastPercentage = m_state.GetPercentage();
    m_state.SetPercentage(percentage);
    m_easing = Interpolate::Linear;
}

void AnimationPlayState::Stop() {
    SetDelay(0);
    m_state.Stop();
}

bool AnimationPlayState::Proceed() {
    Dirty::SetDirty();
    return m_state.Proceed();
}

void AnimationPlayState::SetDelay(RealFloat delay) {
    ClearEvents();
    m_delay = delay;
    m_delayElapsed = 0;
}

RealFloat AnimationPlayState::GetPercentage() const {
    return Interpolate::EaseBetween(m_state.GetPercentage(), m_easedFrom, m_easedLength, m_easing);
}

bool AnimationPlayState::Update(RealFloat dt, RealFloat /*time*/) {
    const Ref<AnimationPlayState> self(TryAddRef() ? this : nullptr, false);  // a subscriber may let go of it
    const int frame = Statistics::Instance().GetCurrentFrame();
    if (std::exchange(m_lastFrame, frame) != frame) {
        Advance(dt);
    }
    if (m_state.GetPercentage() != m_lastPercentage) {
        m_lastPercentage = m_state.GetPercentage();
        m_changed = true;
    }
    return m_changed;
}

void AnimationPlayState::Advance(RealFloat dt) {
    SendEvents();
    if (IsPlaying() && IsDelayed() && !TimeoutIsPassed(dt)) {
        Dirty::SetDirty();
    } else if (m_state.BeginNewFrame(dt)) {
        (IsPlaying() ? m_iterationPending : m_completionPending) = true;
        Dirty::SetDirty();  // the event needs another frame, even if nothing has moved
    }
}

// With a delay of 1 and steps of 0.4, the third call reaches 1.2 and passes. m_delay is cleared
// before OnDelay, so a delay set by a subscriber survives.
bool AnimationPlayState::TimeoutIsPassed(RealFloat dt) {
    m_delayElapsed += dt;
    if (m_delayElapsed >= m_delay) {
        m_delay = 0;
        Dirty::SetDirty();
        OnDelay();
    }
    return !IsDelayed();
}

void AnimationPlayState::ClearEvents() {
    m_iterationPending = false;
    m_completionPending = false;
}

// Each flag is cleared before its call. A subscriber to OnIteration that calls Stop also cancels a
// waiting completion, through ClearEvents.
void AnimationPlayState::SendEvents() {
    if (std::exchange(m_iterationPending, false)) {
        OnIteration();
    }
    if (std::exchange(m_completionPending, false)) {
        OnCompletion();
    }
}

}
