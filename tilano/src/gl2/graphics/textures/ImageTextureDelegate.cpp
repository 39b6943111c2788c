#include "gl2/graphics/textures/ImageTextureDelegate.h"

#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "jni/JObject.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

ImageTextureDelegate::ImageTextureDelegate(TextureGL2* owner, const Image& image) : TextureDelegate(owner) {
    const auto [width, height] = image.ToDisplayDimensions(image.GetPhysicalSize());
    m_displaySize = {static_cast<int>(width), static_cast<int>(height)};
    m_uvTransform = image.GetUVTransform();
    LockBytes(image.GetBitmap());
}

void ImageTextureDelegate::LockBytes(const JavaBitmap& bitmap) {
    constexpr char traceContext[] = "ImageTextureDelegate::LockBytes ";
    const auto info = GetAndroidBitmapInfo(bitmap, traceContext);
    if (!info || !m_lock.emplace(bitmap, traceContext).GetPixels()) {
        UnlockBytes();
        return;
    }
    m_info = *info;
    m_hasAlpha = bitmap.Call<bool>("hasAlpha");
    m_format = Image::AndroidBitmapConfigToTextureFormat(m_info.format);
}

bool ImageTextureDelegate::IsTransparent() const {
    return m_hasAlpha && Texture::IsTransparent(m_format);
}

void ImageTextureDelegate::PreRender() {
    if (m_lock) {
        Upload();
        UnlockBytes();
    }
}

void ImageTextureDelegate::Upload() {
    if (m_info.stride % 2 != 0) {
        Debug::Trace(TraceLevel::Error, "ImageTextureDelegate::PreRender unexpected byte alignment\n");
        return;
    }
    const GLint usualAlignment = gl::GetInteger(GL_UNPACK_ALIGNMENT);
    glPixelStorei(GL_UNPACK_ALIGNMENT, m_info.stride % 4 == 0 ? 4 : 2);

    const MipLevel levels[] = {{.width = m_info.width, .height = m_info.height, .size = m_info.stride * m_info.height}};
    uint32_t uncounted = 0;
    m_glTexture = TextureGL2::CreateGLTexture({m_lock->GetPixels(), levels[0].size}, levels, m_format,
                                              m_owner->GetWrapMode(), uncounted);
    glPixelStorei(GL_UNPACK_ALIGNMENT, usualAlignment);
}

}
