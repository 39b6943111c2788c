/*
 * Hands a shift of hue, saturation and lightness to the material, and switches that part of the
 * shader off when the shift is too small to show. Push and Pop announce the effect to the device
 * and take it back.
 */
#include "drawables/effects/ColorAdjustEffect.h"

#include "graphics/GraphicsDevice.h"
#include "material/MaterialProperty.h"

#include <cmath>

namespace morvik::tilano {

namespace {

// The shader takes any number of turns forwards, but none backwards.
RealFloat ForwardTurns(RealFloat hue) {
    // Infinity and NaN count as no turn.
    if (!std::isfinite(hue)) {
        return 0;
    }
    // Taking away the floor adds whole turns: -0.25 - (-1) = 0.75, the same hue reached forwards.
    return hue < 0 ? hue - std::floor(hue) : hue;
}

}

ColorAdjustEffect::ColorAdjustEffect() {
    RegisterProperties();
}

void ColorAdjustEffect::RegisterProperties() {
    m_properties.Register("Hue", &Hue);
    m_properties.Register("Saturation", &Saturation);
    m_properties.Register("Lightness", &Lightness);
}

void ColorAdjustEffect::UpdateMaterialProperty(MaterialProperty& material) {
    const Vector3 shift{ForwardTurns(Hue.Value()), Saturation.Value(), Lightness.Value()};
    // The hue needs no abs, since ForwardTurns returns nothing below 0.
    const bool shows = shift.x >= kEpsilon || std::abs(shift.y) >= kEpsilon || std::abs(shift.z) >= kEpsilon;
    material.SetEnabled(switches::kColorHSLAdjust, shows);
    if (shows) {
        material.SetFragmentParameter(blocks::kColorHSLAdjust, shift);
    }
}

void ColorAdjustEffect::Push(GraphicsDevice& device) {
    device.PushColorAdjust(this);
}

void ColorAdjustEffect::Pop(GraphicsDevice& device) {
    device.PopColorAdjust();
}

}
