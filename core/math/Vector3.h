/*
 * Provides the arithmetic on triples that the plane, polygon and rotation code is built on. Values
 * start at zero, and the compound operators go through the binary ones.
 */
#pragma once

#include "core/math/RealFloat.h"

namespace morvik {

template <class T>
struct Vector3T {
    T x{};
    T y{};
    T z{};

    constexpr T DotProduct(const Vector3T& v) const { return x * v.x + y * v.y + z * v.z; }
    RealFloat Length() const { return Sqrt(static_cast<RealFloat>(DotProduct(*this))); }

    // The x axis crossed with the y axis gives the z axis; swapping the operands flips the sign.
    // Parallel vectors give zero.
    constexpr Vector3T CrossProduct(const Vector3T& v) const {
        return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x};
    }

    // Returns the length before. A vector of length 0 stays as it is.
    RealFloat Normalize() {
        const RealFloat length = Length();
        // Dividing by 0 would fill the vector with NaN. Otherwise (0, 3, 4) becomes (0, 0.6, 0.8)
        // and 5 is returned.
        if (length != 0) {
            *this = *this / length;
        }
        return length;
    }

    constexpr Vector3T operator-() const { return {-x, -y, -z}; }
    constexpr Vector3T operator+(const Vector3T& v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Vector3T operator-(const Vector3T& v) const { return {x - v.x, y - v.y, z - v.z}; }
    constexpr Vector3T operator*(T factor) const { return {x * factor, y * factor, z * factor}; }
    constexpr Vector3T operator/(T divisor) const { return {x / divisor, y / divisor, z / divisor}; }
    constexpr Vector3T& operator+=(const Vector3T& v) { return *this = *this + v; }
    constexpr Vector3T& operator-=(const Vector3T& v) { return *this = *this - v; }
    constexpr Vector3T& operator*=(T factor) { return *this = *this * factor; }
    // Compares exactly, without a tolerance, so vectors that differ only by rounding are unequal.
    constexpr bool operator==(const Vector3T&) const = default;
};

using Vector3 = Vector3T<RealFloat>;
static_assert(sizeof(Vector3) == 12);

}
