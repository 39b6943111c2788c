/*
 * Follows one stroke from its first contact to its end and decides which handlers hear of it.
 * Begin hit-tests the candidates, puts them in order from front to back and runs the pre-filters,
 * but sends no event. Update delivers the events and UpdateTimers the timers that are due, both
 * through CallOnTouch, where Admit picks what is heard and the control's answer may capture the
 * stroke or drop the handler. Controls can change m_handlers during such calls, so loops that call
 * them go through ForEachHandler.
 */
#include "view/input/PhysicalStroke.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Timer.h"
#include "object/FxNodeControl.h"
#include "scene/Dirty.h"
#include "view/FxView.h"
#include "view/input/HitTest.h"

#include <optional>
#include <ranges>
#include <unordered_map>

namespace morvik::fx {

using tilano::GraphicsDevice;
using TimerDetails = TouchHandlerDetails::TimerDetails;

namespace {

template <class Handler>
String NamesOf(const List<Handler>& handlers) {
    String names = u"";
    for (const TouchHandler& handler : handlers) {
        names += Format(u"%s, ", handler.control->GetName());
    }
    return names;
}

// The clock wraps, so the difference is taken in 32 bits.
bool IsDue(const TimerDetails& timer, int nowMs) {
    // A start at 2147483640 and a now of -2147483646 lie 10 ms apart across the wrap.
    const auto elapsedMs = static_cast<int32_t>(static_cast<uint32_t>(nowMs) - static_cast<uint32_t>(timer.startMs));
    // The absolute value is taken in 64 bits because that of the lowest 32-bit number does not fit
    // in 32.
    return timer.IsRunning() && std::abs(int64_t{elapsedMs}) >= timer.durationMs;
}

// What the handler is to hear of an event, if anything, so that it always gets a Down, then moves, then one end.
std::optional<TouchEvent::Enum> Admit(TouchHandlerDetails& entry, TouchEvent::Enum event) {
    switch (event) {
        case TouchEvent::Down:
        case TouchEvent::Move:
            if (entry.IsFiltered()) {
                return std::nullopt;
            }
            // The first event let through is told as Down, whatever it was: if a filter is lifted
            // in mid-stroke, the next Move arrives as a Down.
            return std::exchange(entry.started, true) ? event : TouchEvent::Down;
        case TouchEvent::Up:
        case TouchEvent::Cancel:
            if (!entry.started || entry.ended) {
                return std::nullopt;
            }
            entry.ended = true;
            // A handler that has started and is now filtered must still get its end, but as a
            // Cancel, so that it does not take the Up for a tap.
            return entry.IsFiltered() ? TouchEvent::Cancel : event;
        default:
            // Timer events come through here, even for a handler that is filtered or has not
            // started.
            return event;
    }
}

}

TouchHandlerDetails* PhysicalStroke::Find(const TouchHandler& handler) {
    const int index = m_handlers.IndexOf(handler);
    return index < 0 ? nullptr : &m_handlers[index];
}

template <class Visit>
void PhysicalStroke::ForEachHandler(Visit visit) {
    // Goes over a copy, because a visit may remove entries. Each handler is looked up again, so
    // removed ones are skipped and added ones are not visited. The entry passed on is good only
    // until the list changes.
    for (const TouchHandler& handler : List<TouchHandler>(m_handlers.begin(), m_handlers.end())) {
        if (TouchHandlerDetails* entry = Find(handler)) {
            visit(*entry);
        }
    }
}

Vector2 PhysicalStroke::GetHitpoint(const TouchHandler& handler) const {
    const int index = m_handlers.IndexOf(handler);
    return index < 0 ? Vector2{-1, -1} : m_handlers[index].hitPosition;
}

void PhysicalStroke::Begin(GraphicsDevice& device, const List<TouchHandler>& candidates, const Vector2& location) {
    Debug::Trace(TraceLevel::Info, "[TOUCH_DEBUG] View_TouchHandlers(%d):%s\n", candidates.size(), NamesOf(candidates));
    m_location = m_initialLocation = location;
    PopulateHandlerList(device, candidates);
    // The pre-filters are handed the entries, so the filter counts have to be in them first.
    SetTouchFilterOnNewStrokeReceived();
    FilterHandlerList(FilterType::Pre);
    Debug::Trace(TraceLevel::Info, "[TOUCH_DEBUG] TouchHandlerList(%d):%s\n", m_handlers.size(), NamesOf(m_handlers));
}

// Topmost hits are kept apart and put in front at the end, in the order of adding, so that depth
// does not move them and an opaque hit does not cut them off.
void PhysicalStroke::PopulateHandlerList(GraphicsDevice& device, const List<TouchHandler>& candidates) {
    List<TouchHandlerDetails> topmost;
    std::unordered_map<const tilano::Node*, List<TouchHandlerDetails>> others;  // of each node, in the order of adding
    for (const TouchHandler& candidate : candidates) {
        TouchHandlerDetails hit{candidate};
        if (IsOver(device, *hit.node, &hit.hitPosition, &hit.depth)) {
            const bool isTopmost = hit.GetControlTouchOpacity() == TouchOpacity::Topmost;
            (isTopmost ? topmost : others[hit.node]).push_back(hit);
        }
    }
    if (!others.empty()) {
        const auto drawn = m_view.ListDrawnNodes(device);
        // Goes from the node drawn last to the first, since InsertByDepth leaves the earlier comer
        // in front when depths are about equal. Hits on a node that is not in the drawn list are
        // dropped.
        for (const tilano::Node* node : std::views::reverse(drawn)) {
            if (const auto hits = others.find(node); hits != others.end()) {
                std::ranges::for_each(hits->second, [this](const auto& hit) { InsertByDepth(hit); });
            }
        }
    }
    for (size_t place = 0; place < topmost.size(); ++place) {
        m_handlers.insert(place, topmost[place]);
    }
}

bool PhysicalStroke::IsOver(GraphicsDevice& device, tilano::Node& node, Vector2* position, RealFloat* depth) const {
    return HitTest(device, node, m_location, position, depth) && m_view.Shows(node);
}

// Of hits at about the same depth, the first to come stays in front.
void PhysicalStroke::InsertByDepth(const TouchHandlerDetails& hit) {
    constexpr RealFloat kDepthTolerance = 0.01f;

    size_t place = 0;
    // A smaller depth is further in front. With entries at 0.50 and 0.80, a hit at 0.495 passes
    // the first, which is only 0.005 behind it, and stops at the second, so it goes in at place 1.
    while (place < m_handlers.size() && m_handlers[place].depth - hit.depth <= kDepthTolerance) {
        ++place;
    }
    // Looking at one neighbour is enough: an opaque hit cuts off what is behind it and later hits
    // behind it are refused, so an opaque entry is the last one here.
    if (place > 0 && m_handlers[place - 1].GetControlTouchOpacity() == TouchOpacity::Opaque) {
        return;
    }
    if (hit.GetControlTouchOpacity() == TouchOpacity::Opaque) {
        m_handlers.resize(place);
    }
    m_handlers.insert(place, hit);
}

void PhysicalStroke::SetTouchFilterOnNewStrokeReceived() {
    for (TouchHandlerDetails& entry : m_handlers) {
        for (const auto* control = fx_cast<FxNodeControl>(entry.control); control;
             control = fx_cast<FxNodeControl>(control->GetParentDirect())) {
            // A count and not a flag: with the filter on for both the control and its parent it is
            // 2, and lifting one leaves 1.
            entry.filterCount += control->GetTouchFilter() ? 1 : 0;
        }
    }
}

// Moves the count by one per call, so it must be called only when the filter really changes;
// repeating a state would put the count out of step.
void PhysicalStroke::SetTouchFilterForNodeControl(const FxNodeControl* nodeControl, bool enable) {
    for (TouchHandlerDetails& entry : m_handlers) {
        if (entry.control->IsAncestor(nodeControl)) {
            entry.filterCount += enable ? 1 : -1;
        }
    }
}

void PhysicalStroke::FilterHandlerList(FilterType type) {
    ForEachHandler([&](const TouchHandlerDetails& entry) {
        // This reference keeps the control alive even if its own filter takes the entry off the
        // list.
        const Ref<FxControl> control = entry.GetControl();
        if (type == FilterType::Pre) {
            control->PreFilterHandlers(m_handlers);
        } else {
            control->PostFilterHandlers(m_handlers);
        }
    });
}

void PhysicalStroke::Update(GraphicsDevice& device, TouchEvent::Enum event, const Vector2& location, int timeMs) {
    m_timeMs = timeMs;
    UpdateInternal(device, event, location);
    // A lone handler has no rival to be filtered against, and after a Cancel there is nothing left
    // to decide.
    if (event == TouchEvent::Cancel || m_handlers.size() < 2) {
        return;
    }
    FilterHandlerList(FilterType::Post);
    if (event == TouchEvent::Up) {
        // Those that a filter has held back until now still get their tap.
        m_handlers.RemoveIf([](const TouchHandlerDetails& entry) { return entry.ended || entry.IsFiltered(); });
        // This Down also resets m_initialLocation to where the pointer went up, so the late tap
        // shows no travel.
        UpdateInternal(device, TouchEvent::Down, location);
        UpdateInternal(device, TouchEvent::Up, location);
    }
}

void PhysicalStroke::UpdateInternal(GraphicsDevice& device, TouchEvent::Enum event, const Vector2& location) {
    m_location = location;
    if (event == TouchEvent::Down) {
        m_initialLocation = location;
    }
    ForEachHandler([&](TouchHandlerDetails& entry) {
        // A hit test draws the node, so only a Move pays for one; a Down counts as inside without
        // it.
        entry.hitInside = event == TouchEvent::Move ? IsOver(device, *entry.node) : event == TouchEvent::Down;
        CallOnTouch(entry, event);
    });
}

void PhysicalStroke::CallOnTouch(TouchHandlerDetails& entry, TouchEvent::Enum event, int timerIndex) {
    const auto heard = Admit(entry, event);
    if (!heard) {
        return;
    }
    const TouchHandler handler = entry;  // the entry may not outlive the call
    const Ref<FxControl> control = entry.GetControl();
    const auto result = control->OnTouch(this, *heard, handler.node, entry.hitInside, timerIndex);
    if (result == TouchResult::Capture) {
        // NotHandled drops a handler only in answer to a Down or a Move; after an Up, Cancel or
        // Timer it changes nothing.
        Capture(handler);
    } else if (result == TouchResult::NotHandled && (heard == TouchEvent::Down || heard == TouchEvent::Move)) {
        m_handlers.Remove(handler);
    }
}

void PhysicalStroke::Capture(const TouchHandler& winner) {
    ForEachHandler([&](TouchHandlerDetails& entry) {
        if (entry.started && entry != winner) {
            // Marked before the call, so that Admit refuses a second end if the control's answer
            // leads back here.
            entry.ended = true;
            const Ref<tilano::Node> node = entry.node;
            entry.GetControl()->OnTouch(this, TouchEvent::Cancel, node, /*hitInside=*/false, kNoTimer);
        }
    });
    // Handlers that had not started leave without hearing anything.
    m_handlers.RemoveIf([&](const TouchHandler& entry) { return entry != winner; });
}

int PhysicalStroke::SetTimer(const TouchHandler& handler, int durationMs) {
    TouchHandlerDetails* entry = Find(handler);
    if (durationMs < 1 || !entry || !entry->timers.push_back({Timer::PerformanceClock::GetTime(), durationMs})) {
        return kNoTimer;
    }
    tilano::Dirty::SetDirty();
    // The index stays good for the whole stroke, because cleared and fired timers are reset in
    // place and not erased: the second timer is 1 even after the first has fired.
    return static_cast<int>(entry->timers.size()) - 1;
}

void PhysicalStroke::ClearTimer(const TouchHandler& handler, int index) {
    TouchHandlerDetails* entry = Find(handler);
    if (entry && index >= 0 && index < std::ssize(entry->timers)) {
        entry->timers[index] = {};
    }
}

void PhysicalStroke::UpdateTimers(int nowMs) {
    m_timeMs = nowMs;
    bool anyFired = false;
    ForEachHandler([&](TouchHandlerDetails& entry) {
        if (std::ranges::any_of(entry.timers, &TimerDetails::IsRunning)) {
            tilano::Dirty::SetDirty();  // timers are only looked at in frames
        }
        // At most one timer per handler fires in a call, the one with the lowest index; others
        // that are due wait for the next frame. It is reset before the control is called, so it
        // does not fire twice.
        auto* due = std::ranges::find_if(entry.timers, [&](const TimerDetails& timer) { return IsDue(timer, nowMs); });
        if (due != entry.timers.end()) {
            *due = {};
            anyFired = true;
            CallOnTouch(entry, TouchEvent::Timer, static_cast<int>(due - entry.timers.begin()));
        }
    });
    if (!anyFired) {
        return;
    }
    // A control that was waiting for its timer may have lifted its filter.
    FilterHandlerList(FilterType::Post);
    ForEachHandler([this](TouchHandlerDetails& entry) {
        if (!entry.started) {
            // Sent at once, without waiting for a Move; Admit still holds back those that remain
            // filtered.
            CallOnTouch(entry, TouchEvent::Down);
        }
    });
}

void PhysicalStroke::RemoveHandler(const TouchHandler& handler) {
    if (TouchHandlerDetails* entry = Find(handler)) {
        // Heard only by a handler that has started and not ended. The call may itself remove the
        // entry, so the removal below goes by the handler.
        CallOnTouch(*entry, TouchEvent::Cancel);
        m_handlers.Remove(handler);
    }
}

// Unlike RemoveHandler it sends no Cancel: the pointer is only compared and the control is not
// called.
void PhysicalStroke::ForgetControl(const FxControl* control) {
    m_handlers.RemoveIf([control](const TouchHandler& entry) { return entry.control == control; });
}

}
