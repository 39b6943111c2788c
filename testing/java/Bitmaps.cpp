/*
 * Moves pixels between byte vectors and Java bitmaps, which are locked while their memory is
 * touched. Photos are left to a Java helper, whose failure becomes a failure of the running test.
 */
#include "testing/java/Bitmaps.h"

#include "graphics/AndroidBitmapAutoLock.h"
#include "graphics/Texture.h"
#include "jni/JObject.h"
#include "testing/java/Jvm.h"

namespace morvik::test {
namespace {

size_t ByteCountOf(const tilano::JavaBitmap& bitmap) {
    // Counts whole rows as the bitmap stores them, with padding if it has some.
    return bitmap.Call<int>("getRowBytes") * bitmap.Call<int>("getHeight");
}

}

tilano::JavaBitmap MakeBitmap(int width, int height, tilano::TextureFormat format, const Bytes& rows) {
    const auto bitmap = jni::android::graphics::Bitmap.CallStatic<tilano::JavaBitmap>(
        "createBitmap", width, height, tilano::Texture::TextureFormatToBitmapConfig(format));
    // A wrong size fails the test but does not stop it, so the copy below takes the smaller of the
    // two counts and stays inside both buffers.
    EXPECT_EQ(rows.size(), ByteCountOf(bitmap));
    const tilano::AndroidBitmapAutoLock lock(bitmap);
    std::copy_n(rows.begin(), std::min(rows.size(), ByteCountOf(bitmap)), lock.GetPixels());
    return bitmap;
}

Bytes BytesOf(const tilano::JavaBitmap& bitmap) {
    const tilano::AndroidBitmapAutoLock lock(bitmap);
    // Without pixels to read, the result is empty.
    return lock.GetPixels() ? Bytes(lock.GetPixels(), lock.GetPixels() + ByteCountOf(bitmap)) : Bytes();
}

// By a header that announces two divisions each way, and the span from 1 to 3 for both.
void CutNinePatch(const tilano::JavaBitmap& bitmap) {
    // A head of 32 bytes and four numbers of four bytes make 48. The writes below set the low byte
    // of each number: 1 and 3 at 32 and 36 for one axis, the same at 40 and 44 for the other.
    List<uint8_t> chunk(48);
    chunk[1] = chunk[2] = 2;
    chunk[32] = chunk[40] = 1;
    chunk[36] = chunk[44] = 3;
    bitmap.GetField<List<uint8_t>>("mNinePatchChunk").Set(chunk);
}

void WritePhoto(const std::string& path, int width, int height, int orientation) {
    EXPECT_TRUE(RunJava("com.korvi.testing.Photos", "write",
                        {path, std::to_string(width), std::to_string(height), std::to_string(orientation)}));
}

}
