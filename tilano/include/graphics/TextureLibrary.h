#pragma once

#include "content/Library.h"
#include "graphics/Texture.h"

namespace morvik::tilano {

// The textures of content files, and those that are shared under an id made of their parameters.
class TextureLibrary : public Library<Texture> {
public:
    TextureLibrary() : Library("TextureLibrary") {}

    // Drops the GPU copies of the textures that can be read again from their files, those of stream sources too.
    void ReleaseTexture();

protected:
    void OnReloaded(Texture& texture) override { texture.OnReloaded(); }
};

}
