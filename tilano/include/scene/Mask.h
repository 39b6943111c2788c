#pragma once

#include "core/math/Vector3.h"
#include "core/memory/Referenced.h"
#include "scene/properties/PrimitiveProperty.h"
#include "scene/properties/PropertyList.h"

namespace morvik::tilano {

class GraphicsDevice;

// How the device combines a mask with those around it. Stored in files.
struct MaskMode {
    enum Enum : int32_t { NotSet = -1, Add = 0, Subtract = 1, Intersect = 2, Difference = 5 };
};

// What a mask's vertices mean. Stored in files.
struct MaskType {
    enum Enum : int32_t {
        NotSet = 0,  // drawn as triangles, but never hit
        ConvexPolygon = 1,
        Triangles = 2,
    };
};

// A shape, in a node's own coordinates, that limits where the node and all below it are drawn and hit.
// It changes from keyframe to keyframe without blending. Used with its node.
class Mask : public Referenced, public ITraceable {
public:
    Mask();
    Mask(const Mask& other);

    RealProperty Opacity{1};  // only stored
    ExtendedProperty<MaskMode::Enum> Mode{MaskMode::NotSet};
    ExtendedProperty<MaskType::Enum> Type{MaskType::NotSet};
    ListProperty<RealFloat> Keyframes;  // ascending frames of the node's parent
    // One list for each keyframe. The last two belong to convex polygons and describe the edge that leaves each
    // vertex: the unit vector that points from it into the polygon, and its direction.
    ListProperty<List<Vector3>> MaskVertices;
    ListProperty<List<Vector3>> MaskNormals;
    ListProperty<List<Vector3>> MaskPlanes;

    // Whether it leaves a part of what it finds. The first of all masks then finds everything, and else nothing.
    bool TakesAway() const { return Mode.Value() == MaskMode::Subtract || Mode.Value() == MaskMode::Intersect; }

    // Appends the shape that holds from that frame on.
    void AddKeyframe(RealFloat frame, List<Vector3> vertices);
    // Takes the vertices as convex polygons, or as triangles if one of them turns both ways.
    void GenerateNormals();

    bool IsAnimated() const { return Keyframes.Value().size() > 1; }
    // Both concern the keyframe of the last update. Points on an edge are outside.
    const List<Vector3>& GetMaskVertices() const;
    bool PointInMask(const Vector3& point, const Vector3& scale) const;

    virtual void Update(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous);

    virtual bool Save(Serializer& out);
    virtual bool Load(Deserializer& in);
    void Emit(MemoryTracer* tracer) override;

protected:
    virtual void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous);

private:
    void RegisterProperties();
    bool PointInPolygon(const Vector3& point, const Vector3& scale) const;
    bool PointInTriangles(const Vector3& point, const Vector3& scale) const;

    PropertyList m_properties;
    size_t m_keyframe = 0;
};

// What a chain of masks makes of one point. It is taken through them as they are drawn, from the outermost in, and they
// combine as they do in the device's stencil buffer.
class MaskedPoint {
public:
    void Pass(const Mask& mask, bool inside);
    bool IsShown() const { return m_isShown; }

private:
    bool m_isShown = true;
    bool m_isFirst = true;
};

}
