/*
 * Provides componentwise arithmetic on pairs that start at zero. The compound operators go through
 * the binary ones, which build a new value first, so a vector may be added to itself.
 */
#pragma once

#include "core/math/RealFloat.h"

namespace morvik {

template <class T>
struct Vector2T {
    T x{};
    T y{};

    constexpr T DotProduct(const Vector2T& v) const { return x * v.x + y * v.y; }
    /* The root is taken in floating point even for integer vectors: (1, 1) has the length 1.414. */
    RealFloat Length() const { return Sqrt(static_cast<RealFloat>(DotProduct(*this))); }

    constexpr Vector2T operator-() const { return {-x, -y}; }
    constexpr Vector2T operator+(const Vector2T& v) const { return {x + v.x, y + v.y}; }
    constexpr Vector2T operator-(const Vector2T& v) const { return {x - v.x, y - v.y}; }
    constexpr Vector2T operator*(T factor) const { return {x * factor, y * factor}; }
    /* With an integer T this drops the fraction: (7, 4) / 2 is (3, 2). */
    constexpr Vector2T operator/(T divisor) const { return {x / divisor, y / divisor}; }
    constexpr Vector2T& operator+=(const Vector2T& v) { return *this = *this + v; }
    constexpr Vector2T& operator-=(const Vector2T& v) { return *this = *this - v; }
    constexpr Vector2T& operator*=(T factor) { return *this = *this * factor; }
    constexpr bool operator==(const Vector2T&) const = default;
};

using Vector2 = Vector2T<RealFloat>;
using Vector2I = Vector2T<int>;
static_assert(sizeof(Vector2) == 8);

}
