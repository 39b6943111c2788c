#pragma once

#include "graphics/Texture.h"
#include "scene/Effect.h"

namespace morvik::tilano {

// Maps the colours of its node, or of everything under its timeline, through curves: red, green and blue are each
// looked up along the first row of a texture, in their own channel.
class ColorCurveEffect : public Effect {
    MORVIK_EFFECT(ColorCurveEffect, Effect)

public:
    ColorCurveEffect();

    ExtendedProperty<uint32_t> TextureID{0};  // in the texture library; 0 for none

    // The texture must not be null.
    void setTexture(const Ref<Texture>& texture);

    using Effect::UpdateMaterialProperty;
    void UpdateMaterialProperty(MaterialProperty& material) override;
    void Push(GraphicsDevice& device) override;
    void Pop(GraphicsDevice& device) override;

protected:
    void CopyFrom(const ColorCurveEffect& other);
    bool InternalLoad() override;

private:
    void RegisterProperties();

    Ref<Texture> m_curves;
};

}
