/*
 * Classifies a sprite's texture by its GL target and format.
 */
#include "gl2/graphics/policies/RenderObjectsGL2.h"

#include "gl2/graphics/textures/TextureGL2.h"

namespace morvik::tilano {

SpriteTextureType::Enum SpriteRenderObjectGL2::GetTextureType() const {
    const auto* texture = static_cast<const TextureGL2*>(item->texture.get());
    if (!texture) {
        return SpriteTextureType::None;
    }
    // The target is asked before the format, so anything other than GL_TEXTURE_2D is External,
    // even if its format is ETC1WithAlpha.
    if (texture->GetGLTextureType() != GL_TEXTURE_2D) {
        return SpriteTextureType::External;
    }
    return texture->GetTextureFormat() == TextureFormat::ETC1WithAlpha ? SpriteTextureType::ETC
                                                                       : SpriteTextureType::Normal;
}

}
