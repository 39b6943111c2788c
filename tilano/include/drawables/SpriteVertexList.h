#pragma once

#include "core/containers/List.h"
#include "core/math/AABB.h"
#include "core/math/Matrix4.h"
#include "core/math/Vector2.h"
#include "core/math/Vector3.h"
#include "scene/properties/PropertyBase.h"

namespace morvik::tilano {

// The vertices of a sprite or of a batch of them, as three lists of one length. It can be stored as a property.
class SpriteVertexList : public PropertyBase {
public:
    size_t size() const { return positions.size(); }
    bool empty() const { return positions.empty(); }

    // New vertices are zero, and the memory of dropped ones is kept. False, with nothing changed, without memory.
    bool Resize(size_t count);
    bool Grow(size_t count) { return Resize(size() + count); }
    void Clear() { Resize(0); }

    void SetAt(size_t index, const Vector3& position, const Vector2& uv, const Vector3& normal);
    void SetVertex(const SpriteVertexList& source, size_t sourceIndex, size_t index);
    // The target gets the vertex that lies at `t` on the way between two of these. Its normal is not renormalised.
    void Interpolate(size_t from, size_t to, RealFloat t, SpriteVertexList& target, size_t targetIndex) const;

    // The box around the positions as the matrix moves them.
    AABB GetAABounds(const Matrix4& world) const;

    // False, with nothing changed, unless all three lists are stored and equally long.
    bool Load(Deserializer& in) override;
    bool Serialize(Serializer& out) override;
    bool Clone(const IPropertySerialize& source) override;
    void Emit(MemoryTracer* tracer) override;

    List<Vector3> positions;
    List<Vector2> uvs;
    List<Vector3> normals;
};

}
