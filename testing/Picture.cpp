/*
 * Keeps RGBA bytes with the bottom row first and answers for places counted from the top left. At
 * does the turning and packs the four bytes into one number; Pixels, Shows and Matches build on
 * it. FromTopRow reverses the rows on the way in, and SavePng lets libpng walk them backwards on
 * the way out.
 */
#include "testing/Picture.h"

#include <png.h>

#include <cstdlib>
#include <stdexcept>

namespace morvik::test {
namespace {

constexpr int kChannels = 4;

// Index 0 is the lowest byte, alpha, and 3 is red: Channel(0x11223344, 1) is 0x33. The result is
// an int so that a difference of two channels can be negative.
int Channel(uint32_t color, int index) {
    return static_cast<uint8_t>(color >> (8 * index));
}

std::string Place(int x, int y) {
    return "(" + std::to_string(x) + ", " + std::to_string(y) + ")";
}

}

Picture::Picture(int width, int height, std::vector<uint8_t> rows)
    : m_width(width), m_height(height), m_rows(std::move(rows)) {}

Picture Picture::FromTopRow(int width, int height, const std::vector<uint8_t>& rows) {
    std::vector<uint8_t> turned;
    for (int y = height - 1; y >= 0; --y) {
        const auto row = rows.begin() + y * width * kChannels;
        turned.insert(turned.end(), row, row + width * kChannels);
    }
    return {width, height, std::move(turned)};
}

uint32_t Picture::At(int x, int y) const {
    if (x < 0 || x >= m_width || y < 0 || y >= m_height) {
        throw std::out_of_range(Place(x, y) + " lies outside the picture");
    }
    // In a picture 4 wide and 3 high, (1, 0) lies in stored row 2, so it is pixel 2 * 4 + 1 = 9
    // and its bytes begin at 36.
    const uint8_t* pixel = &m_rows[((m_height - 1 - y) * m_width + x) * kChannels];
    return pixel[0] << 24 | pixel[1] << 16 | pixel[2] << 8 | pixel[3];
}

std::vector<uint32_t> Picture::Pixels() const {
    std::vector<uint32_t> pixels;
    for (int index = 0; index < m_width * m_height; ++index) {
        pixels.push_back(At(index % m_width, index / m_width));
    }
    return pixels;
}

::testing::AssertionResult Picture::Shows(int x, int y, uint32_t color, int tolerance) const {
    const uint32_t shown = At(x, y);
    for (int channel = 0; channel < kChannels; ++channel) {
        // A difference equal to the tolerance still passes: with 2, 0x80 matches 0x82 but not
        // 0x83.
        if (std::abs(Channel(shown, channel) - Channel(color, channel)) > tolerance) {
            return ::testing::AssertionFailure()
                   << (::testing::Message() << Place(x, y) << std::hex << " is 0x" << shown << ", not 0x" << color);
        }
    }
    return ::testing::AssertionSuccess();
}

::testing::AssertionResult Picture::Matches(const Picture& expected, int tolerance) const {
    if (m_width != expected.m_width || m_height != expected.m_height) {
        return ::testing::AssertionFailure() << "the sizes differ";
    }
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            // Stops at the first pixel that differs, so the message names one place instead of
            // thousands.
            if (::testing::AssertionResult same = Shows(x, y, expected.At(x, y), tolerance); !same) {
                return same;
            }
        }
    }
    return ::testing::AssertionSuccess();
}

bool Picture::SavePng(const std::filesystem::path& path) const {
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = static_cast<png_uint_32>(m_width),
                    .height = static_cast<png_uint_32>(m_height),
                    .format = PNG_FORMAT_RGBA};
    // A negative stride tells libpng that the buffer begins with the bottom row. It is counted in
    // channels, not pixels.
    const int bottomUpStride = -m_width * kChannels;
    return png_image_write_to_file(&image, path.c_str(), /*convert_to_8bit=*/0, m_rows.data(), bottomUpStride, nullptr);
}

}
