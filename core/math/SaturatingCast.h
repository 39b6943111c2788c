#pragma once

#include <concepts>
#include <limits>

namespace morvik {

// The one way from a real to an integer: toward zero, held at the ends of the range, and 0 for NaN.
template <std::integral T, std::floating_point Real>
constexpr T SaturatingCast(Real value) {
    using Limits = std::numeric_limits<T>;
    if (value != value) {
        return 0;
    }
    if (value <= static_cast<Real>(Limits::min())) {
        return Limits::min();
    }
    if (value >= static_cast<Real>(Limits::max())) {
        return Limits::max();
    }
    return static_cast<T>(value);
}

}
