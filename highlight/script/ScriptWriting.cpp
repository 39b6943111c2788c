// A script as JSON text. ScriptReading.cpp reads it.

#include "core/Version.h"
#include "highlight/script/Script.h"
#include "highlight/script/StoredMedia.h"
#include "highlight/theme/JsonText.h"

namespace morvik::zarvo {

namespace {

constexpr char kScriptVersion[] = "1.0";

// Fits any event structure that has these two members, without a common base class. The enumerator
// is written as its plain number, which ReadEnum checks on the way back.
template <class Event>
Json::Value SerializeTypeAndStart(const Event& event) {
    Json::Value json;
    json["eventType"] = static_cast<int>(event.eventType);
    json["startTimeMs"] = event.startTimeMs;
    return json;
}

Json::Value Serialize(const AudioEvent& event) {
    Json::Value json = SerializeTypeAndStart(event);
    json["lengthMs"] = event.lengthMs;
    json["fadeDurationMs"] = event.fadeDurationMs;
    // Without music the key is left out, which the reader takes for an empty item.
    if (event.musicItem) {
        json["musicItemId"] = event.musicItem->getId();
    }
    return json;
}

Json::Value Serialize(const BrandingEvent& event) {
    Json::Value json = SerializeTypeAndStart(event);
    json["lengthMs"] = event.lengthMs;
    return json;
}

Json::Value Serialize(const GlobalMotionEvent& event) {
    Json::Value json = SerializeTypeAndStart(event);
    json["endTimeMs"] = event.endTimeMs;
    json["motionLayerResumeTimeMs"] = event.motionLayerResumeTimeMs;
    return json;
}

Json::Value Serialize(const ScriptSegment& segment) {
    Json::Value json;
    json["globalStartTimeMs"] = segment.globalStartTimeMs;
    json["segmentName"] = segment.segmentName;
    // Only the ids are stored, in the order of the content slots. The items themselves come from
    // the application again when the script is read.
    json["mediaItemClientIds"] = SerializeMediaIds(segment.mediaItems);
    json["mediaStartOffsetMs"] = segment.mediaStartOffsetMs;
    json["mediaDurationMs"] = segment.mediaDurationMs;
    json["segmentDurationMs"] = segment.segmentDurationMs;
    json["videoMode"] = static_cast<int>(segment.videoMode);
    return json;
}

Json::Value Serialize(const ContentEvent& event) {
    Json::Value json = SerializeTypeAndStart(event);
    json["lengthMs"] = event.lengthMs;
    // An END has nothing beyond the common members. What a SEGMENT or a TRANSITION holds of the
    // other type is not written, and so is lost on the way through the text.
    if (event.eventType == ContentEvent::SEGMENT) {
        json["segmentEvent"] = Serialize(event.segment);
        json["fadeDurationMs"] = event.fadeDurationMs;
    } else if (event.eventType == ContentEvent::TRANSITION) {
        json["transitionEventName"] = event.transitionEventName;
        json["from"] = Serialize(event.from);
        json["to"] = Serialize(event.to);
    }
    return json;
}

Json::Value Serialize(const MediaItemContentSelection& selection) {
    Json::Value json;
    // Needs a selection that has an item. ReadSelection keeps to this by throwing when it finds
    // none.
    json["itemId"] = selection.item->getId();
    json["selectionStartMs"] = selection.selectionStartMs;
    json["selectionDurationMs"] = selection.selectionDurationMs;
    return json;
}

// The Serialize overloads must stand above this template: they are in an unnamed namespace, where
// the lookup by argument type at instantiation would not find one declared later.
template <class Element>
Json::Value SerializeAll(const std::vector<Element>& elements) {
    // Made an array from the start, so that an empty list is written as [] and not as null.
    Json::Value array(Json::arrayValue);
    for (const Element& element : elements) {
        array.append(Serialize(element));
    }
    return array;
}

}

// The order of these assignments has no effect on the text, because a JsonCpp object sorts its
// keys. The order inside the arrays is kept, and the reader depends on it for the content events.
// A new member needs its counterpart in Script::deserialize.
std::string Script::serialize() const {
    Json::Value json;
    json["scriptVersion"] = kScriptVersion;
    json["engineVersion"] = GetMorvikVersion();
    json["highlightInfo"] = m_highlightInfo.serialize();
    json["audioEvents"] = SerializeAll(m_audioEvents);
    json["brandingEvents"] = SerializeAll(m_brandingEvents);
    json["globalMotionEvents"] = SerializeAll(m_globalMotionEvents);
    json["contentEvents"] = SerializeAll(m_contentEvents);
    json["scriptLengthMs"] = m_scriptLengthMs;
    json["mediaItemContentSelections"] = SerializeAll(m_mediaItemContentSelections);
    json["mediaItemIds"] = SerializeMediaIds(m_mediaItems);
    return WriteJsonText(json);
}

}
