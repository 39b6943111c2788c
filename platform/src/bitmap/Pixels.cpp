#include "platform/Pixels.h"

#include <limits>

namespace morvik::platform {
namespace {

int BytesPerPixelOf(AndroidBitmapFormat format) {
    switch (format) {
        case ANDROID_BITMAP_FORMAT_RGBA_8888:
            return 4;
        case ANDROID_BITMAP_FORMAT_RGB_565:
        case ANDROID_BITMAP_FORMAT_RGBA_4444:
            return 2;
        case ANDROID_BITMAP_FORMAT_A_8:
            return 1;
        default:
            return 0;
    }
}

}

std::unique_ptr<Pixels> Pixels::Create(int width, int height, AndroidBitmapFormat format) {
    const int64_t stride = int64_t{width} * BytesPerPixelOf(format);
    if (stride < 1 || height < 1 || stride > std::numeric_limits<int>::max() / height) {
        return nullptr;
    }
    std::unique_ptr<Pixels> pixels(new Pixels);
    pixels->m_width = width;
    pixels->m_height = height;
    pixels->m_stride = static_cast<int>(stride);
    pixels->m_format = format;
    pixels->m_bytes.reset(static_cast<uint8_t*>(std::calloc(height, stride)));
    return pixels->m_bytes ? std::move(pixels) : nullptr;
}

}
