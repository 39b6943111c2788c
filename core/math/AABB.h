#pragma once

#include "core/math/Vector3.h"

#include <algorithm>

namespace morvik {

// A box along the axes, given by two opposite corners.
template <class T>
struct AABBT {
    Vector3T<T> min;
    Vector3T<T> max;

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
