#pragma once

#include "content/Asset.h"
#include "content/Library.h"
#include "drawables/meshes/SkeletalTypes.h"

namespace morvik::tilano {

// Poses of a skeleton at evenly spaced keyframes. A time in it counts keyframes: 1.5 lies between the second and the
// third. Filled before it is played, and only read afterwards.
class SkeletalAnimation : public Asset<> {
public:
    using BoneTransformation = SkeletalTypes::BoneTransformation;

    SkeletalAnimation();

    StringProperty Name{u""};
    ExtendedProperty<uint32_t> SkeletonID{0};  // only stored

    // In keyframes a second.
    void SetFramerate(RealFloat framerate) { m_framerate = framerate; }
    RealFloat GetFramerate() const { return m_framerate; }
    RealFloat GetLength() const { return static_cast<RealFloat>(m_keyframes.size()); }
    size_t GetBoneCount() const { return m_keyframes.empty() ? 0 : m_keyframes.front().size(); }

    // Appends one. False for a pose with another number of bones than the first.
    bool SetKeyframe(SkeletalTypes::ConstPose pose);

    // The keyframe at or before the time, and the part of the way to the next: 1 when the keyframe counts alone.
    void GetKeyframes(RealFloat time, size_t& index, RealFloat& fraction) const;
    // Fills the whole pose; bones that the animation lacks stay in their bind pose.
    void GetTransformations(RealFloat time, SkeletalTypes::Pose pose) const;

    // ---- Blending. Weights outside 0 to 1 extrapolate.

    static BoneTransformation InterpolateBone(const BoneTransformation& a, const BoneTransformation& b, RealFloat t);
    // Adds that part of the source's movement. The accumulator's rotation is not normalised.
    static void InterpolateAndSumBone(const BoneTransformation& source, BoneTransformation& accumulator,
                                      RealFloat weight);
    // These move the target that part of the way to the source.
    static void InterpolateAndReplaceBone(BoneTransformation& target, const BoneTransformation& source,
                                          RealFloat weight);
    static void InterpolateAndReplaceBones(SkeletalTypes::Pose target, SkeletalTypes::ConstPose source,
                                           RealFloat weight);

    bool Save(Serializer& out) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    bool InternalSave(Serializer& out) override;
    bool InternalLoad(Deserializer& in) override;

private:
    RealFloat m_framerate = 0;
    List<List<BoneTransformation>> m_keyframes;
};

class SkeletalAnimationLibrary final : public Library<SkeletalAnimation> {
public:
    SkeletalAnimationLibrary() : Library("SkeletalAnimationLibrary") {}
};

}
