#pragma once

#include "text/layout/Shaper.h"

#include <unicode/ubidi.h>

#include <optional>
#include <string>

namespace morvik::tilano {

struct FontRun {
    const LEFontInstance* font;
    int limit;  // it starts where the one before ends
};

// They cover a paragraph.
using FontRuns = std::vector<FontRun>;

// Breaks one paragraph into lines of glyphs. Its first letter decides its direction. It is shaped once, whole, and
// the lines only pick from those glyphs. Text and fonts must outlive it and its lines. Belongs to one thread.
class ParagraphLayout {
public:
    struct PlacedGlyph {
        const LEFontInstance* font;
        GlyphIndex index;  // may be a filler
        int character;     // its place in the paragraph
        Vector2 position;  // of the pen, in whole pixels from the line's left end on its baseline
    };

    // From left to right.
    using Line = std::vector<PlacedGlyph>;

    // When `status` is a failure there are no lines. Tab stops are eight blanks of that width apart. Soft hyphens
    // lie within words, each given by the character after it, in ascending order.
    ParagraphLayout(std::u16string_view text, const FontRuns& fonts, std::vector<int> softHyphens, float blankWidth,
                    UErrorCode& status);

    bool IsRightToLeft() const { return ubidi_getParaLevel(m_bidi.getAlias()) % 2 == 1; }

    // As many whole words as fit, and of the next what fits up to a soft hyphen, with its hyphen; of a single word that
    // does not, as many glyphs, but at least one. The white space after the last word need not fit, and lies outside
    // the line: from right to left, before its left end. Without a positive width it is all the rest. None after the
    // last line.
    std::optional<Line> nextLine(float width);

    // The same without making the line.
    void skipLine(float width) { m_lineStart = FindLineEnd(width); }

    // Starts again at the first line.
    void reflow() { m_lineStart = 0; }

private:
    int Length() const { return static_cast<int>(m_text.size()); }

    void ShapeRuns(const FontRuns& fonts, const UBiDiLevel* levels);
    void Shape(const StyleRun& run);

    // The first glyph of that character or a later one.
    size_t GlyphAt(int character) const;
    // On the way there it gives the line's tabs their widths, and its end a hyphen if it needs one.
    int FindLineEnd(float width);
    void StretchTab(ShapedGlyph& tab, float used) const;
    int FindBreakBefore(int character, float width);
    // Ends the line with a hyphen before that character, or returns false when it does not fit or the font has none.
    bool HyphenateBefore(int character, float width);
    int FindCutBefore(int character) const;
    // Of the line that was taken last, and starts there.
    float WidthOfBlanksAtEnd(int start) const;
    void AppendGlyphs(int start, int limit, bool rightToLeft, Line& line, float& pen) const;

    const std::u16string_view m_text;
    const std::u16string m_bidiText;
    const float m_blankWidth;
    icu::LocalUBiDiPointer m_bidi;
    icu::LocalUBiDiPointer m_lineBidi;
    const std::vector<int> m_softHyphens;
    std::vector<int> m_breaks;          // where else a line may start; found when the first line overflows
    std::vector<ShapedGlyph> m_glyphs;  // in logical order
    int m_lineStart = 0;
    std::optional<ShapedGlyph> m_hyphen;  // at the end of the line before that
};

}
