#pragma once

#include <cstdint>
#include <string>

namespace morvik::zarvo {

// One of the ways to play a theme.
struct ThemeRootData {
    static constexpr int32_t kNoMarker = -1;

    std::string sceneFile;            // in the theme's folder
    int32_t markerIndex = kNoMarker;  // of the marker at which the moving layer starts

    bool operator==(const ThemeRootData&) const = default;
};

}
