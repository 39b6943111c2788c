/*
 * Turns a decoded image into a GL texture in two stages. The constructor locks the bitmap's bytes
 * and notes their layout without touching GL; the first PreRender uploads them, then lets go of
 * lock and image together. A held lock therefore means that an upload is still due, and later
 * PreRender calls do nothing.
 */
#include "gl2/graphics/textures/ImageTextureDelegate.h"

#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "jni/JObject.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {

ImageTextureDelegate::ImageTextureDelegate(TextureGL2* owner, const Image& image)
    : TextureDelegate(owner), m_image(&image) {
    const auto [width, height] = image.ToDisplayDimensions(image.GetPhysicalSize());
    // Set before any shrinking and not changed later, so the texture keeps the photo's full size
    // even when fewer pixels are uploaded.
    m_displaySize = {static_cast<int>(width), static_cast<int>(height)};
    m_uvTransform = image.GetUVTransform();
    LockBytes(image.GetBitmap());
    ShrinkToLimit();
}

void ImageTextureDelegate::LockBytes(const JavaBitmap& bitmap) {
    constexpr char traceContext[] = "ImageTextureDelegate::LockBytes ";
    const auto info = GetAndroidBitmapInfo(bitmap, traceContext);
    // Without a lock PreRender uploads nothing, and GetGLTexture stays 0.
    if (!info || !m_lock.emplace(bitmap, traceContext).GetPixels()) {
        UnlockBytes();
        return;
    }
    m_info = *info;
    m_hasAlpha = bitmap.Call<bool>("hasAlpha");
    m_format = Image::AndroidBitmapConfigToTextureFormat(m_info.format);
}

void ImageTextureDelegate::UnlockBytes() {
    m_lock.reset();
    m_image.reset();
}

bool ImageTextureDelegate::IsTransparent() const {
    return m_hasAlpha && Texture::IsTransparent(m_format);
}

void ImageTextureDelegate::PreRender() {
    ShrinkToLimit();  // which the constructor knows only once there is a device
    if (m_lock) {
        Upload();
        UnlockBytes();
    }
}

// GL bounds each side, and so refuses a panorama that has no more pixels than other photos.
void ImageTextureDelegate::ShrinkToLimit() {
    // 64 bits, so that side * limit below cannot wrap. With a limit of 4096, 12000 x 3000 becomes
    // 4096 x 1024; a side that would round down to 0 stays 1.
    const uint64_t limit = GraphicsDeviceGL2::GetLongestTextureSide();
    const uint32_t longest = std::max(m_info.width, m_info.height);
    if (!m_lock || limit == 0 || longest <= limit) {
        return;
    }
    const auto shrink = [&](uint32_t side) { return std::max(static_cast<uint32_t>(side * limit / longest), 1u); };
    const IImage::Size size{shrink(m_info.width), shrink(m_info.height)};
    const Ref<const IImage> smaller = m_image->Rescale(size, ScaleFilter::Linear)->Get();
    if (const auto* image = dynamic_cast<const Image*>(smaller.get())) {
        m_image = image;
        LockBytes(image->GetBitmap());
    }
}

void ImageTextureDelegate::Upload() {
    if (m_info.stride % 2 != 0) {
        Debug::Trace(TraceLevel::Error, "ImageTextureDelegate::PreRender unexpected byte alignment\n");
        return;
    }
    // The alignment is state of the whole GL context, so it is put back at the end.
    const GLint usualAlignment = gl::GetInteger(GL_UNPACK_ALIGNMENT);
    // GL derives the stride from the width and this alignment. A row of 202 bytes fits a stride of
    // 204 with 4, and a stride of 202 only with 2.
    glPixelStorei(GL_UNPACK_ALIGNMENT, m_info.stride % 4 == 0 ? 4 : 2);

    const MipLevel levels[] = {{.width = m_info.width, .height = m_info.height, .size = m_info.stride * m_info.height}};
    uint32_t uploaded = 0;
    m_glTexture = TextureGL2::CreateGLTexture({m_lock->GetPixels(), levels[0].size}, levels, m_format,
                                              m_owner->GetWrapMode(), uploaded);
    // Nothing counted means that the level was refused, so the empty texture goes too.
    if (uploaded == 0) {
        ReleaseGLTexture();
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, usualAlignment);
}

}
