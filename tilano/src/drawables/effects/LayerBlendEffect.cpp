/*
 * Gives the material its blend mode, unless a host is there and reports the mode as overridden for
 * that material.
 */
#include "drawables/effects/LayerBlendEffect.h"

#include "content/IHostInterface.h"
#include "material/MaterialProperty.h"

namespace morvik::tilano {

LayerBlendEffect::LayerBlendEffect() {
    RegisterProperties();
}

void LayerBlendEffect::RegisterProperties() {
    m_properties.Register("BlendMode", &BlendMode);
}

void LayerBlendEffect::UpdateMaterialProperty(MaterialProperty& material) {
    if (IHostInterface* host = GetHostInterface(); !host || !host->IsOverridden(material, BlendMode.Value())) {
        material.OverrideBlendMode(BlendMode.Value());
    }
}

}
