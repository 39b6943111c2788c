/*
 * Holds a centre and a radius, both zero until set.
 */
#pragma once

#include "core/math/Vector3.h"

namespace morvik {

template <class T>
struct SphereT {
    Vector3T<T> center;
    T radius{};
};

using Sphere = SphereT<RealFloat>;

}
