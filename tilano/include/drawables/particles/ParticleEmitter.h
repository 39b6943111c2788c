#pragma once

#include "drawables/particles/Distribution.h"
#include "drawables/particles/ParticleRing.h"
#include "graphics/Texture.h"

namespace morvik::tilano {

class MaterialProperty;

// Describes one stream of particles, and says where an instance keeps them. Times are in seconds and places in the
// instance's own space. Filled in by code before it is added to a system, and not changed afterwards.
class ParticleEmitter : public Referenced {
public:
    int textureMode = 0;  // 1 and 2 show the texture, times the colour; 0 the colour alone
    Ref<Texture> texture;

    RealDistribution spawnRate;
    RealDistribution lifetime;
    uint32_t maxSpawnCount = 0;  // one more takes the place of the oldest

    Vector3Distribution startPosition = Vector3Distribution::MinMax({0, 0, 0}, {1, 1, 1});
    Vector3Distribution velocity = Vector3Distribution::Constant({0, 0, 0});
    Vector3Distribution additionalVelocity;

    Vector3Distribution color = Vector3Distribution::Constant({1, 1, 1});
    RealDistribution alpha = RealDistribution::Constant(0);
    Vector3Distribution scale;  // of a unit square about the particle's position

    bool IsTextured() const { return textureMode == 1 || textureMode == 2; }
    Vector4 EvaluateColor(RealFloat age, uint32_t seed) const;

    // Lays out its block of an instance's bytes, which starts at `base`.
    void CalcInstanceDataSize(size_t base);
    size_t GetInstanceDataSize() const { return m_layout.size; }
    ParticleRing GetRing(std::span<std::byte> instanceData) const;

    // Binds the particle material of the current device, in the variant that this emitter needs.
    void InitializeMaterialInstance(MaterialProperty& material) const;

private:
    struct Layout {
        size_t base = 0;
        size_t size = 0;
        size_t slots = 0;
        size_t colors = 0;  // as many as there are slots, or none
        size_t scales = 0;  // likewise
    };

    Layout m_layout;
};

}
