#pragma once

#include "core/math/Vector3.h"

#include <algorithm>
#include <limits>

namespace morvik {

// A box along the axes, given by two opposite corners.
template <class T>
struct AABBT {
    Vector3T<T> min;
    Vector3T<T> max;

    // Inside out, so that the first point it includes is all of it.
    static constexpr AABBT AroundNothing() {
        constexpr T most = std::numeric_limits<T>::max();
        return {{most, most, most}, {-most, -most, -most}};
    }

    // Grows it as far as needed to hold the point.
    constexpr void Include(const Vector3T<T>& p) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }

    constexpr bool operator==(const AABBT&) const = default;
};

using AABB = AABBT<RealFloat>;
static_assert(sizeof(AABB) == 24);

}
