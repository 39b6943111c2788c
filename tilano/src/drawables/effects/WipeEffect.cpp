/*
 * Shares the alpha textures of wipes through the texture library. Initialize sets the ID from
 * GenerateTextureID, looks for a texture under it and calls CreateTexture only when there is none.
 * Loading and drawing later find the texture by that same ID.
 */
#include "drawables/effects/WipeEffect.h"

#include "content/IHostInterface.h"
#include "content/LibraryManager.h"
#include "graphics/TextureLibrary.h"
#include "material/MaterialProperty.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

WipeEffect::WipeEffect() {
    RegisterProperties();
}

void WipeEffect::RegisterProperties() {
    m_properties.Register("TextureID", &TextureID);
}

// The library drops a texture that nobody holds, and a clone may wait long for its first draw.
void WipeEffect::CopyFrom(const WipeEffect& other) {
    Effect::CopyFrom(other);
    // A clone that has not drawn yet may itself be cloned, so the kept texture is passed on when
    // there is no other.
    m_keptTexture = other.m_alphaTexture ? other.m_alphaTexture : other.m_keptTexture;
}

void WipeEffect::Initialize() {
    // The ID has to be set before the lookup, which goes by it.
    TextureID = GenerateTextureID();
    if (FindAlphaTexture()) {
        return;
    }
    m_alphaTexture = CreateTexture();
    if (m_alphaTexture) {
        m_alphaTexture->DisableCompression = true;
        m_alphaTexture->ID = TextureID.Value();
        LibraryManager::Instance().GetCurrentTextureLibrary().Add(m_alphaTexture, false);
    }
}

bool WipeEffect::InternalLoad() {
    if (!GetHostInterface() || FindAlphaTexture()) {
        return true;
    }
    Debug::Trace(TraceLevel::Error, "[WipeEffect] Could not find alpha texture\n");
    return false;
}

bool WipeEffect::FindAlphaTexture() {
    m_alphaTexture = LibraryManager::Instance().GetCurrentTextureLibrary().FindRef(TextureID.Value());
    // Let go only after the lookup: the kept reference may be the last one, and without it the
    // library could have dropped the texture already.
    m_keptTexture.reset();
    return m_alphaTexture != nullptr;
}

void WipeEffect::UpdateMaterialProperty(MaterialProperty& material) {
    // A clone that was never loaded finds its texture here, at its first draw. If there is none,
    // the material is left untouched.
    if (m_alphaTexture || FindAlphaTexture()) {
        material.SetEnabled(switches::kAlphaTexture, true);
        material.SetTexture(blocks::kAlphaTextureMap, m_alphaTexture);
    }
}

void WipeEffect::EmitWithTexture(MemoryTracer* tracer, const String& textureName) {
    Effect::Emit(tracer);
    if (m_alphaTexture) {
        m_alphaTexture->AssetName = textureName;
        tracer->EmitObject(m_alphaTexture);
    }
}

}
