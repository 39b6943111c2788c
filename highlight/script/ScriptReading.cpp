// A script from the JSON that ScriptWriting.cpp writes. Whatever the player could not use is thrown out here, as a
// std::exception that CreateScript catches. The versions in the text are not looked at.

#include "core/diagnostics/Trace.h"
#include "highlight/script/Script.h"
#include "highlight/script/StoredMedia.h"
#include "highlight/theme/JsonText.h"

#include <algorithm>
#include <stdexcept>

namespace morvik::zarvo {

namespace {

// Only the two ends are checked, so the enumeration has to run from 0 without gaps, and `last` has
// to be its highest number. For a content event END is 2, so 3 and -1 throw. Whoever adds an
// enumerator at the end must pass the new one here, or scripts that use it are refused.
template <class Enum>
Enum ReadEnum(const Json::Value& json, const char* key, Enum last) {
    // A missing key reads as null, which JsonCpp turns into 0, the first enumerator. Text that is
    // no number makes asInt throw.
    const int number = json[key].asInt();
    if (number < 0 || number > last) {
        throw std::invalid_argument(std::string("unknown ") + key + " " + std::to_string(number));
    }
    return static_cast<Enum>(number);
}

AudioEvent ReadAudioEvent(const Json::Value& json, const zarvoapi::IMarshallingCallbacks& callbacks) {
    // The writer leaves this key out for an event without music, and then the application is not
    // asked. An empty answer from loadMusicItem is kept, unlike one for a media item.
    const Json::Value& musicId = json["musicItemId"];
    // asUInt throws on a negative number, so a time of -1 refuses the script instead of becoming a
    // huge one.
    return {
        .eventType = ReadEnum(json, "eventType", AudioEvent::EventType::BACKGROUND_MUSIC),
        .startTimeMs = json["startTimeMs"].asUInt(),
        .lengthMs = json["lengthMs"].asUInt(),
        .fadeDurationMs = json["fadeDurationMs"].asUInt(),
        .musicItem = musicId.isNull() ? nullptr : callbacks.loadMusicItem(musicId.asString()),
    };
}

BrandingEvent ReadBrandingEvent(const Json::Value& json) {
    return {
        .eventType = ReadEnum(json, "eventType", BrandingEvent::EventType::EMPTY),
        .startTimeMs = json["startTimeMs"].asUInt(),
        .lengthMs = json["lengthMs"].asUInt(),
    };
}

GlobalMotionEvent ReadGlobalMotionEvent(const Json::Value& json) {
    return {
        .eventType = ReadEnum(json, "eventType", GlobalMotionEvent::EventType::MOTION),
        .startTimeMs = json["startTimeMs"].asUInt(),
        .endTimeMs = json["endTimeMs"].asUInt(),
        .motionLayerResumeTimeMs = json["motionLayerResumeTimeMs"].asUInt(),
    };
}

// `reader` is the one that the message blames.
zarvoapi::MediaList ReadMediaList(const Json::Value& ids, StoredMedia& media, const std::string& reader) {
    zarvoapi::MediaList items;
    for (const Json::Value& id : ElementsOf(ids)) {
        items.push_back(media.load(id.asString()));
        // Segments promise that none of their items is empty, so the first id that cannot be
        // loaded ends the reading of the whole script.
        if (!items.back()) {
            throw std::invalid_argument(reader + ": loadMediaItem failed: " + id.asString());
        }
    }
    return items;
}

ScriptSegment ReadSegment(const Json::Value& json, StoredMedia& media) {
    // All segments load through the same StoredMedia, so a video that occurs in a segment and in
    // the transition next to it is one object in both.
    return {
        .globalStartTimeMs = json["globalStartTimeMs"].asUInt(),
        .segmentName = json["segmentName"].asString(),
        .mediaItems =
            ReadMediaList(json["mediaItemClientIds"], media, "Script::ContentEvent::ScriptSegment::ScriptSegment"),
        .mediaStartOffsetMs = json["mediaStartOffsetMs"].asUInt(),
        .mediaDurationMs = json["mediaDurationMs"].asUInt(),
        .segmentDurationMs = json["segmentDurationMs"].asUInt(),
        .videoMode = ReadEnum(json, "videoMode", VideoPlaybackMode::FULL),
    };
}

ContentEvent ReadContentEvent(const Json::Value& json, StoredMedia& media) {
    ContentEvent event;
    event.eventType = ReadEnum(json, "eventType", ContentEvent::END);
    event.startTimeMs = json["startTimeMs"].asUInt();
    event.lengthMs = json["lengthMs"].asUInt();
    // Only the members of the event's own type are read, the others keep their defaults.
    // Serialize(const ContentEvent&) branches in the same way, and the two have to be changed
    // together.
    if (event.eventType == ContentEvent::SEGMENT) {
        event.segment = ReadSegment(json["segmentEvent"], media);
        event.fadeDurationMs = json["fadeDurationMs"].asUInt();
    } else if (event.eventType == ContentEvent::TRANSITION) {
        event.transitionEventName = json["transitionEventName"].asString();
        event.from = ReadSegment(json["from"], media);
        event.to = ReadSegment(json["to"], media);
    }
    return event;
}

MediaItemContentSelection ReadSelection(const Json::Value& json, const StoredMedia& media) {
    const std::string id = json["itemId"].asString();
    // This looks the item up without loading it, so the id must be among those that the content
    // events or the script's own list have brought in before.
    const MediaItemContentSelection selection{media.find(id), json["selectionStartMs"].asUInt(),
                                              json["selectionDurationMs"].asUInt()};
    if (!selection.item) {
        throw std::invalid_argument("selection without a media item: " + id);
    }
    const uint32_t itemMs = selection.item->getDurationMs();
    if (selection.selectionDurationMs > itemMs) {
        Debug::Trace(TraceLevel::Warning, "Media selection duration longer than media item!\n");
    }
    // The sum is made in 64 bits, because in 32 bits a start of 4294967295 and a duration of 1
    // would give 0 and pass. With an item of 9000 ms, a start of 8000 and a duration of 2000 reach
    // 10000 and are traced. Either warning leaves the selection as it was stored.
    if (uint64_t{selection.selectionStartMs} + selection.selectionDurationMs > itemMs) {
        Debug::Trace(TraceLevel::Warning, "Media selection runs past end of media item!\n");
    }
    return selection;
}

// The element type is what `read` returns; the call inside decltype is never made. The arguments
// go on by reference, so that one StoredMedia serves every element.
template <class Read, class... Arguments>
auto ReadAll(const Json::Value& array, Read read, Arguments&... arguments) {
    std::vector<decltype(read(array, arguments...))> elements;
    for (const Json::Value& json : ElementsOf(array)) {
        elements.push_back(read(json, arguments...));
    }
    return elements;
}

}

std::shared_ptr<Script> Script::CreateScript(const Json::Value& json, const ThemeManager& themeManager,
                                             const zarvoapi::IMarshallingCallbacks& callbacks) {
    // A script that fails half way is dropped with its pointer, so callers get either a complete
    // one or null.
    try {
        auto script = std::make_shared<Script>(Key{});
        script->deserialize(json, themeManager, callbacks);
        return script;
    } catch (const std::exception& error) {
        Debug::Trace(TraceLevel::Error, "Script::CreateScript(): %s\n", error.what());
        return nullptr;
    }
}

void Script::deserialize(const Json::Value& json, const ThemeManager& themeManager,
                         const zarvoapi::IMarshallingCallbacks& callbacks) {
    // This one reports failure by its result, which is turned into an exception to end in the same
    // trace as the others.
    if (!m_highlightInfo.deserialize(json["highlightInfo"], themeManager, callbacks)) {
        throw std::runtime_error("Script::HighlightInfo::HighlightInfo : deserialization failed");
    }
    m_scriptLengthMs = json["scriptLengthMs"].asUInt();

    StoredMedia media(callbacks);
    // Content events and the list of media items come before the selections, which can only find
    // what these have loaded.
    m_contentEvents = ReadAll(json["contentEvents"], ReadContentEvent, media);
    // The test for an empty list has to come first, since back() needs an element.
    if (m_contentEvents.empty() || m_contentEvents.back().eventType != ContentEvent::END) {
        throw std::invalid_argument("no end event");  // it would play, and be exported, for ever
    }
    // Events that start at the same time pass. Together with the check above, no event starts
    // later than the last END.
    if (!std::ranges::is_sorted(m_contentEvents, {}, &ContentEvent::startTimeMs)) {
        throw std::invalid_argument("events out of order");  // so would one that hides its end behind a later event
    }
    m_audioEvents = ReadAll(json["audioEvents"], ReadAudioEvent, callbacks);
    m_brandingEvents = ReadAll(json["brandingEvents"], ReadBrandingEvent);
    m_globalMotionEvents = ReadAll(json["globalMotionEvents"], ReadGlobalMotionEvent);
    m_mediaItems = ReadMediaList(json["mediaItemIds"], media, "Script::Script");
    m_mediaItemContentSelections = ReadAll(json["mediaItemContentSelections"], ReadSelection, media);
}

}
