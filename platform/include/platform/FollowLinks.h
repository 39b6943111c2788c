#pragma once

#include <filesystem>

namespace morvik::platform {

// The file that a path leads to, so that replacing it keeps the links. The path itself when there is no such file yet.
inline std::filesystem::path FollowLinks(const std::filesystem::path& path) {
    std::error_code missing;
    const auto target = std::filesystem::canonical(path, missing);
    return missing ? path : target;
}

}
