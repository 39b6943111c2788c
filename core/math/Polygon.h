#pragma once

#include "core/math/Vector3.h"

#include <optional>
#include <span>

// Flat polygons in space, and the planes that stand on their edges.
namespace morvik::Math {

struct ClipResult {
    enum Enum { Clipped = 0, NotClipped = 1, NoGeometry = 2 };
};

// Whether the point lies clearly on the side of the plane that its normal points to.
bool PointPlaneTest(const Vector3& point, const Vector3& onPlane, const Vector3& normal);
// Where the line through two points meets the plane: 0 at the first, 1 at the second.
RealFloat PointPlaneIntersectionParametric(const Vector3& from, const Vector3& to, const Vector3& onPlane,
                                           const Vector3& normal);

// The unit vector from a vertex to the next one that lies elsewhere.
Vector3 EdgeDirection(std::span<const Vector3> polygon, size_t index);
// The unit normal of the polygon's plane; an edge's direction crossed with it points into the polygon.
// Nothing when the polygon turns both ways.
std::optional<Vector3> FindConvexNormal(std::span<const Vector3> polygon);

}
