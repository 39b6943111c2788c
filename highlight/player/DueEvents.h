#pragma once

#include "highlight/script/Script.h"

namespace morvik::zarvo {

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
