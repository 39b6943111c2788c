#pragma once

#include "core/math/Vector2.h"

namespace morvik {

// The line A * x + B * y + C = 0.
struct Line2D {
    enum class Side { Negative, On, Positive };

    RealFloat A = 0;
    RealFloat B = 0;
    RealFloat C = 0;

    Line2D() = default;
    Line2D(RealFloat a, RealFloat b, RealFloat c) : A(a), B(b), C(c) {}

    // Through two points, with (A, B) as its unit normal. Equal points give A = B = 0.
    Line2D(const Vector2& p, const Vector2& q);

    void Set(RealFloat a, RealFloat b, RealFloat c) { *this = {a, b, c}; }

    RealFloat GetSlope() const { return -A / B; }
    bool IsVerticalLine() const { return B == 0; }
    bool IsHorizontalLine() const { return A == 0; }
    bool IsParallel(const Line2D& other) const;

    // Positive on the side to which the normal points.
    RealFloat DistanceToPoint(const Vector2& point) const;
    Vector2 GetProjectPoint(const Vector2& point) const;
    Line2D GetPerpendicularLine(const Vector2& through) const;

    // A point less than one unit away counts as on the line.
    Side GetSideOfLine(const Vector2& point) const;

    // Not finite for parallel lines.
    Vector2 Intersection(const Line2D& other) const;

    // Always writes `out`; true when it lies in the box that p and q span.
    bool Intersection(const Line2D& other, const Vector2& p, const Vector2& q, Vector2& out) const;

private:
    RealFloat ValueAt(const Vector2& point) const { return A * point.x + B * point.y + C; }
};

}
