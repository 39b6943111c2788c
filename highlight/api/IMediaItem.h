#pragma once

#include "media/MediaItemType.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The public interface of the highlight engine. Texts are UTF-8, times are milliseconds, and an empty pointer means
// "none". The numbers of the enumerations cross to Java.
namespace zarvoapi {

struct MediaItemFormat {
    enum Enum : int32_t { PORTRAIT, LANDSCAPE };
};

// A photo or a video of the application's. The engine asks it on any of its threads. What it throws fails the render,
// the playback or the export that asked.
class IMediaItem {
public:
    virtual ~IMediaItem() = default;

    virtual korvi::MediaItemType::Enum getMediaItemType() const = 0;
    virtual MediaItemFormat::Enum getMediaItemFormat() const = 0;
    virtual std::string getFilename() const = 0;
    virtual uint32_t getDurationMs() const = 0;
    // What scripts store; IMarshallingCallbacks turn it into the item again.
    virtual std::string getId() const = 0;
    // How much the application has cut off the start of the video since the script was made.
    virtual uint32_t getTrimmedOffsetMs() const = 0;
};

using MediaList = std::vector<std::shared_ptr<IMediaItem>>;

}

namespace morvik::zarvo {

using tilano::getMediaItemType;

}
