/*
 * Checks how characters are mapped to glyph indices through hand-made cmap tables. Table packs
 * subtables given as 16-bit words into bytes, Map runs a text through the mapper made from them,
 * and the tests compare the indices or cut the bytes short.
 */
#include "text/fonts/CMAPMapper.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using Words = std::vector<uint16_t>;

// 'A' to 'C' by a delta, and 'a' to 'c' from the list 20, 0, 22 with a delta of 1. Its search parameters are lies.
const Words segments = {4,
                        0,
                        0,
                        6,
                        0xffff,
                        0xffff,
                        0xffff,  //
                        'C',
                        'c',
                        0xffff,
                        0,  // ends
                        'A',
                        'a',
                        0xffff,  // starts
                        0x10000 - 'A' + 5,
                        1,
                        1,  // deltas
                        0,
                        4,
                        0,  // range offsets
                        20,
                        0,
                        22};

// 'A' to 'C' from glyph 7, and U+1F600 to U+1F601 from glyph 90.
const Words groups = {12, 0,      0, 0,      0, 0, 0, 2,  //
                      0,  'A',    0, 'C',    0, 7,        //
                      1,  0xf600, 1, 0xf601, 0, 90};

struct Subtable {
    uint16_t platform, encoding;
    Words words;
};

std::vector<std::byte> Table(std::initializer_list<Subtable> subtables) {
    Words words = {0, static_cast<uint16_t>(subtables.size())};
    Words bodies;
    for (const auto& [platform, encoding, body] : subtables) {
        // Offsets count bytes from the start of the table: 4 for the header, 8 for a record and 2
        // for a word of the bodies before. With two subtables the first lies at 20 and, segments
        // having 23 words, the second at 66.
        const auto offset = static_cast<uint16_t>(4 + 8 * subtables.size() + 2 * bodies.size());
        words.insert(words.end(), {platform, encoding, 0, offset});
        bodies.insert(bodies.end(), body.begin(), body.end());
    }
    words.insert(words.end(), bodies.begin(), bodies.end());
    std::vector<std::byte> bytes;
    for (const uint16_t word : words) {
        // High byte first, as the format stores its numbers.
        bytes.insert(bytes.end(), {std::byte(word >> 8), std::byte(word)});
    }
    return bytes;
}

// An empty result means that no mapper was made, since a mapper adds one index per character.
std::vector<GlyphIndex> Map(std::span<const std::byte> table, std::u32string_view text) {
    std::vector<GlyphIndex> glyphs;
    if (const auto mapper = CMAPMapper::createUnicodeMapper(table)) {
        for (const char32_t character : text) {
            glyphs.push_back(mapper->unicodeToGlyph(character));
        }
    }
    return glyphs;
}

TEST(CMAPMapper, readsSegments) {
    // A is 5 by its delta, a is 20 + 1, and b stays 0 because a zero in the list takes no delta.
    // U+10041 would pass for A if it were cut to 16 bits.
    EXPECT_EQ(Map(Table({{3, 1, segments}}), U"@ACDabc\U00010041"),
              (std::vector<GlyphIndex>{0, 5, 7, 0, 21, 0, 23, 0}));
}

TEST(CMAPMapper, prefersGroupsThatCoverAllOfUnicode) {
    // The a is missing although the segments have it, so the two subtables are not mixed.
    EXPECT_EQ(Map(Table({{3, 1, segments}, {3, 10, groups}}), U"@ACa\U0001f601\U0001f602"),
              (std::vector<GlyphIndex>{0, 7, 9, 0, 91, 0}));
}

TEST(CMAPMapper, refusesTablesThatAreForeignOrCutShort) {
    EXPECT_FALSE(CMAPMapper::createUnicodeMapper(Table({{1, 0, segments}})));
    EXPECT_FALSE(CMAPMapper::createUnicodeMapper(Table({{3, 1, {6, 0, 0, 0, 0}}})));

    const std::vector<std::byte> whole = Table({{3, 10, groups}});
    // U+1F601 belongs to the last group, so any cut must lose it.
    for (size_t length = 0; length < whole.size(); ++length) {
        const std::vector<GlyphIndex> glyphs = Map(std::span(whole).first(length), U"\U0001f601");
        EXPECT_TRUE(glyphs.empty() || glyphs.front() == kMissingGlyph) << length;
    }
}

TEST(CMAPMapper, findsNoGlyphBeyondTheTable) {
    const std::vector<std::byte> whole = Table({{3, 1, segments}});
    // The missing byte is half of the 22 for c.
    EXPECT_EQ(Map(std::span(whole).first(whole.size() - 1), U"ac"), (std::vector<GlyphIndex>{21, 0}));
}

}
}
