/*
 * Tests how the encodings write, read and reject characters, mostly by sending text through the
 * string classes and comparing code points or units. Decoded turns a view into its list of code
 * points, in which -1 marks something broken, and Java wraps raw bytes that no string literal type
 * stands for. The last test calls the encoding classes directly to check their bounds.
 */
#include "core/text/StringEncoded.h"

#include <gtest/gtest.h>

#include <random>

namespace morvik {
namespace {

using namespace std::literals;

std::vector<CodePoint> Decoded(TextView text) {
    std::vector<CodePoint> characters;
    for (int position = 0; position < text.Length();) {
        characters.push_back(text.Next(position));
    }
    return characters;
}

TextView Java(std::string_view bytes) {
    return {bytes.data(), static_cast<int>(bytes.size()), EncodingId::Java};
}

TEST(Encodings, eachWritesItsOwnForm) {
    const String text = u"a\0é€😀"sv;
    // The sv suffix keeps the zero in the middle, which a plain literal would end at.
    EXPECT_EQ(StringUTF8(text).View(), "a\0é€😀"sv);
    EXPECT_EQ(StringASCII(text).View(), "a\0???"sv);
    // Java's form writes zero as two bytes, so that no zero byte occurs inside text, and the emoji
    // as two surrogates of three bytes each.
    EXPECT_EQ(StringJava(text).View(), "a\xC0\x80é€\xED\xA0\xBD\xED\xB8\x80"sv);
    EXPECT_TRUE(StringUTF8(String()).IsNull());
    EXPECT_TRUE(StringUTF8(String(u"")).IsEmpty());
}

TEST(Encodings, everyValidCharacterSurvivesEveryTrip) {
    String all;
    // The first 0x10100 values are all tried, which covers the one-unit range of UTF-16 and the
    // start of the pairs. Beyond that, steps of 61 keep the test short.
    for (CodePoint c = 0; c <= 0x10FFFF; c += c < 0x10100 ? 1 : 61) {
        if (IsValidCodePoint(c)) {
            all.AppendChar(c);
        }
    }
    EXPECT_TRUE(String(StringUTF8(StringJava(all))).View() == all.View());
}

TEST(Encodings, brokenInputIsInvalidAndDecodingGoesOn) {
    struct Case {
        const char* what;
        TextView text;
        std::vector<CodePoint> expected;
    };
    // Broken input costs one unit at a time, so "\xE2\x82z" gives two invalid results before the
    // z. A noncharacter is decoded whole: the pair D83F DFFF gives just one.
    for (const auto& [what, text, expected] :
         std::initializer_list<Case>{{"lone lead surrogate", u"\xD83Dz", {-1, 'z'}},
                                     {"lead surrogate at the end", u"\xD83D\xDE00"sv.substr(0, 1), {-1}},
                                     {"noncharacters", u"\xFDD0\xFFFE\xD83F\xDFFF", {-1, -1, -1}},
                                     {"stray continuation", "\x80z", {-1, 'z'}},
                                     {"cut sequence", "\xE2\x82z", {-1, -1, 'z'}},
                                     {"cut by the length", "€"sv.substr(0, 2), {-1, -1}},
                                     {"overlong", "\xC0\x80", {-1, -1}},
                                     {"surrogate in UTF-8", "\xED\xA0\xBD", {-1, -1, -1}},
                                     {"beyond Unicode", "\xF4\x90\x80\x80\xFF", {-1, -1, -1, -1, -1}},
                                     {"lone surrogate from Java", Java("\xED\xA0\xBDz"), {-1, -1, -1, 'z'}}}) {
        SCOPED_TRACE(what);
        EXPECT_EQ(Decoded(text), expected);
    }
}

TEST(Encodings, wideningAnyBytesAgreesWithDecodingThem) {
    // Pieces may join into a character or cut one short. The last three are well-formed UTF-8 for
    // noncharacters, which ICU lets through and the decoder refuses, so they exercise the fallback
    // to decoding.
    constexpr std::string_view pieces[] = {
        "a", "é", "€", "😀", "\x80", "\xE2", "\xEF\xB7\x90", "\xEF\xBF\xBE", "\xF0\x9F\xBF\xBF"};
    std::minstd_rand random;
    for (int round = 0; round < 2000; ++round) {
        std::string bytes;
        for (int count = 0; count < 3; ++count) {
            bytes += pieces[random() % std::size(pieces)];
        }
        std::vector<CodePoint> expected = Decoded(bytes);
        std::ranges::replace(expected, kInvalidCodePoint, kReplacementCharacter);
        ASSERT_EQ(Decoded(String(bytes)), expected);
    }
}

TEST(Encodings, writeNothingWhereACharacterDoesNotFit) {
    char narrow[5] = {};
    char16_t wide[1] = {};
    // The position is shared by the four calls, so one stray write would move it. Each room is too
    // small for its character: 0 for one byte, 2 for three, 5 for six, and 1 for two units.
    int position = 0;
    UTF8Encoding::PutNextChar(narrow, position, 0, 'a');
    UTF8Encoding::PutNextChar(narrow, position, 2, U'€');
    JavaEncoding::PutNextChar(narrow, position, 5, U'😀');
    UTF16Encoding::PutNextChar(wide, position, 1, U'😀');
    EXPECT_EQ(position, 0);
    EXPECT_EQ(narrow[0] | wide[0], 0);
}

}
}
