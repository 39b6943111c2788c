/*
 * Runs EdgeSoft over tiny images and compares the resulting bytes. Apply caps the alpha of the
 * lines next to the chosen edges and leaves its result in the soft buffer, which Result copies
 * into a vector for comparison. The caps are 50, 100 and 200 from the edge inwards.
 */
#include "drawables/EdgeSoft.h"

#include "testing/CapturedTraces.h"

#include <gtest/gtest.h>

#include <vector>

namespace morvik::tilano {
namespace {

using Bytes = std::vector<uint8_t>;

Bytes Result(const EdgeSoft& soft) {
    return {soft.GetSoftBuffer().begin(), soft.GetSoftBuffer().end()};
}

TEST(EdgeSoft, capsTheAlphaOfTheOutermostLines) {
    struct Case {
        const char* what;
        int depth;
        uint32_t edges;
        int width, height;
        Bytes alphas;
    };
    // A cap lowers alpha and does not set it, and where a row and a column meet, the smaller cap
    // counts: the middle pixel of the last case is on the second line from both edges and gets
    // 100, its right neighbour 100 as well, the corner 200. A depth above three still softens
    // three lines.
    for (const Case& c : std::initializer_list<Case>{
             {"no depth", 0, EdgeSoft::AllEdges, 2, 1, {255, 255}},
             {"first columns", 2, EdgeSoft::FirstColumns, 4, 1, {50, 100, 255, 255}},
             {"last columns, never more than three", 9, EdgeSoft::LastColumns, 4, 1, {255, 200, 100, 50}},
             {"first rows", 1, EdgeSoft::FirstRows, 2, 2, {50, 50, 255, 255}},
             {"last rows, fewer than the depth", 3, EdgeSoft::LastRows, 2, 2, {100, 100, 50, 50}},
             {"the lower level wins",
              3,
              EdgeSoft::FirstRows | EdgeSoft::FirstColumns,
              3,
              3,
              {50, 50, 50, 50, 100, 100, 50, 100, 200}}}) {
        SCOPED_TRACE(c.what);
        const Bytes white(4 * c.alphas.size(), 255);
        Bytes expected = white;
        for (size_t pixel = 0; pixel < c.alphas.size(); ++pixel) {
            expected[4 * pixel + 3] = c.alphas[pixel];
        }
        EdgeSoft soft;
        ASSERT_TRUE(soft.Apply(c.depth, c.edges, white.data(), TextureFormat::RGBA8888, c.width, c.height, 4,
                               4 * c.width, false));
        EXPECT_EQ(Result(soft), expected);
    }
}

TEST(EdgeSoft, scalesPremultipliedColoursOnlyWhereAlphaFalls) {
    const Bytes pixels = {200, 100, 50, 255, 20, 20, 20, 30, 0, 0, 0, 0};
    EdgeSoft soft;
    ASSERT_TRUE(soft.Apply(1, EdgeSoft::AllEdges, pixels.data(), TextureFormat::RGBA8888, 3, 1, 4, 12, true));
    // The first pixel falls from 255 to 50, and its colours with it, rounded down: 200 * 50 / 255
    // = 39. The second has an alpha of 30, already below the cap, so neither its alpha nor its
    // colours may change.
    EXPECT_EQ(Result(soft), (Bytes{39, 19, 9, 50, 20, 20, 20, 30, 0, 0, 0, 0}));
}

TEST(EdgeSoft, softensTheLastColumnOfPaddedRowsAndKeepsBlue) {
    const Bytes pixels = {0xbf, 0xff, 0xee, 0xee, 0xbf, 0xff, 0xee, 0xee};
    EdgeSoft soft;
    // A row is 2 bytes of pixel and 2 of padding (0xee), which must come through as it was. Alpha
    // is the low half of a pixel's first byte and drops from 15 to 3, while blue, the high half,
    // stays 0xb.
    ASSERT_TRUE(soft.Apply(1, EdgeSoft::LastColumns, pixels.data(), TextureFormat::RGBA4444, 1, 2, 2, 4, true));
    EXPECT_EQ(Result(soft), (Bytes{0xb3, 0xff, 0xee, 0xee, 0xb3, 0xff, 0xee, 0xee}));
}

TEST(EdgeSoft, widensOpaquePixelsToGiveThemAlpha) {
    const uint16_t pixels[] = {0xf800, 0xeeee, 3 << 11 | 11 << 5 | 31, 0xeeee};
    EdgeSoft soft;
    ASSERT_TRUE(soft.Apply(1, EdgeSoft::FirstRows, pixels, TextureFormat::RGB565, 1, 2, 2, 4, false));
    EXPECT_EQ(soft.GetFormat(), TextureFormat::RGBA8888);
    // Channels are rounded to the nearest value: 3 of 31 becomes 25 and 11 of 63 becomes 45, where
    // repeating the upper bits would give 24 and 44. The padding between the rows is gone from the
    // result.
    EXPECT_EQ(Result(soft), (Bytes{255, 0, 0, 50, 25, 45, 255, 255}));
}

TEST(EdgeSoft, refusesOtherFormatsAndImpossibleLayouts) {
    const test::CapturedTraces traces;
    const Bytes pixels(8);
    const auto apply = [&](TextureFormat format, int width, int height, int bytesPerPixel) {
        // The rows are 4 bytes long throughout, so two pixels of 4 bytes cannot fit into one.
        return EdgeSoft().Apply(1, EdgeSoft::AllEdges, pixels.data(), format, width, height, bytesPerPixel, 4, false);
    };
    EXPECT_FALSE(apply(TextureFormat::RGBA5551, 1, 1, 2));
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "Format(1) is not supported"));
    EXPECT_FALSE(apply(TextureFormat::RGBA8888, 1, 0, 4));
    EXPECT_FALSE(apply(TextureFormat::RGB565, 0, 1, 2));
    EXPECT_FALSE(apply(TextureFormat::RGBA8888, 2, 1, 4));  // wider than its rows
}

}
}
