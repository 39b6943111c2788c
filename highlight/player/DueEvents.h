#pragma once

#include "highlight/script/Script.h"

namespace morvik::zarvo {

// The events in force for the frame at that time. The two halves of a transition are each rounded to milliseconds, so
// it may end a millisecond into the frame after its last. That frame is the segment's, or it would repeat the last.
inline Script::ScriptEvent EventsInForce(const Script& script, uint32_t timeMs) {
    Script::ScriptEvent events = script.getScriptEvent(timeMs);
    const ContentEvent* next = script.getContentEvent(timeMs + 1);
    if (events.contentEvent && events.contentEvent->eventType == ContentEvent::TRANSITION && next &&
        next->eventType == ContentEvent::SEGMENT) {
        events.contentEvent = next;
    }
    return events;
}

// What a player has to act on when the events `handled` were in force at its last frame, and `inForce` are now: each
// event once, on the first frame inside it. The others are null. An event that lies between two frames is never due.
constexpr Script::ScriptEvent DueEvents(const Script::ScriptEvent& handled, const Script::ScriptEvent& inForce) {
    const auto unlessHandled = [&](auto kind) { return inForce.*kind == handled.*kind ? nullptr : inForce.*kind; };
    return {
        .audioEvent = unlessHandled(&Script::ScriptEvent::audioEvent),
        .brandingEvent = unlessHandled(&Script::ScriptEvent::brandingEvent),
        .globalMotionEvent = unlessHandled(&Script::ScriptEvent::globalMotionEvent),
        .contentEvent = unlessHandled(&Script::ScriptEvent::contentEvent),
    };
}

}
