/*
 * Turns queued touches into strokes, one for each pointer, and passes on to them events, timers
 * and changes of handlers. Touches come in through Enqueue, are taken out in one go by TakePending
 * and then go singly through Route_HostLocked. A new stroke chooses its handlers from the list
 * here at its Down, so a handler added later has no part in it. Walks that may call controls go
 * over copies, since a control may come back and change the map.
 */
#include "view/input/TouchRouter.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Timer.h"

namespace morvik::fx {

using tilano::GraphicsDevice;

void TouchRouter::Enqueue(const TouchData& touch) {
    AutoLock lock(m_pendingMutex);
    m_pending.push_back(touch);
}

List<TouchData> TouchRouter::TakePending() {
    AutoLock lock(m_pendingMutex);
    // The whole queue is swapped out, so touches queued while these are being routed wait for the
    // next call.
    return std::exchange(m_pending, {});
}

void TouchRouter::Route_HostLocked(GraphicsDevice& device, const TouchData& touch) {
    if (touch.event == TouchEvent::Cancel || touch.event == TouchEvent::UpAll) {
        EndAllStrokes(device, touch);
    } else {
        UpdateStroke(device, touch);
    }
}

void TouchRouter::UpdateTimers_HostLocked() {
    const int nowMs = Timer::PerformanceClock::GetTime();
    const auto strokes = GetStrokes();
    for (auto stroke = strokes.rbegin(); stroke != strokes.rend(); ++stroke) {
        (*stroke)->UpdateTimers(nowMs);
    }
}

void TouchRouter::EndAllStrokes(GraphicsDevice& device, const TouchData& touch) {
    const auto event = touch.event == TouchEvent::UpAll ? TouchEvent::Up : TouchEvent::Cancel;
    for (const auto& stroke : GetStrokes()) {
        // Every stroke ends at the location and time of this one touch, wherever its own pointer
        // was.
        stroke->Update(device, event, touch.location, touch.timeMs);
    }
    m_strokes.RemoveAll();
}

void TouchRouter::UpdateStroke(GraphicsDevice& device, const TouchData& touch) {
    const Ref<PhysicalStroke>* known = m_strokes.Find(touch.pointerId);
    // A reference of its own: the pointer from Find goes stale once the map changes, and a handler
    // may clear the map while its stroke is calling it.
    Ref<PhysicalStroke> stroke = known ? *known : nullptr;
    if (stroke && touch.event == TouchEvent::Down) {
        Debug::Trace(TraceLevel::Info,
                     "Info! Receive twice TouchEvent::Down in a stroke. Send TouchEvent::Cancel to reset controls.\n");
        // Leaves stroke null, so the code below starts a fresh one under the same pointer id, and
        // the same touch then reaches it as its Down.
        std::exchange(stroke, nullptr)->Update(device, TouchEvent::Cancel, touch.location, touch.timeMs);
    }
    if (!stroke) {
        stroke = StartStroke(device, touch);
    }
    if (stroke) {
        stroke->Update(device, touch.event, touch.location, touch.timeMs);
    }
    // Also drops a stroke made just above for a lone Up, which has no handlers.
    if (touch.event == TouchEvent::Up) {
        m_strokes.Remove(touch.pointerId);
    }
}

// One that begins with anything but a Down has no handlers, and swallows the rest of what its pointer does.
Ref<PhysicalStroke> TouchRouter::StartStroke(GraphicsDevice& device, const TouchData& touch) {
    const auto stroke = MakeRef<PhysicalStroke>(m_view, touch.timeMs);
    if (m_strokes.SetAt(touch.pointerId, stroke) < 0) {
        Debug::Trace(TraceLevel::Error, "Error! Failed to reset stroke info.\n");
        return nullptr;
    }
    if (touch.event == TouchEvent::Down) {
        stroke->Begin(device, m_handlers, touch.location);
    }
    return stroke;
}

List<Ref<PhysicalStroke>> TouchRouter::GetStrokes() const {
    List<Ref<PhysicalStroke>> strokes;
    for (const auto& [pointerId, stroke] : m_strokes) {
        strokes.push_back(stroke);
    }
    return strokes;
}

void TouchRouter::AddHandler_HostLocked(const TouchHandler& handler) {
    if (handler.node && !m_handlers.Contains(handler)) {
        m_handlers.push_back(handler);
    }
}

void TouchRouter::RemoveHandler_HostLocked(const TouchHandler& handler) {
    if (m_handlers.Remove(handler)) {
        // The handler is off the list before the strokes are told, so a control that removes it
        // again while hearing Cancel changes nothing.
        for (const auto& stroke : GetStrokes()) {
            stroke->RemoveHandler(handler);
        }
    }
}

void TouchRouter::SetTouchFilter_HostLocked(const FxNodeControl* control, bool enable) {
    for (const auto& [pointerId, stroke] : m_strokes) {
        stroke->SetTouchFilterForNodeControl(control, enable);
    }
}

void TouchRouter::ForgetControl_HostLocked(const FxControl* control) {
    m_handlers.RemoveIf([control](const TouchHandler& handler) { return handler.control == control; });
    // No copy is needed here, as ForgetControl calls no control that could change the map.
    for (const auto& [pointerId, stroke] : m_strokes) {
        stroke->ForgetControl(control);
    }
}

// A stroke may be calling its handlers further up the stack, and would not hear of their end once it has left the map.
void TouchRouter::Clear_HostLocked() {
    TakePending();
    for (const auto& [pointerId, stroke] : m_strokes) {
        stroke->ForgetAll();
    }
    m_strokes.RemoveAll();
    m_handlers.clear();
}

size_t TouchRouter::GetMemorySize_HostLocked() const {
    // Guards m_pending alone; the handlers rely on the host lock.
    AutoLock lock(m_pendingMutex);
    return m_pending.size() * sizeof(TouchData) + m_handlers.size() * sizeof(TouchHandler);
}

}
