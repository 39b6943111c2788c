#include "drawables/meshes/Skeleton.h"

#include "core/diagnostics/Trace.h"
#include "core/io/ByteReader.h"

#include <algorithm>
#include <string>
#include <vector>

namespace morvik::tilano {

using SkeletalTypes::BoneInfo;

namespace {

// Stored before each bone's name, which has no terminator and no padding.
struct BoneHead {
    uint32_t index;
    uint32_t parentIndex;
    uint32_t nameLength;  // in UTF-16 units
};
static_assert(sizeof(BoneHead) == 12);

std::vector<std::byte> PackBones(const List<BoneInfo>& bones) {
    std::vector<std::byte> bytes;
    const auto append = [&](const auto* values, size_t count) {
        const auto packed = std::as_bytes(std::span(values, count));
        bytes.insert(bytes.end(), packed.begin(), packed.end());
    };
    const auto count = static_cast<uint32_t>(bones.size());
    append(&count, 1);
    for (const BoneInfo& bone : bones) {
        const BoneHead head{bone.index, bone.parentIndex, static_cast<uint32_t>(bone.name.size())};
        append(&head, 1);
        append(bone.name.Pointer(), bone.name.size());
    }
    return bytes;
}

bool UnpackBones(ByteReader in, List<BoneInfo>& bones) {
    const auto count = in.Read<uint32_t>();
    if (!in.Fits(count, sizeof(BoneHead)) || !bones.resize(count)) {
        return false;
    }
    for (BoneInfo& bone : bones) {
        const auto head = in.Read<BoneHead>();
        if (!in.Fits(head.nameLength, sizeof(char16_t))) {
            return false;
        }
        std::u16string name(head.nameLength, u'\0');
        in.ReadArray(name.data(), name.size());
        bone = {head.index, head.parentIndex, String(name.data(), name.size())};
    }
    return true;
}

}

Skeleton::Skeleton() : Asset("Skeleton") {
    m_properties.Register("Name", &Name);
}

bool Skeleton::SetBones(const List<BoneInfo>& bones) {
    for (size_t place = 1; place < bones.size(); ++place) {
        if (bones[place].parentIndex >= place) {
            return false;
        }
    }
    m_bones = bones;
    m_bindPose.resize(m_bones.size());
    m_inverseBindPose.resize(m_bones.size());
    return true;
}

void Skeleton::SetBindPose(std::span<const Matrix4> matrices) {
    for (size_t bone = 0; bone < std::min(matrices.size(), m_bones.size()); ++bone) {
        m_bindPose[bone] = m_inverseBindPose[bone] = matrices[bone];
        m_inverseBindPose[bone].Invert();
    }
}

void Skeleton::EvaluateSpaces(SkeletalTypes::ConstPose pose, std::span<Matrix4> spaces) const {
    const size_t count = std::min({m_bones.size(), pose.size(), spaces.size()});
    for (size_t bone = 0; bone < count; ++bone) {
        Matrix4 moved = Matrix4::Translation(pose[bone].translation);
        moved.SetRotation(pose[bone].rotation);
        const Matrix4 own = m_inverseBindPose[bone] * moved * m_bindPose[bone];
        spaces[bone] = bone == 0 ? own : own * spaces[m_bones[bone].parentIndex];
    }
}

bool Skeleton::Matches(const Skeleton& other, bool verbose) const {
    const auto mismatch = [verbose](const char* format, const auto&... arguments) {
        if (verbose) {
            Debug::Trace(TraceLevel::Error, format, arguments...);
        }
        return false;
    };
    if (Name.Value().View() != other.Name.Value().View()) {
        return mismatch("skeleton name mismatch, expecing %s found %s\n", Name.Value(), other.Name.Value());
    }
    if (GetBoneCount() != other.GetBoneCount()) {
        return mismatch("skeleton bone count mismatch, expecing %d found %d\n", GetBoneCount(), other.GetBoneCount());
    }
    const auto linkedAlike = [](const BoneInfo& a, const BoneInfo& b) {
        return a.index == b.index && a.parentIndex == b.parentIndex;
    };
    return std::ranges::equal(m_bones, other.m_bones, linkedAlike) || mismatch("Bone index mismatch\n");
}

bool Skeleton::Save(Serializer& out) {
    return out.WriteElement("Skeleton", [&] {
        return m_properties.Save(out) && out.Write("Type", GetSerializeType()) && InternalSave(out);
    });
}

bool Skeleton::InternalSave(Serializer& out) {
    return out.WriteBytes("Bones", PackBones(m_bones)) && out.Write("BindPose", m_bindPose) &&
           out.Write("InverseBindPose", m_inverseBindPose);
}

bool Skeleton::InternalLoad(Deserializer& in) {
    const auto packed = in.ReadBytes("Bones");
    List<BoneInfo> bones;
    List<Matrix4> bindPose;
    List<Matrix4> inverseBindPose;
    const bool read = packed && UnpackBones(ByteReader(*packed), bones) && in.Read("BindPose", bindPose) &&
                      in.Read("InverseBindPose", inverseBindPose);
    if (!read || bindPose.size() != bones.size() || inverseBindPose.size() != bones.size() || !SetBones(bones)) {
        return false;
    }
    m_bindPose.swap(bindPose);
    m_inverseBindPose.swap(inverseBindPose);
    return true;
}

void Skeleton::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"Skeleton");
    tracer->EmitType(MemoryType::Mesh);
    tracer->EmitAllocation(sizeof(Skeleton));
    tracer->EmitListAllocation(m_bindPose);
    tracer->EmitListAllocation(m_inverseBindPose);
    tracer->EmitListAllocation(m_bones);
    for (const BoneInfo& bone : m_bones) {
        tracer->EmitAllocation(bone.name);
    }
    Asset::Emit(tracer);
}

}
