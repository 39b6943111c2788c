// Reading the render target's pixels back.

#include "gl2/graphics/GraphicsDeviceGL2.h"

#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/textures/TextureGL2.h"

#include <algorithm>
#include <climits>
#include <cstring>

namespace morvik::tilano {
namespace {

// Bytes of one pixel as glReadPixels delivers it for GL_RGBA with GL_UNSIGNED_BYTE.
constexpr size_t kRGBABytes = 4;
constexpr size_t kRGBBytes = 3;
constexpr size_t kRowAlignment = 4;  // of a texture's pixels

// NotSet for a target of another depth than 16 or 24 bits.
TextureFormat GetReadBackFormat() {
    // The sum is what counts: 5 + 6 + 5 gives 16, 8 + 8 + 8 gives 24. A 16-bit target is still
    // reported as RGBA8888, because its pixels are read as four bytes each and are not packed
    // again.
    switch (gl::GetInteger(GL_RED_BITS) + gl::GetInteger(GL_GREEN_BITS) + gl::GetInteger(GL_BLUE_BITS)) {
        case 16:
            return TextureFormat::RGBA8888;
        case 24:
            return gl::GetInteger(GL_ALPHA_BITS) == 0 ? TextureFormat::RGB888 : TextureFormat::RGBA8888;
        default:
            return TextureFormat::NotSet;
    }
}

// Swaps each row of the upper half with its mirror in the lower half, so no second buffer is
// needed. With an odd height the middle row stays: height 5 swaps 0 with 4 and 1 with 3.
void FlipRows(uint8_t* rows, size_t stride, size_t height) {
    for (size_t row = 0; row < height / 2; ++row) {
        std::swap_ranges(rows + row * stride, rows + (row + 1) * stride, rows + (height - 1 - row) * stride);
    }
}

// In place. Returns the new size.
size_t DropAlpha(uint8_t* pixels, size_t width, size_t height) {
    // Five pixels take 15 bytes, 15 % 4 is 3, and one byte of padding is added. Four pixels take
    // 12, and the outer remainder turns the 4 into 0.
    const size_t padding = (kRowAlignment - width * kRGBBytes % kRowAlignment) % kRowAlignment;
    const uint8_t* from = pixels;
    uint8_t* to = pixels;
    for (size_t row = 0; row < height; ++row) {
        for (size_t column = 0; column < width; ++column, from += kRGBABytes, to += kRGBBytes) {
            // The ranges can overlap (the second pixel moves from byte 4 to byte 3), which memcpy
            // does not allow. A padded row is at most as long as its RGBA row, so writing never
            // overtakes reading.
            std::memmove(to, from, kRGBBytes);
        }
        to = std::fill_n(to, padding, 0);
    }
    return to - pixels;
}

}

bool GraphicsDeviceGL2::ReadPixels(const RectangleI& rectangle, unsigned char* pixels) {
    // Draws still waiting in the batch would otherwise be absent from the pixels. The buffer must
    // hold four bytes for each pixel of the rectangle.
    FlushBatchedDraws();
    return gl::Succeeds([&] {
        glReadPixels(rectangle.left, rectangle.top, rectangle.Width(), rectangle.Height(), GL_RGBA, GL_UNSIGNED_BYTE,
                     pixels);
    });
}

bool GraphicsDeviceGL2::ReadPixels(const RectangleI& rectangle, Texture** texture, ReadPixelsMode mode) {
    return ReadPixels(rectangle, texture, {0, 0, GetSize().width, GetSize().height}, mode);
}

bool GraphicsDeviceGL2::ReadPixels(const RectangleI& rectangle, Texture** texture, const RectangleI& area,
                                   ReadPixelsMode mode) {
    const int width = rectangle.Width();
    const int height = rectangle.Height();
    const TextureFormat format = GetReadBackFormat();
    if (format == TextureFormat::NotSet || width <= 0 || height <= 0) {
        return false;
    }
    const size_t stride = kRGBABytes * width;
    Binary pixels;
    if (stride * height > INT_MAX || !pixels.Allocate(stride * height)) {
        return false;
    }
    pixels.Zero();  // GL leaves alone what lies outside the target

    // Only RGBA is sure to be readable.
    const bool topDown = mode == ReadPixelsMode::TopDown;
    // GL counts rows from the bottom. In an area with bottom 480, a top-down rectangle from 10 to
    // 110 starts at GL row 370. The rows then arrive bottom first, hence the flip below.
    const int firstRow = topDown ? area.bottom - rectangle.bottom : rectangle.top;
    if (!ReadPixels({rectangle.left, firstRow, rectangle.right, firstRow + height}, pixels.WritablePointer())) {
        return false;
    }
    if (topDown) {
        FlipRows(pixels.WritablePointer(), stride, height);
    }
    // The packed rows are in the buffer before it gets its smaller size, so Allocate must keep the
    // leading bytes. A 5 by 2 picture goes from 40 bytes to 32.
    if (format == TextureFormat::RGB888 && !pixels.Allocate(DropAlpha(pixels.WritablePointer(), width, height))) {
        return false;
    }

    // The pointer must be null or a texture to reuse. The earlier returns leave it as it was.
    if (!*texture) {
        *texture = new TextureGL2;
    }
    (*texture)->ReleaseTexture();
    (*texture)->SetPixels(width, height, format, pixels);
    return true;
}

}
