/*
 * Turns a bundle's request or percentage into that of one member, by arithmetic on the placement
 * and two durations alone. A stretched member has the bundle's positions mapped onto its used part
 * and its speed scaled; one that keeps its duration is placed by how many of its own passes fit
 * into the time. RequestFor calculates with start and end as they are, so the caller must have
 * resolved the current percentage before.
 */
#include "animation/BundlePlacement.h"

#include "core/math/SaturatingCast.h"

#include <algorithm>
#include <cmath>

namespace morvik::fx {

using tilano::AnimationPlayMode;

namespace {

// What takes no time is left at the pace it has.
RealFloat FactorOf(RealFloat seconds, RealFloat per) {
    return per > 0 ? seconds / per : 1;
}

AnimationPlayMode::Enum ModeOr(AnimationPlayMode::Enum mode, AnimationPlayMode::Enum fallback) {
    return mode == AnimationPlayMode::NotSet ? fallback : mode;
}

}

std::optional<AnimationRequest> BundlePlacement::RequestFor(const AnimationRequest& request,
                                                            Durations durations) const {
    if (addMode == FxAnimationBundleAddMode::None) {
        return std::nullopt;
    }
    AnimationRequest play = request;
    play.mode = ModeOr(request.mode, playMode);
    play.delay = delay;

    if (addMode == FxAnimationBundleAddMode::Stretch) {
        play.start = GetStretchNormalizedPosition(request.start);
        play.end = GetStretchNormalizedPosition(request.end);
        // A member of 2 seconds in a bundle of 4 plays at half the speed.
        play.speed = request.speed * FactorOf(durations.member, durations.bundle);
    } else if (play.mode == AnimationPlayMode::Once) {
        // A member of 2 seconds in a bundle of 4 has a pace of 2: a request from 0.25 to 1 becomes
        // 0.5 to 2, and the end is cut to 1.
        const RealFloat pace = FactorOf(durations.bundle, GetNormalizedDuration(durations));
        const RealFloat from = pace * request.start;
        const RealFloat to = pace * request.end;
        play.start = std::min(from, 1.0f);
        play.end = from <= to ? std::min(to, 1.0f) : std::clamp(to, 0.0f, 1.0f);
    } else {
        // The member sets off inside the pass that it would be in by then. On a way back it heads
        // for 0 at negative speed. The request's end is not read.
        const LoopedPosition looped = GetLoopedPosition(request.start, request.mode, durations);
        play.start = looped.position;
        play.end = looped.reversed ? 0 : 1;
        play.speed = looped.reversed ? -request.speed : request.speed;
    }
    return play;
}

std::optional<RealFloat> BundlePlacement::PositionAt(RealFloat percentage, Mode bundleMode, Durations durations) const {
    if (addMode == FxAnimationBundleAddMode::None) {
        return std::nullopt;
    }
    if (addMode == FxAnimationBundleAddMode::Stretch) {
        return GetStretchNormalizedPosition(percentage);
    }
    const Mode mode = ModeOr(bundleMode, playMode);
    const bool repeats = mode == AnimationPlayMode::Loop || mode == AnimationPlayMode::PingPong;
    const LoopedPosition looped = GetLoopedPosition(percentage, mode, durations);
    // Without repeats, a member that has a whole pass behind it stands at 1.
    return !repeats && looped.loops > 0 ? 1 : looped.position;
}

RealFloat BundlePlacement::GetNormalizedDuration(Durations durations) const {
    return std::abs(end - start) * durations.member;
}

// Measured from the lower bound, so a part from 0.75 to 0.25 puts 0 at 0.25 and 1 at 0.75.
RealFloat BundlePlacement::GetStretchNormalizedPosition(RealFloat percentage) const {
    return std::min(start, end) + std::abs(end - start) * percentage;
}

BundlePlacement::LoopedPosition BundlePlacement::GetLoopedPosition(RealFloat percentage, Mode mode,
                                                                   Durations durations) const {
    const RealFloat secondsPerPass = GetNormalizedDuration(durations);
    // There is nothing to divide by, and the member counts as being at its end.
    if (secondsPerPass == 0) {
        return {.position = 1};
    }
    // With a pass of 2 seconds in a bundle of 5, the percentage 0.7 is 1.75 passes: one is
    // complete and the share is 0.75. PingPong runs odd passes backwards, which makes it 0.25.
    const RealFloat passes = durations.bundle * percentage / secondsPerPass;
    const int loops = SaturatingCast<int>(passes);
    const bool reversed = mode == AnimationPlayMode::PingPong && loops % 2 == 1;

    RealFloat share = passes - std::trunc(passes);
    if (reversed) {
        share = 1 - share;
    } else if (mode == AnimationPlayMode::Loop && loops > 0 && share == 0) {
        share = 1;  // the end of one pass rather than the beginning of the next
    }
    return {loops, GetStretchNormalizedPosition(share), reversed};
}

}
