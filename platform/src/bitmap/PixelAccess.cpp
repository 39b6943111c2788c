/*
 * Reads and writes single pixels through one common form, Rgba. Load and Store take a pixel's word
 * apart and put it together by the Layout of its format, and Fill, Blend and Convert are built on
 * them, so they need no code for single formats. StoreInterleaved instead writes whole pictures
 * with libyuv. Load and Store do not check coordinates; their callers have to.
 */
#include "bitmap/PixelAccess.h"

#include <libyuv.h>

#include <algorithm>
#include <cstring>

namespace morvik::platform {
namespace {

constexpr unsigned full = 255;

// value * numerator / denominator, rounded
uint8_t Scaled(unsigned value, unsigned numerator, unsigned denominator) {
    // Half the denominator is added to round: 16 of 31 becomes (16 * 255 + 15) / 31 = 132 of 255.
    // The limit matters when a value exceeds its denominator, such as a colour above its alpha.
    // The denominator must not be 0.
    return static_cast<uint8_t>(std::min(full, (value * numerator + denominator / 2) / denominator));
}

// Where a channel lies in a pixel that is read as a little-endian word.
struct Channel {
    int shift = 0;
    int bits = 0;  // 0 when the format lacks it

    unsigned Largest() const { return (1u << bits) - 1; }

    uint8_t Unpack(uint32_t word, uint8_t whenLacking = 0) const {
        return bits ? Scaled(word >> shift & Largest(), full, Largest()) : whenLacking;
    }

    // A lacking channel has 0 bits, so its largest value is 0 and it adds nothing to the word.
    uint32_t Pack(uint8_t value) const { return uint32_t{Scaled(value, Largest(), full)} << shift; }
};

struct Layout {
    Channel red, green, blue, alpha;
};

Layout LayoutOf(AndroidBitmapFormat format) {
    switch (format) {
        case ANDROID_BITMAP_FORMAT_RGB_565:
            return {{11, 5}, {5, 6}, {0, 5}, {}};
        case ANDROID_BITMAP_FORMAT_RGBA_4444:
            return {{12, 4}, {8, 4}, {4, 4}, {0, 4}};
        case ANDROID_BITMAP_FORMAT_A_8:
            return {{}, {}, {}, {0, 8}};
        default:
            return {{0, 8}, {8, 8}, {16, 8}, {24, 8}};
    }
}

// Both are premultiplied, so the upper value is added as it is and the lower one is weighted by
// what the upper alpha leaves. With 128 at alpha 128 over 255, that is 128 + 127 = 255.
Rgba Over(Rgba above, Rgba below) {
    const auto mix = [&](uint8_t upper, uint8_t lower) {
        return static_cast<uint8_t>(std::min<unsigned>(full, upper + Scaled(lower, full - above.alpha, full)));
    };
    return {mix(above.red, below.red), mix(above.green, below.green), mix(above.blue, below.blue),
            mix(above.alpha, below.alpha)};
}

}

// Half-transparent red, 0x80FF0000, has alpha 128 and becomes {128, 0, 0, 128}.
Rgba FromColor(uint32_t color) {
    const auto alpha = static_cast<uint8_t>(color >> 24);
    const auto channel = [&](int shift) { return Scaled(color >> shift & full, alpha, full); };
    return {channel(16), channel(8), channel(0), alpha};
}

uint32_t ToColor(Rgba pixel) {
    // There is no colour to recover without alpha, and the division below would be by zero.
    if (pixel.alpha == 0) {
        return 0;
    }
    const auto channel = [&](uint8_t value) -> uint32_t { return Scaled(value, full, pixel.alpha); };
    return uint32_t{pixel.alpha} << 24 | channel(pixel.red) << 16 | channel(pixel.green) << 8 | channel(pixel.blue);
}

Rgba Load(const Pixels& pixels, int x, int y) {
    // Starts at zero because narrow formats fill only the low one or two bytes.
    uint32_t word = 0;
    std::memcpy(&word, pixels.At(x, y), pixels.BytesPerPixel());
    const auto [red, green, blue, alpha] = LayoutOf(pixels.Format());
    // A format without alpha reads as opaque, and one without colours as black.
    return {red.Unpack(word), green.Unpack(word), blue.Unpack(word), alpha.Unpack(word, full)};
}

void Store(Pixels& pixels, int x, int y, Rgba pixel) {
    const auto [red, green, blue, alpha] = LayoutOf(pixels.Format());
    const uint32_t word =
        red.Pack(pixel.red) | green.Pack(pixel.green) | blue.Pack(pixel.blue) | alpha.Pack(pixel.alpha);
    std::memcpy(pixels.At(x, y), &word, pixels.BytesPerPixel());
}

void Fill(Pixels& pixels, Rgba pixel) {
    for (int x = 0; x < pixels.Width(); ++x) {
        Store(pixels, x, 0, pixel);
    }
    // Only the first row is packed pixel by pixel; the others are copies of it.
    for (int y = 1; y < pixels.Height(); ++y) {
        std::memcpy(pixels.At(0, y), pixels.Data(), pixels.Stride());
    }
}

void Blend(Pixels& target, const Pixels& source, int left, int top) {
    // In 64 bits, as left plus width may not fit an int. A source 50 wide at left = 80 on a target
    // 100 wide fills columns 80 to 99 from its columns 0 to 19. At left = -10, it starts with its
    // column 10.
    const int64_t right = std::min<int64_t>(target.Width(), int64_t{left} + source.Width());
    const int64_t bottom = std::min<int64_t>(target.Height(), int64_t{top} + source.Height());
    for (int y = std::max(top, 0); y < bottom; ++y) {
        for (int x = std::max(left, 0); x < right; ++x) {
            Store(target, x, y, Over(Load(source, x - left, y - top), Load(target, x, y)));
        }
    }
}

std::unique_ptr<Pixels> Convert(const Pixels& source, AndroidBitmapFormat format) {
    auto converted = Pixels::Create(source.Width(), source.Height(), format);
    if (converted) {
        // New pixels are zeros, so blending over them leaves the source's values as they are. RGB
        // 565 reads them as opaque black, which adds nothing to the colours either.
        Blend(*converted, source, 0, 0);
    }
    return converted;
}

// libyuv names formats by their little-endian words, and only cares where the alpha is: its "ARGB" is our RGBA with red
// and blue exchanged, so the sources are named with the two exchanged as well.
void StoreInterleaved(Pixels& pixels, const uint8_t* samples, int channels) {
    const int width = pixels.Width();
    const int height = pixels.Height();
    const auto convert = channels == 1 ? libyuv::J400ToARGB : channels == 3 ? libyuv::RAWToARGB : libyuv::BGRAToARGB;
    convert(samples, width * channels, pixels.Data(), pixels.Stride(), width, height);
    // Grey and three-channel samples come out opaque, so there is nothing to premultiply.
    if (channels != 4) {
        return;
    }
    // Not ARGBAttenuate, which also darkens opaque pixels by a level.
    for (uint8_t* pixel = pixels.Data(); pixel != pixels.Data() + pixels.ByteCount(); pixel += sizeof(Rgba)) {
        const uint8_t alpha = pixel[3];
        // Alpha, at index 3, stays as it is, and opaque pixels are skipped because scaling would
        // not change them.
        for (int channel = 0; alpha != full && channel < 3; ++channel) {
            pixel[channel] = Scaled(pixel[channel], alpha, full);
        }
    }
}

}
