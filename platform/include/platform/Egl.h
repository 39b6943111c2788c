#pragma once

// EGL as a phone has it, over Mesa's surfaceless platform, which needs no display and knows no windows.
// Include this in place of <EGL/egl.h>: the macros at its end send a few of EGL's calls through us.

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "android/native_window.h"

namespace morvik::platform::egl {

MORVIK_PLATFORM_API EGLDisplay GetDisplay(EGLNativeDisplayType display);

// Takes EGL_WINDOW_BIT and EGL_RECORDABLE_ANDROID. Configs with just the colour sizes asked for come first.
MORVIK_PLATFORM_API EGLBoolean ChooseConfig(EGLDisplay display, const EGLint* attributes, EGLConfig* configs,
                                            EGLint room, EGLint* count);

// A pbuffer of the window's size, which holds a count of the window until it is destroyed.
MORVIK_PLATFORM_API EGLSurface CreateWindowSurface(EGLDisplay display, EGLConfig config, ANativeWindow* window,
                                                   const EGLint* attributes);

// Hands the picture of a window surface, which must be current, to the window's consumer. The picture and the GL
// state stay as they are. Fails with EGL_BAD_SURFACE when the consumer takes no more frames.
MORVIK_PLATFORM_API EGLBoolean SwapBuffers(EGLDisplay display, EGLSurface surface);

// Also knows "eglPresentationTimeANDROID", which stamps a surface's next frame. Without it a frame has the time of
// the steady clock. Any name that begins with "gl" gives an address: only the extension string tells if it works.
MORVIK_PLATFORM_API __eglMustCastToProperFunctionPointerType GetProcAddress(const char* name);

MORVIK_PLATFORM_API EGLBoolean DestroySurface(EGLDisplay display, EGLSurface surface);
MORVIK_PLATFORM_API EGLBoolean DestroyContext(EGLDisplay display, EGLContext context);
MORVIK_PLATFORM_API EGLBoolean Terminate(EGLDisplay display);

}

#ifndef MORVIK_PLATFORM_REAL_EGL
#define eglGetDisplay ::morvik::platform::egl::GetDisplay
#define eglChooseConfig ::morvik::platform::egl::ChooseConfig
#define eglCreateWindowSurface ::morvik::platform::egl::CreateWindowSurface
#define eglSwapBuffers ::morvik::platform::egl::SwapBuffers
#define eglGetProcAddress ::morvik::platform::egl::GetProcAddress
#define eglDestroySurface ::morvik::platform::egl::DestroySurface
#define eglDestroyContext ::morvik::platform::egl::DestroyContext
#define eglTerminate ::morvik::platform::egl::Terminate
#endif
