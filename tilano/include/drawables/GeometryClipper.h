#pragma once

#include "drawables/ClippingStatistics.h"

#include "core/math/Polygon.h"

namespace morvik::tilano {

// Cuts a convex polygon down to what lies inside another. `Vertices` has the operations of SpriteVertexList.
template <class Vertices>
class GeometryClipper {
public:
    // The mask may wind either way. One without vertices, or that is not convex, leaves the polygon alone.
    static Math::ClipResult::Enum ClipMask(std::span<const Vector3> mask, Vertices& polygon) {
        const std::optional<Vector3> planeNormal = PlaneNormalOf(mask);
        if (!planeNormal) {
            return Math::ClipResult::NotClipped;
        }
        for (size_t edge = 0; edge < mask.size() && !polygon.empty(); ++edge) {
            polygon = ClipPlane(mask[edge], Math::EdgeDirection(mask, edge).CrossProduct(*planeNormal), polygon);
        }
        return Math::ClipResult::Clipped;
    }

private:
    static std::optional<Vector3> PlaneNormalOf(std::span<const Vector3> mask) {
        const TimeLog::Scope timed(stats::Clipping_Test);
        return mask.empty() ? std::nullopt : Math::FindConvexNormal(mask);
    }

    // One step of Sutherland and Hodgman: keeps what lies on the side that the normal points to.
    static Vertices ClipPlane(const Vector3& onPlane, const Vector3& normal, const Vertices& polygon) {
        const TimeLog::Scope timed(stats::Clipping_Plane);
        Vertices kept;
        for (size_t from = 0; from < polygon.size(); ++from) {
            const size_t to = (from + 1) % polygon.size();
            const Vector3& start = polygon.positions[from];
            const Vector3& end = polygon.positions[to];
            const bool endInside = Math::PointPlaneTest(end, onPlane, normal);
            if (Math::PointPlaneTest(start, onPlane, normal) != endInside && kept.Grow(1)) {
                const RealFloat t = Math::PointPlaneIntersectionParametric(start, end, onPlane, normal);
                polygon.Interpolate(from, to, t, kept, kept.size() - 1);
            }
            if (endInside && kept.Grow(1)) {
                kept.SetVertex(polygon, to, kept.size() - 1);
            }
        }
        return kept;
    }
};

}
