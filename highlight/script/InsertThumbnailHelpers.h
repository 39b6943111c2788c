#pragma once

#include <string>

namespace morvik::zarvo {

// The ids of the stills that announce videos: "GeneratedThumbnail:", the video's id, "|" and the picture's path.
// The video's id may have a "|" of its own; the path may not.
struct InsertThumbnailHelpers {
    static constexpr char kSeparator = '|';

    static bool isGeneratedThumbnail(const std::string& id);
    static std::string generateThumbnailId(const std::string& videoId, const std::string& path);
    // Both take the id of a still.
    static std::string getOriginalId(const std::string& id);
    static std::string getThumbnailFilename(const std::string& id);

    // "folder/clip.mp4.jpg", or "folder/clip.mp4.2.jpg" for the second video of that name.
    static std::string generateThumbnailPath(const std::string& folder, const std::string& videoFilename,
                                             unsigned number = 1);
    // Whether the path looks like one of those, and has no "..". No other path from a stored text is written to.
    static bool isThumbnailPathOf(const std::string& path, const std::string& videoFilename);
};

}
