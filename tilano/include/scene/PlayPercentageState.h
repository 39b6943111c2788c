#pragma once

#include "core/math/RealFloat.h"
#include "scene/PlaybackMode.h"

namespace morvik::tilano {

// Moves a percentage, usually one from 0 to 1, between two ends.
class PlayPercentageState {
public:
    // As an end of the range: wherever the percentage stands.
    static constexpr RealFloat kCurrent = -1;

    // `duration` is the seconds that a way of length 1 takes at speed 1. The range alone decides the sign of the speed.
    void PlayRange(RealFloat duration, RealFloat from, RealFloat to, RealFloat speed, AnimationPlayMode::Enum mode);
    // Also pauses.
    void SetPercentage(RealFloat percentage);
    // Tells whether it was playing.
    bool Pause();
    // Goes on with what was paused, and tells whether there was anything.
    bool Proceed();
    // Leaves nothing to go on with.
    void Stop();

    // Advances by `dt` seconds, and tells whether an end was reached.
    bool BeginNewFrame(RealFloat dt);

    RealFloat GetPercentage() const { return m_percentage; }
    // The ends of the range; a ping-pong swaps them at every turn.
    RealFloat GetFrom() const { return m_from; }
    RealFloat GetTo() const { return m_to; }
    RealFloat GetPlaybackSpeed() const { return m_speed; }
    AnimationPlayMode::Enum GetPlaybackMode() const { return m_mode; }
    bool IsPlaying() const { return m_mode != AnimationPlayMode::Stopped && m_mode != AnimationPlayMode::NotSet; }

private:
    void PassEnd(RealFloat overshoot);

    RealFloat m_percentage = 0;
    RealFloat m_from = 0;
    RealFloat m_to = 0;
    RealFloat m_speed = 1;
    RealFloat m_rate = 0;  // 1 / duration
    AnimationPlayMode::Enum m_mode = AnimationPlayMode::Stopped;
    AnimationPlayMode::Enum m_pausedMode = AnimationPlayMode::Stopped;
};

}
