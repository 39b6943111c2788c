#pragma once

#include <string>

namespace morvik::zarvo {

// What an application chooses about the way its videos get into a script.
struct GeneratorFlags {
    bool randomizeVideoStart = false;  // the only one that a generator's state keeps
    bool useFullVideo = false;
    bool insertVideoThumbnails = false;
    std::string thumbnailFolder;
};

}
