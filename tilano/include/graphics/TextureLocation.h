#pragma once

#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"

namespace morvik::tilano {

class Texture;

// The place in a scene where a producer of frames, such as a video, puts its current texture.
class TextureLocation : public Referenced {
public:
    virtual Ref<Texture> GetCurrentTexture() = 0;
    virtual bool SetTexture(const Ref<Texture>& texture) = 0;
};

}
