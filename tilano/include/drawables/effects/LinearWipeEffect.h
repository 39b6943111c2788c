#pragma once

#include "drawables/effects/WipeEffect.h"
#include "scene/properties/AnimatedProperty.h"

namespace morvik::tilano {

// Hides its node from one side up to a straight, soft edge. The texture has the node's base size, so the effect
// needs its node before Initialize.
class LinearWipeEffect : public WipeEffect {
    MORVIK_EFFECT(LinearWipeEffect, WipeEffect)

public:
    LinearWipeEffect();

    RealAnimatedProperty Completion{0};  // how much is hidden, in percent
    RealAnimatedProperty Angle{0};       // hides from the bottom (0), left (90), top (180) or right (270); no others
    RealAnimatedProperty Feather{0};     // half the width of the edge, in pixels

    Ref<Texture> CreateTexture() override;
    uint32_t GenerateTextureID() const override;
    void Emit(MemoryTracer* tracer) override { EmitWithTexture(tracer, u"LinearWipe texture"); }

private:
    void RegisterProperties();
};

}
