// Textures from Java bitmaps and drawables, and bitmaps from textures.

#include "graphics/Texture.h"

#include "graphics/AndroidBitmapAutoLock.h"
#include "graphics/BlankBitmap.h"
#include "graphics/Image.h"
#include "jni/JObject.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

namespace graphics = jni::android::graphics;

// Used in both directions, so configName must be spelled exactly like the constant of Java's
// Bitmap.Config. Java's ARGB_8888 is stored in memory as R, G, B, A.
struct BitmapKind {
    TextureFormat format;
    const char16_t* configName;
};

// The last is also for every other format.
constexpr BitmapKind kBitmapKinds[] = {
    {TextureFormat::Alpha8, u"ALPHA_8"},
    {TextureFormat::RGBA4444, u"ARGB_4444"},
    {TextureFormat::RGB565, u"RGB_565"},
    {TextureFormat::RGBA8888, u"ARGB_8888"},
};

const BitmapKind& BitmapKindFor(TextureFormat format) {
    const BitmapKind* kind = std::ranges::find(kBitmapKinds, format, &BitmapKind::format);
    // For an unlisted format find returns the end, and prev steps back to the last entry: BGRA8888
    // becomes ARGB_8888. A new entry therefore belongs before the last one.
    return kind == std::end(kBitmapKinds) ? *std::prev(kind) : *kind;
}

// Turns a row as a texture stores it into a row of its bitmap, in place. False when the format has no such form.
bool ConvertRow(TextureFormat format, uint8_t* row, size_t width) {
    constexpr uint8_t opaque = 255;
    switch (format) {
        case TextureFormat::RGB888:
            for (size_t x = width; x-- > 0;) {  // from the end, because the pixels move apart
                // With width 2, bytes 3 to 5 move to 4 to 6 first; going forwards, the first
                // pixel's alpha would overwrite byte 3 before it was read. The ranges overlap,
                // hence memmove.
                std::memmove(row + 4 * x, row + 3 * x, 3);
                row[4 * x + 3] = opaque;
            }
            return true;
        case TextureFormat::RGBX8888:
            for (size_t x = 0; x < width; ++x) {
                row[4 * x + 3] = opaque;
            }
            return true;
        case TextureFormat::BGRA8888:
            for (size_t x = 0; x < width; ++x) {
                // Exchanges blue and red; green and alpha are already in place.
                std::swap(row[4 * x], row[4 * x + 2]);
            }
            return true;
        default:
            // Listed formats need no change. Any other is compared with RGBA8888, so it passes
            // only if it also has 4 bytes per pixel.
            return Texture::GetBytesPerPixel(format) == Texture::GetBytesPerPixel(BitmapKindFor(format).format);
    }
}

}

TextureFormat Texture::BitmapConfigToTextureFormat(const JavaBitmapConfig& config) {
    const auto name = config.Call<String>("name");
    for (const BitmapKind& kind : kBitmapKinds) {
        if (name == kind.configName) {
            return kind.format;
        }
    }
    // Configs outside the table, such as HARDWARE, have no texture format here.
    return TextureFormat::NotSet;
}

JavaBitmapConfig Texture::TextureFormatToBitmapConfig(TextureFormat format) {
    return graphics::Bitmap_Config.CallStatic<JavaBitmapConfig>("valueOf", String(BitmapKindFor(format).configName));
}

// ---- Export

JavaBitmap Texture::CreateJavaBitmapFromTexture() {
    const JavaBitmap bitmap = CreateBlankBitmap(Width.Value(), Height.Value(), Format.Value());
    if (!bitmap) {
        return {};
    }
    // The bitmap decides its own row length, which can differ from the texture's stride.
    const int rowBytes = bitmap.Call<int>("getRowBytes");
    const AndroidBitmapAutoLock lock(bitmap);
    // Rows are copied as stored and converted afterwards in the bitmap's memory. For RGB888 at
    // width 10 the stored row takes 32 bytes and the bitmap's at least 40, which leaves room to
    // spread the pixels. If locking gave no pixels, the copy refuses and the result is empty.
    if (!CopyOutBuffer(lock.GetPixels(), rowBytes, false)) {
        return {};
    }
    for (ptrdiff_t row = 0; row < Height.Value(); ++row) {
        if (!ConvertRow(Format.Value(), lock.GetPixels() + row * rowBytes, Width.Value())) {
            return {};
        }
    }
    return bitmap;
}

// ---- Import

bool Texture::ReplaceFromAndroidBitmap(const void* pixels, const AndroidBitmapInfo& info) {
    const TextureFormat format = Image::AndroidBitmapConfigToTextureFormat(info.format);
    if (format == TextureFormat::NotSet) {
        Debug::Trace(
            TraceLevel::Error,
            "Texture::ReplaceFromAndroidBitmap This texture format is not supported. (Android Bitmap Format: %d)\n",
            info.format);
        return false;
    }
    // The bitmap's own stride goes along, because its rows may be padded differently; CopyRows
    // lays them out anew.
    Replace(static_cast<int>(info.width), static_cast<int>(info.height), format, pixels, static_cast<int>(info.stride));
    return true;
}

bool Texture::ReplaceFromJavaBitmap(const JavaBitmap& bitmap) {
    if (!bitmap) {
        return false;
    }
    // A phone may answer so for a sound bitmap, until Java has touched it.
    if (AndroidBitmapInfo probe{};
        AndroidBitmap_getInfo(jni::VM::GetEnv(), bitmap.Get(), &probe) == ANDROID_BITMAP_RESULT_ALLOCATION_FAILED) {
        // Called only to touch the bitmap from Java; the answer is not used, and the info is asked
        // for again below.
        bitmap.Call<bool>("isRecycled");
    }
    const auto info = GetAndroidBitmapInfo(bitmap, "Texture::ReplaceFromJavaBitmap ");
    if (!info) {
        return false;
    }
    const AndroidBitmapAutoLock lock(bitmap);
    if (!lock.GetPixels() || !ReplaceFromAndroidBitmap(lock.GetPixels(), *info)) {
        return false;
    }
    // Android normally stores colours already multiplied by alpha, so the flag is set for bitmaps
    // that have alpha. It is never cleared here: a later opaque bitmap leaves it as it was.
    if (!Premultiply.Value() && bitmap.Call<bool>("hasAlpha")) {
        Premultiply = true;
    }
    return true;
}

bool Texture::ReplaceFromJavaDrawable(const JavaDrawable& drawable) {
    return ReplaceFromJavaBitmap(GetBitmapFromDrawable(drawable));
}

Ref<Texture> Texture::CreateTextureFromJavaBitmap(const JavaBitmap& bitmap) {
    Ref<Texture> texture = bitmap ? Create() : nullptr;
    // Null for a null bitmap or a failed import, so the caller never gets a half-filled texture.
    return texture && texture->ReplaceFromJavaBitmap(bitmap) ? texture : nullptr;
}

Ref<Texture> Texture::RenderTextureFromJavaDrawable(const JavaDrawable& drawable) {
    return CreateTextureFromJavaBitmap(GetBitmapFromDrawable(drawable));
}

Ref<Texture> Texture::CreateTextureFromJavaDrawable(const JavaDrawable& drawable) {
    return RenderTextureFromJavaDrawable(drawable);
}

Ref<Texture> Texture::CreateTextureFromJavaNinePatchDrawable(const JavaNinePatchDrawable& drawable) {
    return CreateTextureFromJavaBitmap(GetBitmapFromNinePatchDrawable(drawable));
}

// ---- Drawables

JavaBitmap Texture::GetBitmapFromDrawable(const JavaDrawable& drawable) {
    if (!drawable) {
        return {};
    }
    jni::FlagExceptionHandler java;
    if (const jni::Object<graphics::drawable::BitmapDrawable> bitmapDrawable(drawable); bitmapDrawable) {
        // The drawable's own bitmap is returned, not a copy, so it is shared with the drawable.
        return bitmapDrawable.Call<JavaBitmap>("getBitmap");
    }

    const int width = drawable.Call<int>("getIntrinsicWidth");
    const int height = drawable.Call<int>("getIntrinsicHeight");
    // Android reports -1 for a drawable without a size of its own, such as a plain colour.
    if (width < 1 || height < 1) {
        Debug::Trace(TraceLevel::Warning, "Cannot render Drawable with degenerate bounds to a native texture\n");
        return {};
    }
    const JavaBitmap bitmap = CreateBlankBitmap(width, height, TextureFormat::RGBA8888);
    if (!bitmap) {
        return {};
    }
    // Needed before draw, since a drawable paints only within its bounds, which start out empty.
    // The new bounds stay on the caller's drawable.
    drawable.Call("setBounds", 0, 0, width, height);
    drawable.Call("draw", graphics::Canvas.NewInstance(bitmap));
    // An exception while drawing may leave the picture half done, so the bitmap is given up.
    return java.ExceptionOccurred() ? JavaBitmap() : bitmap;
}

// Takes the source bitmap inside the nine-patch, so the result is the unstretched picture rather
// than one drawn to a size.
JavaBitmap Texture::GetBitmapFromNinePatchDrawable(const JavaNinePatchDrawable& drawable) {
    jni::FlagExceptionHandler tolerateFailure;  // the fields are private, and not every framework has them
    const auto ninePatch = drawable.GetField<jni::Object<graphics::NinePatch>>("mNinePatch").Get();
    return ninePatch.GetField<JavaBitmap>("mBitmap").Get();
}

}
