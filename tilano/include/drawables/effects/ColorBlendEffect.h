#pragma once

#include "material/BlendMode.h"
#include "scene/Effect.h"
#include "scene/properties/AnimatedProperty.h"
#include "scene/properties/PrimitiveProperty.h"

namespace morvik::tilano {

// Lays a colour over its node, or over everything under its timeline.
class ColorBlendEffect : public Effect {
    MORVIK_EFFECT(ColorBlendEffect, Effect)

public:
    ColorBlendEffect();

    ExtendedProperty<int> StyleID{0};  // unless it is 0, that style's colour takes the place of the OverlayColor
    BaseAnimatedProperty<Color> OverlayColor{Color::White};
    RealAnimatedProperty Opacity{1};
    PrimitiveProperty<tilano::BlendMode::Enum> BlendMode{tilano::BlendMode::Unset};

    void UpdateMaterialProperty(MaterialProperty& material) override;
    // Of the blend modes, the built-in programs know only Multiply.
    void UpdateMaterialProperty(TransformNode* node) override;
    void Push(GraphicsDevice& device) override;
    void Pop(GraphicsDevice& device) override;

protected:
    bool InternalInit(EffectResource* resource) override;

private:
    void RegisterProperties();
    Color GetColor() const;

    Color m_styleColor = Color::White;
};

}
