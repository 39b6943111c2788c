#include "drawables/meshes/SkeletalAnimation.h"

#include "scene/Interpolate.h"

#include <algorithm>

namespace morvik::tilano {

using SkeletalTypes::BoneTransformation;
using SkeletalTypes::ConstPose;
using SkeletalTypes::Pose;

namespace {

Quaternion HamiltonProduct(const Quaternion& a, const Quaternion& b) {
    return {.x = a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
            .y = a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            .z = a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w,
            .w = a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

}

SkeletalAnimation::SkeletalAnimation() : Asset("SkeletalAnimation") {
    m_properties.Clear();  // files have the name before the key
    m_properties.Register("Name", &Name);
    m_properties.Register("ID", &ID);
    m_properties.Register("SkeletonID", &SkeletonID);
}

bool SkeletalAnimation::SetKeyframe(ConstPose pose) {
    return (m_keyframes.empty() || pose.size() == GetBoneCount()) && m_keyframes.emplace_back(pose.begin(), pose.end());
}

// ---- Sampling

void SkeletalAnimation::GetKeyframes(RealFloat time, size_t& index, RealFloat& fraction) const {
    const size_t last = m_keyframes.empty() ? 0 : m_keyframes.size() - 1;
    index = std::min<size_t>(SaturatingCast<uint32_t>(time), last);
    const RealFloat beyond = time - static_cast<RealFloat>(index);
    fraction = index < last && beyond > 0 ? beyond : 1;
}

void SkeletalAnimation::GetTransformations(RealFloat time, Pose pose) const {
    const size_t count = std::min(pose.size(), GetBoneCount());
    std::ranges::fill(pose.subspan(count), BoneTransformation());
    if (count == 0) {
        return;
    }
    size_t index = 0;
    RealFloat fraction = 1;
    GetKeyframes(time, index, fraction);
    std::copy_n(m_keyframes[index].begin(), count, pose.begin());
    if (fraction != 1) {
        InterpolateAndReplaceBones(pose, m_keyframes[index + 1], fraction);
    }
}

// ---- Blending

BoneTransformation SkeletalAnimation::InterpolateBone(const BoneTransformation& a, const BoneTransformation& b,
                                                      RealFloat t) {
    return {Tween(t, 1, a.rotation, b.rotation), Tween(t, 1, a.translation, b.translation)};
}

void SkeletalAnimation::InterpolateAndSumBone(const BoneTransformation& source, BoneTransformation& accumulator,
                                              RealFloat weight) {
    const BoneTransformation part = InterpolateBone({}, source, weight);
    accumulator.translation += part.translation;
    accumulator.rotation = HamiltonProduct(part.rotation, accumulator.rotation);
}

void SkeletalAnimation::InterpolateAndReplaceBone(BoneTransformation& target, const BoneTransformation& source,
                                                  RealFloat weight) {
    target = InterpolateBone(target, source, weight);
}

void SkeletalAnimation::InterpolateAndReplaceBones(Pose target, ConstPose source, RealFloat weight) {
    for (size_t bone = 0; bone < std::min(target.size(), source.size()); ++bone) {
        InterpolateAndReplaceBone(target[bone], source[bone], weight);
    }
}

// ---- Files

bool SkeletalAnimation::Save(Serializer& out) {
    return out.WriteElement("Animation", GetSerializeType(),
                            [&] { return m_properties.Save(out) && InternalSave(out); });
}

bool SkeletalAnimation::InternalSave(Serializer& out) {
    return out.Write("Framerate", m_framerate) && out.Write("Transformations", m_keyframes);
}

bool SkeletalAnimation::InternalLoad(Deserializer& in) {
    m_keyframes.clear();
    return in.Read("Framerate", m_framerate) && in.ForEachNode("Transformations", [&] {
        return in.ReadBytes("item") && SetKeyframe(in.ReadArray<BoneTransformation>("item"));
    });
}

void SkeletalAnimation::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"SkeletalAnimation");
    tracer->EmitAllocation(sizeof(SkeletalAnimation));
    for (const List<BoneTransformation>& keyframe : m_keyframes) {
        tracer->EmitListAllocation(keyframe);
    }
    Asset::Emit(tracer);
}

}
