/*
 * Maps paths to the text that system calls receive, and makes parent folders where that mapping
 * has moved the path.
 */
#include "core/io/SystemPath.h"

#include "platform/DevicePath.h"

#include <filesystem>

namespace morvik {

std::string ToSystemPath(const String& path) {
    const std::string text = path.ToStdString();
    return text.find('\0') == std::string::npos ? platform::DevicePath(text) : std::string();
}

std::string ToSystemPathForCreating(const String& path) {
    std::string systemPath = ToSystemPath(path);
    // Also true for a refused path, but its parent is empty as well, so no folder is made.
    if (systemPath != path.ToStdString()) {
        std::error_code reportedByTheOpening;
        std::filesystem::create_directories(std::filesystem::path(systemPath).parent_path(), reportedByTheOpening);
    }
    return systemPath;
}

}
