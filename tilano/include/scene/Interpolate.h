#pragma once

#include "scene/Blend.h"

#include <cstdint>

// The easing curves. Each gives the value at time t of a curve that starts at b and has changed by c at time d.
namespace morvik::tilano::Interpolate {

// The numbers are stored in files and passed by Java; any other number means NoEasing, the straight line.
enum Function : int32_t {
    // clang-format off
    NoEasing = 0,
    InQuad, OutQuad, InOutQuad, OutInQuad,
    InCubic, OutCubic, InOutCubic, OutInCubic,
    InQuart, OutQuart, InOutQuart, OutInQuart,
    InQuint, OutQuint, InOutQuint, OutInQuint,
    InSine, OutSine, InOutSine, OutInSine,
    InExpo, OutExpo, InOutExpo, OutInExpo,
    InCirc, OutCirc, InOutCirc, OutInCirc,
    InElastic, OutElastic, InOutElastic, OutInElastic,
    InBack, OutBack, InOutBack, OutInBack,
    InBounce, OutBounce, InOutBounce, OutInBounce,
    // clang-format on
    FunctionCount
};

using EasingFunction = float (*)(float t, float b, float c, float d);

EasingFunction GetFunction(Function function);
float Tween(float t, float b, float c, float d, Function function);

// Has what moves from `start` to `start + length`, which may lie before it, follow the curve between the two. The ends
// and what lies outside stay exactly where they are.
float EaseBetween(float position, float start, float length, EasingFunction easing);

float Linear(float t, float b, float c, float d);

float EaseInQuad(float t, float b, float c, float d);
float EaseOutQuad(float t, float b, float c, float d);
float EaseInOutQuad(float t, float b, float c, float d);
float EaseOutInQuad(float t, float b, float c, float d);

float EaseInCubic(float t, float b, float c, float d);
float EaseOutCubic(float t, float b, float c, float d);
float EaseInOutCubic(float t, float b, float c, float d);
float EaseOutInCubic(float t, float b, float c, float d);

float EaseInQuart(float t, float b, float c, float d);
float EaseOutQuart(float t, float b, float c, float d);
float EaseInOutQuart(float t, float b, float c, float d);
float EaseOutInQuart(float t, float b, float c, float d);

float EaseInQuint(float t, float b, float c, float d);
float EaseOutQuint(float t, float b, float c, float d);
float EaseInOutQuint(float t, float b, float c, float d);
float EaseOutInQuint(float t, float b, float c, float d);

float EaseInSine(float t, float b, float c, float d);
float EaseOutSine(float t, float b, float c, float d);
float EaseInOutSine(float t, float b, float c, float d);
float EaseOutInSine(float t, float b, float c, float d);

float EaseInExpo(float t, float b, float c, float d);
float EaseOutExpo(float t, float b, float c, float d);
float EaseInOutExpo(float t, float b, float c, float d);
float EaseOutInExpo(float t, float b, float c, float d);

float EaseInCirc(float t, float b, float c, float d);
float EaseOutCirc(float t, float b, float c, float d);
float EaseInOutCirc(float t, float b, float c, float d);
float EaseOutInCirc(float t, float b, float c, float d);

float EaseInElastic(float t, float b, float c, float d);
float EaseOutElastic(float t, float b, float c, float d);
float EaseInOutElastic(float t, float b, float c, float d);
float EaseOutInElastic(float t, float b, float c, float d);

float EaseInBack(float t, float b, float c, float d);
float EaseOutBack(float t, float b, float c, float d);
float EaseInOutBack(float t, float b, float c, float d);
float EaseOutInBack(float t, float b, float c, float d);

float EaseInBounce(float t, float b, float c, float d);
float EaseOutBounce(float t, float b, float c, float d);
float EaseInOutBounce(float t, float b, float c, float d);
float EaseOutInBounce(float t, float b, float c, float d);

}

namespace morvik::tilano {

// Goes evenly from a, at time 0, to b, at time d.
template <class T>
T Tween(float t, float d, const T& a, const T& b) {
    return Blend(a, b, t / d);
}

// A rotation goes straight towards the nearer of b and -b, and is normalised. That is cheaper than Blend.
template <>
Quaternion Tween(float t, float d, const Quaternion& a, const Quaternion& b);

}
