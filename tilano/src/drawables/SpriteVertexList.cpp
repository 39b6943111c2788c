/*
 * Holds a polygon as three parallel lists in which one index stands for one point. Resize and Load
 * keep the lists equally long, which the methods that read or write a point rely on, as they use
 * one index for all three. SetVertex and Interpolate write through SetAt and do not grow the
 * target, so it must have been resized beforehand.
 */
#include "drawables/SpriteVertexList.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

namespace morvik::tilano {

bool SpriteVertexList::Resize(size_t count) {
    const size_t before = size();
    if (positions.resize(count) && uvs.resize(count) && normals.resize(count)) {
        return true;
    }
    // The lists are resized one after the other, so a failure can leave them uneven; going back to
    // the old count evens them out.
    Resize(before);
    return false;
}

void SpriteVertexList::SetAt(size_t index, const Vector3& position, const Vector2& uv, const Vector3& normal) {
    positions[index] = position;
    uvs[index] = uv;
    normals[index] = normal;
}

void SpriteVertexList::SetVertex(const SpriteVertexList& source, size_t sourceIndex, size_t index) {
    SetAt(index, source.positions[sourceIndex], source.uvs[sourceIndex], source.normals[sourceIndex]);
}

void SpriteVertexList::Interpolate(size_t from, size_t to, RealFloat t, SpriteVertexList& target,
                                   size_t targetIndex) const {
    // t runs from 0 at the first point to 1 at the second: 10 and 20 at 0.25 give 12.5.
    const auto between = [=](const auto& list) { return list[from] + (list[to] - list[from]) * t; };
    target.SetAt(targetIndex, between(positions), between(uvs), between(normals));
}

AABB SpriteVertexList::GetAABounds(const Matrix4& world) const {
    AABB box = AABB::AroundNothing();
    for (const Vector3& position : positions) {
        // Points are moved to world space before they are measured, so a turned polygon gets the
        // box of its turned points.
        box.Include(world * position);
    }
    return box;
}

bool SpriteVertexList::Load(Deserializer& in) {
    // Reading into a local list keeps the present polygon whole when an entry is missing or the
    // lengths differ.
    SpriteVertexList loaded;
    const bool complete =
        in.Read("Position", loaded.positions) && in.Read("UV", loaded.uvs) && in.Read("Normal", loaded.normals);
    if (!complete || loaded.uvs.size() != loaded.size() || loaded.normals.size() != loaded.size()) {
        return false;
    }
    *this = loaded;
    return true;
}

bool SpriteVertexList::Serialize(Serializer& out) {
    return out.Write("Position", positions) && out.Write("UV", uvs) && out.Write("Normal", normals);
}

bool SpriteVertexList::Clone(const IPropertySerialize& source) {
    // A source of another type is refused and changes nothing.
    const auto* other = dynamic_cast<const SpriteVertexList*>(&source);
    if (other) {
        *this = *other;
    }
    return other != nullptr;
}

void SpriteVertexList::Emit(MemoryTracer* tracer) {
    tracer->EmitAllocation(sizeof(SpriteVertexList));
    tracer->EmitListAllocation(positions);
    tracer->EmitListAllocation(uvs);
    tracer->EmitListAllocation(normals);
}

}
