#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

#include "android/bitmap.h"

namespace morvik::platform {

// A picture in native memory: what a bitmap holds, and what travels through a window.
// The top row comes first and rows are not padded.
class MORVIK_PLATFORM_API Pixels {
public:
    // Transparent black. Null for a side below 1, an unknown format, 2 GB or more, or when memory is out.
    static std::unique_ptr<Pixels> Create(int width, int height,
                                          AndroidBitmapFormat format = ANDROID_BITMAP_FORMAT_RGBA_8888);

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    AndroidBitmapFormat Format() const { return m_format; }
    int BytesPerPixel() const { return m_stride / m_width; }
    int Stride() const { return m_stride; }
    size_t ByteCount() const { return static_cast<size_t>(m_stride) * m_height; }

    uint8_t* Data() { return m_bytes.get(); }
    const uint8_t* Data() const { return m_bytes.get(); }
    uint8_t* At(int x, int y) { return Data() + y * m_stride + x * BytesPerPixel(); }
    const uint8_t* At(int x, int y) const { return Data() + y * m_stride + x * BytesPerPixel(); }

private:
    Pixels() = default;

    int m_width = 0;
    int m_height = 0;
    int m_stride = 0;
    AndroidBitmapFormat m_format = ANDROID_BITMAP_FORMAT_NONE;
    std::shared_ptr<uint8_t> m_bytes;
};

}
