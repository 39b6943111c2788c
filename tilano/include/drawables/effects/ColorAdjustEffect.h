#pragma once

#include "scene/Effect.h"
#include "scene/properties/AnimatedProperty.h"

namespace morvik::tilano {

// Shifts the hue, saturation and lightness of its node, or of everything under its timeline.
class ColorAdjustEffect : public Effect {
    MORVIK_EFFECT(ColorAdjustEffect, Effect)

public:
    ColorAdjustEffect();

    RealAnimatedProperty Hue{0};         // in turns
    RealAnimatedProperty Saturation{0};  // -1 leaves grey
    RealAnimatedProperty Lightness{0};

    using Effect::UpdateMaterialProperty;
    void UpdateMaterialProperty(MaterialProperty& material) override;
    void Push(GraphicsDevice& device) override;
    void Pop(GraphicsDevice& device) override;

private:
    void RegisterProperties();
};

}
