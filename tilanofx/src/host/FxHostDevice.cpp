// The one graphics device, and how it follows the views from window to window.

#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "scene/Camera.h"
#include "scene/FrameCounter.h"
#include "tilano/Engine.h"
#include "view/FxView.h"

namespace morvik::fx {

using namespace tilano;

namespace {

void Resize(GraphicsDevice& device, const ViewSurface& surface) {
    device.ResetSize(surface.viewSize);
    device.SetViewport(0, 0, surface.viewportSize.width, surface.viewportSize.height);
}

void ResizeIfNeeded(GraphicsDevice& device, const ViewSurface& surface) {
    const RectangleI& viewport = device.GetViewport();
    if (device.GetSize() != surface.viewSize || SizeI{viewport.Width(), viewport.Height()} != surface.viewportSize) {
        Resize(device, surface);
    }
}

}

// Only drawing needs the view's own window. Every change of window makes a new surface, and loses what was drawn.
void FxHost::SetupView(FxView& view) {
    const ViewSurface surface = view.GetSurface();
    if (!m_device) {
        CreateDeviceFor(view);
    } else if (!m_window || !IsEqual(m_views[&view], surface.window)) {
        SwitchWindowTo(view);
    } else if (surface.window && view.IsRendering()) {
        ResizeIfNeeded(*m_device, surface);
    }
}

void FxHost::CreateDeviceFor(FxView& view) {
    const ViewSurface surface = view.GetSurface();
    Debug::Trace(TraceLevel::Debug, "[FxHost] Create graphic device\n");
    if (!surface.window) {
        return;
    }
    if (surface.viewSize.width == 0 || surface.viewSize.height == 0) {
        Debug::Trace(TraceLevel::Error, "[FxHost] Invalid view dimensions\n");
        return;
    }
    HoldTime();
    CreateDevice();
    if (!m_device) {
        Debug::Trace(TraceLevel::Error, "[FxHost] Graphics device creation failure\n");
        return;
    }
    if (!m_device->Initialize(surface.window, surface.format, surface.viewSize, /*msaaSamples=*/0,
                              view.GetDeviceCachePath())) {
        Debug::Trace(TraceLevel::Error, "[FxHost] Graphics device initialization failure\n");
        CleanUpDevice();
        return;
    }
    m_window = m_views[&view] = surface.window;
    m_windowViewport = surface.viewportSize;
    m_warmUpFrames = 0;
    m_device->SetDrawMode(m_drawMode);
    Resize(*m_device, surface);
    m_device->BeginFrame();
    {
        AutoLock lock(m_servicesMutex);
        if (!m_frameCounter) {
            m_frameCounter = MakeRef<FrameCounter>();
        }
    }
    m_graphicsReady.Signal();
}

bool FxHost::SwitchWindowTo(FxView& view) {
    const ViewSurface surface = view.GetSurface();
    if (!surface.window) {
        return false;
    }
    m_views[&view] = surface.window;
    if (!view.IsRendering()) {
        return false;
    }
    if (IsSetUpFor(surface)) {
        ResizeIfNeeded(*m_device, surface);
        return true;
    }
    Debug::Trace(TraceLevel::Debug, "[FxHost] Current surface: %p\n", m_window);
    Debug::Trace(TraceLevel::Debug, "[FxHost] View surface: %p w:%d h:%d\n", surface.window, surface.viewSize.width,
                 surface.viewSize.height);
    Debug::Trace(TraceLevel::Debug, "[FxHost] Reset window surface\n");
    if (!m_window) {
        HoldTime();
    }
    if (!InHostMode(HOST_MODE_PREVIEW) || !IsEqual(m_window, surface.window)) {
        m_window = surface.window;
        m_device->SetDeviceFormat(surface.format);
        m_device->ResetWindow(m_window);
    }
    m_windowViewport = surface.viewportSize;
    Resize(*m_device, surface);
    return true;
}

bool FxHost::IsSetUpFor(const ViewSurface& surface) const {
    return IsEqual(m_window, surface.window) && m_windowViewport == surface.viewportSize &&
           m_device->GetDeviceFormat() == surface.format;
}

void FxHost::CreateDevice() {
    m_device.reset(s_nullGraphics ? new GraphicsDevice : Graphics::CreateDevice());
}

// What the device releases on the way still asks for it, and reset() would forget it before it is gone.
void FxHost::CleanUpDevice() {
    m_graphicsReady.Reset();
    delete m_device.get();
    std::ignore = m_device.release();
    m_window.reset();
}

bool FxHost::IsEqual(const WindowHandle* a, const WindowHandle* b) {
    return a && b ? a->IsEqual(b) : a == b;
}

void FxHost::EnableViewportCulling(bool enable) {
    AutoHostLock lock;
    if (m_device) {
        m_device->EnableViewportCulling(enable);
    }
}

Vector2 FxHost::ProjectCoordinate(const Matrix4& world, const Vector4& point) const {
    AutoHostLock lock;
    return m_device ? m_device->ProjectCoordinate(world, point) : Vector2();
}

Vector3 FxHost::ProjectToZDepth(const Vector2& point, const Camera* camera, RealFloat depth,
                                const Vector3& scale) const {
    AutoHostLock lock;
    if (!m_device || !camera) {
        return {};
    }
    const Vector4 normalised = InverseOf(m_device->GetViewportMatrix()) * Vector4{point.x, point.y, 0, 1};
    const Vector4 onNearPlane = InverseOf(m_device->GetProjectionMatrix()) * Vector4{normalised.x, normalised.y, -1, 1};
    const Vector4 atDepth = onNearPlane / onNearPlane.w * (depth / -camera->NearClip.Value());
    return InverseOf(camera->GetViewMatrix()) * Vector3{atDepth.x * scale.x, atDepth.y * scale.y, atDepth.z * scale.z};
}

}
