/*
 * Holds a mask shape per keyframe and answers whether a point lies within it, either as one convex
 * polygon or as a list of triangles. GenerateNormals decides between the two and prepares the edge
 * normals the convex test needs. Update picks the keyframe that the point tests then read.
 * MaskedPoint folds the results of several masks, passed in order, into one shown or hidden state.
 */
#include "scene/Mask.h"

#include "core/math/Polygon.h"

#include <algorithm>
#include <utility>

namespace morvik::tilano {

namespace {

using Polygon = List<Vector3>;

// An index past the end gives a shared empty polygon, so callers can loop without a check. It is
// never destroyed, which keeps the returned reference valid even during shutdown.
const Polygon& KeyframeOf(const ListProperty<Polygon>& lists, size_t keyframe) {
    static const Polygon& none = *new Polygon;
    return keyframe < lists.Value().size() ? lists.Value()[keyframe] : none;
}

Vector3 Scaled(const Vector3& v, const Vector3& scale) {
    return {v.x * scale.x, v.y * scale.y, v.z * scale.z};
}

bool PointInTriangle(const Vector3& point, const Vector3& a, const Vector3& b, const Vector3& c) {
    const auto insideEdge = [&](const Vector3& from, const Vector3& to, const Vector3& opposite) {
        const Vector3 edge = to - from;
        // The double cross product lies in the triangle's plane, at right angles to the edge and
        // towards the opposite corner. For edge (1,0,0) and opposite corner (0,1,0) it is (0,1,0).
        // As it follows the third corner, the winding of the triangle does not matter.
        return Math::PointPlaneTest(point, from, edge.CrossProduct(opposite - from).CrossProduct(edge));
    };
    return insideEdge(a, b, c) && insideEdge(b, c, a) && insideEdge(c, a, b);
}

}

Mask::Mask() {
    RegisterProperties();
}

// Delegating first registers this object's own members; only values are copied then, so the
// property table never points into the other mask. The current keyframe is not copied.
Mask::Mask(const Mask& other) : Mask() {
    m_properties.CopyValues(other.m_properties);
}

void Mask::RegisterProperties() {
    m_properties.Register("Opacity", &Opacity);
    m_properties.Register("Mode", &Mode);
    m_properties.Register("Type", &Type);
    m_properties.Register("Keyframes", &Keyframes);
    m_properties.Register("MaskVertices", &MaskVertices);
    m_properties.Register("MaskNormals", &MaskNormals);
    m_properties.Register("MaskPlanes", &MaskPlanes);
}

// Frames and vertex lists pair up by index, and frames must be added in ascending order because
// InternalUpdate does a binary search on them.
void Mask::AddKeyframe(RealFloat frame, List<Vector3> vertices) {
    Keyframes.Reference().push_back(frame);
    MaskVertices.Reference().push_back(std::move(vertices));
}

// The convex type holds only if every keyframe's polygon is convex. One that is not turns the
// whole mask into triangles, with normals and planes left empty, since the results are gathered in
// locals and stored at the end.
void Mask::GenerateNormals() {
    Type = MaskType::ConvexPolygon;
    MaskNormals.Reference().clear();
    MaskPlanes.Reference().clear();

    List<Polygon> allNormals;
    List<Polygon> allDirections;
    for (const Polygon& polygon : MaskVertices.Value()) {
        const std::optional<Vector3> planeNormal = Math::FindConvexNormal(polygon);
        if (!planeNormal) {
            Type = MaskType::Triangles;
            return;
        }
        Polygon normals;
        Polygon directions;
        for (size_t index = 0; index < polygon.size(); ++index) {
            const Vector3 direction = Math::EdgeDirection(polygon, index);
            directions.push_back(direction);
            // Lies in the polygon's plane at right angles to the edge. There is one per vertex,
            // which PointInPolygon relies on.
            normals.push_back(direction.CrossProduct(*planeNormal));
        }
        allNormals.push_back(std::move(normals));
        allDirections.push_back(std::move(directions));
    }
    MaskNormals = std::move(allNormals);
    MaskPlanes = std::move(allDirections);
}

const List<Vector3>& Mask::GetMaskVertices() const {
    return KeyframeOf(MaskVertices, m_keyframe);
}

bool Mask::PointInMask(const Vector3& point, const Vector3& scale) const {
    switch (Type.Value()) {
        case MaskType::ConvexPolygon:
            return PointInPolygon(point, scale);
        case MaskType::Triangles:
            return PointInTriangles(point, scale);
        default:
            return false;
    }
}

bool Mask::PointInPolygon(const Vector3& point, const Vector3& scale) const {
    const Polygon& vertices = GetMaskVertices();
    const Polygon& normals = KeyframeOf(MaskNormals, m_keyframe);
    // A zero scale on any axis leaves no area to hit and would divide by zero below.
    const bool flattened = scale.x == 0 || scale.y == 0 || scale.z == 0;
    if (MaskVertices.Value().empty() || normals.size() < vertices.size() || flattened) {
        return false;
    }
    // The normals are those of the unscaled polygon, so the point goes there.
    const Vector3 unscaled{point.x / scale.x, point.y / scale.y, point.z / scale.z};
    // In a convex polygon a point is inside only if it passes the test of every edge, so the first
    // failure settles it.
    for (size_t index = 0; index < vertices.size(); ++index) {
        if (!Math::PointPlaneTest(unscaled, vertices[index], normals[index])) {
            return false;
        }
    }
    return true;
}

bool Mask::PointInTriangles(const Vector3& point, const Vector3& scale) const {
    const Polygon& vertices = GetMaskVertices();
    const auto corner = [&](size_t index) { return Scaled(vertices[index], scale); };
    // Each three vertices form a triangle and leftovers are ignored: 7 vertices give 2 triangles.
    for (size_t first = 0; first + 3 <= vertices.size(); first += 3) {
        if (PointInTriangle(point, corner(first), corner(first + 1), corner(first + 2))) {
            return true;
        }
    }
    return false;
}

void Mask::Update(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) {
    // Properties advance first, so the keyframe is chosen from their updated values.
    m_properties.Update(dt, frame);
    InternalUpdate(device, dt, frame, synchronous);
}

void Mask::InternalUpdate(GraphicsDevice& /*device*/, RealFloat /*dt*/, RealFloat frame, bool /*synchronous*/) {
    const List<RealFloat>& starts = Keyframes.Value();
    // Counts the keyframes that start at or before the frame. With starts 0, 10 and 20, frame 10
    // gives 2 and so keyframe 1; a frame before the first start also uses keyframe 0.
    const size_t begun = std::ranges::upper_bound(starts, frame) - starts.begin();
    m_keyframe = begun > 0 ? begun - 1 : 0;
}

bool Mask::Save(Serializer& out) {
    return out.WriteElement("Mask", [&] { return m_properties.Save(out); });
}

bool Mask::Load(Deserializer& in) {
    const bool loaded = m_properties.Load(in);
    // PointInMask rejects every point for an unset type, so data without one is treated as
    // triangles.
    if (Type.Value() == MaskType::NotSet) {
        Type = MaskType::Triangles;
    }
    return loaded;
}

void Mask::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"Mask");
    tracer->EmitAllocation(sizeof(Mask), MemoryType::Graphics);
    m_properties.Emit(tracer);
}

// ---- Combining masks

void MaskedPoint::Pass(const Mask& mask, bool inside) {
    // Only the first mask has nothing before it. One that takes away starts from a shown point,
    // since there would otherwise be nothing to remove; others start from a hidden one.
    const bool wasShown = std::exchange(m_isFirst, false) ? mask.TakesAway() : m_isShown;
    switch (mask.Mode.Value()) {
        case MaskMode::Subtract:
            m_isShown = wasShown && !inside;
            break;
        case MaskMode::Intersect:
            m_isShown = wasShown && inside;
            break;
        case MaskMode::Difference:
            m_isShown = wasShown != inside;
            break;
        default:
            m_isShown = wasShown || inside;
    }
}

}
