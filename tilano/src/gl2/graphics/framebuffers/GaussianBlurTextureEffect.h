#pragma once

#include "gl2/graphics/framebuffers/TextureEffect.h"
#include "gl2/graphics/textures/FrameBufferTextureDelegate.h"
#include "graphics/Framebuffer.h"

namespace morvik::tilano {

// Blurs a part of a texture. The kernel always has five taps each way: a stronger blur is the same kernel over a
// smaller copy of the picture.
class GaussianBlurTextureEffect : public TextureEffect {
public:
    // `region` is in fractions of the source, `strength` the blur's diameter in its texels. The result has size 0
    // until the effect has rendered; it is null when the source is, or no GLES2 texture can be made.
    static Ref<Texture> Apply(const Ref<Texture>& source, const RectangleF& region, RealFloat strength);

    GaussianBlurTextureEffect(const Ref<Texture>& source, const RectangleF& region, RealFloat strength);

    void RenderEffect(GraphicsDeviceGL2& device) override;
    Ref<Texture> GetEffectTexture() override { return m_result; }

private:
    Ref<Framebuffer> CreateFBO() const;

    Ref<TextureGL2> m_source;
    RectangleF m_region;
    RealFloat m_strength;
    Framebuffer::InitParams m_target;
    Ref<TextureGL2> m_result;
    Ref<FrameBufferTextureDelegate> m_delegate;
};

}
