/*
 * Checks the easing curves at a few known points. Tween is given the time, the start, the change
 * and the duration, while EaseBetween takes a value already inside a range and bends it. The loops
 * walk the Function enum by number from NoEasing to OutInBounce, so they rely on its values having
 * no gaps.
 */
#include "scene/Interpolate.h"

#include <gtest/gtest.h>

namespace morvik::tilano::Interpolate {
namespace {

TEST(Interpolate, everyCurveRunsFromItsStartToItsEnd) {
    for (int number = NoEasing; number <= OutInBounce; ++number) {
        SCOPED_TRACE(number);
        const auto function = static_cast<Function>(number);
        EXPECT_NEAR(Tween(0, 5, 10, 4, function), 5, 1e-4);
        EXPECT_NEAR(Tween(4, 5, 10, 4, function), 15, 1e-4);
        // With no change to make, the start has to come back exactly, so no tolerance is allowed
        // here.
        EXPECT_EQ(Tween(1, 5, 0, 4, function), 5);
    }
}

TEST(Interpolate, eachFamilyHasItsOwnShape) {
    struct Case {
        const char* what;
        Function in;
        float inAtQuarter, inOutAtQuarter, outInAtQuarter;
    };
    for (const auto& [what, in, inAtQuarter, inOutAtQuarter, outInAtQuarter] : std::initializer_list<Case>{
             {"quad", InQuad, 0.0625f, 0.125f, 0.375f},
             {"cubic", InCubic, 0.015625f, 0.0625f, 0.4375f},
             {"quart", InQuart, 0.00390625f, 0.03125f, 0.46875f},
             {"quint", InQuint, 0.00097656f, 0.015625f, 0.484375f},
             {"sine", InSine, 0.07612f, 0.146447f, 0.353553f},
             {"expo", InExpo, 0.005524f, 0.015625f, 0.484375f},
             {"circ", InCirc, 0.031754f, 0.066987f, 0.433013f},
             {"elastic", InElastic, -0.005524f, 0.011969f, 0.488031f},
             {"back", InBack, -0.064137f, -0.099682f, 0.599682f},
             {"bounce", InBounce, 0.027344f, 0.117188f, 0.382813f},
         }) {
        SCOPED_TRACE(what);
        // Depends on the enum listing a family as in, out, in-out, out-in. For quad at a quarter,
        // in gives 0.25 * 0.25 = 0.0625 and in-out gives half of 0.5 * 0.5, which is 0.125.
        const auto at = [&](int variant, float t) { return Tween(t, 0, 1, 4, static_cast<Function>(in + variant)); };
        EXPECT_NEAR(at(0, 1), inAtQuarter, 1e-5);
        EXPECT_NEAR(at(1, 3), 1 - inAtQuarter, 1e-5);
        EXPECT_NEAR(at(2, 1), inOutAtQuarter, 1e-5);
        EXPECT_NEAR(at(2, 3), 1 - inOutAtQuarter, 1e-5);
        EXPECT_NEAR(at(3, 1), outInAtQuarter, 1e-5);
        if (in != InElastic) {  // its second half is no mirror image of its first
            EXPECT_NEAR(at(3, 3), 1 - outInAtQuarter, 1e-5);
        }
    }
}

TEST(Interpolate, aFallingRangeIsEasedLikeARisingOne) {
    for (int number = NoEasing; number <= OutInBounce; ++number) {
        SCOPED_TRACE(number);
        const EasingFunction easing = GetFunction(static_cast<Function>(number));
        for (const float way : {0, 1, 3, 5, 7, 10, 12}) {
            EXPECT_NEAR(10 - EaseBetween(10 - way, 10, -10, easing), EaseBetween(way, 0, 10, easing), 1e-4);
        }
        EXPECT_EQ(EaseBetween(10, 0, 10, easing), 10);
        // A value past the end is passed through uneased. The 12 in the loop above meets the same
        // rule on the falling range, where it becomes -2.
        EXPECT_EQ(EaseBetween(12, 0, 10, easing), 12);
    }
}

TEST(Interpolate, anUnknownNumberIsLinear) {
    EXPECT_EQ(Tween(5, 0, 10, 10, static_cast<Function>(41)), 5);
    EXPECT_EQ(Tween(5, 0, 10, 10, static_cast<Function>(-1)), 5);
}

}
}
