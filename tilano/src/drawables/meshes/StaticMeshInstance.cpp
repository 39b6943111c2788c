#include "drawables/meshes/StaticMeshInstance.h"

#include "content/LibraryManager.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

StaticMeshInstance::StaticMeshInstance() {
    m_properties.Register("MeshID", &m_meshId);
}

void StaticMeshInstance::CopyFrom(const StaticMeshInstance& other) {
    MeshInstance::CopyFrom(other);
    m_mesh = other.m_mesh;
}

void StaticMeshInstance::SetMesh(const Ref<StaticMesh>& mesh) {
    m_meshId = mesh ? mesh->GetID() : 0;
    m_mesh = mesh;
}

AABB StaticMeshInstance::GetAABounds(const Matrix4& world) const {
    return m_mesh ? m_mesh->GetAABounds(world) : AABB();
}

void StaticMeshInstance::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    MeshInstance::Draw(device, params, pass);
    DrawMesh(device, params, m_mesh.get());
}

bool StaticMeshInstance::InternalLoad(Deserializer& in) {
    if (!MeshInstance::InternalLoad(in)) {
        return false;
    }
    const Ref<MeshBase> mesh = LibraryManager::Instance().GetCurrentMeshLibrary().FindRef(m_meshId.Value());
    if (!mesh) {
        Debug::Trace(TraceLevel::Error, "Unable to find static mesh for %s\n", Name.Value());
        return false;
    }
    if (!mesh->GetStaticMesh()) {
        Debug::Trace(TraceLevel::Error, "%s doesn't contain a static mesh\n", Name.Value());
        return false;
    }
    SetMesh(mesh->GetStaticMesh());
    return true;
}

void StaticMeshInstance::Emit(MemoryTracer* tracer) {
    MeshInstance::Emit(tracer);
    tracer->EmitObject(m_mesh.get());
}

}
