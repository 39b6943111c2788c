#pragma once

#include "core/math/RealFloat.h"
#include "core/text/TextView.h"

namespace morvik {

// Components run from 0 to 1. A new colour is opaque white.
template <class T>
struct ColorT {
    T r = 1;
    T g = 1;
    T b = 1;
    T a = 1;

    static const ColorT None;
    static const ColorT Black;
    static const ColorT White;

    // From "#RRGGBB" or "#RRGGBBAA"; the "#" may be missing. Components without digits stay 1,
    // and other characters are traced and passed over.
    static ColorT FromHtmlString(TextView text);

    constexpr ColorT operator+(const ColorT& c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr ColorT operator-(const ColorT& c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr ColorT operator*(T factor) const { return {r * factor, g * factor, b * factor, a * factor}; }
    constexpr bool operator==(const ColorT&) const = default;
};

template <class T>
constexpr ColorT<T> ColorT<T>::None{0, 0, 0, 0};
template <class T>
constexpr ColorT<T> ColorT<T>::Black{0, 0, 0, 1};
template <class T>
constexpr ColorT<T> ColorT<T>::White{1, 1, 1, 1};

using Color = ColorT<RealFloat>;
static_assert(sizeof(Color) == 16);

}
