/*
 * Finds, checks and writes the JPEG stills of videos. SaveStill appends the video's file name to
 * the finished picture, and OwnerOf reads it back, which is how the other two functions decide
 * whose a picture is. Nothing is remembered between calls, the files hold it all.
 */
#include "highlight/script/StillPictures.h"

#include "core/io/FileStream.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "highlight/script/InsertThumbnailHelpers.h"
#include "media/MediaFrameCapture.h"

#include <algorithm>
#include <climits>
#include <string_view>

namespace morvik::zarvo {

namespace {

// What follows the end of a JPEG file's picture. Viewers pass over it.
std::string OwnerOf(const std::string& path) {
    constexpr std::string_view endOfPicture = "\xff\xd9";
    constexpr uint32_t longestTail = endOfPicture.size() + PATH_MAX;
    FileStream file;
    if (!file.Open(path, FileMode::Read)) {
        return "";
    }
    // Limited to the file's length, or the seek would go to before its start.
    std::string tail(std::min(file.GetLength(), longestTail), '\0');
    file.Seek(-std::ssize(tail), SeekOrigin::End);
    tail.resize(file.Read(tail.data(), tail.size()));
    // The last marker counts, as the same two bytes may occur earlier. A file that ends in the
    // marker and /v/b.mp4 gives /v/b.mp4.
    const size_t end = tail.rfind(endOfPicture);
    return end == std::string::npos ? "" : tail.substr(end + endOfPicture.size());
}

}

std::string FindStillPath(const std::string& folder, const std::string& videoFilename,
                          const std::set<std::string>& givenPaths) {
    for (unsigned number = 1;; ++number) {
        const std::string path = InsertThumbnailHelpers::generateThumbnailPath(folder, videoFilename, number);
        // A file that names no owner is passed over too, since an empty owner differs from the
        // video's name.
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
    // Each step needs the one before: the folder, the picture in it, then the name behind the
    // picture.
    return CreateDirectoryRecursive(GetFilePath(path)) && tilano::SaveMediaFrame(videoFilename, 0, path) &&
           file.Open(path, FileMode::Append) && file.Write(videoFilename.data(), videoFilename.size()) > 0;
}

}
