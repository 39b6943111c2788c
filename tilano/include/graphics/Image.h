#pragma once

#include "graphics/AndroidClasses.h"
#include "graphics/IImage.h"
#include "graphics/TextureFormat.h"

namespace morvik::tilano {

// An image whose pixels lie in a Java bitmap.
class Image : public IImage {
public:
    Image() = default;
    // Stays empty, with size 0, when the bitmap is of no use.
    explicit Image(const JavaBitmap& bitmap);

    // Has the Java class BitmapLoader decode the file. What that throws counts as a failure.
    static FutureImage Open(const String& path);
    // For the format in an AndroidBitmapInfo; NotSet where textures have no such format.
    static TextureFormat AndroidBitmapConfigToTextureFormat(int32_t bitmapFormat);

    FutureImage Rescale(const Size& size, ScaleFilter filter) const override;
    Ref<Texture> GetTexture() const override;
    uint64_t GetHash() const override;
    Ref<const IImage> MakeOpaque() const override;

    const JavaBitmap& GetBitmap() const { return m_bitmap; }

private:
    bool OpenInner(const String& path);
    bool PostLoadBitmap();
    JavaBitmap ScaleBitmap(const Size& size) const;

    JavaBitmap m_bitmap;
};

// A texture's pixels as the platform's kind of picture; empty on failure.
JavaBitmap CreatePlatformImage(const Ref<Texture>& texture);
void ReleasePlatformImage(JavaBitmap& image);

}
