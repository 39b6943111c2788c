/*
 * Makes Java bitmaps around native pixels and implements the NDK's bitmap calls for them. A bitmap
 * carries a handle, by which the shared pixels are found. Locking puts one more reference to them
 * into a table under that handle, and unlocking takes one out, so each successful lock needs an
 * unlock of its own.
 */
#include "platform/Bitmap.h"

#include "jni/JavaCalls.h"
#include "jni/NativeObjects.h"

#include <map>
#include <mutex>

using namespace morvik::platform;

namespace {

// One entry for each lock, under the bitmap's handle. It keeps the pixels of a bitmap that is recycled meanwhile.
struct Locks {
    std::mutex mutex;
    std::multimap<jlong, std::shared_ptr<Pixels>> held;
};

Locks& TheLocks() {
    // Never destroyed, so threads that still run while the process exits find a working mutex.
    static Locks& locks = *new Locks;
    return locks;
}

// A handle that is not zero but leads to no object means that the bitmap was recycled. No handle,
// or an object of another type, is a bad parameter.
int WhyNoPixels(JNIEnv* env, jobject bitmap) {
    const jlong handle = native_objects::HandleOf(env, bitmap);
    const bool wasDisposedOf = handle != 0 && !native_objects::FindAny(handle).has_value();
    return wasDisposedOf ? ANDROID_BITMAP_RESULT_ALLOCATION_FAILED : ANDROID_BITMAP_RESULT_BAD_PARAMETER;
}

}

jobject morvik::platform::NewBitmap(JNIEnv* env, std::shared_ptr<Pixels> pixels, bool hasAlpha) {
    if (!pixels) {
        ThrowJava(env, "java/lang/OutOfMemoryError", "No room for the pixels of a bitmap");
        return nullptr;
    }
    return native_objects::NewOwner(env, "android/graphics/Bitmap", "(JIIIZ)V", native_objects::Add(pixels),
                                    pixels->Width(), pixels->Height(), jint{pixels->Format()}, jboolean{hasAlpha});
}

int AndroidBitmap_getInfo(JNIEnv* env, jobject bitmap, AndroidBitmapInfo* info) {
    const auto pixels = native_objects::Find<Pixels>(env, bitmap);
    if (!pixels) {
        return WhyNoPixels(env, bitmap);
    }
    *info = {.width = static_cast<uint32_t>(pixels->Width()),
             .height = static_cast<uint32_t>(pixels->Height()),
             .stride = static_cast<uint32_t>(pixels->Stride()),
             .format = pixels->Format()};
    return ANDROID_BITMAP_RESULT_SUCCESS;
}

int AndroidBitmap_lockPixels(JNIEnv* env, jobject bitmap, void** address) {
    const auto pixels = native_objects::Find<Pixels>(env, bitmap);
    if (!pixels) {
        return WhyNoPixels(env, bitmap);
    }
    *address = pixels->Data();
    const jlong handle = native_objects::HandleOf(env, bitmap);
    std::lock_guard lock(TheLocks().mutex);
    // After two locks there are two entries, and the pixels stay until both are gone.
    TheLocks().held.emplace(handle, pixels);
    return ANDROID_BITMAP_RESULT_SUCCESS;
}

int AndroidBitmap_unlockPixels(JNIEnv* env, jobject bitmap) {
    const jlong handle = native_objects::HandleOf(env, bitmap);
    std::lock_guard lock(TheLocks().mutex);
    // Takes out a single entry, where erasing by key would end all locks of the bitmap. The pixels
    // themselves are not looked up, so a bitmap that was recycled since can still be unlocked.
    return TheLocks().held.extract(handle) ? ANDROID_BITMAP_RESULT_SUCCESS : ANDROID_BITMAP_RESULT_BAD_PARAMETER;
}
