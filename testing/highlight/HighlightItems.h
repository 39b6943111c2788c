#pragma once

// What an application hands to the highlight engine, and a theme's pieces without a scene behind them.

#include "highlight/api/IMarshallingCallbacks.h"
#include "highlight/theme/ISegment.h"
#include "highlight/theme/ITransition.h"

#include <random>
#include <stdexcept>

namespace morvik::test {

struct MediaItem final : zarvoapi::IMediaItem {
    korvi::MediaItemType::Enum getMediaItemType() const override { return type; }
    zarvoapi::MediaItemFormat::Enum getMediaItemFormat() const override { return format; }
    // A text in failure turns this one getter into a throw, with that text as the message. The
    // other getters still answer, so a test can let an item be accepted and fail only when its
    // file is wanted.
    std::string getFilename() const override { return failure.empty() ? filename : throw std::runtime_error(failure); }
    uint32_t getDurationMs() const override { return durationMs; }
    std::string getId() const override { return id; }
    uint32_t getTrimmedOffsetMs() const override { return trimmedOffsetMs; }

    // An item that is left as it is counts as a landscape photo of no duration, with an empty id
    // and filename.
    korvi::MediaItemType::Enum type = korvi::MediaItemType::PHOTO;
    zarvoapi::MediaItemFormat::Enum format = zarvoapi::MediaItemFormat::LANDSCAPE;
    std::string id;
    std::string filename;
    std::string failure;  // what it throws when it is asked for its file
    uint32_t durationMs = 0;
    uint32_t trimmedOffsetMs = 0;
};

// The id is "id:" and the file's name.
std::shared_ptr<MediaItem> Photo(const std::string& filename = "photo.jpg");
std::shared_ptr<MediaItem> Video(uint32_t durationMs, const std::string& filename = "video.mp4");
// Photos and videos of both formats; the videos last up to 20 seconds.
zarvoapi::MediaList RandomMedia(size_t count, std::mt19937& random);

struct MusicItem final : zarvoapi::IMusicItem {
    // The music starts at 0, so its end equals its duration. A test that moves startMs must move
    // endMs as well to keep the length: 5000 to 65000 is still a minute.
    explicit MusicItem(uint32_t durationMs) : endMs(durationMs) {}

    std::string getFilename() const override { return filename; }
    uint32_t getStartTimeMs() const override { return startMs; }
    uint32_t getEndTimeMs() const override { return endMs; }
    std::vector<Beat> getBeats() const override { return beats; }
    // The same for every object of this type. If several are in KnownItems::music, a lookup by
    // this id gives the first of them.
    std::string getId() const override { return "own music"; }
    std::string getTitle() const override { return "Own music"; }
    std::vector<zarvoapi::MusicGenre::Enum> getGenres() const override { return {}; }

    std::string filename = "own.mp3";
    uint32_t startMs = 0;
    uint32_t endMs = 0;
    std::vector<Beat> beats;
};

// Finds the items that it has been given by their ids.
struct KnownItems final : zarvoapi::IMarshallingCallbacks {
    std::shared_ptr<zarvoapi::IMediaItem> loadMediaItem(const std::string& id) const override;
    std::shared_ptr<const zarvoapi::IMusicItem> loadMusicItem(const std::string& id) const override;

    // Both lists are filled by the test itself and searched anew at each lookup. An id that is not
    // in them gives null, not an exception.
    zarvoapi::MediaList media;
    zarvoapi::MusicList music;
};

struct Segment final : zarvo::ISegment {
    using Type = zarvo::SupportedMediaType;
    using Format = zarvo::SupportedMediaFormat;

    // In the initializers the name inside the parentheses is the parameter and the one before them
    // the member. With the defaults the segment takes either type and either format.
    explicit Segment(std::string name, Type::Enum type = Type::Either, Format::Enum format = Format::Either)
        : name(std::move(name)), type(type), format(format) {}

    std::string GetScriptName() const override { return name; }
    Type::Enum GetSupportedMediaType() const override { return type; }
    Format::Enum GetSupportedMediaFormat() const override { return format; }
    // Always a single slot, whatever the type and format.
    size_t GetContentSlotCount() override { return 1; }

    std::string name;
    Type::Enum type;
    Format::Enum format;
};

// A transition given as two lengths, the frames before the switch and those after it. Duration and
// switch frame both come from these: 12 and 18 frames make a transition of 30 that switches at
// frame 12.
struct Transition final : zarvo::ITransition {
    Transition(std::string name, int outFrames, int inFrames)
        : name(std::move(name)), outFrames(outFrames), inFrames(inFrames) {}

    std::string GetScriptName() const override { return name; }
    int GetDurationInFrames() override { return outFrames + inFrames; }
    // Counted from the transition's own start, so it is the length of the first part. With
    // outFrames of 0 the switch is at the very first frame.
    int GetSwitchFrameNumber() override { return outFrames; }

    std::string name;
    int outFrames;
    int inFrames;
};

}
