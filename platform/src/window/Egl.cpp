/*
 * Carries out EGL calls on a display that has no windows: a window surface is really a pbuffer,
 * and a table links it with its window. A swap of such a surface reads the picture back into a
 * buffer of the window and hands it to the window's consumer, together with a time. Surfaces that
 * are not in the table are swapped by EGL itself. Entries leave the table before EGL destroys
 * their surfaces.
 */
#define MORVIK_PLATFORM_REAL_EGL
#include "platform/Egl.h"

#include "window/GlContext.h"
#include "window/NativeWindow.h"
#include "window/ReadBack.h"

#include <chrono>
#include <map>
#include <mutex>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace morvik::platform::egl {
namespace {

struct WindowSurface {
    std::shared_ptr<ANativeWindow> window;
    // Set for the next swap only; without it, the swap takes the present time.
    std::optional<int64_t> nextTimeNs;
};

// The pbuffers that stand for windows. A window is never let go under the lock: its consumer may go with it.
class WindowSurfaces {
public:
    static WindowSurfaces& Instance() {
        static WindowSurfaces& surfaces = *new WindowSurfaces;
        return surfaces;
    }

    void Add(EGLSurface surface, ANativeWindow* window) {
        std::lock_guard lock(m_mutex);
        m_surfaces[surface] = {Hold(window)};
    }

    // A second time before the swap replaces the first. Surfaces that are not in the table are
    // passed over.
    void SetNextTime(EGLSurface surface, int64_t timeNs) {
        std::lock_guard lock(m_mutex);
        if (const auto found = m_surfaces.find(surface); found != m_surfaces.end()) {
            found->second.nextTimeNs = timeNs;
        }
    }

    // Uses the time up. Without a window for a plain pbuffer.
    WindowSurface TakeForSwap(EGLSurface surface) {
        std::lock_guard lock(m_mutex);
        const auto found = m_surfaces.find(surface);
        if (found == m_surfaces.end()) {
            return {};
        }
        // The shared pointer keeps the window alive through the swap, even if another thread
        // removes the entry meanwhile.
        return {found->second.window, std::exchange(found->second.nextTimeNs, std::nullopt)};
    }

    // Returns the entry instead of erasing it, so that it is destroyed in the caller, after the
    // lock is released.
    auto Remove(EGLSurface surface) {
        std::lock_guard lock(m_mutex);
        return m_surfaces.extract(surface);
    }

    auto RemoveAll() {
        std::lock_guard lock(m_mutex);
        return std::exchange(m_surfaces, {});
    }

private:
    std::mutex m_mutex;
    std::map<EGLSurface, WindowSurface> m_surfaces;
};

// From a clock that never runs backwards, so that swaps without a time of their own stay in order.
int64_t NowNs() {
    return std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
}

EGLBoolean PresentationTime(EGLDisplay, EGLSurface surface, EGLnsecsANDROID timeNs) {
    WindowSurfaces::Instance().SetNextTime(surface, timeNs);
    return EGL_TRUE;
}

// Only a context without a config can draw on a surface of any.
bool TakesAnyConfig(EGLDisplay display, EGLContext context) {
    // The result has to be checked as well: without a current context the query fails, and the 0
    // from above would pass for "no config".
    EGLint config = 0;
    return eglQueryContext(display, context, EGL_CONFIG_ID, &config) && config == 0;
}

// The nearest config that has alpha.
EGLConfig WithAlpha(EGLDisplay display, EGLConfig config) {
    // Alpha is asked for with 8 bits, the rest with the sizes of the given config. If nothing
    // matches, ChooseConfig writes nothing to it and the given one is returned.
    std::vector<EGLint> wanted{EGL_ALPHA_SIZE, 8};
    for (const EGLint name : {EGL_RENDERABLE_TYPE, EGL_RED_SIZE, EGL_GREEN_SIZE, EGL_BLUE_SIZE, EGL_DEPTH_SIZE,
                              EGL_STENCIL_SIZE, EGL_SAMPLES}) {
        EGLint value = 0;
        eglGetConfigAttrib(display, config, name, &value);
        wanted.insert(wanted.end(), {name, value});
    }
    wanted.push_back(EGL_NONE);
    EGLint count = 0;
    ChooseConfig(display, wanted.data(), &config, 1, &count);
    return config;
}

// Only a call of its own sets what eglGetError answers.
EGLBoolean FailWithBadSurface(EGLDisplay display) {
    return eglSwapBuffers(display, EGL_NO_SURFACE);
}

}

EGLDisplay GetDisplay(EGLNativeDisplayType /*display*/) {
    // This platform needs no display server, which is why the caller's native display plays no
    // part.
    return eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
}

EGLSurface CreateWindowSurface(EGLDisplay display, EGLConfig config, ANativeWindow* window, const EGLint* attributes) {
    if (!window) {
        return eglCreateWindowSurface(display, config, EGLNativeWindowType{}, attributes);  // fails as it should
    }
    // Mesa reads a picture with alpha back three times as fast as one without.
    if (!window->consumer->NeedsAlpha() && TakesAnyConfig(display, eglGetCurrentContext())) {
        config = WithAlpha(display, config);
    }
    // A pbuffer keeps the size it is made with, here the window's at this moment.
    const EGLint size[] = {EGL_WIDTH, window->width, EGL_HEIGHT, window->height, EGL_NONE};
    const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    if (surface != EGL_NO_SURFACE) {
        WindowSurfaces::Instance().Add(surface, window);
    }
    return surface;
}

EGLBoolean SwapBuffers(EGLDisplay display, EGLSurface surface) {
    // Comes before the table is asked, so it happens at swaps of plain pbuffers too.
    if (const auto context = GlContext::Current()) {
        context->RunPending();
    }
    // The time is taken before anything can fail, so a failed swap uses it up as well.
    const auto [window, timeNs] = WindowSurfaces::Instance().TakeForSwap(surface);
    if (!window) {
        return eglSwapBuffers(display, surface);
    }

    const auto pixels = window->buffers.Acquire(window->width, window->height);
    // ReadBack is told only where to write, and reads from what is current. With another surface
    // current for reading, the consumer would get the wrong picture.
    if (!pixels || eglGetCurrentSurface(EGL_READ) != surface) {
        return FailWithBadSurface(display);
    }
    ReadBack(*pixels);
    // A consumer that refuses the picture makes the swap fail like one of a bad surface.
    return window->consumer->Consume({pixels, timeNs.value_or(NowNs())}) ? EGL_TRUE : FailWithBadSurface(display);
}

__eglMustCastToProperFunctionPointerType GetProcAddress(const char* name) {
    // Answered here because the time belongs in the table; EGL knows the surface only as a
    // pbuffer.
    if (name && std::string_view(name) == "eglPresentationTimeANDROID") {
        return reinterpret_cast<__eglMustCastToProperFunctionPointerType>(PresentationTime);
    }
    return eglGetProcAddress(name);
}

EGLBoolean DestroySurface(EGLDisplay display, EGLSurface surface) {
    // The entry goes first. Once the surface is destroyed, EGL may use its handle for a new one,
    // whose entry would then be lost.
    WindowSurfaces::Instance().Remove(surface);
    return eglDestroySurface(display, surface);
}

EGLBoolean DestroyContext(EGLDisplay display, EGLContext context) {
    GlContext::OnDestroyed(context);
    return eglDestroyContext(display, context);
}

EGLBoolean Terminate(EGLDisplay display) {
    // The returned table is dropped at the end of this line, which lets the windows go outside the
    // lock.
    WindowSurfaces::Instance().RemoveAll();
    GlContext::OnDisplayTerminated();
    return eglTerminate(display);
}

}
