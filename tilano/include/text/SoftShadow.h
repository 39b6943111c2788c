#pragma once

#include "core/math/Rectangle.h"
#include "core/memory/Binary.h"

namespace morvik::tilano {

class ListGlyphLayout;

// The blurred outline of a text's glyphs, without its images. Its densest point is as dense as the text: the shadow's
// own opacity, which may change without a layout, is left to the drawing.
struct SoftShadow {
    // `softness` is the blur's radius in pixels. Empty unless that is positive, and after a trace when the shadow would
    // be too large. Layout thread.
    static SoftShadow BuildShadowBuffer(const ListGlyphLayout& layout, int horzAlignment, RealFloat softness);

    Binary pixels;  // one byte each, the top row first
    int width = 0;  // a multiple of 4
    int height = 0;
    RectangleF area;  // where it lies in the layout
};

}
