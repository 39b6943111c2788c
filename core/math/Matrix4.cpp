/*
 * Inverts and multiplies 4 x 4 matrices stored column by column, converts between matrices and
 * quaternions, and splits a transform into translation, rotation and scale. In a product this
 * matrix applies first and `then` second, and the Add methods build on that order. The split
 * relies on the other parts in sequence: it inverts, measures and removes the scale, and reads the
 * rotation from what is left.
 */
#include "core/math/Matrix4.h"

#include <cmath>

namespace morvik {
namespace {

// The 2 x 2 determinants of the first two columns (s) and of the last two (c), for each pair of rows.
// The determinant and every cofactor are sums of their products.
template <class T>
struct Minors {
    std::array<T, 6> s;
    std::array<T, 6> c;

    explicit Minors(const std::array<T, 16>& m) : s(OfColumns(&m[0], &m[4])), c(OfColumns(&m[8], &m[12])) {}

    static std::array<T, 6> OfColumns(const T* a, const T* b) {
        const auto minor = [&](int i, int j) { return a[i] * b[j] - b[i] * a[j]; };
        return {minor(0, 1), minor(0, 2), minor(0, 3), minor(1, 2), minor(1, 3), minor(2, 3)};
    }

    // Each pair of rows meets the pair of the other two: s[0], from rows 0 and 1, goes with c[5],
    // from rows 2 and 3. The minus signs belong to the pairs 0, 2 and 1, 3.
    T Determinant() const { return s[0] * c[5] - s[1] * c[4] + s[2] * c[3] + s[3] * c[2] - s[4] * c[1] + s[5] * c[0]; }
};

}

template <class T>
bool Matrix4T<T>::GetInverse(Matrix4T& out, RealDouble threshold) const {
    const Minors<T> minors(m);
    const T determinant = minors.Determinant();
    // The negated comparison also refuses a determinant that is NaN.
    if (!(std::abs(determinant) > threshold)) {
        return false;
    }
    const auto& [s, c] = minors;
    // Computed completely before the first write, so `out` may be this matrix.
    const std::array<T, 16> adjugate{
        m[5] * c[5] - m[6] * c[4] + m[7] * c[3],     -m[1] * c[5] + m[2] * c[4] - m[3] * c[3],
        m[13] * s[5] - m[14] * s[4] + m[15] * s[3],  -m[9] * s[5] + m[10] * s[4] - m[11] * s[3],
        -m[4] * c[5] + m[6] * c[2] - m[7] * c[1],    m[0] * c[5] - m[2] * c[2] + m[3] * c[1],
        -m[12] * s[5] + m[14] * s[2] - m[15] * s[1], m[8] * s[5] - m[10] * s[2] + m[11] * s[1],
        m[4] * c[4] - m[5] * c[2] + m[7] * c[0],     -m[0] * c[4] + m[1] * c[2] - m[3] * c[0],
        m[12] * s[4] - m[13] * s[2] + m[15] * s[0],  -m[8] * s[4] + m[9] * s[2] - m[11] * s[0],
        -m[4] * c[3] + m[5] * c[1] - m[6] * c[0],    m[0] * c[3] - m[1] * c[1] + m[2] * c[0],
        -m[12] * s[3] + m[13] * s[1] - m[14] * s[0], m[8] * s[3] - m[9] * s[1] + m[10] * s[0]};
    for (size_t i = 0; i < adjugate.size(); ++i) {
        out[i] = adjugate[i] / determinant;
    }
    return true;
}

template <class T>
void Matrix4T<T>::AddTranslation(const Vector3T<T>& by) {
    *this = *this * Translation(by);
}

// The scale applies after what the matrix already does, so it scales the translation too.
template <class T>
void Matrix4T<T>::AddScale(const Vector3T<T>& by) {
    *this = *this * Scale(by);
}

template <class T>
QuaternionT<T> Matrix4T<T>::GetRotation() const {
    // Starting from a component that is far from zero keeps the divisions sound.
    const auto component = [](T diagonal) { return Sqrt((diagonal + 1) / 4); };
    QuaternionT<T> q;
    // For a rotation these sums are 4w² - 1, 4x² - 1, 4y² - 1 and 4z² - 1. One that is not
    // negative means a component of at least 1/2. Together they add up to 0, so when the first
    // three are negative the last is positive. A half-turn about z has the diagonal -1, -1, 1: the
    // first three sums are -1, the last is 3, and z becomes 1.
    if (const T trace = m[0] + m[5] + m[10]; trace >= 0) {
        const T w = component(trace);
        q = {(m[6] - m[9]) / (4 * w), (m[8] - m[2]) / (4 * w), (m[1] - m[4]) / (4 * w), w};
    } else if (const T alongX = m[0] - m[5] - m[10]; alongX >= 0) {
        const T x = component(alongX);
        q = {x, (m[1] + m[4]) / (4 * x), (m[8] + m[2]) / (4 * x), (m[6] - m[9]) / (4 * x)};
    } else if (const T alongY = m[5] - m[0] - m[10]; alongY >= 0) {
        const T y = component(alongY);
        q = {(m[1] + m[4]) / (4 * y), y, (m[6] + m[9]) / (4 * y), (m[8] - m[2]) / (4 * y)};
    } else {
        const T z = component(m[10] - m[0] - m[5]);
        q = {(m[8] + m[2]) / (4 * z), (m[6] + m[9]) / (4 * z), z, (m[1] - m[4]) / (4 * z)};
    }
    // Evens out rounding and matrices that are not quite rotations.
    q.Normalize();
    return q;
}

template <class T>
void Matrix4T<T>::SetRotation(const QuaternionT<T>& rotation) {
    const T squaredLength = rotation.DotProduct(rotation);
    // Dividing by the squared length lets a quaternion of any length stand for the same rotation:
    // z = 2 alone gives s = 0.5 and m[0] = 1 - 0.5 * 4 = -1. A zero quaternion gives no rotation.
    // Elements outside the upper 3 x 3 part are kept.
    const T s = squaredLength == 0 ? 0 : 2 / squaredLength;
    const auto [x, y, z, w] = rotation;
    m[0] = 1 - s * (y * y + z * z);
    m[1] = s * (x * y + w * z);
    m[2] = s * (x * z - w * y);
    m[4] = s * (x * y - w * z);
    m[5] = 1 - s * (x * x + z * z);
    m[6] = s * (y * z + w * x);
    m[8] = s * (x * z + w * y);
    m[9] = s * (y * z - w * x);
    m[10] = 1 - s * (x * x + y * y);
}

template <class T>
Matrix4T<T> Matrix4T<T>::operator*(const Matrix4T& then) const {
    if (IsIdentity()) {
        return then;
    }
    if (then.IsIdentity()) {
        return *this;
    }
    if (IsAffine() && then.IsAffine()) {
        return MultiplyAffine(then);
    }
    Matrix4T product;
    for (size_t c = 0; c < 16; c += 4) {
        for (size_t r = 0; r < 4; ++r) {
            product[c + r] = then[r] * m[c] + then[4 + r] * m[c + 1] + then[8 + r] * m[c + 2] + then[12 + r] * m[c + 3];
        }
    }
    return product;
}

template <class T>
Matrix4T<T> Matrix4T<T>::MultiplyAffine(const Matrix4T& then) const {
    // The last row is not written below, so this relies on a new matrix having 0, 0, 0, 1 there.
    Matrix4T product;
    for (size_t c = 0; c < 12; c += 4) {
        for (size_t r = 0; r < 3; ++r) {
            product[c + r] = then[r] * m[c] + then[4 + r] * m[c + 1] + then[8 + r] * m[c + 2];
        }
    }
    // Sent through `then` as a point, so it is rotated and scaled before the translation of `then`
    // is added.
    product.SetTranslation(then * GetTranslation());
    return product;
}

template struct Matrix4T<RealFloat>;

bool ComputeRotationAndScale(Matrix4 matrix, Matrix4Decomposition& out) {
    // Done before the inversion can fail, so the translation is filled in even when the result is
    // false.
    out = {.translation = matrix.GetTranslation()};
    // Without its translation the matrix inverts to just the inverse rotation and scale.
    matrix.SetTranslation({});
    if (!matrix.Invert()) {
        return false;
    }
    // The inversion may leave negative zeros or rounding here.
    matrix.SetTranslation({});

    // For a matrix that scales first and then rotates, the inverse undoes the scale last, so each
    // of its rows is a unit row times one inverse scale. A scale of 2 along x shows as a first row
    // of length 0.5. Lengths are not negative, so neither is the scale.
    const auto rowLength = [&](size_t r) { return Vector3{matrix[r], matrix[4 + r], matrix[8 + r]}.Length(); };
    out.inverseScale = {rowLength(0), rowLength(1), rowLength(2)};
    out.scale = {1 / out.inverseScale.x, 1 / out.inverseScale.y, 1 / out.inverseScale.z};
    // Stretches the rows back to length 1, which leaves the pure inverse rotation.
    matrix.AddScale(out.scale);
    out.inverseRotation = matrix.GetRotation();
    // The quaternion has been normalized, so its conjugate is the opposite rotation.
    out.rotation = out.inverseRotation.Conjugate();
    return true;
}

}
