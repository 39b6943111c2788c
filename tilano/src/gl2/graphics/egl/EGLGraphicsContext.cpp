/*
 * Brings up EGL and keeps one GL context current while the windows it draws on come and go.
 * Initialize goes through display, config and context in that order, since each step needs the
 * handle before it, and then gives the first window its surface through SetWindow, which
 * ResetWindow also uses later. A one-pixel surface stands in while window surfaces are exchanged
 * or when a window has nothing to draw on. SwapDisplaySurface shows the frame and, for a codec
 * window, wraps the swap in that window's hooks.
 */
#include "gl2/graphics/egl/EGLGraphicsContext.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/egl/EGLConfigChoice.h"
#include "graphics/MediaCodecWindow.h"
#include "graphics/OffScreenWindow.h"

#include <utility>

namespace morvik::tilano {
namespace {

constexpr double kNanosecondsPerSecond = 1e9;

// Traces the error of the EGL call just made, unless it succeeded.
bool Check(bool succeeded, const char* call, TraceLevel::Enum level = TraceLevel::Error) {
    if (!succeeded) {
        // eglGetError reports on the latest EGL call of this thread and resets the error, so no
        // other EGL call may come between the one checked and this line.
        Debug::Trace(level, "%s failed. Error = 0x%4x.\n", call, eglGetError());
    }
    return succeeded;
}

// Drivers reckon a surface's bytes in 32 bits. Above that they may make one, and crash when it is drawn on.
bool IsBeyondDriver(int width, int height) {
    // At 4 bytes a pixel this is the last count whose bytes fit in a signed 32-bit number:
    // 536870911. A surface of 32768 x 16384 has 536870912 pixels and is refused.
    constexpr int64_t kMostPixels = INT32_MAX / 4;
    // Widened before the multiplication, which could overflow as an int.
    const bool isBeyond = int64_t{width} * height > kMostPixels;
    if (isBeyond) {
        Debug::Trace(TraceLevel::Error, "No surface can have %d x %d pixels.\n", width, height);
    }
    return isBeyond;
}

}

EGLGraphicsContext::EGLGraphicsContext() = default;

EGLGraphicsContext::~EGLGraphicsContext() {
    if (!m_display) {
        return;
    }
    // EGL puts off destroying a surface or context that is still current, so the thread lets go of
    // them first.
    eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    for (EGLSurface surface : {m_surface, m_fallbackSurface}) {
        if (surface) {
            eglDestroySurface(m_display, surface);
        }
    }
    if (m_context) {
        eglDestroyContext(m_display, m_context);
    }
    eglTerminate(m_display);
    eglReleaseThread();
}

bool EGLGraphicsContext::Initialize(DeviceFormat format, const Ref<WindowHandle>& window, GraphicsDeviceGL2* device) {
    if (!device) {
        Debug::Trace(TraceLevel::Error, "[EGLGraphicsContext::Initialize] pDevice must be non-null.\n");
        return false;
    }
    if (!window) {
        Debug::Trace(TraceLevel::Error, "[EGLGraphicsContext::Initialize] hWindow must be non-null.\n");
        return false;
    }
    m_device = device;
    if (!m_display && !OpenDisplay()) {
        return false;
    }
    m_extensions.Initialize(m_display);
    // Each step runs only if the one before succeeded. The surfaces need m_config, and making one
    // current needs m_context.
    return ChooseConfig(format, window->GetKind()) && CreateContext() && SetWindow(window);
}

bool EGLGraphicsContext::OpenDisplay() {
    m_display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    return Check(m_display, "eglGetDisplay") && Check(eglInitialize(m_display, nullptr, nullptr), "eglInitialize");
}

bool EGLGraphicsContext::ChooseConfig(DeviceFormat format, WindowHandle::Kind window) {
    m_format = format;
    m_config = ChooseEGLConfig(m_display, format, window, m_device->GetGpuInfo());
    // RGB565 is the last resort. m_format keeps the format that was asked for even then, so that a
    // later window of the same format does not start the search again.
    if (!m_config && format != DeviceFormat::RGB565) {
        m_config = ChooseEGLConfig(m_display, DeviceFormat::RGB565, window, m_device->GetGpuInfo());
    }
    return m_config;
}

bool EGLGraphicsContext::CreateContext() {
    // This needs only the config and so can precede the context. Failure is just a warning,
    // because a window surface may still work; without the pbuffer, the context can be current
    // alone only where EGL allows surfaceless contexts.
    m_fallbackSurface = CreatePbuffer(1, 1);
    Check(m_fallbackSurface, "eglCreatePbufferSurface", TraceLevel::Warning);

    constexpr EGLint attributes[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    m_takesAnyConfig = GenerateExtensionString().find("EGL_KHR_no_config_context") != std::string::npos;
    // A context made without a config can be made current on surfaces of differing configs, which
    // is what lets ResetWindow choose another one later.
    m_context =
        eglCreateContext(m_display, m_takesAnyConfig ? EGL_NO_CONFIG_KHR : m_config, EGL_NO_CONTEXT, attributes);
    return Check(m_context, "eglCreateContext");
}

bool EGLGraphicsContext::ResetWindow(const Ref<WindowHandle>& window, DeviceFormat format) {
    // A context bound to its config could not draw on a surface of an incompatible one, so there
    // the new format is disregarded and the old config stays.
    if (window && m_takesAnyConfig && format != m_format) {
        ChooseConfig(format, window->GetKind());
    }
    return SetWindow(window);
}

// The context rests on the fallback surface meanwhile, and so stays current whatever fails.
bool EGLGraphicsContext::SetWindow(const Ref<WindowHandle>& window) {
    // Moving off the window's surface comes first: while current it would outlive
    // eglDestroySurface, and a native window that still has an EGL surface cannot be given a
    // second one.
    const bool onFallback = MakeCurrent(m_fallbackSurface);
    m_codecWindow.reset();
    // The member is cleared before the destruction, so an early return leaves no stale handle for
    // the destructor or a swap.
    EGLSurface previous = std::exchange(m_surface, EGL_NO_SURFACE);
    if (previous && !Check(eglDestroySurface(m_display, previous), "eglDestroySurface")) {
        return false;
    }
    if (window && !CreateSurface(*window)) {
        return false;
    }
    // No surface here means no window, or one with nothing to draw on. Success then depends on
    // whether the fallback could be made current.
    return m_surface ? MakeCurrent(m_surface) : onFallback;
}

// True, without a surface, for a window that has nothing to draw on.
bool EGLGraphicsContext::CreateSurface(WindowHandle& window) {
    if (const auto* offScreen = dynamic_cast<OffScreenWindow*>(&window)) {
        if (offScreen->GetWidth() == 0 || offScreen->GetHeight() == 0) {
            return true;
        }
        if (IsBeyondDriver(offScreen->GetWidth(), offScreen->GetHeight())) {
            return false;
        }
        m_surface = CreatePbuffer(offScreen->GetWidth(), offScreen->GetHeight());
        return Check(m_surface, "eglCreatePbufferSurface");
    }
    // The two casts are independent. A codec window is remembered even if it has no native window,
    // and its hooks then still run on each swap.
    m_codecWindow = dynamic_cast<MediaCodecWindow*>(&window);
    const auto* onScreen = dynamic_cast<SurfaceWindow*>(&window);
    if (!onScreen || !onScreen->GetNativeWindow()) {
        return true;
    }
    if (IsBeyondDriver(ANativeWindow_getWidth(onScreen->GetNativeWindow()),
                       ANativeWindow_getHeight(onScreen->GetNativeWindow()))) {
        return false;
    }
    m_surface = eglCreateWindowSurface(m_display, m_config, onScreen->GetNativeWindow(), nullptr);
    return Check(m_surface, "eglCreateWindowSurface");
}

EGLSurface EGLGraphicsContext::CreatePbuffer(int width, int height) const {
    const EGLint attributes[] = {EGL_WIDTH, width, EGL_HEIGHT, height, EGL_NONE};
    return eglCreatePbufferSurface(m_display, m_config, attributes);
}

bool EGLGraphicsContext::MakeCurrent(EGLSurface surface) const {
    return Check(eglMakeCurrent(m_display, surface, surface, m_context), "eglMakeCurrent");
}

bool EGLGraphicsContext::SwapDisplaySurface(RealFloat frameTime) {
    const Ref<MediaCodecWindow> codecWindow = m_codecWindow;  // a hook may change the window
    if (codecWindow) {
        // Seconds become nanoseconds: 0.04 gives 40000000. The time has to be set before
        // eglSwapBuffers, as it applies to the frame that the next swap posts.
        const double time = codecWindow->BeforeSwap(frameTime) * kNanosecondsPerSecond;
        m_extensions.eglPresentationTimeANDROID(m_display, m_surface, SaturatingCast<int64_t>(time));
    }
    const bool swapped = eglSwapBuffers(m_display, m_surface);
    return codecWindow ? codecWindow->AfterSwap() : swapped;
}

void EGLGraphicsContext::RegisterExtensions() {
    m_extensions.RegisterExtensions(m_device->GetGpuInfo());
}

}
