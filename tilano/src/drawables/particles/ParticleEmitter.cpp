/*
 * Lays out the memory of an emitter's particles and finds them there again. CalcInstanceDataSize
 * fixes the layout, GetRing puts typed views over a block of bytes by it, and
 * InitializeMaterialInstance sets up a material to match. The layout must be calculated before the
 * other two are used.
 */
#include "drawables/particles/ParticleEmitter.h"

#include "drawables/particles/ParticleMaterial.h"
#include "drawables/particles/ParticleSystem.h"

#include "material/MaterialProperty.h"

namespace morvik::tilano {

namespace {

// Cuts that many values off the front of the bytes.
template <class T>
std::span<T> Take(std::span<std::byte>& bytes, size_t count) {
    // Views, not copies: the bytes must outlive them, hold that many values and be aligned for T.
    const std::span<T> values(reinterpret_cast<T*>(bytes.data()), count);
    bytes = bytes.subspan(values.size_bytes());
    return values;
}

}

Vector4 ParticleEmitter::EvaluateColor(RealFloat age, uint32_t seed) const {
    const auto [red, green, blue] = color.Evaluate(age, seed);
    return {red, green, blue, alpha.Evaluate(age, seed)};
}

void ParticleEmitter::CalcInstanceDataSize(size_t base) {
    constexpr size_t kBytesOfEverySlot = sizeof(ParticleRing::Lifetime) + sizeof(uint32_t) + sizeof(Vector3);
    m_layout.base = base;
    m_layout.slots = maxSpawnCount;
    // Constant values need no memory per particle: with 10 slots, a varying colour and a constant
    // scale, there are 10 colours and 0 scales.
    m_layout.colors = color.IsConstant() && alpha.IsConstant() ? 0 : maxSpawnCount;
    m_layout.scales = scale.IsConstant() ? 0 : maxSpawnCount;
    m_layout.size = sizeof(ParticleRing::State) + m_layout.slots * kBytesOfEverySlot +
                    m_layout.colors * sizeof(Vector4) + m_layout.scales * sizeof(Vector3);
}

ParticleRing ParticleEmitter::GetRing(std::span<std::byte> instanceData) const {
    std::span<std::byte> block = instanceData.subspan(m_layout.base, m_layout.size);
    // A braced list is evaluated from left to right, so each Take starts where the one before
    // ended. The order here is the order in memory.
    return {.state = Take<ParticleRing::State>(block, 1).front(),
            .lifetimes = Take<ParticleRing::Lifetime>(block, m_layout.slots),
            .seeds = Take<uint32_t>(block, m_layout.slots),
            .positions = Take<Vector3>(block, m_layout.slots),
            .colors = Take<Vector4>(block, m_layout.colors),
            .scales = Take<Vector3>(block, m_layout.scales)};
}

void ParticleEmitter::InitializeMaterialInstance(MaterialProperty& material) const {
    material.Reset();  // an earlier device's material has the same id
    material.SetMaterial(ParticleSystem::GetSpriteMaterial());
    material.SetEnabled(particles::kGlobalColorEnabler, m_layout.colors == 0);
    // Any age and seed will do, since the material shows this colour only when it is constant.
    material.SetFragmentParameter(particles::kGlobalColor, EvaluateColor(0, 0));
    material.SetEnabled(particles::kTextureColorEnabler, IsTextured());
    if (IsTextured()) {
        material.SetTexture(particles::kTexture, texture);
    }
}

}
