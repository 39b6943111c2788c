#pragma once

#include "core/math/Quaternion.h"
#include "core/math/Rectangle.h"
#include "core/math/SaturatingCast.h"
#include "core/math/Size.h"

// The value that lies the part t of the way from a to b.
namespace morvik::tilano {

template <class T>
T Blend(const T& a, const T& b, RealFloat t) {
    return a + (b - a) * t;
}

inline int Blend(int a, int b, RealFloat t) {
    return SaturatingCast<int>(Blend(static_cast<RealFloat>(a), static_cast<RealFloat>(b), t));
}

template <class T>
SizeT<T> Blend(const SizeT<T>& a, const SizeT<T>& b, RealFloat t) {
    return {Blend(a.width, b.width, t), Blend(a.height, b.height, t)};
}

template <class T>
RectangleT<T> Blend(const RectangleT<T>& a, const RectangleT<T>& b, RealFloat t) {
    return {Blend(a.left, b.left, t), Blend(a.top, b.top, t), Blend(a.right, b.right, t), Blend(a.bottom, b.bottom, t)};
}

// Turns at an even pace along the shorter arc. The result is not normalised.
Quaternion Blend(const Quaternion& a, const Quaternion& b, RealFloat t);

}
