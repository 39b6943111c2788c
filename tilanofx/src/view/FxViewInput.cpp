// How touches, and the controls that want them, get from any thread to the view's router.

#include "core/diagnostics/Trace.h"
#include "core/threads/Timer.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "object/FxNodeControl.h"
#include "scene/Dirty.h"
#include "scene/TransformNode.h"
#include "view/FxView.h"

#include <cmath>

namespace morvik::fx {

namespace {

// From where a touch is told to where the device projects, which is onto an even number of pixels.
Vector2 ViewportPixelsPerViewPixel(const ViewSurface& surface) {
    const auto ratio = [](int viewportLength, int viewLength) {
        return viewLength == 0 ? 1 : static_cast<RealFloat>(viewportLength & ~1) / static_cast<RealFloat>(viewLength);
    };
    return {ratio(surface.viewportSize.width, surface.viewSize.width),
            ratio(surface.viewportSize.height, surface.viewSize.height)};
}

// Where a camera shows the scene as large as it is, coordinates stay as they are, to the last bit.
RealFloat ButForRounding(RealFloat seen, RealFloat place, int viewLength) {
    constexpr RealFloat kRounding = 1e-5f;
    return std::abs(seen - place) > kRounding * (std::abs(place) + static_cast<RealFloat>(viewLength)) ? seen : place;
}

}

void FxView::OnTouch(int pointerId, TouchEvent::Enum event, const Vector2& location) {
    const int timeMs = Timer::PerformanceClock::GetTime();
    if (event != TouchEvent::Move && Debug::GetDebugFlag()) {
        Debug::Trace(TraceLevel::Verbose,
                     "[FxView(%p)]] OnTouch, Get Touch Event(%d) pointer Id(%d) Location(%f,%f) Time(%d).\n", this,
                     event, pointerId, location.x, location.y, timeMs);
    }
    m_touches.Enqueue({pointerId, event, location, timeMs});
    tilano::Dirty::SetDirty();
}

void FxView::ProcessTouch(tilano::GraphicsDevice& device) {
    const Vector2 scale = ViewportPixelsPerViewPixel(m_surface);
    for (TouchData touch : m_touches.TakePending()) {
        if (FxHost& host = FxHost::Instance(); host.IsHosted(this)) {
            host.SetupView(*this);  // hit tests go by the device's viewport, and another view may have been drawn last
        }
        touch.location = {touch.location.x * scale.x, touch.location.y * scale.y};
        m_touches.Route_HostLocked(device, touch);
    }
    m_touches.UpdateTimers_HostLocked();
}

Vector3 FxView::FindTouchLocation(const tilano::TransformNode& node, const Vector3& place) const {
    Vector3 location = place;
    FxHost::Instance().AskDeviceAs(*this, [&](tilano::GraphicsDevice& device) {
        const Vector2 seen = node.ProjectPlace(device, place);
        const Vector2 scale = ViewportPixelsPerViewPixel(m_surface);
        location.x = ButForRounding(seen.x / scale.x, place.x, m_surface.viewSize.width);
        location.y = ButForRounding(seen.y / scale.y, place.y, m_surface.viewSize.height);
    });
    return location;
}

// The queued call is the control's, so that it is dropped when the control ends first.
void FxView::AddTouchHandler(FxControl* control, const Ref<tilano::Node>& node) {
    if (control) {
        PostWhileHeld(Rule::HostLock, control,
                      [view = Ref(this), control, node] { view->m_touches.AddHandler_HostLocked({control, node}); });
    }
}

void FxView::AddTouchHandler(FxNodeControl* control) {
    if (control) {
        PostWhileHeld(Rule::HostLock, control,
                      [view = Ref(this), control] { view->AddTouchHandler(control, control->GetNode()); });
    }
}

void FxView::RemoveTouchHandler(FxControl* control, const Ref<tilano::Node>& node) {
    CallAndWait(Rule::HostLock, [&] { m_touches.RemoveHandler_HostLocked({control, node}); });
}

void FxView::RemoveTouchHandler(FxNodeControl* control) {
    if (control) {
        CallAndWait(Rule::HostLock, [&] { RemoveTouchHandler(control, control->GetNode()); });
    }
}

void FxView::SetTouchFilterForNodeControl(const Ref<FxNodeControl>& control, bool enable) {
    PostWhileHeld(Rule::HostLock, this,
                  [this, control, enable] { m_touches.SetTouchFilter_HostLocked(control, enable); });
}

void FxView::ForgetControl_HostLocked(const FxControl* control) {
    for (FxView* view : AllViews()) {
        view->m_touches.ForgetControl_HostLocked(control);
        view->m_sensors.ForgetControl(control);
    }
}

}
