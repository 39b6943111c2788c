#pragma once

#include "drawables/meshes/AsyncAnimTrack.h"
#include "drawables/meshes/MeshInstance.h"
#include "drawables/meshes/SkeletalMesh.h"
#include "drawables/meshes/SyncAnimTrack.h"

namespace morvik::tilano {

// Draws a skinned mesh. Every update blends the poses of its active tracks into one matrix a bone, by which the
// material moves the vertices. Without an active track it shows the bind pose.
class SkeletalMeshInstance : public MeshInstance {
    MORVIK_NODE(SkeletalMeshInstance, MeshInstance)

public:
    SkeletalMeshInstance() = default;

    // Also configures the material, which therefore is set first.
    void SetMesh(const Ref<SkeletalMesh>& mesh);
    const Ref<SkeletalMesh>& GetMesh() const { return m_mesh; }

    // An index past the end leaves empty places before it.
    void SetTrack(const Ref<SyncAnimTrack>& track, size_t index);
    void SetTrack(const Ref<AsyncAnimTrack>& track, size_t index);
    size_t GetSyncTrackCount() const { return m_syncTracks.size(); }
    size_t GetAsyncTrackCount() const { return m_asyncTracks.size(); }
    // Null for an empty place, and past the end.
    Ref<SyncAnimTrack> GetSyncTrack(size_t index) const;
    Ref<AsyncAnimTrack> GetAsyncTrack(size_t index) const;

    // As of the last update.
    std::span<const Matrix4> GetBoneSpaces() const { return m_boneSpaces; }

    // A cube that holds the mesh however it turns about its centre, and moves with the root bone.
    AABB GetAABounds(const Matrix4& world) const override;
    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) override;
    // Draws three bars above the mesh for each active track: its position, its blend mode and its weight.
    void DebugAnimTracks(GraphicsDevice& device) const;

    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const SkeletalMeshInstance& other);

    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void InternalDrawSetup(GraphicsDevice& device, DrawParams& params) override;
    bool InternalSave(Serializer& out) override;
    bool InternalLoad(Deserializer& in) override;

private:
    // The sync tracks first.
    template <class Visitor>
    void ForEachTrack(Visitor visit) const;

    RealFloat GetNormalizationFactor() const;
    void BlendTracks();
    static void BlendTransforms(SkeletalTypes::Pose accumulator, SkeletalTypes::ConstPose pose, RealFloat weight);

    Ref<SkeletalMesh> m_mesh;
    List<Ref<SyncAnimTrack>> m_syncTracks;
    List<Ref<AsyncAnimTrack>> m_asyncTracks;
    List<Matrix4> m_boneSpaces;
    Binary m_boneSpaceBytes;  // borrows them, for the material
};

}
