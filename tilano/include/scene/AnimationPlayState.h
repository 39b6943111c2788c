#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/memory/Referenced.h"
#include "scene/Interpolate.h"
#include "scene/PlayPercentageState.h"

namespace morvik::tilano {

// An eased percentage that plays after a delay. However many nodes share and update it, it advances once in each
// frame that Statistics counts. Render thread, or under the host lock.
class AnimationPlayState : public Referenced {
public:
    // An end was reached, and playing goes on or has stopped. Both come with the next frame's update.
    event<void()> OnIteration;
    event<void()> OnCompletion;
    // The delay is over.
    event<void()> OnDelay;

    // As in PlayPercentageState, but eased between `from` and `to`. So a play that begins where the state stands goes
    // on from there, whatever the easing before. `delay` is in seconds, and a null easing is linear.
    // These three drop the events that are still to come, and the delay before. But to set the percentage that is shown
    // is to pause.
    void PlayRange(RealFloat duration, RealFloat from, RealFloat to, RealFloat speed, AnimationPlayMode::Enum mode,
                   Interpolate::EasingFunction easing = nullptr, RealFloat delay = 0);
    void SetPercentage(RealFloat percentage);
    void Stop();

    // Keeps all of the play, with what is left of its delay, for Proceed. Each tells whether it has changed anything.
    bool Pause() { return m_state.Pause(); }
    bool Proceed();

    // Tells whether the percentage has ever changed.
    bool Update(RealFloat dt, RealFloat time);

    // What is shown.
    RealFloat GetPercentage() const;
    RealFloat GetPlaybackSpeed() const { return m_state.GetPlaybackSpeed(); }
    AnimationPlayMode::Enum GetPlaybackMode() const { return m_state.GetPlaybackMode(); }
    bool IsPlaying() const { return m_state.IsPlaying(); }
    bool IsDelayed() const { return m_delay > 0; }

    void ClearEvents();
    void SendEvents();

private:
    static constexpr int64_t kNever = -1;

    void SetDelay(RealFloat delay);
    void Advance(RealFloat dt);
    bool TimeoutIsPassed(RealFloat dt);

    PlayPercentageState m_state;  // without easing
    Interpolate::EasingFunction m_easing = Interpolate::Linear;
    RealFloat m_easedFrom = 0;
    RealFloat m_easedLength = 0;
    int64_t m_lastFrame = kNever;
    RealFloat m_lastPercentage = 0;
    bool m_changed = false;
    bool m_iterationPending = false;
    bool m_completionPending = false;

    RealFloat m_delay = 0;
    RealFloat m_delayElapsed = 0;
};

}
