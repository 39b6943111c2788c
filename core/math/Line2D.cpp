/*
 * Measures points against a line and intersects lines, mostly through the value of A * x + B * y +
 * C at a point. Lines given by coefficients may have a normal of any length, so distance and
 * projection divide by it; they need a normal that is not zero.
 */
#include "core/math/Line2D.h"

#include <algorithm>

#include "core/math/SaturatingCast.h"

namespace morvik {
namespace {

bool IsBetween(RealFloat value, RealFloat oneEnd, RealFloat otherEnd) {
    // The box of a horizontal or vertical segment has no width in one direction, where rounding
    // alone would put the crossing outside.
    constexpr RealFloat slack = 0.001f;
    return value >= std::min(oneEnd, otherEnd) - slack && value <= std::max(oneEnd, otherEnd) + slack;
}

}

Line2D::Line2D(const Vector2& p, const Vector2& q) {
    Vector2 direction = p - q;
    if (const RealFloat length = direction.Length(); length != 0) {
        direction = direction / length;
    }
    A = direction.y;
    B = -direction.x;
    C = -(A * p.x + B * p.y);
}

bool Line2D::IsParallel(const Line2D& other) const {
    // The slope divides by B, and for B = 0 its sign would depend on the direction of the line.
    if (IsVerticalLine() || other.IsVerticalLine()) {
        return IsVerticalLine() && other.IsVerticalLine();
    }
    return GetSlope() == other.GetSlope();
}

RealFloat Line2D::DistanceToPoint(const Vector2& point) const {
    return ValueAt(point) / Sqrt(A * A + B * B);
}

Vector2 Line2D::GetProjectPoint(const Vector2& point) const {
    return point - Vector2{A, B} * (ValueAt(point) / (A * A + B * B));
}

Line2D Line2D::GetPerpendicularLine(const Vector2& through) const {
    // Turns the normal by a right angle and picks C so that the value at `through` is 0.
    return {B, -A, -(B * through.x - A * through.y)};
}

Line2D::Side Line2D::GetSideOfLine(const Vector2& point) const {
    // The conversion drops the fraction, so 0.9 and -0.9 both become 0. The value is a distance
    // only when the normal has length 1.
    const int value = SaturatingCast<int>(ValueAt(point));
    if (value == 0) {
        return Side::On;
    }
    return value < 0 ? Side::Negative : Side::Positive;
}

Vector2 Line2D::Intersection(const Line2D& other) const {
    return Vector2{B * other.C - other.B * C, other.A * C - A * other.C} / (A * other.B - other.A * B);
}

bool Line2D::Intersection(const Line2D& other, const Vector2& p, const Vector2& q, Vector2& out) const {
    const Vector2 crossing = Intersection(other);
    const bool inside = IsBetween(crossing.x, p.x, q.x) && IsBetween(crossing.y, p.y, q.y);
    // Written last, since `out` may be the same object as p or q.
    out = crossing;
    return inside;
}

}
