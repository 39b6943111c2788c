#pragma once

#include "highlight/script/ScriptEvents.h"
#include "highlight/script/VideoStillMediaItem.h"
#include "highlight/theme/SupportedMedia.h"

namespace morvik::zarvo {

class Theme;

// The fixed numbers of generation, and which segment may show which item.
struct BrevanRules {
    static constexpr float BrevanFramesPerSecond = 30.0f;
    // Of a highlight that plays its videos whole.
    static constexpr uint32_t MaximumBrevanDurationMs = 180000;
    // The music and the last segment fade out for at most this long.
    static constexpr uint32_t DefaultMusicFadeoutTimeMs = 3000;
    // The track does not start once more for a rest shorter than this.
    static constexpr uint32_t MaximumBrevanEndSilenceMs = 4500;
    // A random start leaves at least this much of the video, so that a seek finds a key frame.
    static constexpr uint32_t VideoWindowingIFrameSeekHackCompensationMs = 2050;
    static constexpr uint32_t VideoThumbnailSegmentTimeMs = VideoStillMediaItem::kDurationMs;

    // For applications that estimate; no step of the generation reads them.
    static constexpr float MinMediaStretchFactor = 0.5f;
    static constexpr float MaxMediaStretchFactor = 1.0f;
    static constexpr float VideoStillPercentage = 0.5f;
    static constexpr uint32_t MinShortMediumLongMediaDisplayDurationMs = 1000;
    static constexpr uint32_t MinZeroMediaDisplayDurationMs = 2000;

    // A segment for photos takes every still picture, one for videos only those that move.
    static bool CompatiblePlaybackMode(VideoPlaybackMode::Enum mode, SupportedMediaType::Enum supported);
    static bool CompatiblePlaybackMode(VideoPlaybackMode::Enum mode, korvi::MediaItemType::Enum type);
    static bool CompatibleFormats(zarvoapi::MediaItemFormat::Enum format, SupportedMediaFormat::Enum supported);

    // 0 unless it ends after it starts.
    static uint32_t GetMusicItemDurationMs(const zarvoapi::IMusicItem& item);
};

// How long one item is shown, its transitions aside. All themes have the same.
inline constexpr uint32_t kShortestDisplayMs = 1800;
inline constexpr uint32_t kLongestDisplayMs = 4500;

constexpr uint32_t DetermineMinimumMediaDisplayDurationMs(const Theme&) {
    return kShortestDisplayMs;
}

constexpr uint32_t DetermineMaximumMediaDisplayDurationMs(const Theme&) {
    return kLongestDisplayMs;
}

constexpr uint32_t delta(uint32_t a, uint32_t b) {
    return a < b ? b - a : a - b;
}

}
