/*
 * Reads the current surface into memory with its top row first and its channels in RGBA order.
 * ReadBack sets the GL state for the time of the read, and the helpers exchange channels or rows
 * where GL has not done so.
 */
#include "window/ReadBack.h"

#include "window/Extensions.h"
#include "window/ScopedGlState.h"

#include <GLES2/gl2ext.h>
#include <libyuv.h>

#include <algorithm>

namespace morvik::platform {
namespace {

bool PrefersBgra() {
    GLint format = 0;
    GLint type = 0;
    glGetIntegerv(GL_IMPLEMENTATION_COLOR_READ_FORMAT, &format);
    glGetIntegerv(GL_IMPLEMENTATION_COLOR_READ_TYPE, &type);
    return format == GL_BGRA_EXT && type == GL_UNSIGNED_BYTE;
}

// Mesa exchanges red and blue several times as slowly as libyuv does.
void ReadPixels(Pixels& pixels) {
    const bool readsBgra = PrefersBgra();
    const int width = pixels.Width();
    const int height = pixels.Height();
    glReadPixels(0, 0, width, height, readsBgra ? GL_BGRA_EXT : GL_RGBA, GL_UNSIGNED_BYTE, pixels.Data());
    if (readsBgra) {
        // libyuv names formats from the high byte of a little-endian word: its ARGB lies in memory
        // as B, G, R, A and its ABGR as R, G, B, A.
        libyuv::ARGBToABGR(pixels.Data(), pixels.Stride(), pixels.Data(), pixels.Stride(), width, height);
    }
}

void ReverseRows(Pixels& pixels) {
    // Of 5 rows, 0 changes places with 4 and 1 with 3, while 2 stays.
    for (int top = 0, bottom = pixels.Height() - 1; top < bottom; ++top, --bottom) {
        std::swap_ranges(pixels.At(0, top), pixels.At(0, top + 1), pixels.At(0, bottom));
    }
}

}

void ReadBack(Pixels& pixels) {
    // Bound before ReadPixels asks for the preferred format, as that depends on the bound
    // framebuffer.
    const auto framebuffer = ScopedGlState::DefaultFramebuffer();
    const auto alignment = ScopedGlState::PixelStore(GL_PACK_ALIGNMENT, pixels.BytesPerPixel());

    // GL reads the bottom row first. Mesa can turn the rows in the copy that it makes anyway.
    if (ListsExtension(reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS)), "GL_ANGLE_pack_reverse_row_order")) {
        const auto rowOrder = ScopedGlState::PixelStore(GL_PACK_REVERSE_ROW_ORDER_ANGLE, GL_TRUE);
        ReadPixels(pixels);
    } else {
        ReadPixels(pixels);
        ReverseRows(pixels);
    }
}

}
