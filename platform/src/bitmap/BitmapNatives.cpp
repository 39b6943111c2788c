// The natives of android.graphics.Bitmap, which has checked sizes and areas before it calls them.

#include "assets/RegularFile.h"
#include "bitmap/Jpeg.h"
#include "bitmap/PixelAccess.h"
#include "bitmap/Scaling.h"
#include "bitmap/Webp.h"
#include "jni/JavaCalls.h"
#include "jni/JavaText.h"
#include "jni/NativeObjects.h"
#include "platform/Bitmap.h"
#include "platform/DevicePath.h"

#include <vector>

using namespace morvik::platform;

namespace {

// Null with a Java exception.
std::shared_ptr<Pixels> PixelsOf(JNIEnv* env, jobject bitmap) {
    // The shared reference keeps the pixels for the whole call, even if another thread recycles
    // the bitmap meanwhile.
    auto pixels = native_objects::Find<Pixels>(env, bitmap);
    if (!pixels) {
        ThrowJava(env, "java/lang/IllegalStateException", "The bitmap was recycled");
    }
    return pixels;
}

// Null when there is no such file.
std::unique_ptr<RegularFile> OpenFile(JNIEnv* env, jstring path) {
    return RegularFile::Open(DevicePath(FromJava(env, path)));
}

}

extern "C" {

JNIEXPORT jobject JNICALL Java_android_graphics_Bitmap_nativeCreate(JNIEnv* env, jclass, jint width, jint height,
                                                                    jint format, jboolean hasAlpha) {
    // Create gives null for an unknown format or an impossible size as well as for lack of memory,
    // and NewBitmap turns each of these into an OutOfMemoryError.
    return NewBitmap(env, Pixels::Create(width, height, static_cast<AndroidBitmapFormat>(format)), hasAlpha);
}

JNIEXPORT jobject JNICALL Java_android_graphics_Bitmap_decodeWebp(JNIEnv* env, jclass, jstring path, jint maxPixels,
                                                                  jint limit) {
    const auto file = OpenFile(env, path);
    auto [pixels, hasAlpha] = file ? DecodeWebp(*file, maxPixels, limit) : DecodedWebp();
    // Tested here because NewBitmap would throw for null pixels. A file that is missing or gives
    // no pixels is a plain null for Java, without an exception from here.
    return pixels ? NewBitmap(env, std::move(pixels), hasAlpha) : nullptr;
}

JNIEXPORT jboolean JNICALL Java_android_graphics_Bitmap_lacksPixels(JNIEnv* env, jclass, jstring path, jint maxPasses) {
    const auto file = OpenFile(env, path);
    // A file that cannot be opened counts as lacking nothing.
    return file && LacksPixels(*file, maxPasses);
}

JNIEXPORT jobject JNICALL Java_android_graphics_Bitmap_nativeScale(JNIEnv* env, jobject self, jint width, jint height,
                                                                   jboolean filter, jboolean hasAlpha) {
    const auto pixels = PixelsOf(env, self);
    if (!pixels) {
        return nullptr;
    }
    // The source stays as it is, and the result is a new bitmap in the same format. When scaling
    // runs out of memory, NewBitmap throws.
    return NewBitmap(env, Scale(*pixels, width, height, filter ? ScaleFilter::Area : ScaleFilter::Nearest), hasAlpha);
}

JNIEXPORT void JNICALL Java_android_graphics_Bitmap_nativeGetRow(JNIEnv* env, jobject self, jintArray colors,
                                                                 jint offset, jint x, jint y, jint count) {
    if (const auto pixels = PixelsOf(env, self)) {
        // Collects the row first, so that it goes to Java in one call. For a recycled bitmap the
        // exception is set and `colors` stays untouched.
        std::vector<jint> row(count);
        for (jint& color : row) {
            // Only x moves on: with x = 5 and a count of 3, this reads columns 5, 6 and 7 of row
            // y.
            color = static_cast<jint>(ToColor(Load(*pixels, x++, y)));
        }
        env->SetIntArrayRegion(colors, offset, count, row.data());
    }
}

JNIEXPORT void JNICALL Java_android_graphics_Bitmap_nativeSetRow(JNIEnv* env, jobject self, jintArray colors,
                                                                 jint offset, jint x, jint y, jint count) {
    std::vector<jint> row(count);
    env->GetIntArrayRegion(colors, offset, count, row.data());
    // When the range does not fit the array, GetIntArrayRegion leaves an exception and the row
    // holds no colours to store. PixelsOf must not be called then, since it makes JNI calls of its
    // own.
    if (const auto pixels = env->ExceptionCheck() ? nullptr : PixelsOf(env, self)) {
        for (const jint color : row) {
            Store(*pixels, x++, y, FromColor(color));
        }
    }
}

JNIEXPORT void JNICALL Java_android_graphics_Bitmap_eraseColor(JNIEnv* env, jobject self, jint color) {
    if (const auto pixels = PixelsOf(env, self)) {
        Fill(*pixels, FromColor(color));
    }
}

JNIEXPORT void JNICALL Java_android_graphics_Bitmap_setInterleaved(JNIEnv* env, jobject self, jbyteArray samples,
                                                                   jint channels) {
    const auto pixels = PixelsOf(env, self);
    // Until the release below, this thread must make no other JNI call and must not block, as the
    // garbage collector may be held up. That is why the pixels are looked up before.
    if (void* bytes = pixels ? env->GetPrimitiveArrayCritical(samples, nullptr) : nullptr) {
        StoreInterleaved(*pixels, static_cast<const uint8_t*>(bytes), channels);
        // The samples were only read, so if the VM handed out a copy, there is nothing to write
        // back.
        env->ReleasePrimitiveArrayCritical(samples, bytes, JNI_ABORT);
    }
}

JNIEXPORT void JNICALL Java_android_graphics_Bitmap_blend(JNIEnv* env, jobject self, jobject source, jint left,
                                                          jint top) {
    const auto below = PixelsOf(env, self);
    // The source is looked up only when the target was found, so no second exception is thrown on
    // top of a pending one.
    if (const auto above = below ? PixelsOf(env, source) : nullptr) {
        Blend(*below, *above, left, top);
    }
}
}
