/*
 * Turns one rotation into another along the shorter arc, negating b if needed, since a quaternion
 * and its negative are the same rotation. Both need unit length, because their dot product serves
 * as a cosine.
 */
#include "scene/Blend.h"

#include <cmath>

namespace morvik::tilano {

Quaternion Blend(const Quaternion& a, const Quaternion& b, RealFloat t) {
    constexpr RealFloat kNearlyParallel = 0.9999f;  // closer than this, the sine is too small to divide by
    const RealFloat cosine = std::abs(a.DotProduct(b));
    const Quaternion nearer = a.DotProduct(b) < 0 ? b * -1 : b;
    if (cosine > kNearlyParallel) {
        return a * (1 - t) + nearer * t;
    }
    const RealFloat angle = std::acos(cosine);
    const RealFloat sine = std::sin(angle);
    return a * (std::sin((1 - t) * angle) / sine) + nearer * (std::sin(t * angle) / sine);
}

}
