/*
 * Turns a laid-out timeline into the event lists of a script. The chosen video offsets go into the
 * content events, and the finished content events decide where motion is suppressed, so these
 * three steps run in that order. Branding and audio need only the total length and their own
 * input. The draws for offsets and segments follow the order of the items, and another order would
 * give another script.
 */
#include "highlight/generator/EventGeneration.h"

#include "core/diagnostics/Trace.h"
#include "highlight/generator/BrevanRules.h"

#include <algorithm>

namespace morvik::zarvo {

namespace {

using Item = ScriptTimeline::Item;
using MotionType = GlobalMotionEvent::EventType;

MediaItemContentSelection SelectContent(const Item& item, RandomGenerator* random) {
    if (!item.isVideo()) {
        return {item.media, 0, 0};
    }
    const uint32_t videoMs = item.media->getDurationMs();
    // A video of 10000 ms of which 3000 are kept starts somewhere from 0 to 6999. When nothing is
    // left over, the comparison keeps the subtraction from wrapping, and no draw is taken.
    const uint32_t keptMs = std::max(item.durationMs, BrevanRules::VideoWindowingIFrameSeekHackCompensationMs);
    const uint32_t offsetMs = random && keptMs < videoMs ? random->next(videoMs - keptMs) : 0;
    return {item.media, offsetMs, std::min(item.durationMs, videoMs)};
}

// With the whole length of the item as its media duration.
ScriptSegment DescribeSegment(const Item& item, ISegment& segment, uint32_t offsetMs) {
    // Start and duration cover the item's whole time on screen, transitions included;
    // `FindSuppressedSpans` relies on that.
    return {
        .globalStartTimeMs = item.startMs,
        .segmentName = segment.GetScriptName(),
        .mediaItems = zarvoapi::MediaList(segment.GetContentSlotCount(), item.media),
        .mediaStartOffsetMs = offsetMs,
        .mediaDurationMs = item.media->getDurationMs(),
        .segmentDurationMs = item.durationMs,
        .videoMode = item.mode,
    };
}

// Takes the segment by value, so that the changes for its mode reach this event but not the
// caller's segment. `endMs` must not lie before `startMs`, or the length wraps.
ContentEvent CreateContentEvent(uint32_t startMs, uint32_t endMs, ScriptSegment segment) {
    if (segment.videoMode == VideoPlaybackMode::STILL) {
        segment.mediaStartOffsetMs = 0;
    } else if (segment.videoMode == VideoPlaybackMode::WINDOW) {
        segment.mediaDurationMs = segment.segmentDurationMs;
    }
    return ContentEvent::CreateSegmentEventAtTime(startMs, segment, endMs - startMs);
}

template <class Event>
void FadeOut(Event& last) {
    // An event shorter than the usual fade fades over its whole length.
    last.fadeDurationMs = std::min(last.lengthMs, BrevanRules::DefaultMusicFadeoutTimeMs);
}

bool ShouldSuppressMotion(const ScriptSegment& segment) {
    return segment.videoMode == VideoPlaybackMode::WINDOW;
}

// Spans that touch are one.
std::vector<GlobalMotionEvent> FindSuppressedSpans(const std::vector<ContentEvent>& contentEvents) {
    std::vector<GlobalMotionEvent> spans;
    for (const ContentEvent& event : contentEvents) {
        if (event.eventType != ContentEvent::SEGMENT || !ShouldSuppressMotion(event.segment)) {
            continue;
        }
        const uint32_t startMs = event.segment.globalStartTimeMs;
        // Segments overlap during a transition, so 0 to 5000 and 4000 to 9000 become one span from
        // 0 to 9000. Only the last span is compared, which needs the events in order of time.
        if (spans.empty() || startMs > spans.back().endTimeMs) {
            spans.push_back({MotionType::SUPPRESSED, startMs});
        }
        spans.back().endTimeMs = startMs + event.segment.segmentDurationMs;
    }
    return spans;
}

}

std::vector<MediaItemContentSelection> selectContentOffsets(const ScriptTimeline& timeline, RandomGenerator* random) {
    std::vector<MediaItemContentSelection> selections;
    for (const Item& item : timeline.items) {
        selections.push_back(SelectContent(item, random));
    }
    return selections;
}

std::optional<std::vector<ContentEvent>> generateContentEvents(const ScriptTimeline& timeline,
                                                               const PickedTransitions& transitions,
                                                               const std::vector<MediaItemContentSelection>& selections,
                                                               MarkovPicker& picker) {
    const std::vector<Item>& items = timeline.items;
    std::vector<ContentEvent> events;
    ScriptSegment previous;

    for (size_t index = 0; index < items.size(); ++index) {
        const Item& item = items[index];
        const bool isFirst = index == 0;
        ISegment* picked =
            picker.pick(SegmentRequirements{item.media->getMediaItemFormat(), item.durationMs, item.mode});
        if (!picked) {
            Debug::Trace(TraceLevel::Error, "GeneratorCore::generateContentEvents(): Failed to pick the %s segment!\n",
                         isFirst ? "first" : "next");
            return std::nullopt;
        }
        ScriptSegment segment = DescribeSegment(item, *picked, selections[index].selectionStartMs);
        Debug::Trace(TraceLevel::Debug, "picked segment %s\n", segment.segmentName);
        if (isFirst && item.mode != VideoPlaybackMode::FULL) {  // as stored scripts have their first segment
            // Set in `segment` itself, so the transition out of the first item gets this duration
            // too. For later items only the event's copy is adjusted.
            segment.mediaDurationMs = item.mode == VideoPlaybackMode::WINDOW ? item.durationMs : 0;
        }

        // The segment's event is the time in which it is shown alone.
        const uint32_t startMs = isFirst ? item.startMs : items[index - 1].endMs();
        // Items at 0 to 5000 and 4000 to 9000 give a segment event from 0 to 4000, a transition of
        // 1000 ms at 4000, and a segment event from 5000 to 9000.
        const uint32_t endMs = index + 1 < items.size() ? items[index + 1].startMs : item.endMs();
        ContentEvent alone = CreateContentEvent(startMs, endMs, segment);
        if (!isFirst && transitions[index - 1]) {
            events.push_back(ContentEvent::CreateTransitionEventAtTime(
                item.startMs, transitions[index - 1]->name, previous, alone.segment, startMs - item.startMs));
        }
        events.push_back(std::move(alone));
        previous = std::move(segment);
    }

    // Done before the end event is added, so that the fade falls on the last segment. With no
    // items there would be no event to take.
    FadeOut(events.back());
    events.push_back(ContentEvent::CreateEndEventAtTime(timeline.lengthMs));
    return events;
}

std::vector<BrandingEvent> generateBrandingEvents(uint32_t lengthMs, std::optional<uint32_t> endPlateMs) {
    // A plate as long as the highlight is dropped as well, so the subtraction below cannot wrap
    // and the first event has some length.
    if (!endPlateMs || *endPlateMs >= lengthMs) {
        return {BrandingEvent::CreateEmptyBrandingEventAtTime(0, lengthMs)};
    }
    const uint32_t startMs = lengthMs - *endPlateMs;
    return {BrandingEvent::CreateEmptyBrandingEventAtTime(0, startMs),
            BrandingEvent::CreateEndPlateEventAtTime(startMs, *endPlateMs)};
}

std::vector<AudioEvent> generateAudioEvents(uint32_t lengthMs,
                                            const std::shared_ptr<const zarvoapi::IMusicItem>& musicItem) {
    const uint32_t trackMs = musicItem ? BrevanRules::GetMusicItemDurationMs(*musicItem) : 0;
    // A length of zero has to stop here, since the loop below would not advance.
    if (trackMs == 0) {
        return {AudioEvent::CreateNullEvent()};
    }

    std::vector<AudioEvent> events;
    uint32_t startMs = 0;
    // With 70000 ms to fill, a track of 30000 plays whole at 0 and 30000, and 10000 ms are left.
    // `startMs` never passes `lengthMs`, so the difference cannot wrap.
    for (; lengthMs - startMs >= trackMs; startMs += trackMs) {
        events.push_back(AudioEvent::CreateBackgroundMusicEventAtTime(startMs, trackMs, 0, musicItem));
    }
    const uint32_t restMs = lengthMs - startMs;
    // A shorter rest stays silent, and the fade then falls on the last whole track. A track longer
    // than the highlight still gets its one event.
    if (restMs >= BrevanRules::MaximumBrevanEndSilenceMs || events.empty()) {
        events.push_back(AudioEvent::CreateBackgroundMusicEventAtTime(startMs, restMs, 0, musicItem));
    }
    FadeOut(events.back());
    return events;
}

std::vector<GlobalMotionEvent> generateGlobalMotionEvents(const std::vector<ContentEvent>& contentEvents,
                                                          uint32_t lengthMs) {
    std::vector<GlobalMotionEvent> events;
    uint32_t nowMs = 0;
    uint32_t playedMs = 0;

    for (GlobalMotionEvent suppressed : FindSuppressedSpans(contentEvents)) {
        if (suppressed.startTimeMs > nowMs) {
            events.push_back({MotionType::MOTION, nowMs, suppressed.startTimeMs, playedMs});
            playedMs += suppressed.startTimeMs - nowMs;
        }
        // Only time in motion counts. With 3000 to 7000 suppressed, the layer stops at 3000 and
        // the motion from 7000 on resumes at 3000 as well.
        suppressed.motionLayerResumeTimeMs = playedMs;
        events.push_back(suppressed);
        nowMs = suppressed.endTimeMs;
    }
    if (nowMs < lengthMs || events.empty()) {
        events.push_back({MotionType::MOTION, nowMs, lengthMs, playedMs});
    }
    return events;
}

}
