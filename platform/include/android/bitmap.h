#pragma once

#include <jni.h>

#include <cstdint>

#include "platform/Export.h"

enum AndroidBitmapFormat : int32_t {
    ANDROID_BITMAP_FORMAT_NONE = 0,
    ANDROID_BITMAP_FORMAT_RGBA_8888 = 1,  // the bytes R, G, B, A; colours are premultiplied
    ANDROID_BITMAP_FORMAT_RGB_565 = 4,    // one 16-bit word, red in its highest bits
    ANDROID_BITMAP_FORMAT_RGBA_4444 = 7,  // the same, with alpha in the lowest; colours are premultiplied
    ANDROID_BITMAP_FORMAT_A_8 = 8,
};

enum {
    ANDROID_BITMAP_RESULT_SUCCESS = 0,
    ANDROID_BITMAP_RESULT_BAD_PARAMETER = -1,      // null, not a bitmap, or an unlock without a lock
    ANDROID_BITMAP_RESULT_ALLOCATION_FAILED = -3,  // the bitmap has no pixels: it was recycled
};

struct AndroidBitmapInfo {
    uint32_t width;
    uint32_t height;
    uint32_t stride;  // in bytes; rows are never padded
    int32_t format;
    uint32_t flags;
};

// The pixels of an android.graphics.Bitmap, top row first. Any thread may call these.
extern "C" {

MORVIK_PLATFORM_API int AndroidBitmap_getInfo(JNIEnv* env, jobject bitmap, AndroidBitmapInfo* info);

// The address stays valid until the matching unlock, even when the bitmap is recycled meanwhile.
// Locks nest, and another thread may do the unlocking.
MORVIK_PLATFORM_API int AndroidBitmap_lockPixels(JNIEnv* env, jobject bitmap, void** pixels);

MORVIK_PLATFORM_API int AndroidBitmap_unlockPixels(JNIEnv* env, jobject bitmap);
}
