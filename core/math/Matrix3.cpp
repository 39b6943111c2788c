/*
 * Inverts, rotates and combines 3 x 3 matrices, treating the columns as vectors. Multiplying sends
 * each column of this matrix through `then`, which is why this one applies first.
 */
#include "core/math/Matrix3.h"

#include <cmath>

namespace morvik {

template <class T>
bool Matrix3T<T>::GetInverse(Matrix3T& out) const {
    const Vector3T<T> a{m[0], m[1], m[2]};
    const Vector3T<T> b{m[3], m[4], m[5]};
    const Vector3T<T> c{m[6], m[7], m[8]};
    // Each cross product is perpendicular to two of the columns; divided by the determinant, they
    // are the rows of the inverse.
    const std::array rows{b.CrossProduct(c), c.CrossProduct(a), a.CrossProduct(b)};
    const T determinant = a.DotProduct(rows[0]);
    // Written as a negation so that a NaN determinant is refused too.
    if (!(std::abs(determinant) > kSmallestDeterminant)) {
        return false;
    }
    for (size_t r = 0; r < 3; ++r) {
        const auto row = rows[r] / determinant;
        out[r] = row.x;
        out[3 + r] = row.y;
        out[6 + r] = row.z;
    }
    return true;
}

template <class T>
void Matrix3T<T>::SetRotation(T radians) {
    const auto cosine = static_cast<T>(std::cos(static_cast<RealDouble>(radians)));
    const auto sine = static_cast<T>(std::sin(static_cast<RealDouble>(radians)));
    // Only these four elements change; the rest of the matrix is kept.
    m[0] = cosine;
    m[1] = -sine;
    m[3] = sine;
    m[4] = cosine;
}

template <class T>
Matrix3T<T> Matrix3T<T>::operator*(const Matrix3T& then) const {
    if (IsIdentity()) {
        return then;
    }
    if (then.IsIdentity()) {
        return *this;
    }
    Matrix3T product;
    for (size_t c = 0; c < 9; c += 3) {
        const auto column = then * Vector3T<T>{m[c], m[c + 1], m[c + 2]};
        product[c] = column.x;
        product[c + 1] = column.y;
        product[c + 2] = column.z;
    }
    return product;
}

template struct Matrix3T<RealFloat>;

}
