#pragma once

#include "text/glyphs/ListGlyphLayout.h"
#include "text/layout/LayoutParameters.h"
#include "text/layout/ParagraphLayout.h"
#include "text/rich/RichTextLayoutRuns.h"

namespace morvik::tilano {

class ICUInterface;

// Lays a text out in a box: stacks the lines of its paragraphs until the box is full, and truncates the last.
// y runs down from the top of the first line, and a line's baseline is its bottom. Layout thread.
class LayoutICU {
public:
    // False, after a trace, when a paragraph is refused. One with a character that has no font is left out.
    static bool Layout(IGlyphLayout& layout, const RichTextLayoutRuns& runs, const LayoutParameters& parameters);

private:
    using Line = ParagraphLayout::Line;
    using Run = RichTextLayoutRuns::Run;

    struct MeasuredLine {
        Line glyphs;
        SizeF extents;
    };

    // The paragraph's share of the runs.
    struct Adapters {
        std::vector<std::unique_ptr<ICUInterface>> owned;
        FontRuns fonts;
    };

    LayoutICU(IGlyphLayout& layout, const RichTextLayoutRuns& runs, const LayoutParameters& parameters);

    bool Layout();
    bool LayoutParagraph(int start, int limit);
    std::optional<Adapters> CreateFontInstances(int start, int limit);
    std::unique_ptr<ICUInterface> CreateFontInstance(const Run& run, const String& text) const;
    std::vector<int> FindSoftHyphens(int start, int limit) const;
    Ref<Font> FindNearestFont(const Run& run) const;
    // By the main font, so that the tab stops of all lines are the same. 0 in a paragraph without tabs.
    RealFloat MeasureBlankForTabs() const;

    void LayoutLines(ParagraphLayout& paragraph);
    std::optional<MeasuredLine> NextLine(ParagraphLayout& paragraph, float width) const;
    bool LineFitsVertically(int lineNumber, RealFloat height) const;
    void TryGetLongLine(ParagraphLayout& paragraph, int linesBefore, MeasuredLine& line) const;
    void AddLine(MeasuredLine line, bool truncated);

    SizeF CalculateLineExtents(const Line& line) const;
    RealFloat CalculateLineHeight(const Line& line) const;
    int GetLineLimitedHeight(const Line& line) const;
    Vector2 CalculateLinePosition(const SizeF& lineExtents) const;

    // The number of the last glyph to show, which may become the ellipsis.
    int DetermineLineTruncation(const Line& line) const;
    // Whether the line may end after so many glyphs: not with a blank, nor between a letter and its accent, and only
    // where the ellipsis fits.
    bool MayCutAfter(const Line& line, int count, bool wholeWords) const;
    // Of a line that ends with that glyph, or with the ellipsis in its place.
    RealFloat ShownWidth(const ParagraphLayout::PlacedGlyph& last) const;
    void LayoutLineGlyphs(const Line& line, const SizeF& shown, std::optional<int> last);
    // In the font of the run whose place it takes, or in one that has it. In an image's place it looks like the text.
    GlyphInstance PlaceEllipsis(const ICUInterface& run, const Vector2& pen) const;
    void Fade(CornerColors& colors, bool isFirst, bool isLast) const;
    bool IsSpace(const ParagraphLayout::PlacedGlyph& glyph) const;
    bool IsAccent(const ParagraphLayout::PlacedGlyph& glyph) const;
    bool HasEllipsis() const;

    IGlyphLayout& m_layout;
    const RichTextLayoutRuns& m_runs;
    const LayoutParameters& m_parameters;

    String m_paragraph;
    bool m_rightToLeft = false;  // the paragraph
    size_t m_firstRun = 0;       // those before it end before the paragraph
    SizeF m_extents;
    int m_lineCount = 0;
    bool m_full = false;
};

}
