#pragma once

#include "core/containers/Map.h"
#include "core/threads/Mutex.h"
#include "view/input/PhysicalStroke.h"

namespace morvik::fx {

// The touches of one view. Any thread may queue them; once a frame they become strokes, one for each pointer, which
// call the handlers.
class TouchRouter {
public:
    explicit TouchRouter(const FxView& view) : m_view(view) {}

    void Enqueue(const TouchData& touch);
    List<TouchData> TakePending();

    // The location is in pixels of the viewport, for which the device is set up.
    void Route_HostLocked(tilano::GraphicsDevice& device, const TouchData& touch);
    void UpdateTimers_HostLocked();

    // One that is there already, or has no node, is left out.
    void AddHandler_HostLocked(const TouchHandler& handler);
    void RemoveHandler_HostLocked(const TouchHandler& handler);
    void SetTouchFilter_HostLocked(const FxNodeControl* control, bool enable);

    // These tell no control.
    void ForgetControl_HostLocked(const FxControl* control);
    void Clear_HostLocked();

    // In bytes.
    size_t GetMemorySize_HostLocked() const;

private:
    void UpdateStroke(tilano::GraphicsDevice& device, const TouchData& touch);
    void EndAllStrokes(tilano::GraphicsDevice& device, const TouchData& touch);
    Ref<PhysicalStroke> StartStroke(tilano::GraphicsDevice& device, const TouchData& touch);
    // A copy, for walks that call controls.
    List<Ref<PhysicalStroke>> GetStrokes() const;

    const FxView& m_view;

    mutable Mutex m_pendingMutex;  // nothing else is taken under it
    List<TouchData> m_pending;

    List<TouchHandler> m_handlers;            // in the order in which they were added
    Map<int, Ref<PhysicalStroke>> m_strokes;  // by pointer id, the oldest first
};

}
