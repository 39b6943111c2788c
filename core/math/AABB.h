#pragma once

#include "core/math/Vector3.h"

namespace morvik {

// A box along the axes, given by two opposite corners.
template <class T>
struct AABBT {
    Vector3T<T> min;
    Vector3T<T> max;

    constexpr bool operator==(const AABBT&) const = default;
};

using AABB = AABBT<RealFloat>;
static_assert(sizeof(AABB) == 24);

}
