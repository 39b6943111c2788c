/*
 * Tests text layout from rich text to placed glyphs: line breaks, soft hyphens, scripts from right
 * to left, tabs, truncation, fading, alignment and line heights, and then the soft shadows made
 * from a layout. Lay turns content into glyph instances under the fixture's parameters, and Read
 * turns these back into characters, so that lines can be compared as strings. The parameters
 * persist between the calls of a test, so a later case inherits what an earlier one has set. Two
 * small tests drive ParagraphLayout and Shaper directly with a made-up font.
 */
#include "testing/CapturedTraces.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Texts.h"
#include "testing/engine/ToolEngine.h"
#include "text/ShadowBuilder.h"
#include "text/SoftShadow.h"
#include "text/glyphs/FontGlyph.h"
#include "text/layout/ICUFontInterface.h"
#include "text/layout/LayoutICU.h"
#include "text/rich/RichTextImage.h"

#include <gtest/gtest.h>

#include <numeric>

namespace morvik::tilano {
namespace {

using namespace test;

// A face with one advance for its letters, so that widths can be counted in columns.
constexpr char16_t kMono[] = u"DejaVuSansMono";
constexpr RealFloat kColumn = 12;  // of that face at 20 pixels
// The first baseline lies this far below the top and the next ones follow at the same distance, on
// which Read relies.
constexpr RealFloat kLine = 23;

// Takes the glyph's own offset out of its position and so gives the point on the baseline where it
// was set. The offset counts upwards, hence the plus for y.
Vector2 PenOf(const GlyphInstance& instance) {
    return {instance.m_position.x - instance.m_glyph->m_origin.x, instance.m_position.y + instance.m_glyph->m_origin.y};
}

struct Layouts : testing::Test {
    // Sets the main font and its face in the parameters on each call and leaves the others as the
    // test has set them. The content is wrapped in a white span of that font, so plain text needs
    // no look of its own.
    Ref<ListGlyphLayout> Lay(const RichTextRef& content, const String& face = kMono) {
        parameters.m_mainFont = FindFont(20, face);
        parameters.m_mainFontFace = face;
        const RichTextVisualAttributes look(parameters.m_mainFont->GetAttributes(), Color::White);
        const auto layout = MakeRef<ListGlyphLayout>();
        EXPECT_TRUE(LayoutICU::Layout(*layout, *MakeRef<RichTextSpan>(look, content)->GetLayoutRuns(), parameters));
        return layout;
    }

    // What one reads from left to right, with a "|" for each step of a line's height.
    String Read(const String& text, const String& face = kMono) {
        const Ref<ListGlyphLayout> layout = Lay(Plain(text), face);
        String shown = u"";
        RealFloat baseline = kLine;
        for (const GlyphInstance& instance : layout->m_glyphs) {
            // A step of two line heights gives two bars, which is how a blank line shows up as
            // "a||b".
            for (; baseline < PenOf(instance).y; baseline += kLine) {
                shown += u"|";
            }
            const ICUFontInterface font(instance.m_font, Color::White);
            const GlyphIndex index = static_cast<const FontGlyph&>(*instance.m_glyph).GetIndex();
            // Searches upwards for the first character that the font maps to this glyph. Where
            // several share a glyph the lowest one is shown, and 0xffff if none is found. Images
            // have no such index, so Read is for text alone.
            CodePoint character = ' ';
            while (character < 0xffff && font.mapCharToGlyph(character) != index) {
                ++character;
            }
            shown.AppendChar(character);
        }
        return shown;
    }

    // One case for ExpectLines. The columns may be a fraction, as for ideographs, which are wider
    // than a column.
    struct WrappedText {
        const char* what;
        RealFloat columns;
        String text, lines;
    };

    void ExpectLines(std::initializer_list<WrappedText> cases) {
        for (const auto& [what, columns, text, lines] : cases) {
            SCOPED_TRACE(what);
            // Nothing but the width changes from case to case; 0 turns wrapping off.
            parameters.m_size.width = columns * kColumn;
            EXPECT_EQ(Read(text), lines);
        }
    }

    ToolEngine engine;
    LayoutParameters parameters{.m_multiline = true};
};

TEST_F(Layouts, linesBreakBetweenWords) {
    // Blanks at a break stay on the line even beyond its width: "ab cd  " has 7 columns where 5
    // are allowed. A carriage return and a line feed each end a line, hence the blank one. After a
    // tab, cde would run from column 8 to 11, beyond 10. Two ideographs fit into 42 pixels, but
    // the full stop may not begin a line, so the one before it moves down too.
    ExpectLines({
        {"blanks hang", 5, u"ab cd  ef", u"ab cd  |ef"},
        {"back to the last blank", 5, u"abc def", u"abc |def"},
        {"after a hyphen", 5, u"ab-cde", u"ab-|cde"},
        {"a long word is cut", 3, u"abcdefg", u"abc|def|g"},
        {"at least one glyph", 0.1f, u"ab", u"a|b"},
        {"no width, no wrapping", 0, u"abc def", u"abc def"},
        {"line feeds", 9, u"a\nb\n", u"a|b"},
        {"a blank line", 9, u"a\r\nb", u"a||b"},
        {"white space that the font lacks", 0, u"\ta\tb", u"ab"},
        {"after a tab", 10, u"ab\tcde", u"ab|cde"},
        {"marks and separators show nothing", 9, u"a\u200eb\u2029c", u"abc"},
        {"between ideographs, but not before a full stop", 3.5f, u"中文。中", u"中|文。|中"},
    });
}

TEST_F(Layouts, aWordBreaksAtASoftHyphenWithAHyphenThatFits) {
    ExpectLines({
        {"where it just fits", 7, u"Sonder\u00adraum", u"Sonder-|raum"},
        {"or back to the last blank", 7, u"ab cdef\u00adgh", u"ab |cdefgh"},
        {"or to an earlier one", 6, u"ab\u00adcdef\u00adghi", u"ab-|cdef-|ghi"},
        {"or the word is cut, but not there", 3, u"abc\u00addef", u"ab|c-|def"},
        {"nor before an accent", 3, u"abx\u0302\u00addef", u"ab|x\u0302-|def"},
        {"nowhere else", 9, u"\u00adab\u00ad\u00adc\u00ad", u"abc"},
        {"at the end of a text that wraps", 3, u"abc def \u00ad", u"abc |def "},
        {"before a line feed", 9, u"ab\u00ad\nc", u"ab|c"},
        {"alone in a paragraph", 9, u"a\n\u00ad\nb", u"a||b"},
        {"before and after a blank", 4, u"abc\u00ad \u00addef", u"abc |def"},
        {"after a hyphen", 5, u"ab-\u00adcde", u"ab-|cde"},
        {"before a full stop", 4, u"abcd\u00ad.", u"abcd|."},
        {"not in a font that has no hyphen", 4, u"\u30a2\u00ad\u30fc\u30fc", u"\u30a2\u30fc|\u30fc"},
    });
}

TEST_F(Layouts, theHyphenLooksLikeTheWordAndStandsAtItsEnd) {
    parameters.m_size.width = 60;
    RichTextVisualAttributes look = Colored(Color::Black);
    look.m_height = 30;
    // The soft hyphen stands in the white run after the word, so the look of the visible one has
    // to come from the b before it.
    const List<GlyphInstance> glyphs = Lay(Sequence({Span(look, Plain(u"ab")), Plain(u"\u00adcdef")}))->m_glyphs;
    // Six letters and the hyphen, which is at index 2.
    ASSERT_EQ(glyphs.size(), 7u);
    EXPECT_EQ(glyphs[2].m_font, glyphs[1].m_font);
    EXPECT_EQ(glyphs[2].m_colors, glyphs[1].m_colors);

    parameters.m_size.width = 35;
    // A line from right to left ends at its left, so the hyphen comes first. In the next text the
    // broken word runs from left to right, and the hyphen stands to the right of its f.
    EXPECT_EQ(Read(u"\u05d0\u05d1\u00ad\u05d2\u05d3", kTestFace), u"-\u05d1\u05d0|\u05d3\u05d2");
    EXPECT_EQ(Read(u"\u05d0 f\u00adab", kTestFace), u"f- \u05d0|ab");
}

TEST_F(Layouts, scriptsAreShapedAndReordered) {
    // The first strong letter sets the direction of the paragraph: this one runs from left to
    // right, the next from right to left, with its brackets mirrored.
    EXPECT_EQ(Read(u"a \u05d0\u05d1 12 b", kTestFace), u"a 12 \u05d1\u05d0 b");
    EXPECT_EQ(Read(u"\u05d0(\u05d1) ab", kTestFace), u"ab (\u05d1)\u05d0");
    // Initial, medial and final forms, read from the left and so in reverse.
    EXPECT_EQ(Read(u"\u0633\u0644\u0645", kTestFace), u"\ufee2\ufee0\ufeb3");
    EXPECT_EQ(Read(u"e\u0301", kTestFace), u"\u00e9");
    EXPECT_EQ(Read(u"\u2068\u05d0\u2069, \u2068\u05d1\u2069", kTestFace), u"\u05d0, \u05d1") << "isolated names";

    parameters.m_size.width = 30;
    // The blank at the wrap ends the first line, which puts it at the far left.
    EXPECT_EQ(Read(u"\u05d0\u05d1 \u05d2\u05d3", kTestFace), u" \u05d1\u05d0|\u05d3\u05d2");
}

TEST_F(Layouts, tabsLeadToStopsEightBlanksApart) {
    struct Case {
        const char* what;
        String text;
        RealFloat column;  // of the last letter
        // Unless a case says otherwise, the last letter ends the line. This also holds for "ab\t",
        // whose tab at the end adds no width.
        RealFloat width = column + 1;
    };
    for (const auto& [what, text, column, width] : std::initializer_list<Case>{
             {"a tab", u"ab\tc", 8},
             {"as wide as a blank", u"abcdefg\th", 8},
             {"from one stop to the next", u"abcdefgh\ti", 16},
             {"at the start of a line", u"\ta", 8},
             {"two tabs", u"a\t\tb", 16},
             {"in each line anew", u"abc\nd\te", 8},
             {"at the end of a line", u"ab\t", 1},
         }) {
        SCOPED_TRACE(what);
        const Ref<ListGlyphLayout> layout = Lay(Plain(text));
        EXPECT_EQ(PenOf(layout->m_glyphs.back()).x, column * kColumn);
        EXPECT_EQ(layout->m_extents.width, width * kColumn);
    }

    // A line from right to left counts them from its right end.
    const RealFloat stop = 8 * Lay(Plain(u" "), kTestFace)->m_glyphs.front().m_glyph->m_advance.x;
    // Right alignment puts the right end of the line at 0, so the pens are negative and the first
    // stop lies at -stop.
    parameters.m_horzAlignment = TextHorzAlignment::Right;
    for (const auto* text : {u"\u05d0\t\u05d1", u"\u05d0\u05d0\u05d0\t\u05d1\t", u"\t\u05d1"}) {
        const Ref<ListGlyphLayout> layout = Lay(Plain(text), kTestFace);
        const GlyphInstance& leftmost = layout->m_glyphs.front();
        // From right to left it is the right edge of a letter that meets the stop, hence the
        // advance.
        EXPECT_EQ(PenOf(leftmost).x + leftmost.m_glyph->m_advance.x, -stop);
        EXPECT_EQ(PenOf(leftmost).x, -layout->m_extents.width);
    }
}

// Each character is the glyph of its number, and character 0 has one too.
struct NumberedFont : LEFontInstance {
    // Without a shaper and without tables, the layout has nothing but the character mapping to go
    // by.
    Shaper* getShaper() const override { return nullptr; }
    std::span<const std::byte> getFontTable(uint32_t) const override { return {}; }
    int getUnitsPerEM() const override { return 1; }
    // The result is at least 1, so character 0 doesn't look like one that is missing.
    GlyphIndex mapCharToGlyph(CodePoint character) const override { return std::max(character, 1); }
    // With an advance of 1 for each glyph, positions are plain counts.
    Vector2 getGlyphAdvance(GlyphIndex) const override { return {1, 0}; }
    float getXPixelsPerEm() const override { return 1; }
    float getYPixelsPerEm() const override { return 1; }
    float getScaleFactorX() const override { return 1; }
    float getScaleFactorY() const override { return 1; }
    int getAscent() const override { return 1; }
    int getDescent() const override { return 0; }
    int getLeading() const override { return 0; }
};

TEST(ParagraphLayout, onlyBlanksLieOutsideALineFromRightToLeft) {
    const NumberedFont font;
    UErrorCode status = U_ZERO_ERROR;
    // The sign U+06DD ends the line and so stands leftmost. Taken for a hanging blank, it would be
    // set to the left of 0.
    ParagraphLayout endOfVerse(u"\u05d0 \u06dd", {{&font, 3}}, /*softHyphens=*/{}, /*blankWidth=*/1, status);
    EXPECT_EQ(endOfVerse.nextLine(0)->front().position.x, 0);
}

TEST(Shaper, arabicIsJoinedInAFontThatHasCharacterZero) {
    const NumberedFont font;
    const std::u16string_view word = u"\u0633\u0644\u0645";
    std::vector<ShapedGlyph> glyphs;
    // The glyphs come out in the order of the text, unlike in Read. Since the font has no tables,
    // the joined shapes are found as characters of their own, from U+FEB3 on.
    Shaper().Shape(word, {&font, 0, 3, USCRIPT_ARABIC, /*rightToLeft=*/true}, glyphs);
    std::vector<GlyphIndex> shown;
    std::ranges::transform(glyphs, std::back_inserter(shown), &ShapedGlyph::index);
    EXPECT_EQ(shown, (std::vector<GlyphIndex>{0xfeb3, 0xfee0, 0xfee2}));
}

TEST_F(Layouts, pairsAreKernedToWholePixels) {
    const auto widthOf = [&](const String& text) { return Lay(Plain(text), kTestFace)->m_extents.width; };
    // The o moves 3 whole pixels under the T. A soft hyphen that isn't used must not part the
    // pair.
    EXPECT_EQ(widthOf(u"To"), widthOf(u"T") + widthOf(u"o") - 3);
    EXPECT_EQ(widthOf(u"T\u00ado"), widthOf(u"To"));
}

TEST_F(Layouts, theLastLineThatFitsIsTruncated) {
    struct Case {
        const char* what;
        int ellipsis;
        RealFloat columns;
        String expected;
    };
    parameters.m_multiline = false;
    // The whole text has 13 columns. With the ellipsis counted in, "one two…" needs 8 of 7, so two
    // goes as well. The ellipsis is kept even where it doesn't fit itself.
    for (const auto& [what, ellipsis, columns, expected] : std::initializer_list<Case>{
             {"at a character", TextEllipsis::CutCharacter, 6, u"one tw"},
             {"without its last blank", TextEllipsis::CutCharacter, 4, u"one"},
             {"with an ellipsis", TextEllipsis::Character, 6, u"one t…"},
             {"at a word", TextEllipsis::CutWord, 6, u"one"},
             {"after a word that just fits", TextEllipsis::CutWord, 7, u"one two"},
             {"with an ellipsis after a word", TextEllipsis::Word, 7, u"one…"},
             {"to the ellipsis alone", TextEllipsis::Word, 0.5f, u"…"},
             {"not when all fits", TextEllipsis::Word, 13, u"one two three"},
         }) {
        SCOPED_TRACE(what);
        parameters.m_ellipsis = ellipsis;
        parameters.m_size.width = columns * kColumn;
        EXPECT_EQ(Read(u"one two three"), expected);
    }
    parameters.m_ellipsis = TextEllipsis::Character;
    // An ideograph of 20 pixels and the ellipsis of 12 fit into 42 pixels; a second ideograph
    // would make it 52.
    parameters.m_size.width = 3.5f * kColumn;
    EXPECT_EQ(Read(u"中文中文"), u"中…") << "the ideographs' font has none";
}

TEST_F(Layouts, withoutABlankTheCutFallsBetweenCharacters) {
    // Assigning the whole struct drops what the fixture has set, too. The width is 84 pixels: four
    // ideographs fit, but beside an ellipsis just three.
    parameters = {.m_size = {7 * kColumn, 0}};
    for (const auto& [ellipsis, title, word] :
         {std::tuple{TextEllipsis::Word, u"中文中…", u"Donaud…"}, {TextEllipsis::CutWord, u"中文中文", u"Donauda"}}) {
        parameters.m_ellipsis = ellipsis;
        EXPECT_EQ(Read(u"中文中文中文"), title);
        EXPECT_EQ(Read(u"Donaudampfer"), word);
    }
    parameters = {.m_size = {3.5f * kColumn, 0}, .m_ellipsis = TextEllipsis::Character};
    EXPECT_EQ(Read(u"x\u0302x\u0302x\u0302x\u0302"), u"x\u0302x\u0302…") << "an accent stays with its letter";
}

TEST_F(Layouts, aLineFromRightToLeftIsCutAtItsEndToo) {
    // Sorts the glyphs from left to right, so that front and back mean the ends of the line on
    // screen.
    const auto glyphsOf = [&](int ellipsis) {
        parameters.m_ellipsis = ellipsis;
        List<GlyphInstance> glyphs = Lay(Plain(u"\u05d0\u05d1\u05d2 \u05d3\u05d4\u05d5"), kTestFace)->m_glyphs;
        std::ranges::sort(glyphs, {}, [](const GlyphInstance& glyph) { return PenOf(glyph).x; });
        return glyphs;
    };
    const List<GlyphInstance> whole = glyphsOf(TextEllipsis::Word);
    // The line is now too narrow by the width of its rightmost letter, which is the first of the
    // text.
    parameters = {.m_size = {PenOf(whole.back()).x, 0}, .m_fadingDirection = TextFadingDirection::Right};
    const List<GlyphInstance> cut = glyphsOf(TextEllipsis::Word);
    // The three letters of the first word and the ellipsis.
    ASSERT_EQ(cut.size(), 4u);
    EXPECT_EQ(PenOf(cut.front()).x, 0);
    // Fading to the right was asked for, yet it falls on the left, where a line from right to left
    // ends.
    EXPECT_EQ(cut.front().m_colors[Corner::TopLeft].a, 0) << "where it is cut it fades";
    EXPECT_EQ(cut.front().m_colors[Corner::TopRight].a, 1);
    for (int fromRight = 1; fromRight <= 3; ++fromRight) {
        EXPECT_EQ(cut[4 - fromRight].m_glyph, whole[whole.size() - fromRight].m_glyph);
    }
}

TEST_F(Layouts, theEllipsisStaysInTheBox) {
    for (const auto ellipsis : {TextEllipsis::Character, TextEllipsis::Word}) {
        parameters = {.m_ellipsis = ellipsis};
        // Many widths are tried because narrow letters, kerning and rounding shift the cut from
        // pixel to pixel.
        for (RealFloat width = 20; width < 200; ++width) {
            parameters.m_size.width = width;
            const GlyphInstance last = Lay(Plain(u"Willi will ill im Lilienmilieu filmen"), kTestFace)->m_glyphs.back();
            EXPECT_LE(PenOf(last).x + last.m_glyph->m_advance.x, width);
        }
    }
}

TEST_F(Layouts, aCutLineOfImagesEndsWithDotsInTheColourOfTheText) {
    const RichTextRef image = MakeRef<RichTextImage>(MakeQuadrants(40, 30), RichTextImageVerticalAlignment::Bottom);
    parameters = {.m_size = {100, 0}, .m_ellipsis = TextEllipsis::Character, .m_mainColor = Color::Black};
    const Ref<ListGlyphLayout> layout = Lay(Sequence({image, image, image}));
    ASSERT_EQ(layout->m_glyphs.size(), 2u);
    // The baseline lies at 35, as the image stands 30 high on a descent of 5.
    EXPECT_EQ(PenOf(layout->m_glyphs.back()), (Vector2{40, 35}));
    EXPECT_TRUE(layout->m_glyphs.back().m_font);
    // Lay puts white around the images, so black must come from m_mainColor.
    EXPECT_EQ(layout->m_glyphs.back().m_colors.front(), Color::Black);
}

TEST_F(Layouts, linesEndAtTheHeightOrTheCount) {
    parameters.m_ellipsis = TextEllipsis::Character;
    // A line that doesn't fit in full is left out, so 2.9 heights hold two lines, and the second
    // one takes the ellipsis.
    parameters.m_size = {6 * kColumn, 2.9f * kLine};
    EXPECT_EQ(Read(u"one two three four"), u"one |two t…");
    // Both lines are complete in themselves, so the dropped third one leaves no ellipsis.
    EXPECT_EQ(Read(u"one\ntwo\nthree"), u"one|two");

    parameters.m_labelHeightMode = TextHeightMode::MaxLineCount;
    parameters.m_maxLineCount = 3;
    EXPECT_EQ(Read(u"one two three four"), u"one |two |three…");
    // The height set above no longer counts here.
    parameters.m_labelHeightMode = TextHeightMode::Unlimited;
    EXPECT_EQ(Read(u"one two three four"), u"one |two |three |four");
}

TEST_F(Layouts, onlyATruncatedLineFades) {
    parameters = {
        .m_size = {3 * kColumn, 0}, .m_fadingDirection = TextFadingDirection::Right, .m_fadingEdgeStrength = 0.75f};
    const auto alphas = [](const GlyphInstance& instance) {
        const CornerColors& colors = instance.m_colors;
        return std::array{colors[0].a, colors[1].a, colors[2].a, colors[3].a};
    };
    // Three letters fill three columns exactly, so nothing is cut and nothing fades.
    EXPECT_EQ(alphas(Lay(Plain(u"abc"))->m_glyphs.back()), (std::array{1.0f, 1.0f, 1.0f, 1.0f}));
    EXPECT_EQ(alphas(Lay(Plain(u"abcd"))->m_glyphs[1]), (std::array{1.0f, 1.0f, 1.0f, 1.0f}));
    // A strength of 0.75 leaves an alpha of 0.25 at the edge. Corners 2 and 3 are the right ones,
    // 0 and 2 the upper ones.
    EXPECT_EQ(alphas(Lay(Plain(u"abcd"))->m_glyphs.back()), (std::array{1.0f, 1.0f, 0.25f, 0.25f}));
    parameters.m_fadingDirection = TextFadingDirection::Top;
    // Towards the top the middle glyph fades as well, while towards the right it didn't.
    EXPECT_EQ(alphas(Lay(Plain(u"abcd"))->m_glyphs[1]), (std::array{0.25f, 1.0f, 0.25f, 1.0f}));
}

TEST_F(Layouts, eachLineIsAlignedByItsOwnWidth) {
    for (const auto& [alignment, share] :
         {std::pair{TextHorzAlignment::Center, 0.5f}, {TextHorzAlignment::Right, 1.0f}}) {
        parameters.m_horzAlignment = alignment;
        const Ref<ListGlyphLayout> layout = Lay(Plain(u"abc  \nd"));
        // The blanks at the end don't count: abc is 36 pixels wide and starts at -18 when centred
        // and at -36 when aligned right.
        EXPECT_EQ(PenOf(layout->m_glyphs.front()), (Vector2{-3 * kColumn * share, kLine}));
        EXPECT_EQ(PenOf(layout->m_glyphs.back()), (Vector2{-kColumn * share, 2 * kLine}));
        EXPECT_EQ(layout->m_extents, (SizeF{3 * kColumn, 2 * kLine}));
    }
}

TEST_F(Layouts, theBlankAtAWrapDoesNotMoveALineFromRightToLeft) {
    for (const auto alignment : {TextHorzAlignment::Left, TextHorzAlignment::Center, TextHorzAlignment::Right}) {
        parameters = {.m_size = {30, 0}, .m_multiline = true, .m_horzAlignment = alignment};
        const auto startOf = [&](const String& text) {
            const List<GlyphInstance> glyphs = Lay(Plain(text), kTestFace)->m_glyphs;
            // The blank at the wrap is the leftmost glyph but has no size, so the first one with a
            // width is the word's.
            return PenOf(*std::ranges::find_if(glyphs, [](const auto& it) { return it.m_glyph->m_size.width > 0; })).x;
        };
        EXPECT_EQ(startOf(u"\u05d0\u05d1 \u05d2\u05d3"), startOf(u"\u05d0\u05d1"));
    }
}

TEST_F(Layouts, aCutLineIsAlignedByWhatIsLeftOfIt) {
    parameters = {.m_size = {6 * kColumn, 0}, .m_ellipsis = TextEllipsis::CutWord};
    for (const auto& [alignment, start] :
         {std::pair{TextHorzAlignment::Center, -1.5f}, {TextHorzAlignment::Right, -3.0f}}) {
        // What is left is abc with 3 columns. Counting the blank after it would give -2 when
        // centred, and the box of 6 columns would give -3.
        parameters.m_horzAlignment = alignment;
        EXPECT_EQ(PenOf(Lay(Plain(u"abc defg"))->m_glyphs.front()).x, start * kColumn);
    }
}

TEST_F(Layouts, lineHeightsFollowTheModeAndTheMainFace) {
    const RichTextRef image = MakeRef<RichTextImage>(MakeQuadrants(40, 30), RichTextImageVerticalAlignment::Bottom);
    struct Case {
        const char* what;
        int mode;
        RealFloat given;
        RichTextRef content;
        RealFloat expected;
    };
    for (const auto& [what, mode, given, content, expected] : std::initializer_list<Case>{
             {"fixed", TextLineHeightMode::Fixed, 10, Plain(u"a"), 10},
             {"an image needs more", TextLineHeightMode::Fixed, 10, Sequence({Plain(u"a"), image}), 35},
             {"a fallback font changes nothing", TextLineHeightMode::Fixed, 0, Plain(u"中"), kLine},
             {"proportional", TextLineHeightMode::Proportional, 2, Plain(u"a"), 2 * kLine},
             {"a fixed blank line", TextLineHeightMode::Fixed, 10, Plain(u"a\n\nb"), 30},
             {"a proportional blank line", TextLineHeightMode::Proportional, 2, Plain(u"a\n\nb"), 6 * kLine},
             {"no mode", 0, 10, Plain(u"a"), 0},
             {"nothing but line feeds", TextLineHeightMode::Fixed, 0, Plain(u"\n\n"), 2 * kLine},
         }) {
        SCOPED_TRACE(what);
        parameters.m_lineHeightMode = mode;
        // Both fields get the value, and the mode decides which one is used.
        parameters.m_lineHeight = parameters.m_lineHeightFactor = given;
        EXPECT_EQ(Lay(content)->m_extents.height, expected);
    }
}

TEST_F(Layouts, aParagraphWithoutAFontIsLeftOut) {
    RichTextLayoutRuns runs;
    runs.Append(u"a", FindFont(20), Color::White);
    // The run without a font spoils its whole paragraph, so a goes with b, and the c after the
    // line feed is the one glyph left. The layout still succeeds.
    runs.Append(u"b", nullptr, Color::White);
    runs.Append(u"\nc", FindFont(20), Color::White);
    const CapturedTraces traces;
    ListGlyphLayout layout;
    EXPECT_TRUE(LayoutICU::Layout(layout, runs, parameters));
    EXPECT_EQ(layout.m_glyphs.size(), 1u);
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "Failed to get font for run 1 - 2 (b)"));
}

// ---- Soft shadows

TEST_F(Layouts, aSoftShadowLiesEvenlyAroundItsGlyphs) {
    for (const auto alignment : {TextHorzAlignment::Left, TextHorzAlignment::Center, TextHorzAlignment::Right}) {
        parameters.m_horzAlignment = alignment;
        // The blanks push the square away from the start of the line, so a shadow placed by the
        // line instead of the glyphs would miss it.
        const Ref<ListGlyphLayout> layout = Lay(Plain(u"  \u25a0"));
        const SoftShadow shadow = SoftShadow::BuildShadowBuffer(*layout, alignment, 2.5f);
        EXPECT_EQ(std::ranges::max(shadow.pixels), 255);

        Vector2 moment;
        for (int y = 0; y < shadow.height; ++y) {
            for (int x = 0; x < shadow.width; ++x) {
                // The middle of the pixel, moved by the area from the buffer to the layout.
                // Weighted by the pixels, these points give the centre of gravity of the shadow,
                // which must lie within a pixel of the square's.
                const Vector2 centre{shadow.area.left + x + 0.5f, shadow.area.top + y + 0.5f};
                moment = moment + centre * shadow.pixels.data()[y * shadow.width + x];
            }
        }
        const RealFloat mass = std::accumulate(shadow.pixels.begin(), shadow.pixels.end(), 0.0f);
        const RectangleF square = layout->m_glyphs.back().GetArea();
        EXPECT_NEAR(moment.x / mass, (square.left + square.right) / 2, 1);
        EXPECT_NEAR(moment.y / mass, (square.top + square.bottom) / 2, 1);
    }
}

TEST_F(Layouts, anAbsurdSoftnessGivesNoShadow) {
    const Ref<ListGlyphLayout> layout = Lay(Plain(u"a"));
    const CapturedTraces traces;
    for (const RealFloat softness : {0.0f, -3.0f, NAN, INFINITY, 1500.0f, 1e30f}) {
        EXPECT_TRUE(SoftShadow::BuildShadowBuffer(*layout, 0, softness).pixels.empty()) << softness;
    }
    // None of the six values gives pixels, but just two of them get as far as a failed allocation.
    EXPECT_EQ(traces.Count("Failed to allocate shadow buffer"), 2);
}

TEST(ShadowBuilder, spreadsAPointAndContinuesTheEdges) {
    std::vector<uint8_t> image = {0, 0, 0, 0, 255, 0, 0, 0, 0};
    ShadowBuilder::BlurImage(image.data(), 3, 3, 1);
    // The point spreads alike in both directions and grows by a factor of about 1.8 per step: 17,
    // 31, 58.
    EXPECT_EQ(image, (std::vector<uint8_t>{17, 31, 17, 31, 58, 31, 17, 31, 17}));

    std::vector<uint8_t> flat(4, 100);
    ShadowBuilder::BlurImage(flat.data(), 2, 2, 5);
    // If the outside counted as 0, so wide a blur would darken an image of 2 by 2 heavily. The
    // tolerance of 2 is for rounding.
    EXPECT_GE(std::ranges::min(flat), 98);
}

}
}
