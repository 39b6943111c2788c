#pragma once

#include "drawables/Sprite.h"
#include "graphics/TextureLocation.h"

namespace morvik::tilano {

// The texture of a sprite, which fits every new one in.
class SpriteTextureLocation : public TextureLocation {
public:
    // Without `holdSprite` the sprite must outlive the location.
    SpriteTextureLocation(Sprite* sprite, bool holdSprite) : m_sprite(sprite), m_hold(holdSprite ? sprite : nullptr) {}

    Ref<Texture> GetCurrentTexture() override { return m_sprite->GetTexture(); }

    bool SetTexture(const Ref<Texture>& texture) override {
        m_sprite->SetTexture(texture);
        return true;
    }

private:
    Sprite* const m_sprite;
    const Ref<Sprite> m_hold;
};

}
