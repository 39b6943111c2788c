#pragma once

#include "view/input/Stroke.h"
#include "view/input/TouchData.h"

namespace morvik::fx {

class FxNodeControl;

// The stroke of one pointer: it finds the handlers under the finger and tells them what the finger does.
//
// Under the host lock. A control may change or empty the handler list from inside any call, so every walk goes over a
// copy, and an entry is looked up again after each call.
class PhysicalStroke final : public Stroke {
public:
    // The view must outlive the stroke's updates.
    PhysicalStroke(const FxView& view, int timeMs) : m_view(view), m_timeMs(timeMs), m_initialTimeMs(timeMs) {}

    Vector2 GetLocation() const override { return m_location; }
    Vector2 GetInitialLocation() const override { return m_initialLocation; }
    int GetInitialTimeMs() const override { return m_initialTimeMs; }
    int GetTimeMs() const override { return m_timeMs; }
    int SetTimer(const TouchHandler& handler, int durationMs) override;
    void ClearTimer(const TouchHandler& handler, int index) override;
    Vector2 GetHitpoint(const TouchHandler& handler) const override;

    // Before the Down: chooses among the view's handlers those that are hit there, nearest first. At about the same
    // depth, what is drawn on top comes first.
    void Begin(tilano::GraphicsDevice& device, const List<TouchHandler>& candidates, const Vector2& location);
    void Update(tilano::GraphicsDevice& device, TouchEvent::Enum event, const Vector2& location, int timeMs);
    // Once a frame. Each handler hears of one timer at most.
    void UpdateTimers(int nowMs);

    // A handler that is in the middle of the stroke hears Cancel first.
    void RemoveHandler(const TouchHandler& handler);
    // These tell nobody.
    void ForgetControl(const FxControl* control);
    void ForgetAll() { m_handlers.clear(); }

    // Counts the filter for the handlers below that control.
    void SetTouchFilterForNodeControl(const FxNodeControl* nodeControl, bool enable);

private:
    enum class FilterType { Pre, Post };

    TouchHandlerDetails* Find(const TouchHandler& handler);
    template <class Visit>
    void ForEachHandler(Visit visit);

    void PopulateHandlerList(tilano::GraphicsDevice& device, const List<TouchHandler>& candidates);
    // Whether the view shows the node there. If so, gives what HitTest does.
    bool IsOver(tilano::GraphicsDevice& device, tilano::Node& node, Vector2* position = nullptr,
                RealFloat* depth = nullptr) const;
    void InsertByDepth(const TouchHandlerDetails& hit);
    void SetTouchFilterOnNewStrokeReceived();
    void FilterHandlerList(FilterType type);

    void UpdateInternal(tilano::GraphicsDevice& device, TouchEvent::Enum event, const Vector2& location);
    void CallOnTouch(TouchHandlerDetails& entry, TouchEvent::Enum event, int timerIndex = kNoTimer);
    void Capture(const TouchHandler& winner);

    const FxView& m_view;
    Vector2 m_location;
    Vector2 m_initialLocation;
    int m_timeMs;
    const int m_initialTimeMs;
    List<TouchHandlerDetails> m_handlers;  // in the order in which they are called
};

}
