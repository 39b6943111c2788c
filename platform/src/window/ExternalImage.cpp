/*
 * Puts uploaded pixels into external textures by way of a 2D texture that shares its storage with
 * an EGL image. The constructor allocates both in the current context, Upload writes to the 2D
 * side, and AttachToBoundTexture ties the image to the external texture that the caller has bound.
 * Destruction hands the GL calls to the GlContext, which runs them where that context is current.
 */
#include "window/ExternalImage.h"

#include "android/log.h"
#include "window/ScopedGlState.h"

#include <GLES2/gl2ext.h>

namespace morvik::platform {

ExternalImage::ExternalImage(int width, int height) : m_width(width), m_height(height) {
    glGenTextures(1, &m_texture);
    const auto binding = ScopedGlState::Texture2D(m_texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);  // complete without mipmaps
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);

    const auto buffer = reinterpret_cast<EGLClientBuffer>(uintptr_t{m_texture});
    // The 2D texture already has its storage and filter here, as EGL makes an image only of a
    // complete texture.
    m_image = eglCreateImage(m_display, eglGetCurrentContext(), EGL_GL_TEXTURE_2D, buffer, nullptr);
    if (m_image == EGL_NO_IMAGE) {
        __android_log_print(ANDROID_LOG_ERROR, "SurfaceTexture", "No EGL image of %d x %d. Error = 0x%4x", width,
                            height, eglGetError());
    }
}

ExternalImage::~ExternalImage() {
    const auto context = m_context.lock();
    if (!context) {
        return;  // its objects went with it, and their names may be somebody else's by now
    }
    // The handles are captured by value because the calls may run long after this object is gone.
    context->RunWhenCurrent([display = m_display, image = m_image, texture = m_texture] {
        if (image != EGL_NO_IMAGE) {
            eglDestroyImage(display, image);
        }
        glDeleteTextures(1, &texture);
    });
}

void ExternalImage::Upload(const Pixels& pixels) {
    const auto binding = ScopedGlState::Texture2D(m_texture);
    // With the alignment equal to the pixel size, GL expects no padding between rows.
    const auto alignment = ScopedGlState::PixelStore(GL_UNPACK_ALIGNMENT, pixels.BytesPerPixel());
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, m_width, m_height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.Data());
}

void ExternalImage::AttachToBoundTexture() const {
    static const auto attach =
        reinterpret_cast<PFNGLEGLIMAGETARGETTEXTURE2DOESPROC>(eglGetProcAddress("glEGLImageTargetTexture2DOES"));
    if (m_image != EGL_NO_IMAGE) {
        attach(GL_TEXTURE_EXTERNAL_OES, m_image);
    }
}

}
