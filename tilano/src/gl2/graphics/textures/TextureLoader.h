#pragma once

#include "graphics/IImage.h"
#include "graphics/Texture.h"

namespace morvik::tilano {

// Puts decoded images into textures. Any thread: nothing here touches GL.
class TextureLoader {
public:
    // The future is set on return: to the texture, or to null unless that is a TextureGL2 and the image an Image.
    static Texture::FutureTexture Load(const Ref<const IImage>& image, const Ref<Texture>& texture);
};

}
