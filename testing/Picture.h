#pragma once

#include <gtest/gtest.h>

#include <cstdint>
#include <filesystem>
#include <vector>

namespace morvik::test {

// Pixels that were drawn. Colours are 0xRRGGBBAA, and places are counted from the top left.
class Picture {
public:
    // By how much a channel may be off: rasterisers round differently.
    static constexpr int kTolerance = 2;

    // Four bytes a pixel, as GL reads them: the bottom row first.
    Picture(int width, int height, std::vector<uint8_t> rows);
    // The same with the top row first, as in a bitmap.
    static Picture FromTopRow(int width, int height, const std::vector<uint8_t>& rows);

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    uint32_t At(int x, int y) const;
    // In reading order.
    std::vector<uint32_t> Pixels() const;

    // For EXPECT_TRUE.
    ::testing::AssertionResult Shows(int x, int y, uint32_t color, int tolerance = kTolerance) const;
    ::testing::AssertionResult Matches(const Picture& expected, int tolerance = kTolerance) const;

    // For looking at it while a test is written.
    bool SavePng(const std::filesystem::path& path) const;

private:
    int m_width;
    int m_height;
    std::vector<uint8_t> m_rows;
};

}
