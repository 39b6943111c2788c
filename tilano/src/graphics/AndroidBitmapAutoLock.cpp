/*
 * Locks the pixels of an Android bitmap for the lifetime of an object, and reads a bitmap's
 * description. Failures are traced, with the caller's context as prefix, and not thrown.
 */
#include "graphics/AndroidBitmapAutoLock.h"

#include "jni/VM.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

AndroidBitmapAutoLock::AndroidBitmapAutoLock(const JavaBitmap& bitmap, const char* traceContext) : m_bitmap(bitmap) {
    void* pixels = nullptr;
    if (const int result = AndroidBitmap_lockPixels(jni::VM::GetEnv(), m_bitmap.Get(), &pixels); result < 0) {
        Debug::Trace(TraceLevel::Error, "%sAndroidBitmap_lockPixels failed ! error=%d\n", traceContext, result);
        // Leaves m_pixels unassigned, which the destructor tests: a lock that failed must not be
        // unlocked.
        return;
    }
    m_pixels = static_cast<uint8_t*>(pixels);
}

AndroidBitmapAutoLock::~AndroidBitmapAutoLock() {
    if (m_pixels) {
        AndroidBitmap_unlockPixels(jni::VM::GetEnv(), m_bitmap.Get());
    }
}

// The NDK reports errors as negative numbers; the caller then gets an empty optional.
std::optional<AndroidBitmapInfo> GetAndroidBitmapInfo(const JavaBitmap& bitmap, const char* traceContext) {
    AndroidBitmapInfo info{};
    if (const int result = AndroidBitmap_getInfo(jni::VM::GetEnv(), bitmap.Get(), &info); result < 0) {
        Debug::Trace(TraceLevel::Error, "%sAndroidBitmap_getInfo() failed ! error=%d\n", traceContext, result);
        return std::nullopt;
    }
    return info;
}

}
