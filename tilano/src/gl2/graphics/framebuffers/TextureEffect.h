#pragma once

#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"

namespace morvik::tilano {

class GraphicsDeviceGL2;
class Texture;

// Makes one texture from another on the GPU. It is asked for while draws are set up, when no render target may
// change, so it hands out its texture at once and fills it in the device's next ProcessPendingRendering.
// Render thread.
class TextureEffect : public Referenced {
public:
    static void PushPendingEffect(const Ref<TextureEffect>& effect);
    // Renders them in the order they came, and lets them go.
    static void ProcessPending(GraphicsDeviceGL2& device);
    // For a device that ends.
    static void ClearPending();

    virtual void RenderEffect(GraphicsDeviceGL2& device) = 0;
    virtual Ref<Texture> GetEffectTexture() = 0;
};

}
