#pragma once

#include "core/math/Rectangle.h"
#include "core/memory/Binary.h"

namespace morvik::tilano {

class ListGlyphLayout;

struct ShadowParameters {
    RealFloat softness = 0;  // the blur's radius in pixels; unless it is positive there is no soft shadow
    RealFloat opacity = 0;   // of the shadow's densest point, from 0 to 255
};

// The blurred outline of a text's glyphs, without its images.
struct SoftShadow {
    // Empty without softness, and after a trace when it would be too large. Layout thread.
    static SoftShadow BuildShadowBuffer(const ListGlyphLayout& layout, int horzAlignment,
                                        const ShadowParameters& parameters);

    Binary pixels;  // one byte each, the top row first
    int width = 0;  // a multiple of 4
    int height = 0;
    RectangleF area;  // where it lies in the layout
};

}
