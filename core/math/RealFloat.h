#pragma once

#include <cmath>

namespace morvik {

// The engine's real numbers. Files and shaders hold them as they lie in memory.
using RealFloat = float;
using RealDouble = double;

// Below this a length counts as zero.
inline constexpr RealFloat kEpsilon = 0.00001f;

// A matrix whose determinant is not above this, in magnitude, has no usable inverse.
inline constexpr RealDouble kSmallestDeterminant = 0.0001;

inline RealFloat Sqrt(RealFloat value) {
    return static_cast<RealFloat>(std::sqrt(static_cast<RealDouble>(value)));
}

inline RealFloat Ceil(RealFloat value) {
    return std::ceil(value);
}

}
