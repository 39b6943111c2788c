#pragma once

#include "animation/AnimationRequest.h"

#include <optional>

namespace morvik::fx {

// How the time of a bundle becomes that of a member. Java passes these numbers.
struct FxAnimationBundleAddMode {
    enum Enum : int32_t {
        None = -1,         // it counts as a member, but is neither played nor positioned
        KeepDuration = 0,  // it runs at its own pace
        Stretch = 1,       // it is spread over the whole bundle
    };
};

// The place of one member in a bundle, and the arithmetic that turns what the bundle is asked into what the member is.
// A plain value.
struct BundlePlacement {
    using Mode = tilano::AnimationPlayMode::Enum;

    // In seconds.
    struct Durations {
        RealFloat member = 0;
        RealFloat bundle = 0;
    };

    struct LoopedPosition {
        int loops = 0;  // the passes that the member has behind it
        RealFloat position = 0;
        bool reversed = false;
    };

    FxAnimationBundleAddMode::Enum addMode = FxAnimationBundleAddMode::KeepDuration;
    // The part of the member that is used, in either order.
    RealFloat start = 0;
    RealFloat end = 1;
    RealFloat delay = 0;                              // in seconds, in the place of the bundle's
    Mode playMode = tilano::AnimationPlayMode::Once;  // for a bundle that is played without a mode

    // What the member plays for the bundle's request, and where it stands at the bundle's percentage. Both are nothing
    // for the add mode None.
    std::optional<AnimationRequest> RequestFor(const AnimationRequest& request, Durations durations) const;
    std::optional<RealFloat> PositionAt(RealFloat percentage, Mode bundleMode, Durations durations) const;

    // The seconds that the used part takes.
    RealFloat GetNormalizedDuration(Durations durations) const;
    RealFloat GetStretchNormalizedPosition(RealFloat percentage) const;
    // Where a member that repeats at its own pace is by then.
    LoopedPosition GetLoopedPosition(RealFloat percentage, Mode mode, Durations durations) const;
};

}
