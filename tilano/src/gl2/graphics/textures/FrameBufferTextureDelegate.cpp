/*
 * Lets a texture stand in for a framebuffer's first colour texture and forwards the calls around
 * rendering to it.
 */
#include "gl2/graphics/textures/FrameBufferTextureDelegate.h"

#include "graphics/Framebuffer.h"

namespace morvik::tilano {

void FrameBufferTextureDelegate::SetFramebuffer(const Ref<Framebuffer>& framebuffer) {
    // Anything but a TextureGL2 becomes null and shows as empty. It is set before the
    // notification, as the dimensions are read from it.
    m_shown = dynamic_cast<TextureGL2*>(framebuffer->GetColorTexture(0));
    OnDimensionsChanged();
}

void FrameBufferTextureDelegate::PreRender() {
    if (m_shown) {
        m_shown->PreRender();
    }
}

void FrameBufferTextureDelegate::PostRender() {
    if (m_shown) {
        m_shown->PostRender();
    }
}

}
