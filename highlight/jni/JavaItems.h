#pragma once

// The application's photos, videos and music as the engine sees them. Nothing is remembered: each question goes to
// Java.

#include "highlight/jni/JavaAdapter.h"

namespace morvik {

class MediaItemJavaWrapper final : public zarvoapi::IMediaItem, public JavaAdapter<jni::zarvo::IMediaItem> {
public:
    explicit MediaItemJavaWrapper(const JavaObject& item);

    korvi::MediaItemType::Enum getMediaItemType() const override;
    zarvoapi::MediaItemFormat::Enum getMediaItemFormat() const override;
    std::string getFilename() const override;
    uint32_t getDurationMs() const override;
    std::string getId() const override;
    uint32_t getTrimmedOffsetMs() const override;
};

class MusicItemJavaWrapper final : public zarvoapi::IMusicItem, public JavaAdapter<jni::zarvo::IMusicItem> {
public:
    using JavaAdapter::JavaAdapter;

    std::string getFilename() const override;
    uint32_t getStartTimeMs() const override;
    uint32_t getEndTimeMs() const override;
    // Without the nulls of the Java array.
    std::vector<Beat> getBeats() const override;
    std::string getId() const override;
    std::string getTitle() const override;
    std::vector<zarvoapi::MusicGenre::Enum> getGenres() const override;
};

}

namespace morvik::jni {

// Empty for Java's null. A wrapper of the engine's own gives the item behind it, so that it may be closed afterwards.
std::shared_ptr<zarvoapi::IMediaItem> CreateMediaItemWrapper(const Object<zarvo::IMediaItem>& item);
std::shared_ptr<const zarvoapi::IMusicItem> CreateMusicItemWrapper(const Object<zarvo::IMusicItem>& item);

}
