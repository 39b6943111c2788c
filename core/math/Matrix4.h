#pragma once

#include <array>
#include <cstddef>

#include "core/math/Quaternion.h"
#include "core/math/Vector3.h"
#include "core/math/Vector4.h"

namespace morvik {

// Stored column by column, as GL takes it: (row r, column c) is element 4c + r, and the translation is
// elements 12 to 14. A new matrix is the identity. Products read left to right: in a * b, a applies first.
template <class T>
struct Matrix4T {
    std::array<T, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static const Matrix4T Identity;

    static constexpr Matrix4T Translation(const Vector3T<T>& by) {
        return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, by.x, by.y, by.z, 1}};
    }
    static constexpr Matrix4T Scale(const Vector3T<T>& by) {
        return {{by.x, 0, 0, 0, 0, by.y, 0, 0, 0, 0, by.z, 0, 0, 0, 0, 1}};
    }

    constexpr T& operator[](size_t index) { return m[index]; }
    constexpr const T& operator[](size_t index) const { return m[index]; }

    bool IsIdentity() const { return *this == Identity; }
    bool IsAffine() const { return m[3] == 0 && m[7] == 0 && m[11] == 0 && m[15] == 1; }

    // False, with `out` untouched, when the determinant is not above the threshold in magnitude; the usual one
    // already refuses a uniform scale below 0.0464. `out` may be this matrix.
    bool GetInverse(Matrix4T& out, RealDouble threshold = kSmallestDeterminant) const;
    bool Invert() { return GetInverse(*this); }

    // These apply after what the matrix did so far.
    void AddTranslation(const Vector3T<T>& by);
    void AddScale(const Vector3T<T>& by);

    constexpr Vector3T<T> GetTranslation() const { return {m[12], m[13], m[14]}; }
    constexpr void SetTranslation(const Vector3T<T>& to) {
        m[12] = to.x;
        m[13] = to.y;
        m[14] = to.z;
    }

    // Both concern only the upper 3 x 3 part. The quaternion need not have length 1; zero turns nothing.
    QuaternionT<T> GetRotation() const;
    void SetRotation(const QuaternionT<T>& rotation);

    Matrix4T operator*(const Matrix4T& then) const;

    // The product of two matrices that are known to be affine.
    Matrix4T MultiplyAffine(const Matrix4T& then) const;

    // Moves a point. There is no perspective division.
    constexpr Vector3T<T> operator*(const Vector3T<T>& p) const {
        return {p.x * m[0] + p.y * m[4] + p.z * m[8] + m[12], p.x * m[1] + p.y * m[5] + p.z * m[9] + m[13],
                p.x * m[2] + p.y * m[6] + p.z * m[10] + m[14]};
    }

    constexpr Vector4T<T> operator*(const Vector4T<T>& v) const {
        const auto row = [&](size_t r) { return v.x * m[r] + v.y * m[4 + r] + v.z * m[8 + r] + v.w * m[12 + r]; };
        return {row(0), row(1), row(2), row(3)};
    }

    constexpr bool operator==(const Matrix4T&) const = default;
};

template <class T>
constexpr Matrix4T<T> Matrix4T<T>::Identity{};

using Matrix4 = Matrix4T<RealFloat>;
static_assert(sizeof(Matrix4) == 64);

// `out` may be either operand.
inline void Matrix4Multiply(const Matrix4& first, const Matrix4& then, Matrix4& out) {
    out = first * then;
}

// The inverse however small the determinant is; the identity for a matrix that has none.
inline Matrix4 InverseOf(const Matrix4& matrix) {
    Matrix4 inverse;
    matrix.GetInverse(inverse, /*threshold=*/0);
    return inverse;
}

// A transform taken apart: scale first, then rotation, then translation.
struct Matrix4Decomposition {
    Vector3 scale;
    Quaternion rotation;
    Vector3 inverseScale;
    Quaternion inverseRotation;
    Vector3 translation;
};

// False when the matrix has no inverse; `out` then holds only the translation.
bool ComputeRotationAndScale(Matrix4 matrix, Matrix4Decomposition& out);

}
