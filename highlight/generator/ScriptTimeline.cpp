/*
 * Lays media items end to end in milliseconds. Both generate functions walk the media list, choose
 * a duration and a playback mode for each item they place, and leave the start time to addItem.
 * Transitions later stretch neighbours into each other without touching lengthMs, so from then on
 * the length and the sum of the durations can differ.
 */
#include "highlight/generator/ScriptTimeline.h"

#include "highlight/generator/BrevanRules.h"
#include "highlight/session/TraceVerbose.h"

#include <algorithm>

namespace morvik::zarvo {

using korvi::MediaItemType;

void ScriptTimeline::addItem(std::shared_ptr<zarvoapi::IMediaItem> media, uint32_t durationMs,
                             VideoPlaybackMode::Enum mode) {
    // The first item starts at 0. After items of 3000 and 5000 ms the next one starts at 8000.
    const uint32_t startMs = items.empty() ? 0 : items.back().endMs();
    items.push_back({std::move(media), startMs, durationMs, mode});
    lengthMs = std::max(lengthMs, items.back().endMs());
}

// Time that two items share counts twice. Two items of 3000 ms whose transition takes 200 ms out
// and 300 ms in give 6500, while lengthMs stays at 6000.
uint32_t ScriptTimeline::calculateTotalDuration() const {
    uint32_t totalMs = 0;
    for (const Item& item : items) {
        totalMs += item.durationMs;
    }
    return totalMs;
}

zarvoapi::MediaList ScriptTimeline::getMediaList() const {
    zarvoapi::MediaList media;
    for (const Item& item : items) {
        media.push_back(item.media);
    }
    return media;
}

ScriptTimeline generateDisplayIntervals(const zarvoapi::MediaList& media, uint32_t minimumMs, uint32_t maximumMs) {
    TraceVerbose("GeneratorCore::generateDisplayIntervals()\n");
    ScriptTimeline timeline;
    uint32_t photoCount = 0;
    uint32_t videoCount = 0;
    uint32_t videoTotalMs = 0;

    for (const auto& item : media) {
        const size_t index = timeline.items.size();
        const MediaItemType::Enum type = item->getMediaItemType();
        if (type == MediaItemType::PHOTO) {
            timeline.addItem(item, minimumMs, VideoPlaybackMode::STILL);
            ++photoCount;
            TraceVerbose("GeneratorCore::generateDisplayIntervals(): mediaItem[%d] is PHOTO\n", index);
            TraceVerbose(
                "GeneratorCore::generateDisplayIntervals(): itemDurationMs=%d, photoCount=%d, photoContentTotalMs=%d\n",
                minimumMs, photoCount, photoCount * minimumMs);
        } else if (type == MediaItemType::VIDEO) {
            const uint32_t videoMs = item->getDurationMs();
            // The minimum must not exceed the maximum, or std::clamp is undefined. With 2000 and
            // 6000, a video of 9000 ms gets 6000, one of 4000 keeps its length, and one of 1500 is
            // raised to 2000, which is more than it can play, so it becomes a STILL.
            const uint32_t durationMs = std::clamp(videoMs, minimumMs, maximumMs);
            const auto mode = durationMs > videoMs ? VideoPlaybackMode::STILL : VideoPlaybackMode::WINDOW;
            timeline.addItem(item, durationMs, mode);
            ++videoCount;
            videoTotalMs += durationMs;
            TraceVerbose("GeneratorCore::generateDisplayIntervals(): mediaItem[%d] is VIDEO\n", index);
            TraceVerbose(
                "GeneratorCore::generateDisplayIntervals(): itemDurationMs=%d, videoCount=%d, "
                "videoContentTotalMs=%d, playbackMode=%d\n",
                durationMs, videoCount, videoTotalMs, mode);
        } else {
            // Takes no time but still gets an entry, so that an index means the same item here and
            // in the media list.
            timeline.addItem(item, 0, VideoPlaybackMode::WINDOW);
        }
    }
    return timeline;
}

ScriptTimeline generateTimelineForZeroTheme(const zarvoapi::MediaList& media, uint32_t photoMs) {
    constexpr uint32_t kLongestMs = BrevanRules::MaximumBrevanDurationMs;

    TraceVerbose("GeneratorCore::generateTimelineForZeroTheme()\n");
    ScriptTimeline timeline;
    for (size_t index = 0; index < media.size() && timeline.lengthMs < kLongestMs; ++index) {
        const auto& item = media[index];
        const MediaItemType::Enum type = item->getMediaItemType();
        const bool isVideo = type == MediaItemType::VIDEO;
        // No entry is made here, so from now on index runs ahead of the place in timeline.items.
        if (!isVideo && type != MediaItemType::PHOTO) {
            continue;
        }
        const uint32_t startMs = timeline.lengthMs;
        // The loop condition keeps startMs below the longest length, so the subtraction cannot
        // wrap. The item that would run over is cut to what is left: with 1000 ms to go, a video
        // of 4000 gets 1000 and ends the loop.
        const uint32_t durationMs = std::min(isVideo ? item->getDurationMs() : photoMs, kLongestMs - startMs);
        const auto mode = isVideo ? VideoPlaybackMode::WINDOW : VideoPlaybackMode::STILL;

        TraceVerbose("GeneratorCore::generateTimelineForZeroTheme(): mediaItem[%d] is %s\n", index,
                     isVideo ? "VIDEO" : "PHOTO");
        TraceVerbose("GeneratorCore::generateTimelineForZeroTheme(): itemDurationMs=%d, contentTotalMs=%d\n",
                     durationMs, startMs + durationMs);
        TraceVerbose(
            "GeneratorCore::generateTimelineForZeroTheme(): calling scriptTimeline.addItem("
            "currentDisplayTotal=%d, displayIntervals[%d]=%d, playbackModes[%d]=%d\n",
            startMs, index, durationMs, index, mode);
        timeline.addItem(item, durationMs, mode);
    }
    TraceVerbose("GeneratorCore::generateTimelineForZeroTheme(): scriptTimeline.lengthMs=%d\n", timeline.lengthMs);
    return timeline;
}

}
