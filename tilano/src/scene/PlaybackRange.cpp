/*
 * Works out where playback lands after passing an end of its range, and whether it stops or turns
 * round. The functions keep no state; callers apply the returned step.
 */
#include "scene/PlaybackRange.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace morvik::tilano {

namespace {

// A frame this close to the end has reached it.
constexpr RealFloat kEndTolerance = 1e-4f;

}

// The range must not be zero, which callers rule out first. From 0 to 10, an overshoot of 3 lands
// on 7 going back. One of 13 has also bounced off the start and lands on 3 in the original
// direction.
PlaybackStep Bounce(RealFloat start, RealFloat end, RealFloat overshoot) {
    if (!std::isfinite(overshoot)) {
        return {.position = end, .reverses = true};
    }
    const RealFloat range = std::abs(end - start);
    const RealFloat direction = end > start ? 1 : -1;
    const RealFloat way = std::fmod(overshoot, 2 * range);  // what is left after whole round trips
    if (way < range) {
        return {.position = end - direction * way, .reverses = true};
    }
    return {.position = start + direction * (way - range)};
}

// No value means the frame is still inside the range and needs no correction.
std::optional<PlaybackStep> StepAtEnd(PlaybackMode::Enum mode, RealFloat a, RealFloat b, RealFloat frame,
                                      RealFloat speed) {
    const auto [low, high] = std::minmax(a, b);
    const RealFloat range = high - low;
    if (range < std::numeric_limits<RealFloat>::epsilon()) {
        return PlaybackStep{.position = low, .stops = true};
    }

    const bool forwards = speed > 0;
    const RealFloat start = forwards ? low : high;
    const RealFloat end = forwards ? high : low;
    const RealFloat overshoot = forwards ? frame - high : low - frame;
    const bool inside = low <= frame && frame <= high;
    if (inside && overshoot < -kEndTolerance) {
        return std::nullopt;
    }

    switch (mode) {
        case PlaybackMode::Once:
            return PlaybackStep{.position = end, .stops = true};
        case PlaybackMode::Loop:
            // The remainder keeps its sign, so both directions work: in 10 to 20, frame 23
            // forwards gives 13 and frame 7 backwards gives 17.
            return PlaybackStep{.position = std::isfinite(frame) ? start + std::fmod(frame - start, range) : start};
        case PlaybackMode::PingPong:
            if (!inside && overshoot < 0) {  // it has not got to the range yet
                return PlaybackStep{.position = start};
            }
            // A frame within the tolerance can be just short of the end, so its negative overshoot
            // is raised to zero.
            return Bounce(start, end, std::max(overshoot, 0.0f));
    }
    return std::nullopt;
}

}
