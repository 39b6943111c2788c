// The one graphics device, and how it follows the views from window to window.

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "scene/Camera.h"
#include "scene/timeline/Timeline.h"
#include "tilano/Engine.h"
#include "view/FxView.h"

#include <algorithm>

namespace morvik::fx {

using namespace tilano;

namespace {

template <class AnyNode>  // const or not
AnyNode& TopOf(AnyNode& node) {
    AnyNode* top = &node;
    while (AnyNode* parent = top->GetParent()) {
        top = parent;
    }
    return *top;
}

}

// Only drawing needs the view's own window. Every change of window makes a new surface, and loses what was drawn.
void FxHost::SetupView(FxView& view) {
    if (m_device) {
        ResizeTo(m_views[&view].surface);
    } else {
        CreateDeviceFor(view);
    }
}

void FxHost::AskDeviceAs(const FxView& view, const std::function<void(GraphicsDevice&)>& ask) {
    const HostedView* hosted = m_views.Find(&view);
    if (!m_device || !hosted || !hosted->surface.HasArea()) {
        return;
    }
    const RectangleI viewport = m_device->GetViewport();
    const ViewSurface current{.viewportSize = {viewport.Width(), viewport.Height()}, .viewSize = m_device->GetSize()};
    ResizeTo(hosted->surface);
    ask(*m_device);
    ResizeTo(current);  // it may be in the middle of another view's frame
}

// A view that has had no surface yet is as large as the last one.
void FxHost::ResizeTo(const ViewSurface& surface) {
    const RectangleI viewport{0, 0, surface.viewportSize.width, surface.viewportSize.height};
    if (surface.HasArea() && (m_device->GetSize() != surface.viewSize || m_device->GetViewport() != viewport)) {
        m_device->ResetSize(surface.viewSize);
        m_device->SetViewport(viewport);
    }
}

void FxHost::CreateDeviceFor(FxView& view) {
    const ViewSurface surface = view.GetSurface();
    Debug::Trace(TraceLevel::Debug, "[FxHost] Create graphic device\n");
    if (!surface.window) {
        return;
    }
    if (!surface.IsUsable()) {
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
    m_surface = surface;
    m_warmUpFrames = 0;
    m_device->SetDrawMode(m_drawMode);
    m_device->SetPictureSetup({this, &FxHost::SetUpPicture});
    ResizeTo(surface);
    m_device->BeginFrame();
    m_graphicsReady.Signal();
}

void FxHost::SwitchWindowTo(const ViewSurface& surface) {
    ResizeTo(surface);
    const ViewSurface previous = std::exchange(m_surface, surface);
    if (IsSetUpFor(previous)) {
        return;
    }
    Debug::Trace(TraceLevel::Debug, "[FxHost] Current surface: %p\n", previous.window);
    Debug::Trace(TraceLevel::Debug, "[FxHost] View surface: %p w:%d h:%d\n", surface.window, surface.viewSize.width,
                 surface.viewSize.height);
    Debug::Trace(TraceLevel::Debug, "[FxHost] Reset window surface\n");
    if (!InHostMode(HOST_MODE_PREVIEW) || !IsEqual(previous.window, surface.window)) {
        m_device->SetDeviceFormat(surface.format);
        m_device->ResetWindow(surface.window);
        m_warmUpFrames = std::min(m_warmUpFrames, 1u);  // all buffers are new. At 0 each frame would await the GPU
    }
}

bool FxHost::IsSetUpFor(const ViewSurface& surface) const {
    return IsEqual(m_surface.window, surface.window) && m_surface.viewportSize == surface.viewportSize &&
           m_surface.format == surface.format;
}

// A picture shows its scene as the view does, or as one of the scene's own size would. The freeze frames of a film wait
// for its next step.
bool FxHost::SetUpPicture(const Timeline& timeline) {
    const Node& scene = TopOf<const Node>(timeline);
    const Vector3 size = scene.GetBaseSize();
    const SizeI pixels{SaturatingCast<int>(size.x), SaturatingCast<int>(size.y)};
    ViewSurface surface{.viewportSize = pixels, .viewSize = pixels};
    bool isDue = true;
    for (const auto& [view, hosted] : m_views) {
        if (view->Shows(scene)) {
            surface = hosted.surface.HasArea() ? hosted.surface : surface;
            isDue = m_passIsStep || !view->FollowsStepsOnly();
        }
    }
    ResizeTo(surface);
    return isDue;
}

// No view updates a scene that none shows.
void FxHost::UpdateUnshownSnapshotScenes() {
    const auto requests = Timeline::GetPendingSnapshotTimelines();  // an update may ask for more
    for (const auto& request : requests) {
        auto* scene = tilano_cast<Timeline>(&TopOf<Node>(*request.timeline));
        if (scene && std::ranges::none_of(m_views, [=](const auto& entry) { return entry.key->Shows(*scene); })) {
            SetUpPicture(*request.timeline);
            scene->UpdateSynchronous(*m_device, 0);
        }
    }
}

void FxHost::CreateDevice() {
    m_device.reset(s_nullGraphics ? new GraphicsDevice : Graphics::CreateDevice());
}

// What the device releases on the way still asks for it, and reset() would forget it before it is gone.
void FxHost::CleanUpDevice() {
    m_graphicsReady.Reset();
    delete m_device.get();
    std::ignore = m_device.release();
    m_surface.window.reset();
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
