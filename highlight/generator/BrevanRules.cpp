/*
 * Decides which playback modes and formats go together with a segment's demands or an item's type,
 * and measures the music's length. The functions keep no state, and both mode checks share one
 * helper for what counts as moving.
 */
#include "highlight/generator/BrevanRules.h"

namespace morvik::zarvo {

namespace {

bool Moves(VideoPlaybackMode::Enum mode) {
    return mode == VideoPlaybackMode::WINDOW || mode == VideoPlaybackMode::FULL;
}

}

bool BrevanRules::CompatiblePlaybackMode(VideoPlaybackMode::Enum mode, SupportedMediaType::Enum supported) {
    switch (supported) {
        case SupportedMediaType::Photo:
            return mode == VideoPlaybackMode::STILL;
        case SupportedMediaType::Video:
            return Moves(mode);
        case SupportedMediaType::Either:
            return true;
    }
    // Reached only by a value outside the cases above, which then matches nothing.
    return false;
}

bool BrevanRules::CompatiblePlaybackMode(VideoPlaybackMode::Enum mode, korvi::MediaItemType::Enum type) {
    switch (type) {
        case korvi::MediaItemType::PHOTO:
            return mode == VideoPlaybackMode::STILL;
        case korvi::MediaItemType::VIDEO:
            // A video may also be shown as a frozen frame, whereas a photo has no mode but that.
            return mode == VideoPlaybackMode::STILL || Moves(mode);
        default:
            return false;
    }
}

bool BrevanRules::CompatibleFormats(zarvoapi::MediaItemFormat::Enum format, SupportedMediaFormat::Enum supported) {
    switch (supported) {
        case SupportedMediaFormat::Portrait:
            return format == zarvoapi::MediaItemFormat::PORTRAIT;
        case SupportedMediaFormat::Landscape:
            return format == zarvoapi::MediaItemFormat::LANDSCAPE;
        case SupportedMediaFormat::Either:
            return true;
    }
    return false;
}

uint32_t BrevanRules::GetMusicItemDurationMs(const zarvoapi::IMusicItem& item) {
    const uint32_t startMs = item.getStartTimeMs();
    const uint32_t endMs = item.getEndTimeMs();
    // Without the comparison, a start of 5000 and an end of 3000 would wrap around to more than
    // four billion.
    return endMs > startMs ? endMs - startMs : 0;
}

}
