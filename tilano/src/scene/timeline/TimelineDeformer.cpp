/*
 * Swaps a child timeline for a skinned mesh and back as the mesh's sync tracks go on and off.
 * DeformableLoad makes the deformer, whose constructor listens to the tracks. Turning on takes two
 * steps: OnDeformTrigger queues a snapshot, and the swap waits until OnDeformTextureReady has put
 * it on the mesh. Turning off happens at once, so a snapshot may arrive too late, which
 * m_deforming tells.
 */
#include "scene/timeline/TimelineDeformer.h"

#include "scene/timeline/Timeline.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <utility>

namespace morvik::tilano {

namespace {

// What modelling tools call a mesh's diffuse texture.
constexpr BlockName kTextureNames[] = {u"Map2", u"map7", u"DiffuseMap0"};

template <class T, class Iterator>
T* FirstOfType(Iterator first, Iterator last) {
    const Iterator found = std::find_if(first, last, [](Node* node) { return tilano_cast<T>(node) != nullptr; });
    return found == last ? nullptr : static_cast<T*>(found->get());
}

template <class T>
T* LastChild(const Node& parent) {
    return FirstOfType<T>(parent.GetChildren().rbegin(), parent.GetChildren().rend());
}

}

// LoadChildren calls this after the last child when Deformable is set, and fails with it when
// there is no mesh.
bool Timeline::DeformableLoad() {
    auto* mesh = FirstOfType<SkeletalMeshInstance>(ChildBegin(), ChildEnd());
    if (!mesh) {
        return false;
    }
    mesh->SetCullMode(CullMode::None);
    // Without sync tracks nothing could bring the mesh out, so the mode is turned off and an
    // earlier deformer dropped, yet loading succeeds.
    Deformable = mesh->GetSyncTrackCount() > 0;
    m_deformer = Deformable.Value() ? MakeRef<TimelineDeformer>(*this, *mesh) : nullptr;
    BuildUpdateTree();
    return true;
}

TimelineDeformer::TimelineDeformer(Timeline& owner, SkeletalMeshInstance& mesh) : m_owner(owner), m_mesh(&mesh) {
    for (size_t index = 0; index < mesh.GetSyncTrackCount(); ++index) {
        if (const Ref<SyncAnimTrack> track = mesh.GetSyncTrack(index)) {
            track->AnimationEnabled.GetOnChange().connect(this, &TimelineDeformer::OnDeformTrigger);
            m_tracks.push_back(track);
        }
    }
}

TimelineDeformer::~TimelineDeformer() {
    for (const Ref<SyncAnimTrack>& track : m_tracks) {
        track->AnimationEnabled.GetOnChange().disconnect(this, &TimelineDeformer::OnDeformTrigger);
    }
}

// Loading is too early for that: any thread may load, but only an update may ask for a snapshot.
void TimelineDeformer::OnUpdate() {
    if (!std::exchange(m_started, true)) {
        OnDeformTrigger(true);
    }
}

// Asks the tracks, and does not count their announcements: a property also announces a value that it had already.
void TimelineDeformer::OnDeformTrigger(const bool& /*enabled*/) {
    const bool deforming = std::ranges::any_of(m_tracks, [](auto& track) { return track->AnimationEnabled.Value(); });
    // With two tracks on, one going off leaves the answer true, as before, and nothing is done;
    // the mesh is hidden when the second goes off too.
    if (std::exchange(m_deforming, deforming) == deforming) {
        return;
    }
    if (!deforming) {
        ShowMesh(false);
    } else if (auto* source = LastChild<Timeline>(m_owner)) {
        RequestTexture(*source);
    }
}

void TimelineDeformer::RequestTexture(Timeline& source) {
    const auto [width, height] = source.Dimensions.Value();
    // This runs later, when the snapshot queue is processed. It holds the timeline as well as the
    // deformer, since m_owner is a plain reference and keeps nothing alive.
    const auto onReady = [self = Ref<TimelineDeformer>(this), owner = Ref<Timeline>(&m_owner)](Ref<Texture> texture) {
        self->OnDeformTextureReady(texture);
    };
    Timeline::AddPendingSnapshotTimeline(&source, onReady, {0, 0, width, height}, 1, ReadPixelsMode::TopDown);
}

void TimelineDeformer::OnDeformTextureReady(const Ref<Texture>& texture) {
    if (!m_deforming) {
        Debug::Trace(TraceLevel::Warning, "Deformation texture discarded; deformation is already disabled.\n");
        return;
    }
    auto* mesh = LastChild<SkeletalMeshInstance>(m_owner);
    if (!mesh || !texture) {
        return;  // the source stays in sight
    }
    const auto accepts = [&](const BlockName& name) { return mesh->MaterialInstance.SetTexture(name, texture); };
    // The search stops at the first name that the material accepts, so the order of kTextureNames
    // decides which texture is replaced.
    if (std::ranges::any_of(kTextureNames, accepts)) {
        ShowMesh(true);
    } else {
        Debug::Trace(TraceLevel::Error,
                     "Failed to locate appropriate diffuse texture to attach deformation texture to in mesh.\n");
    }
}

void TimelineDeformer::ShowMesh(bool show) {
    auto* mesh = LastChild<SkeletalMeshInstance>(m_owner);
    auto* source = LastChild<Timeline>(m_owner);
    // Both or neither: hiding one without the other to show would leave a gap.
    if (!mesh || !source) {
        return;
    }
    source->SetVisible(!show);
    mesh->SetVisible(show);
    if (!show) {
        mesh->MaterialInstance.SetTexture(blocks::kDiffuseMap, nullptr);
    }
}

}
