#pragma once

#include "gl2/graphics/textures/TextureDelegate.h"
#include "graphics/AndroidBitmapAutoLock.h"
#include "graphics/Image.h"

#include <android/bitmap.h>

namespace morvik::tilano {

// Shows an image upright without copying it: its bitmap stays locked until the first draw has uploaded it.
// May be made on any thread.
class ImageTextureDelegate : public TextureDelegate {
public:
    ImageTextureDelegate(TextureGL2* owner, const Image& image);

    void PreRender() override;
    void PostRender() override {}

    bool IsTransparent() const override;
    SizeI GetDimensions() const override { return m_displaySize; }
    Vector2 GetUVExtents() const override { return {1, 1}; }
    RectangleF GetUVCoordinates() const override { return {0, 0, 1, 1}; }
    TextureFormat GetFormat() const override { return m_format; }

    // What PreRender has uploaded.
    GLName TakeGLTexture() { return std::move(m_glTexture); }

private:
    void LockBytes(const JavaBitmap& bitmap);
    void UnlockBytes();
    void ShrinkToLimit();
    void Upload();

    Ref<const Image> m_image;  // until the upload, as the lock
    std::optional<AndroidBitmapAutoLock> m_lock;
    AndroidBitmapInfo m_info{};
    TextureFormat m_format = TextureFormat::NotSet;
    bool m_hasAlpha = false;  // a JPEG photo has none, although its format has room for it
    SizeI m_displaySize;
};

}
