/*
 * Keeps the settings of the blender and shadow map blocks and turns them into configuration keys.
 * The blender holds its settings per instance, so its setters report a change to the block; the
 * shadow map holds its algorithm in the block itself, shared by the instances.
 */
#include "material/blocks/ColorBlocks.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

#include <bit>

namespace morvik::tilano {
namespace {

// Algorithms count from 1, which leaves the lowest bit of a key free.
constexpr uint32_t kPremultipliedBit = 1;

// Shifting a 32-bit value by 32 or more is undefined, so such an algorithm gets no bit at all.
uint32_t AlgorithmBit(uint32_t algorithm) {
    return algorithm < std::numeric_limits<uint32_t>::digits ? 1u << algorithm : 0;
}

}

// Algorithm 3 with premultiplied set gives 8 | 1 = 9.
uint32_t BlenderValue::ToKey() const {
    return AlgorithmBit(algorithm) | (premultiplied ? kPremultipliedBit : 0);
}

// Undoes ToKey: 9 without its lowest bit is 8, whose three trailing zeros give algorithm 3.
// Without an algorithm bit the result is 0, as counting the zeros of 0 would give 32.
BlenderValue BlenderValue::FromKey(uint32_t key) {
    const uint32_t algorithmBit = key & ~kPremultipliedBit;
    return {static_cast<BlenderAlgorithm::Enum>(algorithmBit ? std::countr_zero(algorithmBit) : 0),
            (key & kPremultipliedBit) != 0};
}

void MaterialBlock_Blender::SetAlgorithm(std::byte* instance, BlenderAlgorithm::Enum algorithm) const {
    // The exchange stores the value and yields the old one, so setting the same algorithm again
    // reports nothing.
    if (std::exchange(GetProperty(instance)->algorithm, algorithm) != algorithm) {
        BlockConfigChanged(instance);
    }
}

void MaterialBlock_Blender::SetPremultiplied(std::byte* instance, bool premultiplied) const {
    if (std::exchange(GetProperty(instance)->premultiplied, premultiplied) != premultiplied) {
        BlockConfigChanged(instance);
    }
}

void MaterialBlock_Blender::CloneInstance(std::byte* unconstructed, const std::byte* source) const {
    // The target is raw memory and must be constructed before anything is assigned to it.
    InstanceCtor(unconstructed);
    CopyInstance(unconstructed, source);
}

void MaterialBlock_Blender::CopyInstance(std::byte* target, const std::byte* source) const {
    GetProperty(target)->algorithm = GetProperty(source)->algorithm;
}

bool MaterialBlock_Blender::SaveInstance(const std::byte* instance, Serializer& out) const {
    return out.Write("BlenderAlgorithm", GetProperty(instance)->algorithm);
}

bool MaterialBlock_Blender::LoadInstance(std::byte* instance, Deserializer& in) const {
    // Read into a local first, so a failed read leaves the instance alone and a new value is
    // reported through the setter.
    BlenderAlgorithm::Enum algorithm{};
    if (!in.Read("BlenderAlgorithm", algorithm)) {
        return false;
    }
    SetAlgorithm(instance, algorithm);
    return true;
}

bool MaterialBlock_ShadowMap::operator==(const MaterialBlock& other) const {
    return MaterialBlock::operator==(other) &&
           Algorithm == static_cast<const MaterialBlock_ShadowMap&>(other).Algorithm;
}

bool MaterialBlock_ShadowMap::Save(Serializer& out) const {
    return MaterialBlock::Save(out) && out.Write("Algorithm", Algorithm);
}

bool MaterialBlock_ShadowMap::Load(Deserializer& in) {
    return MaterialBlock::Load(in) && in.Read("Algorithm", Algorithm);
}

uint32_t MaterialBlock_ShadowMap::GatherBlockConfig(const std::byte*) const {
    // The instance plays no part. Algorithm 2 gives the key 4.
    return AlgorithmBit(Algorithm);
}

}
