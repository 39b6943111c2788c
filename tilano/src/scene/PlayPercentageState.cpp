/*
 * Plays a percentage from one value to another, once, looping or back and forth. PlayRange sets
 * the range and signed speed, BeginNewFrame advances by elapsed time, and PassEnd decides what
 * happens beyond the end. Pausing puts the mode aside for Proceed to restore, while stopping
 * discards it.
 */
#include "scene/PlayPercentageState.h"

#include "scene/PlaybackRange.h"

#include <cmath>
#include <utility>

namespace morvik::tilano {

void PlayPercentageState::PlayRange(RealFloat duration, RealFloat from, RealFloat to, RealFloat speed,
                                    AnimationPlayMode::Enum mode) {
    // The current percentage must be read here, before it is overwritten with the start below.
    m_from = from == kCurrent ? m_percentage : from;
    m_to = to == kCurrent ? m_percentage : to;
    // Direction comes from the range alone: 1 to 0 at speed 2 gives -2, whatever sign was passed.
    m_speed = m_from > m_to ? -std::abs(speed) : std::abs(speed);
    m_rate = 1 / duration;
    m_percentage = m_from;
    m_mode = mode;
    m_pausedMode = AnimationPlayMode::Stopped;
}

void PlayPercentageState::SetPercentage(RealFloat percentage) {
    Pause();
    m_percentage = percentage;
}

bool PlayPercentageState::Pause() {
    const bool wasPlaying = IsPlaying();
    // A second pause keeps the mode saved by the first.
    m_pausedMode = wasPlaying ? m_mode : m_pausedMode;
    m_mode = AnimationPlayMode::Stopped;
    return wasPlaying;
}

bool PlayPercentageState::Proceed() {
    if (m_pausedMode == AnimationPlayMode::Stopped) {
        return false;
    }
    m_mode = std::exchange(m_pausedMode, AnimationPlayMode::Stopped);
    return true;
}

void PlayPercentageState::Stop() {
    m_mode = AnimationPlayMode::Stopped;
    m_pausedMode = AnimationPlayMode::Stopped;
}

bool PlayPercentageState::BeginNewFrame(RealFloat dt) {
    if (!IsPlaying()) {
        return false;
    }
    m_percentage += m_speed * m_rate * dt;
    // Positive once past the end in either direction. A zero duration makes the rate infinite, and
    // the result then goes to PassEnd as well.
    const RealFloat overshoot = m_speed > 0 ? m_percentage - m_to : m_to - m_percentage;
    if (overshoot < 0 && std::isfinite(overshoot)) {
        return false;
    }
    PassEnd(overshoot);
    return true;
}

void PlayPercentageState::PassEnd(RealFloat overshoot) {
    const RealFloat range = std::abs(m_to - m_from);
    if (m_mode == AnimationPlayMode::Once) {
        Stop();
        m_percentage = m_to;
    } else if (range == 0 || !std::isfinite(overshoot)) {  // no way to go, or no time to go it in
        m_percentage = m_to;
    } else if (m_mode == AnimationPlayMode::Loop) {
        // From 0 to 1, reaching 1.3 leaves 0.3 over and continues at 0.3.
        const RealFloat way = std::fmod(overshoot, range);
        m_percentage = m_speed > 0 ? m_from + way : m_from - way;
    } else if (m_mode == AnimationPlayMode::PingPong) {
        const PlaybackStep step = Bounce(m_from, m_to, overshoot);
        m_percentage = step.position;
        if (step.reverses) {
            // The way back runs from the old end to the old start, so range and speed turn
            // together.
            std::swap(m_from, m_to);
            m_speed = -m_speed;
        }
    }
}

}
