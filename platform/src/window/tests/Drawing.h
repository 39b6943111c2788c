#pragma once

#include "platform/Egl.h"

#include <GLES2/gl2.h>

#include <cstdint>

namespace morvik::platform {

// Colours as 0xRRGGBBAA.
inline constexpr uint32_t red = 0xFF0000FF;
inline constexpr uint32_t green = 0x00FF00FF;
inline constexpr uint32_t blue = 0x0000FFFF;

// A display, and a context that is current on a window, set up as a phone's program would. All ends with it.
class Drawing {
public:
    explicit Drawing(ANativeWindow* window, int alphaBits = 0);
    ~Drawing();
    Drawing(const Drawing&) = delete;
    Drawing& operator=(const Drawing&) = delete;

    void FillHalves(uint32_t upper, uint32_t lower) const;

    // Stretches the bound external texture over the window, with t = 0 at the top.
    void ShowExternalTexture() const;

    void Stamp(int64_t timeNs) const;
    bool Swap() const { return eglSwapBuffers(display, surface); }

    EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    EGLConfig config = nullptr;
    EGLSurface surface = EGL_NO_SURFACE;
    EGLContext context = EGL_NO_CONTEXT;
};

}
