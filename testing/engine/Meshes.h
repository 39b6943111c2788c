#pragma once

// Small meshes, skeletons and nine-patches. An engine must be running. The assets are in the current libraries, so
// that they are saved with a scene.

#include "drawables/meshes/SkeletalMeshInstance.h"
#include "drawables/meshes/StaticMeshInstance.h"
#include "drawables/ninepatch/NinePatchSprite.h"

namespace morvik::test {

// About the origin, with normals, and a whole texture on each face.
Ref<tilano::StaticMesh> MakeCube(RealFloat side);
// With the built-in material "Texture", as the parent's last child.
Ref<tilano::StaticMeshInstance> AddCube(tilano::Node& parent, const Vector3& centre, RealFloat side);

// Each bone is the child of the one before, and rests `length` further along x.
Ref<tilano::Skeleton> MakeChain(uint32_t bones, RealFloat length);
// A strip from the origin to (2 * length, width), with a whole texture on it. Its far end follows the second bone, and
// the rest the first. With more than one influence, the far end follows the first bone too, by `share`.
Ref<tilano::SkeletalMesh> MakeLimb(RealFloat length, RealFloat width, uint32_t influences = 1, RealFloat share = 0);
// With a material that skins by up to 64 bones and shows the texture in "Map2", as the parent's last child.
Ref<tilano::SkeletalMeshInstance> AddSkinned(tilano::Node& parent, const Ref<tilano::SkeletalMesh>& mesh);

// At one keyframe a second.
Ref<tilano::SkeletalAnimation> MakeAnimation(const List<List<tilano::SkeletalTypes::BoneTransformation>>& keyframes);

// A new track, after the instance's others of its kind.
template <class Track>
Ref<Track> AddTrack(tilano::SkeletalMeshInstance& instance, const Ref<tilano::SkeletalAnimation>& animation) {
    const auto track = MakeRef<Track>();
    track->SetAnimation(animation);
    constexpr bool sync = std::is_same_v<Track, tilano::SyncAnimTrack>;
    instance.SetTrack(track, sync ? instance.GetSyncTrackCount() : instance.GetAsyncTrackCount());
    return track;
}

// The same spans along both axes. The info becomes the library's for that texture.
Ref<tilano::NinePatchSprite> AddNinePatch(tilano::Node& parent, const SizeI& size, const Ref<tilano::Texture>& texture,
                                          const List<Vector2I>& spans);

}
