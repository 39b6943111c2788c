#pragma once

#include "core/math/Vector3.h"

namespace morvik {

// A rotation. A new one turns nothing.
template <class T>
struct QuaternionT {
    T x = 0;
    T y = 0;
    T z = 0;
    T w = 1;

    // Makes this the rotation that turns the direction `from` into `to`. Directions on one line are traced.
    void BuildLookAt(Vector3T<T> from, Vector3T<T> to);

    // The zero quaternion stays as it is.
    void Normalize() {
        const T squaredLength = DotProduct(*this);
        if (squaredLength != 1 && squaredLength != 0) {
            const T length = Sqrt(squaredLength);
            *this = {x / length, y / length, z / length, w / length};
        }
    }

    constexpr T DotProduct(const QuaternionT& q) const { return x * q.x + y * q.y + z * q.z + w * q.w; }
    constexpr QuaternionT Conjugate() const { return {-x, -y, -z, w}; }

    constexpr QuaternionT operator+(const QuaternionT& q) const { return {x + q.x, y + q.y, z + q.z, w + q.w}; }
    constexpr QuaternionT operator-(const QuaternionT& q) const { return {x - q.x, y - q.y, z - q.z, w - q.w}; }
    constexpr QuaternionT operator*(T factor) const { return {x * factor, y * factor, z * factor, w * factor}; }
    constexpr bool operator==(const QuaternionT&) const = default;
};

using Quaternion = QuaternionT<RealFloat>;
static_assert(sizeof(Quaternion) == 16);

}
