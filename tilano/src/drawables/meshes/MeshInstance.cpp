#include "drawables/meshes/MeshInstance.h"

#include "drawables/meshes/MeshBase.h"

namespace morvik::tilano {

MeshInstance::MeshInstance() {
    m_properties.Register("Size", &Size);
    m_properties.Register("DepthTest", &DepthTest);
}

void MeshInstance::CopyFrom(const MeshInstance& other) {
    RenderableNode::CopyFrom(other);
    m_cullMode = other.m_cullMode;
}

void MeshInstance::InternalDrawSetup(GraphicsDevice& device, DrawParams& params) {
    RenderableNode::InternalDrawSetup(device, params);
    MaterialInstance.SetVertexParameter(blocks::kWorldToView, params.modelViewProjection);

    params.flags |= DrawFlags::DepthWrite;
    if (DepthTest.Value()) {
        params.flags |= DrawFlags::DepthTest;
    }
    if (m_cullMode == CullMode::Front) {
        params.flags |= DrawFlags::CullFront;
    } else if (m_cullMode == CullMode::Back) {
        params.flags |= DrawFlags::CullBack;
    }
}

void MeshInstance::DrawMesh(GraphicsDevice& device, const DrawParams& params, MeshBase* mesh) {
    SetZOffset(MaterialInstance, params.depth);
    if (mesh) {
        mesh->Draw(device, MaterialInstance, params);
    }
}

void MeshInstance::Emit(MemoryTracer* tracer) {
    RenderableNode::Emit(tracer);
    tracer->EmitTag(u"MeshInstance");
    tracer->EmitType(MemoryType::Mesh);
}

}
