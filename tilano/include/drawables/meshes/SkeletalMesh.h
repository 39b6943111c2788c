#pragma once

#include "drawables/meshes/MeshBase.h"
#include "drawables/meshes/Skeleton.h"
#include "material/BuiltInMaterials.h"

namespace morvik::tilano {

// Through these a material skins a mesh.
namespace blocks {

inline constexpr BlockName kBoneSpaces = u"BoneSpaces";  // an array of Matrix4, with room for every bone

// Bone transforms.
inline constexpr BlockName kPositionAnimation = u"PositionAnimation";
inline constexpr BlockName kNormalAnimation = u"NormalAnimation";
inline constexpr BlockName kTangentAnimation = u"TangentAnimation";

}

// A mesh whose vertices follow the bones of a skeleton. Made by the class name "SkeletalMesh".
class SkeletalMesh : public MeshBase {
public:
    SkeletalMesh();
    SkeletalMesh(const SkeletalMesh& other);

    // Both have VertexInfluenceCount entries for each vertex, vertex after vertex.
    ListProperty<RealFloat> BoneWeights;
    ListProperty<uint16_t> BoneIndices;                  // places in the skeleton's list of bones
    ExtendedProperty<uint32_t> VertexInfluenceCount{0};  // 1 to 4; with any other count nothing is skinned

    MeshType::Enum GetType() const override { return MeshType::Skeletal; }

    void SetSkeleton(const Ref<Skeleton>& skeleton) { m_skeleton = skeleton; }
    const Ref<Skeleton>& GetSkeleton() const { return m_skeleton; }

    // Tells the material's bone transforms how many bones move a vertex. Always true.
    virtual bool ConfigureMaterial(MaterialProperty& material);

    void Emit(MemoryTracer* tracer) override;

protected:
    bool InternalSave(Serializer& out) override;
    bool InternalLoad(Deserializer& in) override;

private:
    void RegisterSkeletalMeshProperties();

    Ref<Skeleton> m_skeleton;
};

}
