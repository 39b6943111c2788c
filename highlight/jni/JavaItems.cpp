#include "highlight/jni/JavaItems.h"

#include "core/diagnostics/Trace.h"

namespace morvik {

// ---- Photos and videos

MediaItemJavaWrapper::MediaItemJavaWrapper(const JavaObject& item) : JavaAdapter(item) {
    Debug::Trace(TraceLevel::Debug, "MediaItemJavaWrapper.MediaItemJavaWrapper() this=%p\n", this);
}

korvi::MediaItemType::Enum MediaItemJavaWrapper::getMediaItemType() const {
    return CallJava<korvi::MediaItemType::Enum>("getMediaItemType");
}

zarvoapi::MediaItemFormat::Enum MediaItemJavaWrapper::getMediaItemFormat() const {
    return CallJava<zarvoapi::MediaItemFormat::Enum>("getMediaItemFormat");
}

std::string MediaItemJavaWrapper::getFilename() const {
    return CallJava<std::string>("getFilename");
}

uint32_t MediaItemJavaWrapper::getDurationMs() const {
    return CallJava<uint32_t>("getDurationMs");
}

std::string MediaItemJavaWrapper::getId() const {
    return CallJava<std::string>("getId");
}

uint32_t MediaItemJavaWrapper::getTrimmedOffsetMs() const {
    return CallJava<uint32_t>("getTrimmedOffsetMs");
}

std::shared_ptr<zarvoapi::IMediaItem> jni::CreateMediaItemWrapper(const Object<zarvo::IMediaItem>& item) {
    if (JNIMediaItem::s_javaWrapperClass.IsInstance(item)) {
        return FromJni<JNIMediaItem::Native>(item.Get());
    }
    Debug::Trace(TraceLevel::Debug, "CreateMediaItemWrapper: Creating MediaItemJavaWrapper\n");
    return Adapt<MediaItemJavaWrapper>(item.Get());
}

// ---- Music

std::string MusicItemJavaWrapper::getFilename() const {
    return CallJava<std::string>("getFilename");
}

uint32_t MusicItemJavaWrapper::getStartTimeMs() const {
    return CallJava<uint32_t>("getStartTimeMs");
}

uint32_t MusicItemJavaWrapper::getEndTimeMs() const {
    return CallJava<uint32_t>("getEndTimeMs");
}

std::vector<zarvoapi::IMusicItem::Beat> MusicItemJavaWrapper::getBeats() const {
    std::vector<Beat> beats;
    for (const std::optional<Beat>& beat : CallJava<List<std::optional<Beat>>>("getBeats")) {
        if (beat) {
            beats.push_back(*beat);
        }
    }
    return beats;
}

std::string MusicItemJavaWrapper::getId() const {
    return CallJava<std::string>("getId");
}

std::string MusicItemJavaWrapper::getTitle() const {
    return CallJava<std::string>("getTitle");
}

std::vector<zarvoapi::MusicGenre::Enum> MusicItemJavaWrapper::getGenres() const {
    return CallJava<std::vector<zarvoapi::MusicGenre::Enum>>("getGenres");
}

std::shared_ptr<const zarvoapi::IMusicItem> jni::CreateMusicItemWrapper(const Object<zarvo::IMusicItem>& item) {
    if (JNIMusicItem::s_javaWrapperClass.IsInstance(item)) {
        return FromJni<JNIMusicItem::Native>(item.Get());
    }
    return Adapt<MusicItemJavaWrapper>(item.Get());
}

}
