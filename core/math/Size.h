#pragma once

#include "core/math/RealFloat.h"

namespace morvik {

template <class T>
struct SizeT {
    T width{};
    T height{};

    constexpr bool operator==(const SizeT&) const = default;
};

using SizeF = SizeT<RealFloat>;
using SizeI = SizeT<int>;
static_assert(sizeof(SizeF) == 8 && sizeof(SizeI) == 8);

}
