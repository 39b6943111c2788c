/*
 * Maps a phone's paths to a folder of the user's. A path in one of the listed places gets the
 * device root put before it; another comes back unchanged. The root is worked out from the
 * environment at each call and nothing is created on disk.
 */
#include "platform/DevicePath.h"

#include "system/Environment.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <array>

namespace morvik::platform {
namespace {

// Files, and folders with all they hold. "/data" itself is not among them: "/data/photos" is somebody's real folder.
constexpr std::string_view devicePlaces[] = {
    "/data/data",         "/data/designer",  "/data/enable-reports.xml", "/data/perf_reports",
    "/data/PerfText.tln", "/data/stats.txt", "/data/stats_summary.txt",  "/system/app",
    "/system/fonts"};

// A bare prefix is not enough: "/data/database/a" starts with "/data/data", but goes on with a "b"
// instead of a slash.
bool LiesIn(std::string_view path, std::string_view place) {
    return path.starts_with(place) && (path.size() == place.size() || path[place.size()] == '/');
}

std::string HomeFolder() {
    if (const auto home = Environment("HOME"); !home.empty()) {
        return std::string(home);
    }
    // The entry's texts lie in the buffer, so the folder is copied into the result before both go.
    passwd entry;
    passwd* found = nullptr;
    std::array<char, 4096> texts;
    getpwuid_r(getuid(), &entry, texts.data(), texts.size(), &found);
    return found ? found->pw_dir : ".";
}

}

std::string DeviceRoot() {
    // A setting of "/" ends up empty, which leaves device paths as they are.
    if (auto root = Environment("MORVIK_DEVICE_ROOT"); !root.empty()) {
        while (root.ends_with('/')) {
            root.remove_suffix(1);
        }
        return std::string(root);
    }
    const auto dataHome = Environment("XDG_DATA_HOME");
    return (dataHome.empty() ? HomeFolder() + "/.local/share" : std::string(dataHome)) + "/morvik/device";
}

std::string DevicePath(std::string_view path) {
    const bool onDevice = std::ranges::any_of(devicePlaces, [&](auto place) { return LiesIn(path, place); });
    return onDevice ? DeviceRoot().append(path) : std::string(path);
}

}
