#pragma once

#include "graphics/AndroidClasses.h"

#include <android/bitmap.h>

#include <optional>

namespace morvik::tilano {

// Keeps a bitmap alive and its pixels in place. It may end on another thread than it began on.
class AndroidBitmapAutoLock {
public:
    // `traceContext` opens the trace of a failure.
    explicit AndroidBitmapAutoLock(const JavaBitmap& bitmap, const char* traceContext = "");
    AndroidBitmapAutoLock(const AndroidBitmapAutoLock&) = delete;
    AndroidBitmapAutoLock& operator=(const AndroidBitmapAutoLock&) = delete;
    ~AndroidBitmapAutoLock();

    // Null when the pixels could not be locked.
    uint8_t* GetPixels() const { return m_pixels; }

private:
    const JavaBitmap m_bitmap;
    uint8_t* m_pixels = nullptr;
};

// Nothing, after a trace that opens with `traceContext`, when the bitmap is recycled or is none.
std::optional<AndroidBitmapInfo> GetAndroidBitmapInfo(const JavaBitmap& bitmap, const char* traceContext);

}
