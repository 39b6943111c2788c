/*
 * Lays a colour over what is drawn, either through a material or directly on a transform node. The
 * colour comes from a style when StyleID is not 0, otherwise from OverlayColor. InternalInit
 * fetches the style's colour into m_styleColor, so it has to run before GetColor is asked for a
 * styled one.
 */
#include "drawables/effects/ColorBlendEffect.h"

#include "graphics/GraphicsDevice.h"
#include "material/MaterialProperty.h"
#include "scene/TransformNode.h"
#include "settings/StyleSelector.h"

namespace morvik::tilano {

namespace {

BlenderAlgorithm::Enum ToAlgorithm(BlendMode::Enum mode) {
    switch (mode) {
        case BlendMode::Add:
            return BlenderAlgorithm::Add;
        case BlendMode::Multiply:
            return BlenderAlgorithm::Multiply;
        case BlendMode::Screen:
            return BlenderAlgorithm::Screen;
        case BlendMode::Exclusion:
            return BlenderAlgorithm::Exclusion;
        // Any mode without a case of its own is blended as Normal.
        default:
            return BlenderAlgorithm::Normal;
    }
}

}

ColorBlendEffect::ColorBlendEffect() {
    RegisterProperties();
}

void ColorBlendEffect::RegisterProperties() {
    m_properties.Register("StyleID", &StyleID);
    m_properties.Register("OverlayColor", &OverlayColor);
    m_properties.Register("Opacity", &Opacity);
    m_properties.Register("BlendMode", &BlendMode);
}

bool ColorBlendEffect::InternalInit(EffectResource* /*resource*/) {
    StyleSelector& styles = StyleSelector::Instance();
    if (StyleID.Value() != 0 && styles.GetLoadSystemStyleSheet() &&
        !styles.Select(StyleID.Value())->GetValue(StyleHashValue::Color, m_styleColor)) {
        // A style without a colour clears the ID, which makes GetColor fall back to OverlayColor.
        // The initialisation still succeeds.
        StyleID = 0;
    }
    return true;
}

Color ColorBlendEffect::GetColor() const {
    Color color = StyleID.Value() != 0 ? m_styleColor : OverlayColor.Value();
    // Changes a local copy, so the opacity is not applied twice: an alpha of 0.8 at an opacity of
    // 0.5 is 0.4 on each call.
    color.a *= Opacity.Value();
    return color;
}

void ColorBlendEffect::UpdateMaterialProperty(MaterialProperty& material) {
    // The algorithm is set only once the material has taken both the switch and the colour.
    if (material.SetEnabled(switches::kColorOverlay, true) &&
        material.SetFragmentParameter(blocks::kColorOverlay, GetColor())) {
        material.SetBlenderAlgorithm(blocks::kApplyColorOverlay, ToAlgorithm(BlendMode.Value()));
    }
}

void ColorBlendEffect::UpdateMaterialProperty(TransformNode* node) {
    // The node is given only Multiply or Normal, so Add, Screen and Exclusion come out as Normal
    // here, unlike in the material.
    const bool multiplies = BlendMode.Value() == tilano::BlendMode::Multiply;
    node->SetHasOverlay(true);
    node->SetOverlayColor(GetColor());
    node->SetOverlayMode(multiplies ? BlenderAlgorithm::Multiply : BlenderAlgorithm::Normal);
}

void ColorBlendEffect::Push(GraphicsDevice& device) {
    device.PushColorBlend(this);
}

void ColorBlendEffect::Pop(GraphicsDevice& device) {
    device.PopColorBlend();
}

}
