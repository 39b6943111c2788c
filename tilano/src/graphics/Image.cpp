/*
 * Loads a picture file through Java and keeps it as a Java bitmap, from which scaled copies,
 * opaque copies, hashes and textures are made. Each way of filling an image ends in
 * PostLoadBitmap, which reads the size from the bitmap and rebuilds the transforms, so the
 * orientation has to be set before it. The work is done during the call: the futures handed out
 * are already resolved, and hold null after a failure.
 */
#include "graphics/Image.h"

#include "graphics/AndroidBitmapAutoLock.h"
#include "graphics/BlankBitmap.h"
#include "graphics/Texture.h"
#include "jni/JObject.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {
namespace {

IImage::FutureImage Resolved(const Ref<const IImage>& image) {
    return Future<Ref<const IImage>>::Resolved(image);
}

}

// A bitmap whose size cannot be read is dropped, which leaves an image without a bitmap.
Image::Image(const JavaBitmap& bitmap) : m_bitmap(bitmap) {
    if (!PostLoadBitmap()) {
        m_bitmap = {};
    }
}

IImage::FutureImage Image::Open(const String& path) {
    const auto image = MakeRef<Image>();
    return Resolved(!path.IsEmpty() && image->OpenInner(path) ? image : nullptr);
}

bool Image::OpenInner(const String& path) {
    constexpr auto loader = jni::com::korvi::morvik::tilano::BitmapLoader;
    jni::FlagExceptionHandler java;

    // Read before the bitmap, because PostLoadBitmap builds the transforms from it. The Java
    // method's numbers must match the values of ImageOrientation.
    m_orientation = static_cast<ImageOrientation>(loader.CallStatic<int>("GetFileRotation", path));
    // Checked after each call, since what a throwing Java method returned means nothing.
    if (java.ExceptionOccurred()) {
        Debug::Trace(TraceLevel::Debug, "GetFileRotation failed with an exception: path:%s\n", path);
        return false;
    }
    m_bitmap = loader.CallStatic<JavaBitmap>("DecodeFile", path);
    if (java.ExceptionOccurred()) {
        Debug::Trace(TraceLevel::Debug, "DecodeFile failed with an exception: path:%s\n", path);
        return false;
    }
    if (!m_bitmap) {
        Debug::Trace(TraceLevel::Debug, "DecodeFile failed to set the bitmap: path:%s\n", path);
        return false;
    }
    if (!PostLoadBitmap()) {
        return false;
    }
    Debug::Trace(TraceLevel::Debug, "Loaded bitmap width = %d, height = %d, depth = %d\n", m_size.width, m_size.height,
                 m_bytesPerPixel);
    return true;
}

bool Image::PostLoadBitmap() {
    const auto info = GetAndroidBitmapInfo(m_bitmap, "Image::Open ");
    // A width of 0 would be a division by zero below.
    if (!info || info->width == 0) {
        return false;
    }
    m_size = {info->width, info->height};
    // Whole division drops narrow row padding: 5 pixels in a row of 12 bytes give 2.
    m_bytesPerPixel = info->stride / info->width;
    UpdateTransforms();
    return true;
}

// A config without a counterpart gives NotSet, which Texture::ReplaceFromAndroidBitmap refuses.
TextureFormat Image::AndroidBitmapConfigToTextureFormat(int32_t bitmapFormat) {
    switch (bitmapFormat) {
        case ANDROID_BITMAP_FORMAT_RGBA_8888:
            return TextureFormat::RGBA8888;
        case ANDROID_BITMAP_FORMAT_RGB_565:
            return TextureFormat::RGB565;
        case ANDROID_BITMAP_FORMAT_RGBA_4444:
            return TextureFormat::RGBA4444;
        case ANDROID_BITMAP_FORMAT_A_8:
            return TextureFormat::Alpha8;
        default:
            return TextureFormat::NotSet;
    }
}

// The size counts stored pixels, before any turn. The scaled pixels are still unturned, so the
// orientation is carried over, and it must be there when PostLoadBitmap runs. The filter argument
// has no effect.
IImage::FutureImage Image::Rescale(const Size& size, ScaleFilter) const {
    const auto scaled = MakeRef<Image>();
    scaled->m_bitmap = ScaleBitmap(size);
    scaled->m_orientation = m_orientation;
    return Resolved(scaled->m_bitmap && scaled->PostLoadBitmap() ? scaled : nullptr);
}

// Android may return the source bitmap itself when the size is unchanged, so two images can share
// one bitmap.
JavaBitmap Image::ScaleBitmap(const Size& size) const {
    if (!m_bitmap) {
        return {};
    }
    constexpr bool filter = true;
    jni::FlagExceptionHandler tolerateFailure;  // Java refuses a size below 1, and may have no memory
    return jni::android::graphics::Bitmap.CallStatic<JavaBitmap>(
        "createScaledBitmap", m_bitmap, static_cast<int>(size.width), static_cast<int>(size.height), filter);
}

Ref<Texture> Image::GetTexture() const {
    return Texture::CreateTexture(this)->Get();
}

uint64_t IImage::HashPixels(const void* bytes, size_t length) {
    // std::hash promises equal results only within one run of the program, so the value must not
    // be stored.
    return std::hash<std::string_view>()({static_cast<const char*>(bytes), length});
}

uint64_t Image::GetHash() const {
    constexpr char traceContext[] = "Image::GetHash ";
    const auto info = m_bitmap ? GetAndroidBitmapInfo(m_bitmap, traceContext) : std::nullopt;
    if (!info) {
        return kNoHash;
    }
    const AndroidBitmapAutoLock lock(m_bitmap, traceContext);
    if (!lock.GetPixels()) {
        return kNoHash;
    }
    // Whole rows are hashed, padding included, so the same picture with another stride can hash
    // differently.
    return HashPixels(lock.GetPixels(), size_t{info->height} * info->stride);
}

// Returns this very image when there is no alpha to remove, and null when the copy cannot be made.
Ref<const IImage> Image::MakeOpaque() const {
    constexpr unsigned rgbaBytes = 4;
    constexpr uint8_t fullAlpha = 255;
    if (m_bytesPerPixel != rgbaBytes || !m_bitmap.Call<bool>("hasAlpha")) {
        return this;
    }
    const auto opaque = MakeRef<Image>();
    opaque->m_bitmap = CreateBlankBitmap(m_size.width, m_size.height, TextureFormat::RGBA8888);
    opaque->m_orientation = m_orientation;
    if (!opaque->m_bitmap || !opaque->PostLoadBitmap()) {
        return nullptr;
    }
    const AndroidBitmapAutoLock from(m_bitmap);
    const AndroidBitmapAutoLock to(opaque->m_bitmap);
    if (!from.GetPixels() || !to.GetPixels()) {
        return nullptr;
    }
    // The colours are premultiplied, which is how they look before black.
    for (size_t i = 0; i < size_t{m_size.width} * m_size.height * rgbaBytes; ++i) {
        // Bytes 3, 7, 11 and so on are alpha and become 255; the others are copied as they are.
        to.GetPixels()[i] = i % rgbaBytes == rgbaBytes - 1 ? fullAlpha : from.GetPixels()[i];
    }
    // Makes Android treat the copy as opaque; a second MakeOpaque then finds no alpha and returns
    // it unchanged.
    opaque->m_bitmap.Call("setHasAlpha", false);
    return opaque;
}

JavaBitmap CreatePlatformImage(const Ref<Texture>& texture) {
    return texture ? texture->CreateJavaBitmapFromTexture() : JavaBitmap();
}

void ReleasePlatformImage(JavaBitmap& image) {
    // Drops this reference only; recycle is not called, so other holders can go on using the
    // bitmap.
    image = {};
}

}
