#pragma once

#include "platform/Pixels.h"
#include "window/GlContext.h"

#include <EGL/eglext.h>
#include <GLES2/gl2.h>

namespace morvik::platform {

// Storage of one size for external textures, which take no uploads themselves: a 2D texture and an EGL image of it.
// It is made and used while its context is current; any thread may destroy it.
class ExternalImage {
public:
    ExternalImage(int width, int height);
    ~ExternalImage();
    ExternalImage(const ExternalImage&) = delete;
    ExternalImage& operator=(const ExternalImage&) = delete;

    bool Fits(const Pixels& pixels) const { return pixels.Width() == m_width && pixels.Height() == m_height; }

    // Shows at once in every texture that the image is attached to.
    void Upload(const Pixels& pixels);

    void AttachToBoundTexture() const;

private:
    const int m_width;
    const int m_height;
    const std::weak_ptr<GlContext> m_context = GlContext::Current();
    const EGLDisplay m_display = eglGetCurrentDisplay();
    GLuint m_texture = 0;
    EGLImage m_image = EGL_NO_IMAGE;  // stays so when the driver refuses the size
};

}
