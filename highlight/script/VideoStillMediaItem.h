#pragma once

#include "highlight/api/IMediaItem.h"
#include "highlight/script/InsertThumbnailHelpers.h"

namespace morvik::zarvo {

// The first frame of a video, shown like a photo. Its id says of which video, and where the picture lies.
class VideoStillMediaItem final : public zarvoapi::IMediaItem {
public:
    // By this the generator tells a still from a photo.
    static constexpr uint32_t kDurationMs = 1000;

    VideoStillMediaItem(std::string id, zarvoapi::MediaItemFormat::Enum format)
        : m_id(std::move(id)), m_format(format) {}

    korvi::MediaItemType::Enum getMediaItemType() const override { return korvi::MediaItemType::PHOTO; }
    zarvoapi::MediaItemFormat::Enum getMediaItemFormat() const override { return m_format; }
    std::string getFilename() const override { return InsertThumbnailHelpers::getThumbnailFilename(m_id); }
    uint32_t getDurationMs() const override { return kDurationMs; }
    std::string getId() const override { return m_id; }
    uint32_t getTrimmedOffsetMs() const override { return 0; }

private:
    const std::string m_id;
    const zarvoapi::MediaItemFormat::Enum m_format;
};

}
