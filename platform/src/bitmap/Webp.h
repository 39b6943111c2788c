#pragma once

#include "platform/Pixels.h"

#include <span>

namespace morvik::platform {

struct DecodedWebp {
    std::unique_ptr<Pixels> pixels;  // null for bytes that are no whole WebP file
    bool hasAlpha = false;
};

// The picture of a WebP file, or the first of its animation. One of more than `maxPixels` is scaled to a half, a third
// and so on while it is decoded.
DecodedWebp DecodeWebp(std::span<const std::byte> file, int maxPixels);

}
