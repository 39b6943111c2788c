#pragma once

#include "drawables/meshes/SkeletalMeshInstance.h"

namespace morvik::tilano {

class Timeline;

// The deformable mode of a timeline that holds a skinned mesh and another timeline, the source. While any sync track
// of the mesh is enabled, the mesh is shown in the source's place, wearing a snapshot of it.
// Belongs to that timeline, and to its thread.
class TimelineDeformer : public Referenced {
public:
    TimelineDeformer(Timeline& owner, SkeletalMeshInstance& mesh);
    ~TimelineDeformer() override;

    // Whether that is the mesh, which must be updated even while it is hidden: its tracks bring it out.
    bool Watches(const Node& node) const { return &node == m_mesh.get(); }

    // Comes before the timeline's children are updated. The first time, it looks for tracks that are on from the start,
    // in a file or a copy, and so announce no change.
    void OnUpdate();

private:
    void OnDeformTrigger(const bool& enabled);
    void RequestTexture(Timeline& source);
    void OnDeformTextureReady(const Ref<Texture>& texture);
    void ShowMesh(bool show);

    Timeline& m_owner;
    const Ref<SkeletalMeshInstance> m_mesh;
    List<Ref<SyncAnimTrack>> m_tracks;
    bool m_started = false;
    bool m_deforming = false;
};

}
