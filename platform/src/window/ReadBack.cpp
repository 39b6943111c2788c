#include "window/ReadBack.h"

#include "window/Extensions.h"
#include "window/ScopedGlState.h"

#include <GLES2/gl2ext.h>

#include <algorithm>

namespace morvik::platform {
namespace {

void ReadPixels(Pixels& pixels) {
    glReadPixels(0, 0, pixels.Width(), pixels.Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.Data());
}

void ReverseRows(Pixels& pixels) {
    for (int top = 0, bottom = pixels.Height() - 1; top < bottom; ++top, --bottom) {
        std::swap_ranges(pixels.At(0, top), pixels.At(0, top + 1), pixels.At(0, bottom));
    }
}

}

void ReadBack(Pixels& pixels) {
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
