#pragma once

#include "codecs/Libav.h"

namespace morvik::platform {

// What a file asks to be done with its stored pictures before they are shown, in this order.
struct Geometry {
    static Geometry Of(const AVStream& stream);

    // Of a picture whose pixels are square.
    int StretchedWidth(int storedWidth) const;

    double pixelAspect = 1;  // a pixel's width over its height
    bool flipsRows = false;  // top for bottom; with the rotation, that makes every kind of mirror image
    int rotation = 0;        // clockwise: 0, 90, 180 or 270 degrees
};

}
