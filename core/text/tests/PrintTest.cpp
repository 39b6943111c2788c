/*
 * Tests formatted printing at three levels: Format, which returns a string, fxvsprintf, which
 * reads a C argument list into a fixed buffer, and Print, which takes an array of arguments. Where
 * the C standard settles the output, the C library serves as the reference; elsewhere the expected
 * text is spelled out. The buffer tests check the returned length, the terminator and what remains
 * after a failure.
 */
#include "core/text/Print.h"

#include "core/text/StringEncoded.h"
#include "core/text/ToString.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace morvik {
namespace {

template <class Unit>
int PrintInto(Unit* buffer, size_t capacity, const Unit* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const int length = fxvsprintf(buffer, capacity, format, arguments);
    va_end(arguments);
    return length;
}

// T must be the type that the conversions expect, since the value also goes through snprintf's
// unchecked arguments.
template <class T>
void ExpectAsTheCLibrary(std::string_view conversions, std::initializer_list<T> values) {
    for (const char* flags : {"", "-", "+", " ", "#", "0", "+0", "-0#"}) {
        for (const char* amounts : {"", "9", ".0", ".3", "24.10"}) {
            for (const char conversion : conversions) {
                const std::string format = std::string("%") + flags + amounts + conversion;
                for (const T value : values) {
                    // The longest output is 1e300 with ten decimals: 301 digits, a point, the
                    // decimals and a sign make 313 characters.
                    char expected[400];
                    std::snprintf(expected, sizeof expected, format.c_str(), value);
                    ASSERT_EQ(Format(format, value), expected) << format;
                }
            }
        }
    }
}

TEST(Format, printsNumbersAsCDoes) {
    ExpectAsTheCLibrary("diouxX", {0, 8, 255, -42, INT_MIN});
    ExpectAsTheCLibrary("eEfgG", {0.0, 1.5, -2.5, 0.0001, 0.00001, 123456.789, 1e300});
}

TEST(Format, printsWhatCLeavesOpen) {
    enum class Level : uint8_t { High = 200 };
    // The precision of 2 has to stop the reading, as no zero follows. The unary plus below turns
    // the array into a pointer, so its size is not passed along.
    const char unterminated[] = {'a', 'b'};
    // In the row with stars, the width -3 means left-aligned in 3, the precision -1 counts as not
    // given and yields six decimals, and %1$*5$d prints argument 1 in the width held by argument
    // 5. In the last row, a number given to %s prints as (null), and a missing argument as 0.
    for (const auto& [printed, expected] : std::initializer_list<std::pair<String, const char*>>{
             {Format(u"%f %05g %e", INFINITY, -INFINITY, NAN), "Inf  -Inf NaN"},
             {Format(u"100%% %y %n%"), "100% y n"},
             {Format(u"%s|%s|%s", static_cast<const char*>(nullptr), String(), StringUTF8("é")), "(null)||é"},
             {Format(u"%.2s|%-4s|%3c", +unterminated, std::string("x"), u'€'), "ab|x   |  €"},
             {Format(u"%2$s %1$s %s", "a", u"b"), "b a b"},
             {Format(u"%*d|%.*f|%1$*5$d", -3, 1, -1, 0.5, 4), "1  |0.500000|  -3"},
             {Format(u"%d %d %hd %U", INT64_MIN, Level::High, 65535, size_t{1} << 40),
              "-9223372036854775808 200 -1 1099511627776"},
             {Format(u"%p", reinterpret_cast<void*>(0x123456789abc)), "0x123456789abc"},
             {Format(u"%d %.1f %s %d", 2.9, 3, 4), "2 3.0 (null) 0"}}) {
        EXPECT_EQ(printed, expected);
    }
}

TEST(Format, findsRoomForAnyLength) {
    for (const size_t length : {0, 33, 34, 200, 1'000'000}) {
        const std::string text(length, 'x');
        EXPECT_TRUE(Format(u"%s", text) == text) << length;
    }
}

TEST(ToString, showsATranslationAtTheEndOfTheLines) {
    Matrix4 moved;
    moved[12] = -7.5f;
    // The text begins with a line feed, so keeping empty pieces gives one in front of the four
    // rows, and row 0 is lines[1].
    const auto lines = ToString(moved).Tokenize(IsLineBreak, TokenFlags::KeepEmpty);
    ASSERT_EQ(lines.size(), 5u);
    EXPECT_EQ(lines[1], u"Matrix4:(  1.00000000,   0.00000000,   0.00000000,  -7.50000000)");
}

TEST(Print, leavesOutAPieceThatDoesNotFit) {
    char buffer[8] = "?";
    EXPECT_EQ(PrintInto(buffer, 0, "abc"), -1);
    EXPECT_STREQ(buffer, "?");
    // Three characters need a fourth unit for the terminator.
    EXPECT_EQ(PrintInto(buffer, 3, "abc"), -1);
    EXPECT_STREQ(buffer, "");
    EXPECT_EQ(PrintInto(buffer, 4, "abc"), 3);
    // The text before the conversion stays, and the string that is too long is dropped whole, not
    // cut.
    EXPECT_EQ(PrintInto(buffer, 8, "ab%s!", "too long"), -1);
    EXPECT_STREQ(buffer, "ab");
    EXPECT_EQ(PrintInto(buffer, 8, "%.2000000000f", 1.0), -1);
    EXPECT_EQ(PrintInto(buffer, 8, "%2000000000$d", 1), -1);
}

TEST(Print, readsArgumentListsInEveryWidth) {
    char narrow[64];
    // A C argument list can be read only from front to back, so numbered conversions in another
    // order need the types of the earlier arguments worked out first.
    PrintInto(narrow, 64, "%3$s %2$.1Lf %1$lld %4$g", 1LL << 40, 2.5L, "x", 0.25);
    EXPECT_STREQ(narrow, "x 2.5 1099511627776 0.25");
    char16_t wide[64];
    PrintInto(wide, 64, u"%s %*u", u"é", 3, 7u);
    EXPECT_EQ(std::u16string_view(wide), u"é   7");
    char32_t widest[64];
    PrintInto(widest, 64, U"%s%c%s", U"😀", 'x', nullptr);
    EXPECT_EQ(std::u32string_view(widest), U"😀x(null)");
}

TEST(Print, staysInsideItsBufferWhateverTheFormat) {
    // The repeated percent signs make conversions frequent, and \xFF adds a byte that is not valid
    // UTF-8.
    constexpr std::string_view alphabet = "%%%%$*.-#0 1239hlLdxspcfegn\xFF";
    const FormatArgument arguments[] = {INT_MIN, "text", 1e300, u"wide"};
    std::minstd_rand random;
    std::vector<char> buffer(24);
    for (int round = 0; round < 20000; ++round) {
        std::string format(random() % 12, ' ');
        std::ranges::generate(format, [&] { return alphabet[random() % alphabet.size()]; });
        const int length = Print<char>(buffer, format, arguments, EncodingId::UTF8);
        // The length excludes the terminator, so at most 23 fits in the 24 units.
        ASSERT_LT(length, std::ssize(buffer)) << format;
        ASSERT_TRUE(length < 0 || buffer[length] == 0) << format;
    }
}

}
}
