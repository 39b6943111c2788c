/*
 * Gives a sprite a texture when it lacks one, and turns a texture into a surface for Java.
 */
#include "controls/SpriteSurface.h"

namespace morvik::fx::controls {

using namespace tilano;

Ref<Texture> EnsureTexture(Sprite* sprite, TextureFormat format) {
    if (!sprite) {
        return nullptr;
    }
    if (!sprite->GetTexture()) {
        // The size is taken once: a texture that is already there is kept, whatever the sprite
        // measures now.
        const auto [width, height] = sprite->Size.Value();
        sprite->SetTexture(Texture::CreateTexture(width, height, format, /*pixels=*/nullptr, /*stride=*/0));
    }
    return sprite->GetTexture();
}

JavaSurfaceTexture OpenSurface(Texture* texture) {
    if (!texture) {
        return {};
    }
    texture->FullyOpaque = false;  // Java draws what it likes
    return texture->PromoteToSurface(/*rotation=*/0);
}

}
