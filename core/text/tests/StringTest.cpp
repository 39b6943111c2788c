/*
 * Tests the string classes from the outside: who owns the units, how null differs from empty, and
 * how text is compared, searched, split, hashed and read as numbers. Copies and parts share units
 * until one of them is written to, so several tests compare pointers as well as contents. Many
 * cases mix encodings on purpose, because arguments arrive as views and positions are counted in
 * the units of the string being searched.
 */
#include "core/text/Numbers.h"
#include "core/text/StringEncoded.h"

#include <gmock/gmock.h>

namespace morvik {
namespace {

using testing::ElementsAre;

TEST(String, borrowsLiteralsAndCopiesAllElse) {
    static constexpr char16_t literal[] = u"hello";
    String whole = literal;
    String front = whole.Sub(0, 2);
    EXPECT_EQ(front.Pointer(), literal);
    // The literal already has a zero after "hello", so the whole string can keep pointing at it.
    // The front part is followed by an l and needs units of its own.
    whole.Terminate();
    front.Terminate();
    EXPECT_EQ(whole.Pointer(), literal);
    EXPECT_EQ(std::u16string_view(front.Pointer()), u"he");

    char16_t buffer[] = u"abc";
    const String fromArray = buffer;
    const String fromPointer = static_cast<const char16_t*>(buffer);
    // Both strings must have copied the buffer by now, or this change would show in them.
    buffer[0] = 'x';
    EXPECT_EQ(fromArray + fromPointer, u"abcabc");
}

TEST(String, copiesAndPartsShareUntilOneWrites) {
    const String original = " shared ";
    String appended;
    appended.Append(original);
    String part = original.Trim();
    EXPECT_TRUE(appended.ReferenceEquals(original));
    // Trimming moves the start by one unit and copies nothing.
    EXPECT_EQ(part.Pointer(), original.Pointer() + 1);

    appended.WritablePointer()[0] = '!';
    // The part is followed by the original's last space, so appending in place would overwrite
    // text that the original still shows.
    part.AppendChar(U'😀');
    EXPECT_EQ(original, u" shared ");
    EXPECT_EQ(appended, u"!shared ");
    EXPECT_EQ(part, u"shared😀");
}

TEST(String, takesItsOwnTextAsAnArgument) {
    String text = "ab";
    for (int round = 0; round < 10; ++round) {
        // The argument views the very units that may be moved to make room. Ten doublings of 2
        // characters give 2048, so the cut at 2045 below leaves three, starting with a b.
        text += text;
    }
    EXPECT_EQ(text.Replace(u"ab", u""), u"");
    text.Set(text.View().substr(2045));
    EXPECT_EQ(text, u"bab");
}

TEST(String, isFilledInPlace) {
    String text;
    text.Allocate(3);
    int position = 0;
    EXPECT_TRUE(text.PutNextChar_Writable(position, U'😀'));
    EXPECT_TRUE(text.PutNextChar_Writable(position, 'a'));
    // The emoji took two units and the letter one, so the 3 allocated are used up. The failed call
    // leaves the position at 3, where the growing PutNextChar then adds the b.
    EXPECT_FALSE(text.PutNextChar_Writable(position, U'😀'));
    text.SetLength(position);
    text.PutNextChar(position, 'b');
    EXPECT_FALSE(text.PutChar(9, 'c'));
    EXPECT_FALSE(text.Allocate(INT_MAX));
    EXPECT_EQ(text, u"😀ab");
}

TEST(String, tellsNullFromEmpty) {
    String text;
    // The lower-case empty() is true for null too, while IsEmpty() is not.
    EXPECT_TRUE(text.IsNull() && text.empty() && !text.IsEmpty());
    EXPECT_NE(text, String::Empty());
    EXPECT_EQ(text.GetChar(0), kInvalidCodePoint);
    // Terminating a null string makes it an empty one, whose first character reads as the zero at
    // its end.
    text.Terminate();
    EXPECT_EQ(text, String::Empty());
    EXPECT_EQ(text.GetChar(0), 0);
}

TEST(String, clampsSubstrings) {
    const String text = u"abcde";
    EXPECT_EQ(text.Sub(3, 10), u"de");
    EXPECT_EQ(text.Sub(7, 1), u"");
    EXPECT_EQ(text.Sub(1, -1), u"");
    // The start of a failed search is INT_MIN, which is clamped to 0 and so keeps the whole text.
    EXPECT_EQ(text.SubAfter(StringRange::kNotFound), u"abcde");
}

TEST(String, comparesByCodePointsWithTheLongerFirst) {
    struct Case {
        String a;
        StringUTF8 b;
        int order;
    };
    // The last row tells code points from units: U+1F600 is above U+FFFD, though its first UTF-16
    // unit, D83D, is below.
    for (const auto& [a, b, order] : std::initializer_list<Case>{{{}, {}, 0},
                                                                 {{}, "", -1},
                                                                 {u"", {}, 1},
                                                                 {u"ab", "abc", 1},
                                                                 {u"abc", "ab", -1},
                                                                 {u"abc", "abd", -1},
                                                                 {u"é😀", "é😀", 0},
                                                                 {u"😀", "\uFFFD", 1}}) {
        SCOPED_TRACE(a + u" against " + b);
        EXPECT_EQ(a.Compare(b), order);
        EXPECT_EQ(a == b, order == 0);
        EXPECT_EQ(a == String(b), order == 0);
    }
}

TEST(String, ignoresCaseOnlyWhenAsked) {
    const String name = u"Été/ΟΔΟΣ.JPG";
    // Folding makes the final ς equal to Σ, which lowering alone would not, as it turns Σ into σ.
    EXPECT_TRUE(name.EqualsCaseless("éTÉ/οδος.jpg"));
    EXPECT_TRUE(name.BeginsWithCaseless(u"été") && !name.BeginsWith(u"été") && name.BeginsWith(u"Été"));
    EXPECT_TRUE(name.EndsWithCaseless(".jpg") && !name.EndsWith(".jpg") && name.EndsWith("Σ.JPG"));
    EXPECT_TRUE(name.ContainsCaseless(u"οδ") && !name.Contains(u"οδ"));
    EXPECT_FALSE(name.EndsWith(u"x" + name) || name.BeginsWith(name + u"x") || name.BeginsWith(String()));

    const StringEncoded<LowerCaseEncoding<UTF16Encoding>> view = name;
    // The view shares the name's units, and letters are lowered as they are read.
    EXPECT_EQ(view.Pointer(), name.Pointer());
    EXPECT_EQ(String(view).View(), u"été/οδοσ.jpg");
    EXPECT_EQ(name.ToLower().View(), u"été/οδοσ.jpg");
}

TEST(String, findsInItsOwnUnits) {
    // In bytes, a is at 0, the first € at 1 to 3, b at 4, the second € at 5 to 7, and the broken
    // byte at 8. A search back from 7 starts inside the second € and therefore finds the first.
    const StringUTF8 text = "a€b€\x80";
    struct Case {
        const char* what;
        StringRange found, expected;
    };
    for (const auto& [what, found, expected] :
         std::initializer_list<Case>{{"text of another encoding", text.Find(u"€b"), {1, 4}},
                                     {"character from a position", text.Find(U'€', 4), {5, 3}},
                                     {"backwards past a broken byte", text.FindReverse(U'€'), {5, 3}},
                                     {"backwards from a position", text.FindReverse(U'€', 7), {1, 3}},
                                     {"empty pattern", text.Find(u"", 4), {4, 0}},
                                     {"null pattern", text.Find(String()), {}},
                                     {"in an empty text", String::Empty().Find(u""), {}},
                                     {"missing", text.Find('z'), {INT_MIN, INT_MIN}}}) {
        EXPECT_EQ(found, expected) << what;
    }
}

TEST(String, walksCharactersBothWays) {
    const StringJava text = String(u"a😀é");
    EXPECT_THAT(std::vector(text.begin(), text.end()), ElementsAre('a', U'😀', U'é'));
    EXPECT_EQ(text.GetNthChar(2), CodePoint{U'é'});
    // The characters take 1, 6 and 2 bytes, so the position goes from 9 to 7, 1 and 0, and the
    // fourth call finds nothing to step over.
    int position = text.Length();
    for (const CodePoint expected : std::initializer_list<CodePoint>{U'é', U'😀', 'a', kInvalidCodePoint}) {
        EXPECT_EQ(text.GetPreviousChar(position), expected);
    }
}

TEST(String, replacesWithoutOverlap) {
    // Matches are taken from the left at 0 and 2, which leaves the fifth a. An empty pattern
    // replaces nothing.
    EXPECT_EQ(String(u"aaaaa").Replace("aa", "a€"), u"a€a€a");
    EXPECT_EQ(String(u"abc").Replace("", "x"), u"abc");
}

TEST(String, splitsAndTrims) {
    const String text = u",a;;😀b,";
    EXPECT_THAT(text.Tokenize(u",;"), ElementsAre(u"a", u"😀b"));
    // An empty piece is kept before the first comma and between the semicolons, but none follows
    // the last comma.
    EXPECT_THAT(text.Tokenize(u",;", TokenFlags::KeepEmpty), ElementsAre(u"", u"a", u"", u"😀b"));
    EXPECT_THAT(String().Tokenize(IsLineBreak), ElementsAre());
    EXPECT_EQ(String(u"\u2003 a b\r\n").Trim(), u"a b");
    EXPECT_EQ(String(u"  ").Trim(), u"");
}

TEST(String, hashesAsContentFilesDo) {
    EXPECT_EQ(String(u"").Hash(), 0u);
    // One step multiplies by 33 and adds the character: 5381 * 33 + 97 = 177670. The emoji is
    // added as one code point, so both encodings give the same hash.
    EXPECT_EQ(String(u"a").Hash(), 177670u);
    EXPECT_EQ(String(u"a😀").Hash(), 177670u * 33 + 0x1F600);
    EXPECT_EQ(StringUTF8("a😀").Hash(), 177670u * 33 + 0x1F600);
    // The byte is added as a signed value, here -1.
    EXPECT_EQ(NameHash("\xFF"), 5381u * 33 - 1);
    EXPECT_EQ(String(u"AntiAliasWipeEffect").Hash(), NameHash("AntiAliasWipeEffect"));
    EXPECT_LT(NameHash("AntiAliasWipeEffect"), 1u << 31);
}

TEST(String, readsTheNumberAtItsFront) {
    struct Case {
        String text;
        int integer;
        float real;
    };
    // Base 0 lets the prefix choose, so "010" is octal 8 as an integer but 10 as a real. An
    // integer that is too large stops at INT_MAX. In the last row, 126 spaces leave room for one
    // digit, as reading ends after 127 characters.
    for (const auto& [text, integer, real] : std::initializer_list<Case>{{u" +12.5e1px", 12, 125},
                                                                         {u"-0x10", -16, -16},
                                                                         {u"010", 8, 10},
                                                                         {u"4294967295", INT_MAX, 4294967295.0f},
                                                                         {u"1,5", 1, 1},
                                                                         {u"2\u0631", 2, 2},
                                                                         {u"none", 0, 0},
                                                                         {{}, 0, 0},
                                                                         {std::string(126, ' ') + "12", 1, 1}}) {
        SCOPED_TRACE(text);
        EXPECT_EQ(text.ToInteger(0), integer);
        EXPECT_EQ(text.ToReal(), real);
    }
}

TEST(Numbers, tellHowMuchTheyRead) {
    size_t used = 0;
    // Reading must stop at the end of the view, although more digits follow in memory. The leading
    // space counts as used, but nothing does when no number is found.
    EXPECT_EQ(ParseReal(std::string_view(" 1.2599").substr(0, 5), &used), 1.25);
    EXPECT_EQ(used, 5u);
    EXPECT_EQ(ParseInteger(" x", 10, &used), 0);
    EXPECT_EQ(used, 0u);
}

}
}
