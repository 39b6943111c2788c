#pragma once

#include "core/math/RealFloat.h"
#include "scene/PlaybackMode.h"

#include <optional>

// What happens at the ends of a range that is being played. Pure functions.
namespace morvik::tilano {

// Where playing goes on from.
struct PlaybackStep {
    RealFloat position = 0;
    bool reverses = false;
    bool stops = false;

    bool operator==(const PlaybackStep&) const = default;
};

// Ping-pong on the way from `start` to `end`, which differ, when `end` was passed by `overshoot`, however large.
PlaybackStep Bounce(RealFloat start, RealFloat end, RealFloat overshoot);

// For a timeline that has come to `frame` in the range between a and b. Nothing while it is on its way, and for
// a mode that is none of the three. An empty range stops in every mode.
std::optional<PlaybackStep> StepAtEnd(PlaybackMode::Enum mode, RealFloat a, RealFloat b, RealFloat frame,
                                      RealFloat speed);

}
