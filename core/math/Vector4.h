/*
 * Provides componentwise arithmetic on four values, in which w gets no special treatment: it
 * counts in the dot product and the length, and division scales it too.
 */
#pragma once

#include "core/math/RealFloat.h"

namespace morvik {

template <class T>
struct Vector4T {
    T x{};
    T y{};
    T z{};
    /* Starts at 0, and a Matrix4 then adds none of its translation. A point needs w = 1 to be
       moved. */
    T w{};

    constexpr T DotProduct(const Vector4T& v) const { return x * v.x + y * v.y + z * v.z + w * v.w; }
    RealFloat Length() const { return Sqrt(static_cast<RealFloat>(DotProduct(*this))); }

    constexpr Vector4T operator-() const { return {-x, -y, -z, -w}; }
    constexpr Vector4T operator+(const Vector4T& v) const { return {x + v.x, y + v.y, z + v.z, w + v.w}; }
    constexpr Vector4T operator-(const Vector4T& v) const { return {x - v.x, y - v.y, z - v.z, w - v.w}; }
    constexpr Vector4T operator*(T factor) const { return {x * factor, y * factor, z * factor, w * factor}; }
    constexpr Vector4T operator/(T divisor) const { return {x / divisor, y / divisor, z / divisor, w / divisor}; }
    constexpr Vector4T& operator+=(const Vector4T& v) { return *this = *this + v; }
    constexpr Vector4T& operator-=(const Vector4T& v) { return *this = *this - v; }
    constexpr Vector4T& operator*=(T factor) { return *this = *this * factor; }
    constexpr bool operator==(const Vector4T&) const = default;
};

using Vector4 = Vector4T<RealFloat>;
/* Four floats without padding, the same size as one column of a Matrix4. */
static_assert(sizeof(Vector4) == 16);

}
