#pragma once

#include "gl2/graphics/textures/TextureGL2.h"

namespace morvik::tilano {

class Framebuffer;

// Shows a framebuffer's colour texture, and before it has one an empty picture of size 0.
class FrameBufferTextureDelegate : public TextureDelegate {
public:
    explicit FrameBufferTextureDelegate(TextureGL2* owner) : TextureDelegate(owner) {}

    // Keeps only the texture of level 0, not the framebuffer.
    void SetFramebuffer(const Ref<Framebuffer>& framebuffer);

    void PreRender() override;
    void PostRender() override;

    bool IsTransparent() const override { return m_shown && m_shown->IsTransparent(); }
    SizeI GetDimensions() const override { return m_shown ? m_shown->GetDimensions() : SizeI{}; }
    Vector2 GetUVExtents() const override { return m_shown ? m_shown->GetUVExtents() : Vector2{}; }
    RectangleF GetUVCoordinates() const override { return m_shown ? m_shown->GetUVCoordinates() : RectangleF{}; }
    TextureFormat GetFormat() const override { return m_shown ? m_shown->GetTextureFormat() : TextureFormat::NotSet; }
    GLuint GetGLTexture() const override { return m_shown ? m_shown->GetGLTexture() : 0; }

private:
    Ref<TextureGL2> m_shown;
};

}
