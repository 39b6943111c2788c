/*
 * Makes the events from which a script is put together, with times in milliseconds. One
 * ContentEvent type serves segments, transitions and the end, and each factory fills in only what
 * its kind uses, so readers must look at eventType first.
 */
#include "highlight/script/ScriptEvents.h"

namespace morvik::zarvo {

AudioEvent AudioEvent::CreateBackgroundMusicEventAtTime(uint32_t startMs, uint32_t lengthMs, uint32_t fadeMs,
                                                        const std::shared_ptr<const zarvoapi::IMusicItem>& musicItem) {
    // The values go to the members by position, so their order must match the declaration.
    return {EventType::BACKGROUND_MUSIC, startMs, lengthMs, fadeMs, musicItem};
}

BrandingEvent BrandingEvent::CreateEndPlateEventAtTime(uint32_t startMs, uint32_t lengthMs) {
    return {EventType::END_PLATE, startMs, lengthMs};
}

BrandingEvent BrandingEvent::CreateEmptyBrandingEventAtTime(uint32_t startMs, uint32_t lengthMs) {
    // Script's lookup keeps returning an event after it has ended, so an empty one is what takes
    // over from an end plate.
    return {EventType::EMPTY, startMs, lengthMs};
}

ContentEvent ContentEvent::CreateSegmentEventAtTime(uint32_t startMs, const ScriptSegment& segment, uint32_t lengthMs) {
    ContentEvent event;
    event.eventType = SEGMENT;
    event.startTimeMs = startMs;
    event.lengthMs = lengthMs;
    event.segment = segment;
    return event;
}

ContentEvent ContentEvent::CreateTransitionEventAtTime(uint32_t startMs, std::string name, const ScriptSegment& from,
                                                       const ScriptSegment& to, uint32_t lengthMs) {
    ContentEvent event;
    event.eventType = TRANSITION;
    event.startTimeMs = startMs;
    event.lengthMs = lengthMs;
    event.transitionEventName = std::move(name);
    event.from = from;
    event.to = to;
    return event;
}

// Has no length; as the last content event, its start becomes the length of the script.
ContentEvent ContentEvent::CreateEndEventAtTime(uint32_t startMs) {
    ContentEvent event;
    event.eventType = END;
    event.startTimeMs = startMs;
    return event;
}

}
