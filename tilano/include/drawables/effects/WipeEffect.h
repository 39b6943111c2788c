#pragma once

#include "graphics/Texture.h"
#include "scene/Effect.h"

namespace morvik::tilano {

// Multiplies its node's alpha by that of a texture, which lies over all that the node draws. On a mesh it lies as the
// mesh's own texture does.
// A subclass generates the texture; wipes with the same properties share it through the texture library.
class WipeEffect : public Effect {
    MORVIK_EFFECT(WipeEffect, Effect)

public:
    WipeEffect();

    ExtendedProperty<uint32_t> TextureID{0};

    // For whoever builds a wipe: puts the texture for the present properties into the current library. Later changes
    // of the properties do not show. A loaded wipe generates nothing: its file brings the texture.
    virtual void Initialize();
    // Null when the properties describe none.
    virtual Ref<Texture> CreateTexture() { return nullptr; }
    virtual uint32_t GenerateTextureID() const { return kNoGeneratedTexture; }

    using Effect::UpdateMaterialProperty;
    void UpdateMaterialProperty(MaterialProperty& material) override;
    bool NeedsBlending() const override { return true; }

protected:
    void CopyFrom(const WipeEffect& other);
    bool InternalLoad() override;
    void EmitWithTexture(MemoryTracer* tracer, const String& textureName);

    Ref<Texture> m_alphaTexture;  // a clone finds it again by the id

private:
    static constexpr uint32_t kNoGeneratedTexture = 0x7fffffff;

    void RegisterProperties();
    bool FindAlphaTexture();

    Ref<Texture> m_keptTexture;  // the original's, which a clone keeps in the library until it looks there
};

}
