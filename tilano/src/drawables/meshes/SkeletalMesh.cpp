#include "drawables/meshes/SkeletalMesh.h"

#include "content/LibraryManager.h"
#include "material/MaterialProperty.h"

namespace morvik::tilano {

SkeletalMesh::SkeletalMesh() : MeshBase("SkeletalMesh") {
    RegisterSkeletalMeshProperties();
}

SkeletalMesh::SkeletalMesh(const SkeletalMesh& other) : SkeletalMesh() {
    CopyFrom(other);
    m_skeleton = other.m_skeleton;
}

void SkeletalMesh::RegisterSkeletalMeshProperties() {
    m_properties.Register("BoneWeights", &BoneWeights);
    m_properties.Register("BoneIndices", &BoneIndices);
    m_properties.Register("VertexInfluenceCount", &VertexInfluenceCount);
}

bool SkeletalMesh::ConfigureMaterial(MaterialProperty& material) {
    const uint32_t influences = VertexInfluenceCount.Value();
    if (influences < 1 || influences > BoneTransformConfig::kMostInfluences) {
        return true;
    }
    for (const BlockName& block : {blocks::kPositionAnimation, blocks::kNormalAnimation, blocks::kTangentAnimation}) {
        material.SetBoneTransform(block, BoneTransformConfig::ForInfluences(static_cast<int>(influences)));
    }
    return true;
}

bool SkeletalMesh::InternalSave(Serializer& out) {
    return out.Write("SkelID", m_skeleton ? m_skeleton->GetID() : 0);
}

bool SkeletalMesh::InternalLoad(Deserializer& in) {
    uint32_t skeletonId = 0;
    return MeshBase::InternalLoad(in) && in.Read("SkelID", skeletonId) &&
           LibraryManager::Instance().GetCurrentSkeletonLibrary().Find(skeletonId, m_skeleton);
}

void SkeletalMesh::Emit(MemoryTracer* tracer) {
    MeshBase::Emit(tracer);
    tracer->EmitListAllocation(BoneWeights.Value());
    tracer->EmitListAllocation(BoneIndices.Value());
    tracer->EmitObject(m_skeleton.get());
}

}
