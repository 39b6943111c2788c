#pragma once

#include <cstdint>

namespace morvik::tilano {

// How a texture's pixels are stored. Content files hold these numbers; 18 to 22 are not assigned.
enum class TextureFormat : int32_t {
    NotSet = -1,
    RGB565 = 0,
    RGBA5551 = 1,
    RGBA4444 = 2,
    ARGB4444 = 3,  // has no GL upload
    RGB888 = 4,
    RGBX8888 = 5,  // the fourth byte carries no channel
    RGBA8888 = 6,
    RGBA8888Alternate = 7,  // uploaded like RGBA8888, but never scanned for transparency
    ATC_RGB = 8,
    ATC_RGBA = 9,
    Depth16 = 10,
    Depth24Stencil8 = 11,
    ETC1AlphaHalf = 12,  // names the second image of an ETC1WithAlpha level while it is uploaded
    ETC1 = 13,
    ETC1WithAlpha = 14,  // each level holds two ETC1 images: colour, then alpha
    Alpha8 = 15,
    Luminance = 16,  // counts two bytes a pixel, of which GL is given one
    LuminanceFloat = 17,
    Depth16NonLinear = 23,
    Depth24 = 24,
    Depth32 = 25,
    BGR888 = 26,
    BGRA8888 = 27,
    PVRTC_RGB2 = 28,
    PVRTC_RGB4 = 29,
    PVRTC_RGBA2 = 30,
    PVRTC_RGBA4 = 31,
};

// What is sampled outside a texture. It also chooses the filter of a texture without mip levels:
// only Clamp is filtered linearly.
enum class TextureWrapMode : int32_t {
    Repeat = 0,
    Clamp = 1,
    MirroredRepeat = 2,
    ClampNearest = 3,
};

// Where one level lies in a texture's pixel buffer. Stored in files as it lies in memory.
struct MipLevel {
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t offset = 0;  // in bytes
    uint32_t size = 0;    // in bytes

    bool operator==(const MipLevel&) const = default;
};
static_assert(sizeof(MipLevel) == 16);

// The layout of a promoted texture's surface.
struct SurfaceInfo {
    int width = 0;
    int height = 0;
    int stride = 0;  // in bytes
    TextureFormat format = TextureFormat::NotSet;
};

}
