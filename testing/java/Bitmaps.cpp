#include "testing/java/Bitmaps.h"

#include "graphics/AndroidBitmapAutoLock.h"
#include "graphics/Texture.h"
#include "jni/JObject.h"
#include "testing/java/Jvm.h"

namespace morvik::test {
namespace {

size_t ByteCountOf(const tilano::JavaBitmap& bitmap) {
    return bitmap.Call<int>("getRowBytes") * bitmap.Call<int>("getHeight");
}

}

tilano::JavaBitmap MakeBitmap(int width, int height, tilano::TextureFormat format, const Bytes& rows) {
    const auto bitmap = jni::android::graphics::Bitmap.CallStatic<tilano::JavaBitmap>(
        "createBitmap", width, height, tilano::Texture::TextureFormatToBitmapConfig(format));
    EXPECT_EQ(rows.size(), ByteCountOf(bitmap));
    const tilano::AndroidBitmapAutoLock lock(bitmap);
    std::copy_n(rows.begin(), std::min(rows.size(), ByteCountOf(bitmap)), lock.GetPixels());
    return bitmap;
}

Bytes BytesOf(const tilano::JavaBitmap& bitmap) {
    const tilano::AndroidBitmapAutoLock lock(bitmap);
    return lock.GetPixels() ? Bytes(lock.GetPixels(), lock.GetPixels() + ByteCountOf(bitmap)) : Bytes();
}

void WritePhoto(const std::string& path, int width, int height, int orientation) {
    EXPECT_TRUE(RunJava("com.korvi.testing.Photos", "write",
                        {path, std::to_string(width), std::to_string(height), std::to_string(orientation)}));
}

}
