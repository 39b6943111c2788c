#pragma once

#include "content/Asset.h"
#include "content/Library.h"
#include "core/math/AABB.h"
#include "core/math/Matrix4.h"
#include "core/math/Vector2.h"

#include <span>

namespace morvik::tilano {

class GraphicsDevice;
class MaterialProperty;
class SkeletalMesh;
class StaticMesh;
struct DrawParams;

struct MeshType {
    enum Enum : int { Static, Skeletal };
};

// Triangles that any number of mesh instances draw. Meshes are made by class name, so that they are the back end's
// subclass, which hands them to the GPU at the first draw. Filled by one thread, then drawn on the render thread.
class MeshBase : public Asset<> {
public:
    ListProperty<Vector3> Vertices;
    ListProperty<Vector3> Normals;        // one a vertex, or none
    ListProperty<Vector2> TextureCoords;  // set after set, each with one a vertex; or none
    ListProperty<Vector4> Tangents;       // likewise
    ListProperty<uint16_t> Indices;       // three a triangle
    ExtendedProperty<uint32_t> UVSetCount{1};

    virtual MeshType::Enum GetType() const = 0;
    // Null for a mesh of the other kind.
    StaticMesh* GetStaticMesh();
    const StaticMesh* GetStaticMesh() const;
    SkeletalMesh* GetSkeletalMesh();
    const SkeletalMesh* GetSkeletalMesh() const;

    // The list's elements if it has that many for each vertex. Any other list counts as absent, with one warning.
    template <class T>
    std::span<const T> GetStream(const ListProperty<T>& list, uint32_t perVertex = 1) const {
        return FitsVertices(list.Value().size(), perVertex) ? list.Value() : std::span<const T>();
    }
    // Whether every index names a vertex.
    bool HasValidIndices() const;

    // Loading does this; call it after a change of the Vertices.
    void RecalculateAABounds();
    // The two corners of its box as the matrix moves them. They are not sorted again.
    virtual AABB GetAABounds(const Matrix4& world) const;

    // Sets the GPU's side up, until that has once succeeded. Always true.
    bool Init();
    virtual void Draw(GraphicsDevice& device, MaterialProperty& material, const DrawParams& params);

    void Emit(MemoryTracer* tracer) override;

protected:
    explicit MeshBase(Tag className);
    // Gives a new mesh the other's data, but nothing of what the GPU holds.
    void CopyFrom(const MeshBase& other);

    virtual bool InternalInit() { return true; }
    bool InternalLoad(Deserializer& in) override;

    bool m_initialized = false;

private:
    void RegisterMeshBaseProperties();
    bool FitsVertices(size_t length, uint32_t perVertex) const;

    AABB m_bounds;
    mutable bool m_warnedOfLength = false;
};

class MeshLibrary final : public Library<MeshBase> {
public:
    MeshLibrary() : Library("MeshLibrary") {}
};

}
