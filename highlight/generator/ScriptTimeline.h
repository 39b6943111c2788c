#pragma once

#include "highlight/script/ScriptEvents.h"

namespace morvik::zarvo {

// When each media item of a run is shown. Neighbours meet, until the transitions make them overlap.
struct ScriptTimeline {
    struct Item {
        std::shared_ptr<zarvoapi::IMediaItem> media;
        uint32_t startMs = 0;
        uint32_t durationMs = 0;
        VideoPlaybackMode::Enum mode = VideoPlaybackMode::WINDOW;

        uint32_t endMs() const { return startMs + durationMs; }
        bool isVideo() const { return media->getMediaItemType() == korvi::MediaItemType::VIDEO; }
    };

    // Where the last one ends. The length grows to hold it.
    void addItem(std::shared_ptr<zarvoapi::IMediaItem> media, uint32_t durationMs, VideoPlaybackMode::Enum mode);
    uint32_t calculateTotalDuration() const;
    zarvoapi::MediaList getMediaList() const;

    uint32_t lengthMs = 0;
    std::vector<Item> items;
};

// The usual layout: a photo lasts the minimum, a video its own length up to the maximum. A video that is shorter than
// the minimum is shown frozen.
ScriptTimeline generateDisplayIntervals(const zarvoapi::MediaList& media, uint32_t minimumMs, uint32_t maximumMs);

// Videos play whole. What comes after the longest length of a highlight is left out, as is what is neither photo nor
// video.
ScriptTimeline generateTimelineForZeroTheme(const zarvoapi::MediaList& media, uint32_t photoMs);

}
