#pragma once

#include <array>
#include <cstddef>

#include "core/math/Vector3.h"

namespace morvik {

// Stored column by column, as GL takes it: (row r, column c) is element 3c + r. A new matrix is the identity.
template <class T>
struct Matrix3T {
    std::array<T, 9> m{1, 0, 0, 0, 1, 0, 0, 0, 1};

    static const Matrix3T Identity;

    constexpr T& operator[](size_t index) { return m[index]; }
    constexpr const T& operator[](size_t index) const { return m[index]; }

    bool IsIdentity() const { return *this == Identity; }

    // False, with `out` untouched, when the determinant is too small. `out` may be this matrix.
    bool GetInverse(Matrix3T& out) const;

    // Writes cos, -sin into elements 0, 1 and sin, cos into elements 3, 4.
    void SetRotation(T radians);

    // The transform that applies this one first and `then` after it.
    Matrix3T operator*(const Matrix3T& then) const;

    constexpr Vector3T<T> operator*(const Vector3T<T>& v) const {
        return {v.x * m[0] + v.y * m[3] + v.z * m[6], v.x * m[1] + v.y * m[4] + v.z * m[7],
                v.x * m[2] + v.y * m[5] + v.z * m[8]};
    }

    constexpr bool operator==(const Matrix3T&) const = default;
};

template <class T>
constexpr Matrix3T<T> Matrix3T<T>::Identity{};

using Matrix3 = Matrix3T<RealFloat>;
static_assert(sizeof(Matrix3) == 36);

}
