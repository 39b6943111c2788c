#pragma once

#include "drawables/effects/WipeEffect.h"

namespace morvik::tilano {

// Fades its node out over the outermost pixels, for smooth edges without multisampling.
class AntiAliasWipeEffect : public WipeEffect {
    MORVIK_EFFECT(AntiAliasWipeEffect, WipeEffect)

public:
    AntiAliasWipeEffect();

    ExtendedProperty<uint32_t> Boundary{0};  // EdgeSoft::Edges
    ExtendedProperty<int> AADepth{0};        // lines at each of those edges; more than three count as three
    ExtendedProperty<int> Width{0};          // of the texture
    ExtendedProperty<int> Height{0};

    Ref<Texture> CreateTexture() override;
    uint32_t GenerateTextureID() const override;
    void Emit(MemoryTracer* tracer) override { EmitWithTexture(tracer, u"AntiAliasWipe texture"); }

private:
    void RegisterProperties();
};

}
