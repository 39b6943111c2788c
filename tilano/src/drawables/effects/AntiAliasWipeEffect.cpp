/*
 * Makes the alpha texture of a wipe with softened edges, by letting EdgeSoft fill a buffer from
 * the registered properties and copying its format and size into a texture.
 */
#include "drawables/effects/AntiAliasWipeEffect.h"

#include "drawables/EdgeSoft.h"

namespace morvik::tilano {

AntiAliasWipeEffect::AntiAliasWipeEffect() {
    RegisterProperties();
}

void AntiAliasWipeEffect::RegisterProperties() {
    m_properties.Register("Boundary", &Boundary);
    m_properties.Register("AADepth", &AADepth);
    m_properties.Register("Width", &Width);
    m_properties.Register("Height", &Height);
}

// Everything that shapes the mask goes into the name, so equal settings give equal IDs. A new
// property that alters the mask belongs here too.
uint32_t AntiAliasWipeEffect::GenerateTextureID() const {
    const String name = Format(u"AntiAliasWipeEffect_W%d_H%d_B%u_D%d", Width.Value(), Height.Value(), Boundary.Value(),
                               AADepth.Value());
    return name.Hash();
}

Ref<Texture> AntiAliasWipeEffect::CreateTexture() {
    // Cleared first, so a mask that cannot be made yields null and not the former texture.
    m_alphaTexture = nullptr;
    const int width = Width.Value();
    const int height = Height.Value();
    if (EdgeSoft mask; mask.CreateAlphaMask(AADepth.Value(), Boundary.Value(), width, height)) {
        m_alphaTexture = Texture::CreateTexture(width, height, mask.GetFormat(), mask.GetSoftBuffer().Pointer(), width);
    }
    return m_alphaTexture;
}

}
