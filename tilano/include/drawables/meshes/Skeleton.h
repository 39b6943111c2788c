#pragma once

#include "content/Asset.h"
#include "content/Library.h"
#include "core/math/Matrix4.h"
#include "drawables/meshes/SkeletalTypes.h"

namespace morvik::tilano {

// The bones of skinned meshes, parents before their children, and where they rest. It always has a bind matrix and
// an inverse for each bone. Filled before the meshes that use it are drawn, and only read afterwards.
class Skeleton : public Asset<> {
public:
    Skeleton();

    StringProperty Name{u""};

    // Bones that are new rest at the origin. False, with nothing changed, unless parents come first.
    bool SetBones(const List<SkeletalTypes::BoneInfo>& bones);
    size_t GetBoneCount() const { return m_bones.size(); }
    const SkeletalTypes::BoneInfo& GetBone(size_t index) const { return m_bones[index]; }

    // One matrix for each bone. One that has no inverse stands for its own.
    void SetBindPose(std::span<const Matrix4> matrices);
    std::span<const Matrix4> GetBindPose() const { return m_bindPose; }
    std::span<const Matrix4> GetInverseBindPose() const { return m_inverseBindPose; }

    // For each bone, the matrix that takes a vertex from the bind pose into this pose.
    void EvaluateSpaces(SkeletalTypes::ConstPose pose, std::span<Matrix4> spaces) const;

    // Whether the other has the same name and hierarchy, whatever its bones are called. `verbose` traces why not.
    bool Matches(const Skeleton& other, bool verbose) const;

    // A skeleton without bones saves, but does not load.
    bool Save(Serializer& out) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    bool InternalSave(Serializer& out) override;
    bool InternalLoad(Deserializer& in) override;

private:
    List<SkeletalTypes::BoneInfo> m_bones;
    List<Matrix4> m_bindPose;
    List<Matrix4> m_inverseBindPose;
};

class SkeletonLibrary final : public Library<Skeleton> {
public:
    SkeletonLibrary() : Library("SkeletonLibrary") {}
};

}
