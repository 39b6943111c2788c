#pragma once

#include "core/math/RealFloat.h"

namespace morvik {

// A width and a height, in whatever unit its holder names.
template <class T>
struct SizeT {
    T width{};
    T height{};

    constexpr bool operator==(const SizeT&) const = default;
};

using SizeF = SizeT<RealFloat>;
using SizeI = SizeT<int>;
static_assert(sizeof(SizeF) == 8 && sizeof(SizeI) == 8);

constexpr SizeF ToSizeF(const SizeI& size) {
    return {static_cast<RealFloat>(size.width), static_cast<RealFloat>(size.height)};
}

}
