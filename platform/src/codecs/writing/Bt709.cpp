/*
 * Turns rows of RGBA pixels into the three planes of a video frame with 16-bit integer arithmetic
 * on sixteen pixels at once. Brightness is weighed from each pixel, while the two colour planes
 * are weighed from one averaged row per pair of rows. All three go through the same row routine
 * and differ only in their weights.
 */
#include "codecs/writing/Bt709.h"

#include <libyuv/scale_argb.h>

#include <bit>
#include <cstring>
#include <vector>

// Every pixel of every film passes here, sixteen at a time.
namespace morvik::platform {
namespace {

constexpr int kBytesPerPixel = 4;

// In 256ths. The arithmetic wraps round at 16 bits, which does no harm: every true sum fits them.
struct Weights {
    // A negative weight is stored modulo 65536, so -26 becomes 65510, and the sum wraps back to
    // its true value.
    constexpr Weights(int r, int g, int b, int base)
        : red(static_cast<uint16_t>(r)),
          green(static_cast<uint16_t>(g)),
          blue(static_cast<uint16_t>(b)),
          offset(static_cast<uint16_t>(base * 256 + 128)) {}  // the half rounds

    uint16_t red, green, blue, offset;
};

// White gives 220 x 255 + 4224 = 60324, and shifted right by 8 that is 235; black gives 16. Each
// chroma row's weights add up to zero, so any grey gives 128.
constexpr Weights kLuma{47, 157, 16, 16};
constexpr Weights kBlueChroma{-26, -86, 112, 128};
constexpr Weights kRedChroma{112, -102, -10, 128};

constexpr int kLanes = 16;
template <class T>
using Lanes [[gnu::vector_size(kLanes * sizeof(T))]] = T;

static_assert(std::endian::native == std::endian::little, "red is taken from a pixel's low byte");

void WeighLanes(const Weights& weights, const uint8_t* rgba, uint8_t* out) {
    Lanes<uint32_t> pixels;
    std::memcpy(&pixels, rgba, sizeof pixels);
    // Narrowing keeps the low half of each pixel, with red below green. The shifted half holds
    // blue below alpha, and the mask drops alpha.
    const auto redGreen = __builtin_convertvector(pixels, Lanes<uint16_t>);
    const auto blueAlpha = __builtin_convertvector(pixels >> 16, Lanes<uint16_t>);
    const auto sums = (redGreen & 0xff) * weights.red + (redGreen >> 8) * weights.green +
                      (blueAlpha & 0xff) * weights.blue + weights.offset;
    const auto bytes = __builtin_convertvector(sums >> 8, Lanes<uint8_t>);
    std::memcpy(out, &bytes, sizeof bytes);
}

void WeighRow(Weights weights, const uint8_t* rgba, uint8_t* out, int width) {
    int x = 0;
    for (; x + kLanes <= width; x += kLanes) {
        WeighLanes(weights, rgba + x * kBytesPerPixel, out + x);
    }
    // A width of 70 leaves 6 pixels after four full groups. They go through a padded buffer so
    // that nothing is read or written beyond the row. It can serve as input and output because
    // WeighLanes loads everything before it stores.
    if (const int rest = width - x; rest > 0) {
        uint8_t padded[kLanes * kBytesPerPixel] = {};
        std::memcpy(padded, rgba + x * kBytesPerPixel, rest * kBytesPerPixel);
        WeighLanes(weights, padded, padded);
        std::memcpy(out + x, padded, rest);
    }
}

}

void ConvertToBt709(const Pixels& rgba, AVFrame& yuv) {
    enum Plane { Y, U, V };
    const auto row = [&](Plane plane, int y) { return yuv.data[plane] + y * yuv.linesize[plane]; };
    const int width = rgba.Width();
    const int halfWidth = width / 2;
    std::vector<uint8_t> means(static_cast<size_t>(halfWidth) * kBytesPerPixel);  // of the 2 x 2 pixels of two rows

    for (int y = 0; y < rgba.Height(); y += 2) {
        WeighRow(kLuma, rgba.At(0, y), row(Y, y), width);
        WeighRow(kLuma, rgba.At(0, y + 1), row(Y, y + 1), width);
        // Box filtering two rows into one of half the width averages each 2 x 2 block, whatever
        // the channel order.
        libyuv::ARGBScale(rgba.At(0, y), rgba.Stride(), width, 2, means.data(), halfWidth * kBytesPerPixel, halfWidth,
                          1, libyuv::kFilterBox);
        WeighRow(kBlueChroma, means.data(), row(U, y / 2), halfWidth);
        WeighRow(kRedChroma, means.data(), row(V, y / 2), halfWidth);
    }
}

}
