#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace morvik::platform {

// Where a clip's bytes lie: in a local file, or in a stretch of one. The path is never taken for a URL.
struct ClipSource {
    std::string path;
    int64_t offset = 0;
    std::optional<int64_t> length;  // without one, to the end of the file
};

}
