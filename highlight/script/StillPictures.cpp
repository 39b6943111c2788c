#include "highlight/script/StillPictures.h"

#include "core/io/FileMapStream.h"
#include "core/io/FileStream.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "highlight/script/InsertThumbnailHelpers.h"
#include "media/MediaFrameCapture.h"

#include <string_view>

namespace morvik::zarvo {

namespace {

// What follows the end of a JPEG file's picture. Viewers pass over it.
std::string OwnerOf(const std::string& path) {
    constexpr std::string_view endOfPicture = "\xff\xd9";
    FileMapStream file;
    if (!file.Open(path)) {
        return "";
    }
    const std::string_view bytes(reinterpret_cast<const char*>(file.GetBuffer()), file.GetLength());
    const size_t end = bytes.rfind(endOfPicture);
    return end == std::string_view::npos ? "" : std::string(bytes.substr(end + endOfPicture.size()));
}

}

std::string FindStillPath(const std::string& folder, const std::string& videoFilename,
                          const std::set<std::string>& givenPaths) {
    for (unsigned number = 1;; ++number) {
        const std::string path = InsertThumbnailHelpers::generateThumbnailPath(folder, videoFilename, number);
        if (FileExists(path) ? OwnerOf(path) == videoFilename : !givenPaths.contains(path)) {
            return path;
        }
    }
}

bool MayShowStillOf(const std::string& path, const std::string& videoFilename) {
    const std::string owner = OwnerOf(path);
    return owner.empty() || owner == videoFilename;
}

bool SaveStill(const std::string& videoFilename, const std::string& path) {
    FileStream file;
    return CreateDirectoryRecursive(GetFilePath(path)) && tilano::SaveMediaFrame(videoFilename, 0, path) &&
           file.Open(path, FileMode::Append) && file.Write(videoFilename.data(), videoFilename.size()) > 0;
}

}
