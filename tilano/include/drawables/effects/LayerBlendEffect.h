#pragma once

#include "material/BlendMode.h"
#include "scene/Effect.h"
#include "scene/properties/PrimitiveProperty.h"

namespace morvik::tilano {

// Chooses how its node meets what is drawn already. On a timeline it does nothing.
class LayerBlendEffect : public Effect {
    MORVIK_EFFECT(LayerBlendEffect, Effect)

public:
    LayerBlendEffect();

    PrimitiveProperty<tilano::BlendMode::Enum> BlendMode{tilano::BlendMode::Unset};

    using Effect::UpdateMaterialProperty;
    void UpdateMaterialProperty(MaterialProperty& material) override;
    bool NeedsBlending() const override { return true; }

private:
    void RegisterProperties();
};

}
