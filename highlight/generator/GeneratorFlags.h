#pragma once

#include <string>

namespace morvik::zarvo {

struct GeneratorFlags {
    bool randomizeVideoStart = false;  // the only one that a generator's state keeps
    bool useFullVideo = false;
    bool insertVideoThumbnails = false;
    std::string thumbnailFolder;
};

}
