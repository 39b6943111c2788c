#pragma once

#include "content/Library.h"
#include "graphics/Texture.h"

namespace morvik::tilano {

// The textures of content files, and those that are shared under an id made of their parameters.
class TextureLibrary : public Library<Texture> {
public:
    TextureLibrary() : Library("TextureLibrary") {}

protected:
    void OnReloaded(Texture& texture) override { texture.OnReloaded(); }
};

}
