/*
 * Builds and takes apart the ids of generated stills, and makes and checks the paths of their
 * pictures. An id is split at its last separator, which is why StemFor replaces that character in
 * the video's name before it becomes part of a path.
 */
#include "highlight/script/InsertThumbnailHelpers.h"

#include <algorithm>
#include <string_view>

namespace morvik::zarvo {

namespace {

constexpr std::string_view kPrefix = "GeneratedThumbnail:";
constexpr std::string_view kExtension = ".jpg";

// All of the text when it has no such character.
std::string AfterLast(char character, const std::string& text) {
    const size_t last = text.rfind(character);
    return last == std::string::npos ? text : text.substr(last + 1);
}

std::string WithoutPrefix(const std::string& id) {
    // An id shorter than the prefix gives an empty text; without the minimum, substr would throw.
    return id.substr(std::min(kPrefix.size(), id.size()));
}

std::string StemFor(const std::string& videoFilename) {
    std::string stem = AfterLast('/', videoFilename);
    std::ranges::replace(stem, InsertThumbnailHelpers::kSeparator, '_');
    return stem;
}

}

bool InsertThumbnailHelpers::isGeneratedThumbnail(const std::string& id) {
    return id.starts_with(kPrefix);
}

std::string InsertThumbnailHelpers::generateThumbnailId(const std::string& videoId, const std::string& path) {
    return std::string(kPrefix) + videoId + kSeparator + path;
}

std::string InsertThumbnailHelpers::getOriginalId(const std::string& id) {
    const std::string pair = WithoutPrefix(id);
    // "GeneratedThumbnail:a|b|x.jpg" gives "a|b" here and "x.jpg" in getThumbnailFilename. Without
    // a separator both give the whole rest.
    return pair.substr(0, pair.rfind(kSeparator));
}

std::string InsertThumbnailHelpers::getThumbnailFilename(const std::string& id) {
    return AfterLast(kSeparator, WithoutPrefix(id));
}

std::string InsertThumbnailHelpers::generateThumbnailPath(const std::string& folder, const std::string& videoFilename,
                                                          unsigned number) {
    std::string path = folder + "/" + StemFor(videoFilename);
    if (number > 1) {
        path += "." + std::to_string(number);
    }
    return path += kExtension;
}

bool InsertThumbnailHelpers::isThumbnailPathOf(const std::string& path, const std::string& videoFilename) {
    // The slash put in front also catches a path that begins with "../", while "a..b" passes.
    const bool climbs = ("/" + path).find("/../") != std::string::npos;
    const std::string name = AfterLast('/', path);
    const std::string stem = StemFor(videoFilename);
    // An empty stem would match every name, hence the check.
    return !climbs && !stem.empty() && name.starts_with(stem) && name.ends_with(kExtension);
}

}
