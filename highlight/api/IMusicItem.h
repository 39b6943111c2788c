#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace zarvoapi {

struct MusicGenre {
    enum Enum : int32_t { ELECTRONIC, ENERGY, FAMILY, RELAX, ROCK };
};

// A track for the background, of a theme's or of the application's.
class IMusicItem {
public:
    struct Beat {
        static constexpr int32_t kMain = 0;  // the strong ones, where cuts belong
        static constexpr int32_t kMinor = 1;

        int32_t type = kMain;
        uint32_t timeMs = 0;  // from the start of the track

        bool operator==(const Beat&) const = default;
    };

    virtual ~IMusicItem() = default;

    virtual std::string getFilename() const = 0;
    // The part of the track to use.
    virtual uint32_t getStartTimeMs() const = 0;
    virtual uint32_t getEndTimeMs() const = 0;
    virtual std::vector<Beat> getBeats() const = 0;
    virtual std::string getId() const = 0;
    virtual std::string getTitle() const = 0;
    virtual std::vector<MusicGenre::Enum> getGenres() const = 0;
};

using MusicList = std::vector<std::shared_ptr<const IMusicItem>>;

}
