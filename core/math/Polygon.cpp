/*
 * Does plane tests and crossings for points and lines, and derives edge directions and the normal
 * of a polygon whose last vertex joins its first. Repeated vertices are stepped over, and a
 * polygon without a real corner gets a zero vector as its normal.
 */
#include "core/math/Polygon.h"

namespace morvik::Math {

bool PointPlaneTest(const Vector3& point, const Vector3& onPlane, const Vector3& normal) {
    // This is a distance only when the normal has length 1. A point in the plane itself fails the
    // test.
    constexpr RealFloat kClearance = 0.0001f;
    return (point - onPlane).DotProduct(normal) >= kClearance;
}

RealFloat PointPlaneIntersectionParametric(const Vector3& from, const Vector3& to, const Vector3& onPlane,
                                           const Vector3& normal) {
    // The normal's length and sign cancel out: from z = 0 to z = 4, a plane at z = 1 gives 0.25. A
    // line parallel to the plane makes the divisor 0.
    return (onPlane - from).DotProduct(normal) / (to - from).DotProduct(normal);
}

Vector3 EdgeDirection(std::span<const Vector3> polygon, size_t index) {
    Vector3 direction;
    for (size_t step = 1; step < polygon.size() && direction == Vector3(); ++step) {
        direction = polygon[(index + step) % polygon.size()] - polygon[index];
    }
    direction.Normalize();
    return direction;
}

// Summed over all corners because a straight one says nothing about the plane.
std::optional<Vector3> FindConvexNormal(std::span<const Vector3> polygon) {
    constexpr RealFloat kStraight = 0.00001f;  // the sine of a turn that is only rounding
    const size_t count = polygon.size();
    Vector3 normal;
    for (size_t index = 0; index < count; ++index) {
        const Vector3 back = polygon[(index + count - 1) % count] - polygon[index];
        const Vector3 ahead = polygon[(index + 1) % count] - polygon[index];
        const Vector3 turn = back.CrossProduct(ahead);
        // With a repeated vertex both sides are 0, so the comparison must include equality.
        if (turn.Length() <= kStraight * back.Length() * ahead.Length()) {
            continue;
        }
        // The first turn meets a sum of zero and passes; later ones must not point against the
        // sum.
        if (turn.DotProduct(normal) < 0) {
            return std::nullopt;
        }
        normal += turn;
    }
    normal.Normalize();
    return normal;
}

}
