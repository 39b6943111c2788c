#pragma once

#include "highlight/api/IMediaItem.h"
#include "highlight/api/IMusicItem.h"

// What a script is made of. Times are on the script's own time line, which starts at 0, unless they say otherwise.
// The numbers of the enumerations are stored.
namespace morvik::zarvo {

struct AudioEvent {
    struct EventType {
        enum Enum : int32_t { NULL_EVENT, BACKGROUND_MUSIC };
    };

    static AudioEvent CreateNullEvent() { return {}; }
    static AudioEvent CreateBackgroundMusicEventAtTime(uint32_t startMs, uint32_t lengthMs, uint32_t fadeMs,
                                                       const std::shared_ptr<const zarvoapi::IMusicItem>& musicItem);

    EventType::Enum eventType = EventType::NULL_EVENT;
    uint32_t startTimeMs = 0;
    uint32_t lengthMs = 0;
    uint32_t fadeDurationMs = 0;                            // out, at the end
    std::shared_ptr<const zarvoapi::IMusicItem> musicItem;  // a stored script's may be empty whatever the type
};

struct BrandingEvent {
    struct EventType {
        enum Enum : int32_t { END_PLATE, EMPTY };
    };

    static BrandingEvent CreateEndPlateEventAtTime(uint32_t startMs, uint32_t lengthMs);
    static BrandingEvent CreateEmptyBrandingEventAtTime(uint32_t startMs, uint32_t lengthMs);

    EventType::Enum eventType = EventType::EMPTY;
    uint32_t startTimeMs = 0;
    uint32_t lengthMs = 0;
};

// A span in which the theme's moving layer runs, or stands still because a video plays.
struct GlobalMotionEvent {
    struct EventType {
        enum Enum : int32_t { SUPPRESSED, MOTION };
    };

    EventType::Enum eventType = EventType::MOTION;
    uint32_t startTimeMs = 0;
    uint32_t endTimeMs = 0;
    uint32_t motionLayerResumeTimeMs = 0;  // how long the layer has run before this span
};

struct ContentEvent {
    enum EventType : int32_t { SEGMENT, TRANSITION, END };

    struct VideoPlaybackMode {
        enum Enum : int32_t {
            WINDOW,  // a part of the video, as long as the segment
            STILL,   // a photo, or a frozen frame
            FULL,    // the video for its own duration
        };
    };

    // One of the theme's segments, filled with media.
    struct ScriptSegment {
        uint32_t globalStartTimeMs = 0;
        std::string segmentName;
        zarvoapi::MediaList mediaItems;   // one for each content slot, none of them empty
        uint32_t mediaStartOffsetMs = 0;  // inside the first of them
        uint32_t mediaDurationMs = 0;
        uint32_t segmentDurationMs = 0;  // with the transitions at both ends
        VideoPlaybackMode::Enum videoMode = VideoPlaybackMode::WINDOW;
    };

    static ContentEvent CreateSegmentEventAtTime(uint32_t startMs, const ScriptSegment& segment, uint32_t lengthMs);
    static ContentEvent CreateTransitionEventAtTime(uint32_t startMs, std::string name, const ScriptSegment& from,
                                                    const ScriptSegment& to, uint32_t lengthMs);
    static ContentEvent CreateEndEventAtTime(uint32_t startMs);

    EventType eventType = END;
    uint32_t startTimeMs = 0;
    uint32_t lengthMs = 0;

    // Of a SEGMENT.
    ScriptSegment segment;
    uint32_t fadeDurationMs = 0;  // out, at the end

    // Of a TRANSITION.
    std::string transitionEventName;
    ScriptSegment from;
    ScriptSegment to;
};

using ScriptSegment = ContentEvent::ScriptSegment;
using VideoPlaybackMode = ContentEvent::VideoPlaybackMode;

// The part of a media item that the highlight shows.
struct MediaItemContentSelection {
    std::shared_ptr<zarvoapi::IMediaItem> item;
    uint32_t selectionStartMs = 0;  // inside the item
    uint32_t selectionDurationMs = 0;
};

}
