/*
 * Checks what DueEvents reports between two moments of one script. For each case the events in
 * force at the last frame and at the present one are looked up with getScriptEvent, both sets go
 * to DueEvents, and Describe turns the result into text for comparison. An empty ScriptEvent takes
 * the place of the last frame when there has been none.
 */
#include "highlight/player/DueEvents.h"

#include "testing/fx/RunningHost.h"

#include <gtest/gtest.h>

namespace morvik::zarvo {
namespace {

// Two rounds of music from 500 on, a transition that leaves no time to the segment after it, and an end plate.
std::shared_ptr<Script> MakeScript() {
    // The segment at 2000 has no length and shares its start with the "Wipe" transition, so a
    // lookup from 2000 on has to pass over it.
    return Script::CreateScript(
        {},
        {AudioEvent::CreateBackgroundMusicEventAtTime(500, 2500, 0, nullptr),
         AudioEvent::CreateBackgroundMusicEventAtTime(3000, 2000, 0, nullptr)},
        {BrandingEvent::CreateEmptyBrandingEventAtTime(0, 4000), BrandingEvent::CreateEndPlateEventAtTime(4000, 1000)},
        {{GlobalMotionEvent::EventType::MOTION, 0, 2000}, {GlobalMotionEvent::EventType::SUPPRESSED, 2000, 5000}},
        {ContentEvent::CreateSegmentEventAtTime(0, {}, 1000),
         ContentEvent::CreateTransitionEventAtTime(1000, "Fade", {}, {}, 1000),
         ContentEvent::CreateSegmentEventAtTime(2000, {}, 0),
         ContentEvent::CreateTransitionEventAtTime(2000, "Wipe", {}, {}, 1000),
         ContentEvent::CreateSegmentEventAtTime(3000, {}, 2000), ContentEvent::CreateEndEventAtTime(5000)},
        {}, {});
}

std::string Describe(const Script::ScriptEvent& events) {
    // Indexed by eventType, so the order here must be that of the enumerators' values.
    constexpr const char* kContentKinds[] = {"segment", "transition", "end"};

    std::string text;
    const auto add = [&text](const std::string& kind, const auto* event) {
        text += event ? kind + "@" + std::to_string(event->startTimeMs) + " " : "";
    };
    add("audio", events.audioEvent);
    add("branding", events.brandingEvent);
    add("motion", events.globalMotionEvent);
    // The index is worked out before add can test for null, hence the check of its own.
    add(events.contentEvent ? kContentKinds[events.contentEvent->eventType] : "", events.contentEvent);
    return text;
}

TEST(DueEvents, areThoseThatHaveComeIntoForceSinceTheLastFrame) {
    struct Case {
        const char* what;
        std::optional<uint32_t> lastMs;
        uint32_t nowMs;
        const char* due;
    };
    const test::RunningHost host;
    const std::shared_ptr<Script> script = MakeScript();
    for (const auto& [what, lastMs, nowMs, due] :
         std::initializer_list<Case>{{"the first frame", {}, 0, "branding@0 motion@0 segment@0 "},
                                     {"the same time again", 0, 0, ""},
                                     {"just before a start", 500, 999, ""},
                                     {"on a start", 999, 1000, "transition@1000 "},
                                     {"an event of no length", 1990, 2023, "motion@2000 transition@2000 "},
                                     {"a slow frame", 0, 4100, "audio@3000 branding@4000 motion@2000 segment@3000 "},
                                     {"the end", 4990, 5023, "end@5000 "},
                                     {"after the end", 5023, 9000, ""}}) {
        SCOPED_TRACE(what);
        // Only what is in force now can be due, not what began and ended in between: from 0 to
        // 4100 the music of 500 is passed over and audio@3000 reported.
        const Script::ScriptEvent handled = lastMs ? script->getScriptEvent(*lastMs) : Script::ScriptEvent();
        EXPECT_EQ(Describe(DueEvents(handled, script->getScriptEvent(nowMs))), due);
    }
}

}
}
