#pragma once

#include "core/math/RealFloat.h"

namespace morvik {

// Given by its edges, not by a corner and a size.
template <class T>
struct RectangleT {
    T left{};
    T top{};
    T right{};
    T bottom{};

    constexpr T Width() const { return right - left; }
    constexpr T Height() const { return bottom - top; }
    constexpr bool operator==(const RectangleT&) const = default;
};

using RectangleF = RectangleT<RealFloat>;
using RectangleI = RectangleT<int>;
static_assert(sizeof(RectangleF) == 16 && sizeof(RectangleI) == 16);

}
