#pragma once

#include "platform/Pixels.h"

namespace morvik::platform {

class RegularFile;

struct DecodedWebp {
    std::unique_ptr<Pixels> pixels;  // null for a file that is no whole WebP, or claims more pixels than the limit
    bool hasAlpha = false;
};

// The picture of a WebP file, or the first of its animation. One of more than `maxPixels` is scaled to a half, a third
// and so on while it is decoded.
DecodedWebp DecodeWebp(const RegularFile& file, int maxPixels, int limit);

}
