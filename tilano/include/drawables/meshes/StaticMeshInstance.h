#pragma once

#include "drawables/meshes/MeshInstance.h"
#include "drawables/meshes/StaticMesh.h"

namespace morvik::tilano {

// Draws a mesh without bones.
class StaticMeshInstance : public MeshInstance {
    MORVIK_NODE(StaticMeshInstance, MeshInstance)

public:
    StaticMeshInstance();

    // To be saved with the node, the mesh needs an ID and must be in the mesh library.
    void SetMesh(const Ref<StaticMesh>& mesh);
    const Ref<StaticMesh>& GetMesh() const { return m_mesh; }

    AABB GetAABounds(const Matrix4& world) const override;
    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const StaticMeshInstance& other);

    void InternalRender(GraphicsDevice& /*device*/) override {}
    bool InternalLoad(Deserializer& in) override;

private:
    ExtendedProperty<uint32_t> m_meshId{0};
    Ref<StaticMesh> m_mesh;
};

}
