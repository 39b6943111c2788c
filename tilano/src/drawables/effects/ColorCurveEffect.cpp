/*
 * Recolours through a curve texture held in m_curves. The reference comes from setTexture, from a
 * library lookup of TextureID in InternalLoad, or from another effect in CopyFrom, and the shader
 * part is on only while there is one.
 */
#include "drawables/effects/ColorCurveEffect.h"

#include "content/IHostInterface.h"
#include "content/LibraryManager.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/TextureLibrary.h"
#include "material/MaterialProperty.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

ColorCurveEffect::ColorCurveEffect() {
    RegisterProperties();
}

void ColorCurveEffect::RegisterProperties() {
    m_properties.Register("TextureID", &TextureID);
}

// Nodes take clones of the effects that they are given, and a clone is never loaded: it needs the texture handed on.
void ColorCurveEffect::CopyFrom(const ColorCurveEffect& other) {
    Effect::CopyFrom(other);
    m_curves = other.m_curves;
}

void ColorCurveEffect::setTexture(const Ref<Texture>& texture) {
    // The texture must not be null, as its ID is read. ID and reference are set together so that a
    // later lookup asks for the same texture.
    TextureID = texture->GetID();
    m_curves = texture;
}

bool ColorCurveEffect::InternalLoad() {
    // Without a host or an ID there is nothing to look up; that counts as success and leaves
    // m_curves alone.
    if (!GetHostInterface() || TextureID.Value() == 0) {
        return true;
    }
    m_curves = LibraryManager::Instance().GetCurrentTextureLibrary().FindRef(TextureID.Value());
    if (!m_curves) {
        Debug::Trace(TraceLevel::Warning, "Material: Texture ID is non-Zero, but library lookup failed.\n");
    }
    return m_curves != nullptr;
}

void ColorCurveEffect::UpdateMaterialProperty(MaterialProperty& material) {
    material.SetEnabled(switches::kColorCurve, m_curves != nullptr);
    material.SetTexture(blocks::kCurveMap, m_curves);
}

void ColorCurveEffect::Push(GraphicsDevice& device) {
    device.PushColorCurve(this);
}

void ColorCurveEffect::Pop(GraphicsDevice& device) {
    device.PopColorCurve();
}

}
