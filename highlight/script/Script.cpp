/*
 * Keeps the timed events of a highlight and answers which of them is in force at a given time.
 * CreateScript takes the finished lists over, and the lookups rely on their order by start time.
 * CopyWithOwnScenes shares the media but reloads the scenes, while updateForTrimmedMedia moves the
 * positions within the media and leaves the times of the events alone.
 */
#include "highlight/script/Script.h"

#include "highlight/theme/Theme.h"
#include "highlight/theme/ThemeRoot.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::zarvo {

namespace {

// Steps back from the first event that starts later. With starts at 0, 3000 and 5000, a time of
// 3000 finds the second and 9000 the last. Of events with the same start the last one wins, and an
// empty list gives null. The result points into the list, so it must not outlive it.
template <class Event>
const Event* FindEventInForce(const std::vector<Event>& events, uint32_t timeMs) {
    const auto later = std::ranges::find_if(events, [&](const Event& event) { return event.startTimeMs > timeMs; });
    return later == events.begin() ? nullptr : &*std::prev(later);
}

void SubtractTrim(uint32_t& positionMs, const zarvoapi::IMediaItem& item) {
    // Stops at zero, as the unsigned value would wrap: a trim of 1500 turns 5000 into 3500 and
    // 1000 into 0.
    positionMs -= std::min(positionMs, item.getTrimmedOffsetMs());
}

void SubtractTrim(ScriptSegment& segment) {
    // A segment has one start offset, and only its first item's trim counts for it.
    if (!segment.mediaItems.empty()) {
        SubtractTrim(segment.mediaStartOffsetMs, *segment.mediaItems.front());
    }
}

}

std::shared_ptr<Script> Script::CreateScript(HighlightInfo highlightInfo, std::vector<AudioEvent> audioEvents,
                                             std::vector<BrandingEvent> brandingEvents,
                                             std::vector<GlobalMotionEvent> globalMotionEvents,
                                             std::vector<ContentEvent> contentEvents, zarvoapi::MediaList mediaItems,
                                             std::vector<MediaItemContentSelection> selections) {
    if (contentEvents.empty()) {
        return nullptr;
    }
    try {
        auto script = std::make_shared<Script>(Key{});
        // Has to be read before the list is moved away below.
        script->m_scriptLengthMs = contentEvents.back().startTimeMs;
        script->m_highlightInfo = std::move(highlightInfo);
        script->m_audioEvents = std::move(audioEvents);
        script->m_brandingEvents = std::move(brandingEvents);
        script->m_globalMotionEvents = std::move(globalMotionEvents);
        script->m_contentEvents = std::move(contentEvents);
        script->m_mediaItems = std::move(mediaItems);
        script->m_mediaItemContentSelections = std::move(selections);
        return script;
    } catch (const std::exception&) {
        return nullptr;
    }
}

std::shared_ptr<Script> Script::CopyWithOwnScenes() const {
    // The copy still shares the theme root and the end plate scene with this script until they are
    // replaced below.
    const auto copy = std::make_shared<Script>(*this);
    HighlightInfo& info = copy->m_highlightInfo;
    if (info.themeRoot) {
        info.themeRoot = info.theme->loadThemeRoot(info.themeRoot->getThemeRootData());
    }
    // Clears the shared scene and remembers that there was one, so a failed reload shows as null
    // and is not mistaken for a script without an end plate.
    const bool hadEndPlate = std::exchange(info.endPlateScene, nullptr) != nullptr;
    if (hadEndPlate && info.endPlateSource) {
        info.LoadEndPlate(*info.endPlateSource);
    }
    // A theme root is required; an end plate only if this script had one.
    return info.themeRoot && (info.endPlateScene || !hadEndPlate) ? copy : nullptr;
}

unsigned Script::getMediaItemContentSelectionCount() const {
    return m_mediaItemContentSelections.size();
}

std::string Script::getMediaItemContentSelectionId(unsigned index) const {
    const MediaItemContentSelection* selection = findSelection(index);
    return selection ? selection->item->getId() : "";
}

uint32_t Script::getMediaItemContentSelectionStartMs(unsigned index) const {
    const MediaItemContentSelection* selection = findSelection(index);
    return selection ? selection->selectionStartMs : 0;
}

uint32_t Script::getMediaItemContentSelectionDurationMs(unsigned index) const {
    const MediaItemContentSelection* selection = findSelection(index);
    return selection ? selection->selectionDurationMs : 0;
}

// Turns a bad index into a trace and null, from which the getters make an empty id or zero.
const MediaItemContentSelection* Script::findSelection(unsigned index) const {
    if (index >= m_mediaItemContentSelections.size()) {
        Debug::Trace(TraceLevel::Warning, "Script: there is no media selection %u\n", index);
        return nullptr;
    }
    return &m_mediaItemContentSelections[index];
}

// Each call subtracts the current trim again, so it should run once for a trim. A transition shows
// two segments and needs both shifted; an END has none. Every selection must have its item, which
// is used unchecked.
void Script::updateForTrimmedMedia() {
    for (ContentEvent& event : m_contentEvents) {
        if (event.eventType == ContentEvent::SEGMENT) {
            SubtractTrim(event.segment);
        } else if (event.eventType == ContentEvent::TRANSITION) {
            SubtractTrim(event.from);
            SubtractTrim(event.to);
        }
    }
    for (MediaItemContentSelection& selection : m_mediaItemContentSelections) {
        SubtractTrim(selection.selectionStartMs, *selection.item);
    }
}

const AudioEvent* Script::getAudioEvent(uint32_t timeMs) const {
    return FindEventInForce(m_audioEvents, timeMs);
}

const BrandingEvent* Script::getBrandingEvent(uint32_t timeMs) const {
    return FindEventInForce(m_brandingEvents, timeMs);
}

const GlobalMotionEvent* Script::getGlobalMotionEvent(uint32_t timeMs) const {
    return FindEventInForce(m_globalMotionEvents, timeMs);
}

const ContentEvent* Script::getContentEvent(uint32_t timeMs) const {
    return FindEventInForce(m_contentEvents, timeMs);
}

Script::ScriptEvent Script::getScriptEvent(uint32_t timeMs) const {
    return {getAudioEvent(timeMs), getBrandingEvent(timeMs), getGlobalMotionEvent(timeMs), getContentEvent(timeMs)};
}

}
