#include "drawables/meshes/SkeletalMeshInstance.h"

#include "content/LibraryManager.h"
#include "graphics/GraphicsDevice.h"
#include "scene/Dirty.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {

using SkeletalTypes::BoneTransformation;
using SkeletalTypes::Pose;

namespace {

// Scratch for all instances. It grows as they update, and not as they load, which other threads do.
Pose GetTransformBlendCache(size_t count) {
    static auto& s_transformBlendCache = *new List<BoneTransformation>;
    s_transformBlendCache.resize(std::max(count, s_transformBlendCache.size()));
    return Pose(s_transformBlendCache).first(count);
}

bool TakesPartInBlend(const AnimTrack& track) {
    return track.IsActive() && track.GetAnimation();
}

template <class Track>
void PlaceTrack(List<Ref<Track>>& tracks, const Ref<Track>& track, size_t index) {
    if (index < tracks.size() || tracks.resize(index + 1)) {
        tracks[index] = track;
    }
}

template <class Track>
List<Ref<Track>> CopyTracks(List<Ref<Track>> tracks) {
    for (Ref<Track>& track : tracks) {
        track = track ? MakeRef<Track>(*track) : nullptr;
    }
    return tracks;
}

template <class Track>
bool SaveTracks(Serializer& out, Tag tag, const List<Ref<Track>>& tracks) {
    return std::ranges::all_of(tracks, [&](const Ref<Track>& track) {
        return !track || out.WriteElement(tag, [&] { return track->Save(out); });
    });
}

template <class Track>
bool LoadTracks(Deserializer& in, Tag tag, List<Ref<Track>>& tracks) {
    tracks.clear();
    return in.ForEachNode(tag, [&] {
        const auto track = MakeRef<Track>();
        return track->Load(in) && tracks.push_back(track);
    });
}

}

void SkeletalMeshInstance::CopyFrom(const SkeletalMeshInstance& other) {
    MeshInstance::CopyFrom(other);
    m_boneSpaces = other.m_boneSpaces;
    SetMesh(other.m_mesh);
    m_syncTracks = CopyTracks(other.m_syncTracks);
    m_asyncTracks = CopyTracks(other.m_asyncTracks);
}

void SkeletalMeshInstance::SetMesh(const Ref<SkeletalMesh>& mesh) {
    m_mesh = mesh;
    m_boneSpaces.resize(mesh && mesh->GetSkeleton() ? mesh->GetSkeleton()->GetBoneCount() : 0);
    m_boneSpaceBytes = Binary(m_boneSpaces.data(), m_boneSpaces.size() * sizeof(Matrix4));
    MaterialInstance.SetArrayParameter<Matrix4>(blocks::kBoneSpaces, m_boneSpaceBytes);  // the old ones may be gone
    if (mesh) {
        mesh->ConfigureMaterial(MaterialInstance);
    }
}

// ---- Tracks

void SkeletalMeshInstance::SetTrack(const Ref<SyncAnimTrack>& track, size_t index) {
    PlaceTrack(m_syncTracks, track, index);
}

void SkeletalMeshInstance::SetTrack(const Ref<AsyncAnimTrack>& track, size_t index) {
    PlaceTrack(m_asyncTracks, track, index);
}

Ref<SyncAnimTrack> SkeletalMeshInstance::GetSyncTrack(size_t index) const {
    return index < m_syncTracks.size() ? m_syncTracks[index] : nullptr;
}

Ref<AsyncAnimTrack> SkeletalMeshInstance::GetAsyncTrack(size_t index) const {
    return index < m_asyncTracks.size() ? m_asyncTracks[index] : nullptr;
}

// By index, because the subscribers of a track may set others.
template <class Visitor>
void SkeletalMeshInstance::ForEachTrack(Visitor visit) const {
    const auto visitAll = [&](const auto& tracks) {
        for (size_t index = 0; index < tracks.size(); ++index) {
            if (const auto track = tracks[index]) {
                visit(*track);
            }
        }
    };
    visitAll(m_syncTracks);
    visitAll(m_asyncTracks);
}

// ---- A frame

void SkeletalMeshInstance::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    MeshInstance::InternalUpdate(device, dt, time, synchronous);
    ForEachTrack([&](AnimTrack& track) {
        track.Update(dt, time);
        if (TakesPartInBlend(track)) {
            Dirty::SetDirty();
        }
    });
    if (m_mesh && m_mesh->GetSkeleton()) {
        BlendTracks();
    }
}

// A track that is alone keeps its weight, so that it eases in from the bind pose.
RealFloat SkeletalMeshInstance::GetNormalizationFactor() const {
    int count = 0;
    RealFloat sum = 0;
    ForEachTrack([&](const AnimTrack& track) {
        if (TakesPartInBlend(track)) {
            ++count;
            sum += track.GetBlendMode() == AnimBlendMode::Normalized ? track.GetWeight() : 0;
        }
    });
    if (count == 1) {
        return 1;
    }
    return sum == 0 ? 0 : 1 / sum;
}

void SkeletalMeshInstance::BlendTracks() {
    const size_t bones = m_boneSpaces.size();
    const Pose cache = GetTransformBlendCache(2 * bones);
    const Pose accumulator = cache.first(bones);
    const Pose pose = cache.last(bones);
    std::ranges::fill(accumulator, BoneTransformation());

    const RealFloat factor = GetNormalizationFactor();
    ForEachTrack([&](const AnimTrack& track) {
        if (TakesPartInBlend(track)) {
            track.EvaluateTransforms(pose);
            const bool normalized = track.GetBlendMode() == AnimBlendMode::Normalized;
            BlendTransforms(accumulator, pose, track.GetWeight() * (normalized ? factor : 1));
        }
    });
    m_mesh->GetSkeleton()->EvaluateSpaces(accumulator, m_boneSpaces);
}

void SkeletalMeshInstance::BlendTransforms(Pose accumulator, SkeletalTypes::ConstPose pose, RealFloat weight) {
    for (size_t bone = 0; bone < accumulator.size(); ++bone) {
        SkeletalAnimation::InterpolateAndSumBone(pose[bone], accumulator[bone], weight);
        accumulator[bone].rotation.Normalize();
    }
}

void SkeletalMeshInstance::InternalDrawSetup(GraphicsDevice& device, DrawParams& params) {
    MeshInstance::InternalDrawSetup(device, params);
    MaterialInstance.SetArrayParameter<Matrix4>(blocks::kBoneSpaces, m_boneSpaceBytes);
}

void SkeletalMeshInstance::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    MeshInstance::Draw(device, params, pass);
    DrawMesh(device, params, m_mesh.get());
}

AABB SkeletalMeshInstance::GetAABounds(const Matrix4& world) const {
    if (!m_mesh) {
        return {};
    }
    const AABB resting = m_mesh->GetAABounds(world);
    Vector3 centre = (resting.min + resting.max) / 2;
    const RealFloat radius = (resting.max - centre).Length();
    if (!m_boneSpaces.empty()) {
        centre += world * m_boneSpaces.front().GetTranslation() - world.GetTranslation();
    }
    const Vector3 reach{radius, radius, radius};
    return {centre - reach, centre + reach};
}

void SkeletalMeshInstance::DebugAnimTracks(GraphicsDevice& device) const {
    constexpr RealFloat kLineWidth = 2;
    constexpr RealFloat kBarsPerHeight = 20;
    constexpr Color kRed{1, 0, 0, 1};
    constexpr Color kGreen{0, 1, 0, 1};
    constexpr Color kBlue{0, 0, 1, 1};

    const Matrix4 toClipSpace = GetWorldMatrix() * device.GetViewMatrix() * device.GetProjectionMatrix();
    const AABB box = GetAABounds(Matrix4::Identity);
    const Vector3 extent = box.max - box.min;
    Vector3 start = box.min + Vector3{0, 0, extent.z / 2};
    const auto drawBar = [&](RealFloat length, const Color& color) {
        start.y -= extent.y / kBarsPerHeight;
        device.DebugLine(start, start + Vector3{length * extent.x, 0, 0}, toClipSpace, color, kLineWidth);
    };
    ForEachTrack([&](const AnimTrack& track) {
        if (track.IsActive()) {
            drawBar(track.GetPlaybackPercentage(), kGreen);
            drawBar(1, track.GetBlendMode() == AnimBlendMode::Additive ? kRed : kBlue);
            drawBar(track.GetWeight(), Color::White);
        }
    });
}

// ---- Files

bool SkeletalMeshInstance::InternalSave(Serializer& out) {
    return MeshInstance::InternalSave(out) && out.Write("MeshID", m_mesh ? m_mesh->GetID() : 0) &&
           SaveTracks(out, "SyncAnimTrack", m_syncTracks) && SaveTracks(out, "AsyncAnimTrack", m_asyncTracks);
}

bool SkeletalMeshInstance::InternalLoad(Deserializer& in) {
    uint32_t meshId = 0;
    Ref<MeshBase> mesh;
    if (!MeshInstance::InternalLoad(in) || !in.Read("MeshID", meshId) ||
        !LibraryManager::Instance().GetCurrentMeshLibrary().Find(meshId, mesh)) {
        return false;
    }
    if (!mesh->GetSkeletalMesh()) {
        Debug::Trace(TraceLevel::Error, "%s doesn't contain a skeletal mesh\n", Name.Value());
        return false;
    }
    SetMesh(mesh->GetSkeletalMesh());
    return LoadTracks(in, "SyncAnimTrack", m_syncTracks) && LoadTracks(in, "AsyncAnimTrack", m_asyncTracks);
}

void SkeletalMeshInstance::Emit(MemoryTracer* tracer) {
    MeshInstance::Emit(tracer);
    tracer->EmitListAllocation(m_boneSpaces);
    tracer->EmitListAllocation(m_syncTracks);
    tracer->EmitListAllocation(m_asyncTracks);
    ForEachTrack([&](AnimTrack& track) { tracer->EmitObject(&track); });
    tracer->EmitObject(m_mesh.get());
}

}
