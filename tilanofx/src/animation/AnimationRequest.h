#pragma once

#include "core/math/RealFloat.h"
#include "scene/Interpolate.h"
#include "scene/PlaybackMode.h"

namespace morvik::fx {

// What an animation is asked to play. Positions run from 0 at its beginning to 1 at its end.
struct AnimationRequest {
    // As a start or an end: wherever the animation stands when the request runs.
    static constexpr RealFloat kCurrentPercentage = -1;

    RealFloat start = 0;
    RealFloat end = 1;
    RealFloat speed = 1;
    tilano::AnimationPlayMode::Enum mode = tilano::AnimationPlayMode::Once;
    tilano::Interpolate::Function function = tilano::Interpolate::NoEasing;
    RealFloat delay = 0;  // in seconds

    // As it runs on an animation that stands at that percentage.
    AnimationRequest StartedAt(RealFloat current) const {
        AnimationRequest request = *this;
        request.start = start == kCurrentPercentage ? current : start;
        request.end = end == kCurrentPercentage ? current : end;
        return request;
    }
};

}
