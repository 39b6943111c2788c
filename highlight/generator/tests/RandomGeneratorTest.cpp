/*
 * Checks that draws follow the standard Mersenne Twister word for word, and that its state can be
 * stored as text and read back.
 */
#include "highlight/generator/RandomGenerator.h"

#include <gtest/gtest.h>

namespace morvik::zarvo {
namespace {

TEST(RandomGenerator, takesOneWordOfTheStandardSequenceForEachDraw) {
    RandomGenerator random(7);
    std::mt19937 standard(7);
    EXPECT_EQ(random.next(), standard());
    // The upper bound is excluded: 5 to 8 can give 5, 6 or 7. An empty range gives its lower
    // bound.
    EXPECT_EQ(random.next(5, 8), 5 + standard() % 3);
    EXPECT_EQ(random.next(3000000000), standard() % 3000000000);
    EXPECT_EQ(random.next(4, 4), 4u);
}

TEST(RandomGenerator, goesOnFromItsText) {
    RandomGenerator random;
    // The text is 624 state words and a position. 624 means that all words are used up and the
    // next draw makes new ones.
    EXPECT_TRUE(random.serialize().ends_with(" 624"));
    random.next();

    const std::string text = random.serialize();
    EXPECT_EQ(std::ranges::count(text, ' '), 624);
    // White space before the numbers and text after them are ignored.
    RandomGenerator restored("\n" + text + "and more");
    EXPECT_EQ(restored.serialize(), text);
    // More draws than the 624 words of the state, so the step that renews them is compared as
    // well.
    for (int draw = 0; draw < 1000; ++draw) {
        ASSERT_EQ(restored.next(), random.next());
    }
}

TEST(RandomGenerator, refusesAnythingBut625WordsOf32Bits) {
    std::string words;
    for (int word = 0; word < 624; ++word) {
        words += "1 ";
    }
    // In turn: the position is missing, a word exceeds 32 bits, is negative, is no number, and the
    // position is 2^32, one too large.
    for (const std::string& text : {words, "99999999999 " + words, "-1 " + words, "x " + words, words + "4294967296"}) {
        EXPECT_THROW(RandomGenerator{text}, std::invalid_argument);
    }
    // A position beyond the last word acts like 624: the state counts as used up.
    EXPECT_EQ(RandomGenerator(words + "4000000000").next(), RandomGenerator(words + "624").next());
}

}
}
