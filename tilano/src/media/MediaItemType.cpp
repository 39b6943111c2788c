/*
 * Tells photos from videos by the ending of the path alone, whatever its case: "a.PNG" is a photo,
 * "a.mov" a video, and "a.gif" or an empty path is unknown.
 */
#include "media/MediaItemType.h"

#include <algorithm>

namespace morvik::tilano {

using korvi::MediaItemType;

MediaItemType::Enum getMediaItemType(const String& path) {
    const auto endsWithAny = [&](std::initializer_list<String> endings) {
        return std::ranges::any_of(endings, [&](const String& ending) { return path.EndsWithCaseless(ending); });
    };
    if (endsWithAny({u".jpg", u".jpeg", u".png"})) {
        return MediaItemType::PHOTO;
    }
    return endsWithAny({u".mp4", u".m4v", u".mpeg", u".mov", u".mpg"}) ? MediaItemType::VIDEO : MediaItemType::UNKNOWN;
}

MediaItemType::Enum getMediaItemType(const StringUTF8& path) {
    return getMediaItemType(String(path));
}

}
