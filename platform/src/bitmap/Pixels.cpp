#include "platform/Pixels.h"

#include <sys/mman.h>

#include <cstdlib>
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

// Zeros; null when memory is out. Large pictures come and go by the hundred, and in the heaps of many threads they
// would leave holes that are never filled again. So they are mapped, and their memory goes back to the system.
std::shared_ptr<uint8_t> Allocate(size_t count) {
    constexpr size_t kLarge = 1 << 20;
    if (count < kLarge) {
        return {static_cast<uint8_t*>(std::calloc(count, 1)), std::free};
    }
    void* mapping = mmap(nullptr, count, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (mapping == MAP_FAILED) {
        return nullptr;
    }
    madvise(mapping, count, MADV_HUGEPAGE);  // for fewer faults; not every system has them
    return {static_cast<uint8_t*>(mapping), [count](uint8_t* bytes) { munmap(bytes, count); }};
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
    pixels->m_bytes = Allocate(pixels->ByteCount());
    return pixels->m_bytes ? std::move(pixels) : nullptr;
}

}
