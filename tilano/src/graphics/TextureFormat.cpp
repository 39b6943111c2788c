// What Texture knows about each format.

#include "graphics/Texture.h"

namespace morvik::tilano {
namespace {

// Each value is a separate bit, so one format can carry several: ETC1WithAlpha combines
// kCompressed and kAlpha.
enum Trait : unsigned { kAlpha = 1, kCompressed = 2, kDepth = 4 };

// The defaults are the answer for a format that has no row: both sizes -1 and no traits.
struct FormatInfo {
    TextureFormat format = TextureFormat::NotSet;
    int bitsPerPixel = -1;
    int bytesPerPixel = -1;
    unsigned traits = 0;
};

// InfoOf compares formats, so the order of rows is free, but a format added to the enum reports -1
// until it has a row here. Neither size column can be computed from the other: PVRTC_RGB2 has 2
// bits and 1 byte, ATC_RGB has 24 bits and -1.
constexpr FormatInfo kFormats[] = {
    {TextureFormat::RGB565, 16, 2},
    {TextureFormat::RGBA5551, 16, 2, kAlpha},
    {TextureFormat::RGBA4444, 16, 2, kAlpha},
    {TextureFormat::ARGB4444, 16, 2, kAlpha},
    {TextureFormat::RGB888, 24, 3},
    {TextureFormat::RGBX8888, 32, 4},
    {TextureFormat::RGBA8888, 32, 4, kAlpha},
    {TextureFormat::RGBA8888Alternate, 32, 4, kAlpha},
    {TextureFormat::ATC_RGB, 24, -1, kCompressed},
    {TextureFormat::ATC_RGBA, 32, -1, kCompressed | kAlpha},
    {TextureFormat::Depth16, 16, 2, kDepth},
    {TextureFormat::Depth24Stencil8, 32, 4, kDepth},
    {TextureFormat::ETC1AlphaHalf, 4, -1, kAlpha},
    {TextureFormat::ETC1, 4, -1, kCompressed},
    {TextureFormat::ETC1WithAlpha, 8, 1, kCompressed | kAlpha},
    {TextureFormat::Alpha8, 8, 1, kAlpha},
    {TextureFormat::Luminance, 16, 2},
    {TextureFormat::LuminanceFloat, 32, 4},
    {TextureFormat::Depth16NonLinear, 16, 2, kDepth},
    {TextureFormat::Depth24, 24, 3, kDepth},
    {TextureFormat::Depth32, 32, 4, kDepth},
    {TextureFormat::BGR888, 24, 3},
    {TextureFormat::BGRA8888, 32, 4, kAlpha},
    {TextureFormat::PVRTC_RGB2, 2, 1, kCompressed},
    {TextureFormat::PVRTC_RGB4, 4, 1, kCompressed},
    {TextureFormat::PVRTC_RGBA2, 2, 1, kCompressed | kAlpha},
    {TextureFormat::PVRTC_RGBA4, 4, 1, kCompressed | kAlpha},
};

// Searches the rows from the top and returns a copy of the first match.
FormatInfo InfoOf(TextureFormat format) {
    for (const FormatInfo& info : kFormats) {
        if (info.format == format) {
            return info;
        }
    }
    return {};
}

}

int Texture::GetBitsPerPixel(TextureFormat format) {
    return InfoOf(format).bitsPerPixel;
}

// Can be -1 even for a listed format such as ETC1, so check it before multiplying by a width.
int Texture::GetBytesPerPixel(TextureFormat format) {
    return InfoOf(format).bytesPerPixel;
}

// Looks at the format alone, so an RGBA8888 picture counts as transparent here even when its
// pixels are opaque.
bool Texture::IsTransparent(TextureFormat format) {
    return InfoOf(format).traits & kAlpha;
}

bool Texture::IsCompressed(TextureFormat format) {
    return InfoOf(format).traits & kCompressed;
}

bool Texture::IsDepthFormat(TextureFormat format) {
    return InfoOf(format).traits & kDepth;
}

}
