#pragma once

#include "gl2/graphics/egl/EGLExtensions.h"
#include "gl2/graphics/egl/TilanoGLGraphicsContext.h"

namespace morvik::tilano {

class MediaCodecWindow;

// An OpenGL ES 2.0 context on EGL's default display. The config that suits the first window serves all later ones of
// its format, and those of other formats too where EGL binds a context to one config.
class EGLGraphicsContext final : public TilanoGLGraphicsContext {
public:
    EGLGraphicsContext();
    ~EGLGraphicsContext() override;

    bool Initialize(DeviceFormat format, const Ref<WindowHandle>& window, GraphicsDeviceGL2* device) override;
    bool ResetWindow(const Ref<WindowHandle>& window, DeviceFormat format) override;
    // On a MediaCodecWindow the frame gets its presentation time, and the result is that of the post-swap hook.
    bool SwapDisplaySurface(RealFloat frameTime) override;

    void RegisterExtensions() override;
    std::string GenerateExtensionString() const override { return m_extensions.GenerateExtensionString(); }
    const EGLExtensions& GetExtensions() const { return m_extensions; }

private:
    bool OpenDisplay();
    bool ChooseConfig(DeviceFormat format, WindowHandle::Kind window);
    bool CreateContext();
    bool SetWindow(const Ref<WindowHandle>& window);
    bool CreateSurface(WindowHandle& window);
    EGLSurface CreatePbuffer(int width, int height) const;
    bool MakeCurrent(EGLSurface surface) const;

    const GraphicsDeviceGL2* m_device = nullptr;
    EGLDisplay m_display = EGL_NO_DISPLAY;
    DeviceFormat m_format = DeviceFormat::Invalid;  // that m_config was chosen for
    EGLConfig m_config = nullptr;
    EGLContext m_context = EGL_NO_CONTEXT;
    bool m_takesAnyConfig = false;                  // the context, which may be bound to its first
    EGLSurface m_surface = EGL_NO_SURFACE;          // the window's
    EGLSurface m_fallbackSurface = EGL_NO_SURFACE;  // one pixel, for when there is no other
    Ref<MediaCodecWindow> m_codecWindow;
    EGLExtensions m_extensions;
};

}
