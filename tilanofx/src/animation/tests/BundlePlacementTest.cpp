/*
 * Checks the arithmetic by which a placement turns what is asked of a bundle into what one member
 * does. Both tests are tables: a row holds a placement and the length of a member, and a loop
 * sends it through RequestFor or PositionAt. The bundle is equally long in both, so the seconds of
 * a row are enough to work out its numbers.
 */
#include "animation/BundlePlacement.h"

#include <gtest/gtest.h>

namespace morvik::fx {
namespace {

using enum tilano::AnimationPlayMode::Enum;
using enum FxAnimationBundleAddMode::Enum;

constexpr RealFloat kBundleSeconds = 4;

TEST(BundlePlacement, turnsTheRequestOfTheBundleIntoThatOfAMember) {
    struct Case {
        const char* what;
        BundlePlacement placement;
        RealFloat seconds;
        AnimationRequest asked, played;
    };
    // A start becomes seconds of the bundle, then a share of the member: 0.25 of 4 s is 1 s, half
    // of a member of 2 s. A ping-pong at 0.3 is at 1.2 s, so a member of 1 s is 0.2 into its way
    // back: it starts at 0.8, heads for 0 and has its speed negated. Stretched, 2 s fill 4 s at
    // speed 0.5.
    const Case cases[] = {
        {"a short one ends early", {}, 2, {0, 1}, {0, 1}},
        {"and is further on", {}, 2, {0.25f, 1}, {0.5f, 1}},
        {"or over already", {}, 2, {0.75f, 1}, {1, 1}},
        {"backwards", {}, 2, {1, 0.25f}, {1, 0.5f}},
        {"backwards, but not as far as it", {}, 2, {1, 0.75f}, {1, 1}},
        {"a part only sets the pace", {KeepDuration, 0.5f, 1}, 4, {0.25f, 1}, {0.5f, 1}},
        {"one without duration", {}, 0, {0, 1}, {0, 1}},
        {"a loop", {}, 1, {0.3f, 0.5f, 1, Loop}, {0.2f, 1, 1, Loop}},
        {"a loop without duration", {}, 0, {0.3f, 1, 1, Loop}, {1, 1, 1, Loop}},
        {"a ping-pong on its way out", {}, 1, {0.5f, 1, 2, PingPong}, {0, 1, 2, PingPong}},
        {"a ping-pong on its way back", {}, 1, {0.3f, 1, 2, PingPong}, {0.8f, 0, -2, PingPong}},
        {"its own mode", {.playMode = PingPong}, 1, {0.3f, 1, 1, NotSet}, {0.2f, 1, 1, PingPong}},
        {"its own delay", {.delay = 3}, 4, {.delay = 9}, {.delay = 3}},
        {"stretched", {Stretch, 0.2f, 0.6f}, 2, {0.5f, 1}, {0.4f, 0.6f, 0.5f}},
        {"stretched, with its ends swapped", {Stretch, 0.6f, 0.2f}, 2, {0.5f, 1}, {0.4f, 0.6f, 0.5f}},
    };
    for (const auto& [what, placement, seconds, asked, played] : cases) {
        SCOPED_TRACE(what);
        const AnimationRequest request = placement.RequestFor(asked, {seconds, kBundleSeconds}).value();
        EXPECT_NEAR(request.start, played.start, 1e-6);
        EXPECT_NEAR(request.end, played.end, 1e-6);
        EXPECT_EQ(request.speed, played.speed);
        EXPECT_EQ(request.mode, played.mode);
        EXPECT_EQ(request.delay, played.delay);
    }
    // Two lengths of zero give no ratio to stretch by, and the speed stays 1.
    EXPECT_EQ(BundlePlacement{Stretch}.RequestFor({}, {0, 0})->speed, 1);
    EXPECT_FALSE(BundlePlacement{None}.RequestFor({}, {1, kBundleSeconds}));
}

TEST(BundlePlacement, findsWhereAMemberStands) {
    struct Case {
        const char* what;
        BundlePlacement placement;
        RealFloat seconds;
        tilano::AnimationPlayMode::Enum mode;
        RealFloat percentage, position;
    };
    // A pass that has just ended counts as its end: 0.5 of 4 s is one whole pass of 2 s and gives
    // 1, while 0 gives 0. The ends of a part may be swapped: 1 s is half of the 2 s that 0.4 to
    // 0.8 of a 5 s member take, hence 0.6.
    const Case cases[] = {
        {"the longest", {}, 4, NotSet, 0.75f, 0.75f},
        {"past its end", {}, 2, NotSet, 0.75f, 1},
        {"in its second pass", {}, 2, Loop, 0.875f, 0.75f},
        {"between two passes", {}, 2, Loop, 0.5f, 1},
        {"before the first", {}, 2, Loop, 0, 0},
        {"on its own way back", {.playMode = PingPong}, 2, NotSet, 0.875f, 0.25f},
        {"within its part", {KeepDuration, 0.8f, 0.4f}, 5, Once, 0.25f, 0.6f},
        {"stretched", {Stretch, 0.2f, 0.6f}, 1, Once, 0.5f, 0.4f},
    };
    for (const auto& [what, placement, seconds, mode, percentage, position] : cases) {
        SCOPED_TRACE(what);
        EXPECT_NEAR(placement.PositionAt(percentage, mode, {seconds, kBundleSeconds}).value(), position, 1e-6);
    }
    EXPECT_FALSE(BundlePlacement{None}.PositionAt(0, Once, {1, kBundleSeconds}));
}

}
}
