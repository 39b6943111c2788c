/*
 * Computes eased values from the elapsed time t, the start b, the total change c and the duration
 * d, which must not be zero. In curves start gently, Out curves end gently, and the InOut and
 * OutIn variants join two half-size curves at b + c / 2. GetFunction picks a curve by its enum
 * value for Tween, while EaseBetween applies one to a position within a range. The quaternion
 * Tween blends rotations separately.
 */
#include "scene/Interpolate.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace morvik::tilano::Interpolate {

namespace {

// Content was authored against these rounded constants.
constexpr float kHalfPi = 1.570795f;
constexpr float kPi = 3.14159f;
constexpr float kTwoPi = 6.28318f;

// How far the Back family swings past its ends; the halved variants swing further to look the same.
constexpr float kBackSwing = 1.70158f;
constexpr float kHalvedBackSwing = 2.5949094f;

// The period of the Elastic family, as a part of the duration.
constexpr float kElasticPeriod = 0.3f;
constexpr float kHalvedElasticPeriod = 0.45f;

// Evaluated in double precision, so that every C library rounds to the same float.
float Sin(float x) {
    return static_cast<float>(std::sin(double{x}));
}
float Cos(float x) {
    return static_cast<float>(std::cos(double{x}));
}
float Exp2(float x) {
    return static_cast<float>(std::exp2(double{x}));
}

float Square(float x) {
    return x * x;
}
float Cube(float x) {
    return x * x * x;
}
float Fourth(float x) {
    return x * x * x * x;
}
float Fifth(float x) {
    return x * x * x * x * x;
}
// The height of the unit circle above x. Beyond -1 to 1 the root is NaN, so the Circ family needs
// t between 0 and d.
float Arc(float x) {
    return std::sqrt(1 - x * x);
}

// The time counted in halves of the duration: the InOut and OutIn variants change their curve at 1.
float Halves(float t, float d) {
    return t / (d / 2);
}

// Runs from 0 to 1 but is negative while x is below swing / (swing + 1); with kBackSwing it dips
// to about -0.1 near x = 0.42.
float SwingIn(float x, float swing) {
    return x * x * ((swing + 1) * x - swing);
}
// SwingIn turned about the origin, for x from -1 to 0. Callers add an offset to bring the result
// into their range.
float SwingOut(float x, float swing) {
    return x * x * ((swing + 1) * x + swing);
}

// The duration cancels out, leaving minus the cosine of x / periodShare full turns. It is -1 at x
// = 0, which makes EaseOutElastic start at b and EaseInElastic arrive at b + c.
float Oscillation(float x, float d, float periodShare) {
    const float period = periodShare * d;
    return Sin((x * d - period / 4) * kTwoPi / period);
}

}

// Also stands for "no easing": EaseBetween compares against this function and then returns the
// position unchanged.
float Linear(float t, float b, float c, float d) {
    return b + c * t / d;
}

float EaseInQuad(float t, float b, float c, float d) {
    return b + c * Square(t / d);
}

float EaseOutQuad(float t, float b, float c, float d) {
    const float x = t / d;
    return b - c * x * (x - 2);
}

float EaseInOutQuad(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    // Both branches give b + c / 2 at a = 1. At a = 0.5 an eighth of c is covered, at a = 1.5
    // seven eighths.
    return a < 1 ? b + c / 2 * Square(a) : b - c / 2 * ((a - 1) * (a - 3) - 1);
}

float EaseOutInQuad(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    // A square loses the sign of a - 1, so the halves need opposite signs to keep rising through
    // the middle.
    return b + c / 2 * (a < 1 ? 1 - Square(a - 1) : 1 + Square(a - 1));
}

float EaseInCubic(float t, float b, float c, float d) {
    return b + c * Cube(t / d);
}

float EaseOutCubic(float t, float b, float c, float d) {
    return b + c * (Cube(t / d - 1) + 1);
}

float EaseInOutCubic(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? Cube(a) : Cube(a - 2) + 2);
}

float EaseOutInCubic(float t, float b, float c, float d) {
    // The odd power keeps the sign of a - 1, so one formula covers both halves without a branch.
    return b + c / 2 * (Cube(Halves(t, d) - 1) + 1);
}

float EaseInQuart(float t, float b, float c, float d) {
    return b + c * Fourth(t / d);
}

float EaseOutQuart(float t, float b, float c, float d) {
    return b - c * (Fourth(t / d - 1) - 1);
}

float EaseInOutQuart(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? Fourth(a) : 2 - Fourth(a - 2));
}

float EaseOutInQuart(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? 1 - Fourth(a - 1) : 1 + Fourth(a - 1));
}

float EaseInQuint(float t, float b, float c, float d) {
    return b + c * Fifth(t / d);
}

float EaseOutQuint(float t, float b, float c, float d) {
    return b + c * (Fifth(t / d - 1) + 1);
}

float EaseInOutQuint(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? Fifth(a) : Fifth(a - 2) + 2);
}

float EaseOutInQuint(float t, float b, float c, float d) {
    return b + c / 2 * (Fifth(Halves(t, d) - 1) + 1);
}

float EaseInSine(float t, float b, float c, float d) {
    return b + c - c * Cos(t / d * kHalfPi);
}

float EaseOutSine(float t, float b, float c, float d) {
    return b + c * Sin(t / d * kHalfPi);
}

float EaseInOutSine(float t, float b, float c, float d) {
    // The cosine falls from 1 to -1 over the duration, which already gives a slow start and a slow
    // end.
    return b - c / 2 * (Cos(kPi * t / d) - 1);
}

float EaseOutInSine(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? Sin(a * kPi * 0.5f) : 2 - Cos((a - 1) * kPi * 0.5f));
}

float EaseInExpo(float t, float b, float c, float d) {
    // The power never reaches zero: at t = 0 it would still add 1/1024 of c, so the start is
    // returned as it is.
    return t == 0 ? b : b + c * Exp2(10 * (t / d - 1));
}

float EaseOutExpo(float t, float b, float c, float d) {
    return t == d ? b + c : b + c * (1 - Exp2(-10 * (t / d)));
}

float EaseInOutExpo(float t, float b, float c, float d) {
    if (t == 0 || t == d) {
        return t == 0 ? b : b + c;
    }
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? Exp2(10 * (a - 1)) : 2 - Exp2(-10 * (a - 1)));
}

float EaseOutInExpo(float t, float b, float c, float d) {
    if (t == 0 || t == d) {
        return t == 0 ? b : b + c;
    }
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? 1 - Exp2(-10 * a) : Exp2(10 * (a - 2)) + 1);
}

float EaseInCirc(float t, float b, float c, float d) {
    return b - c * (Arc(t / d) - 1);
}

float EaseOutCirc(float t, float b, float c, float d) {
    return b + c * Arc(t / d - 1);
}

float EaseInOutCirc(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? 1 - Arc(a) : Arc(a - 2) + 1);
}

float EaseOutInCirc(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? Arc(a - 1) : 2 - Arc(a - 1));
}

float EaseInElastic(float t, float b, float c, float d) {
    const float x = t / d;
    if (t == 0 || x == 1) {
        return t == 0 ? b : b + c;
    }
    // The wave grows towards the end, where the power is 1 and the oscillation -1, giving b + c.
    return b - c * Exp2(10 * (x - 1)) * Oscillation(x - 1, d, kElasticPeriod);
}

float EaseOutElastic(float t, float b, float c, float d) {
    const float x = t / d;
    if (t == 0 || x == 1) {
        return t == 0 ? b : b + c;
    }
    return b + c + c * Exp2(-10 * x) * Oscillation(x, d, kElasticPeriod);
}

float EaseInOutElastic(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    if (t == 0 || a == 2) {
        return t == 0 ? b : b + c;
    }
    // Is -1 at a = 1, where both branches therefore meet at b + c / 2.
    const float wave = Oscillation(a - 1, d, kHalvedElasticPeriod);
    return a < 1 ? b - c / 2 * Exp2(10 * (a - 1)) * wave : b + c + c / 2 * Exp2(-10 * (a - 1)) * wave;
}

float EaseOutInElastic(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    if (t == 0 || a == 2) {
        return t == 0 ? b : b + c;
    }
    // Falls from 1 to 1/1024 at the middle and climbs back to 1, so the swings die down around b +
    // c / 2.
    const float damping = Exp2(a < 1 ? -10 * a : 10 * (a - 2));
    return b + c / 2 + c / 2 * damping * Oscillation(a, d, kHalvedElasticPeriod);
}

float EaseInBack(float t, float b, float c, float d) {
    return b + c * SwingIn(t / d, kBackSwing);
}

float EaseOutBack(float t, float b, float c, float d) {
    return b + c * (SwingOut(t / d - 1, kBackSwing) + 1);
}

float EaseInOutBack(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (a < 1 ? SwingIn(a, kHalvedBackSwing) : SwingOut(a - 2, kHalvedBackSwing) + 2);
}

float EaseOutInBack(float t, float b, float c, float d) {
    const float a = Halves(t, d);
    return b + c / 2 * (1 + (a < 1 ? SwingOut(a - 1, kHalvedBackSwing) : SwingIn(a - 1, kHalvedBackSwing)));
}

float EaseInBounce(float t, float b, float c, float d) {
    // EaseOutBounce run backwards and upside down; at t = 0 it yields the full c, which leaves b.
    return b + c - EaseOutBounce(d - t, 0, c, d);
}

float EaseOutBounce(float t, float b, float c, float d) {
    // The fall, then three ever smaller hops: each is a parabola that turns at `apex`, where it has the value `level`.
    constexpr float kSpan = 2.75f;
    const float x = t / d;
    const auto hop = [&](float apex, float level) {
        return b + c * (kSpan * kSpan * Square(x - apex / kSpan) + level);
    };
    // Neighbouring hops must meet at the value 1: at x = 1 / 2.75 the fall gives 1, and the next
    // hop gives 0.25 + 0.75. A border, apex or level cannot be changed alone.
    if (x < 1 / kSpan) {
        return hop(0, 0);
    }
    if (x < 2 / kSpan) {
        return hop(1.5f, 0.75f);
    }
    return x < 2.5f / kSpan ? hop(2.25f, 0.9375f) : hop(2.625f, 0.984375f);
}

float EaseInOutBounce(float t, float b, float c, float d) {
    // Each half plays a whole bounce at double speed from 0 and halves the result; t = 3d / 4 asks
    // EaseOutBounce for d / 2.
    return Halves(t, d) < 1 ? b + EaseInBounce(2 * t, 0, c, d) / 2 : b + c / 2 + EaseOutBounce(2 * t - d, 0, c, d) / 2;
}

float EaseOutInBounce(float t, float b, float c, float d) {
    return Halves(t, d) < 1 ? b + EaseOutBounce(2 * t, 0, c, d) / 2 : b + c / 2 + EaseInBounce(2 * t - d, 0, c, d) / 2;
}

// The table follows the order of the Function enum. The assertion checks only the count, so a
// swapped pair would go unnoticed. Values out of range fall back to Linear.
EasingFunction GetFunction(Function function) {
    // clang-format off
    static constexpr EasingFunction kFunctions[] = {
        Linear,
        EaseInQuad,    EaseOutQuad,    EaseInOutQuad,    EaseOutInQuad,
        EaseInCubic,   EaseOutCubic,   EaseInOutCubic,   EaseOutInCubic,
        EaseInQuart,   EaseOutQuart,   EaseInOutQuart,   EaseOutInQuart,
        EaseInQuint,   EaseOutQuint,   EaseInOutQuint,   EaseOutInQuint,
        EaseInSine,    EaseOutSine,    EaseInOutSine,    EaseOutInSine,
        EaseInExpo,    EaseOutExpo,    EaseInOutExpo,    EaseOutInExpo,
        EaseInCirc,    EaseOutCirc,    EaseInOutCirc,    EaseOutInCirc,
        EaseInElastic, EaseOutElastic, EaseInOutElastic, EaseOutInElastic,
        EaseInBack,    EaseOutBack,    EaseInOutBack,    EaseOutInBack,
        EaseInBounce,  EaseOutBounce,  EaseInOutBounce,  EaseOutInBounce,
    };
    // clang-format on
    static_assert(std::size(kFunctions) == FunctionCount);
    return function >= NoEasing && function < FunctionCount ? kFunctions[function] : Linear;
}

float Tween(float t, float b, float c, float d, Function function) {
    return GetFunction(function)(t, b, c, d);
}

float EaseBetween(float position, float start, float length, EasingFunction easing) {
    const float end = start + length;
    const bool isInside = std::min(start, end) < position && position < std::max(start, end);
    return isInside && easing != Linear ? easing(position - start, start, length, length) : position;
}

}

namespace morvik::tilano {

template <>
Quaternion Tween(float t, float d, const Quaternion& a, const Quaternion& b) {
    // Keeps the two at most a right angle apart as vectors, so for unit inputs and t within 0 to d
    // the straight line between them stays clear of zero and can be normalized.
    const Quaternion nearer = a.DotProduct(b) < 0 ? b * -1 : b;
    Quaternion between = a + (nearer - a) * (t / d);
    between.Normalize();
    return between;
}

}
