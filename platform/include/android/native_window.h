#pragma once

#include <jni.h>

#include <cstdint>

#include "platform/Export.h"

// Something of a fixed size to draw into through EGL, whose frames go to a consumer (see platform/Window.h).
// It is counted, and any thread may use it.
struct ANativeWindow;

extern "C" {

// The window of an android.view.Surface, always the same one, with a count that the caller must release.
// Null for null and for a released surface.
MORVIK_PLATFORM_API ANativeWindow* ANativeWindow_fromSurface(JNIEnv* env, jobject surface);

MORVIK_PLATFORM_API void ANativeWindow_acquire(ANativeWindow* window);
MORVIK_PLATFORM_API void ANativeWindow_release(ANativeWindow* window);

MORVIK_PLATFORM_API int32_t ANativeWindow_getWidth(ANativeWindow* window);
MORVIK_PLATFORM_API int32_t ANativeWindow_getHeight(ANativeWindow* window);
}
