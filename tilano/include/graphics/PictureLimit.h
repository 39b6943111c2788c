#pragma once

#include <cstdint>

namespace morvik::tilano {

// Whether a picture is larger than any screen. A few bytes of a scene file can claim gigabytes, so whoever makes room
// for a picture of which there is only a size asks this first.
constexpr bool IsAbsurdSize(uint32_t width, uint32_t height) {
    constexpr uint64_t kMostPixels = 8192 * 4320;
    return uint64_t{width} * height > kMostPixels;
}

}
