/*
 * Lays out rich text paragraph by paragraph: font adapters are made for its runs, ICU breaks it
 * into lines, and each line is measured, cut if it is the last that fits, aligned and added to the
 * layout as glyph instances. The extents and the line count grow with each line; they give the
 * next line its place and decide whether there is room for it. Paragraphs must be handled in text
 * order, as the search for runs only moves forward. Once the layout is full, the remaining text is
 * left out.
 */
#include "text/layout/LayoutICU.h"

#include "text/fallback/FontFallback.h"
#include "text/fonts/FontLibrary.h"
#include "text/layout/ICUFontImageInterface.h"
#include "text/layout/ICUFontInterface.h"

#include "content/LibraryManager.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"

#include <unicode/uchar.h>

namespace morvik::tilano {
namespace {

using PlacedGlyph = ParagraphLayout::PlacedGlyph;

constexpr CodePoint kEllipsis = 0x2026;

// The cast holds because the adapters given to ICU, and the one for blank paragraphs, come from
// CreateFontInstance.
const ICUInterface& AdapterOf(const PlacedGlyph& glyph) {
    return static_cast<const ICUInterface&>(*glyph.font);
}

RealFloat RightEdge(const PlacedGlyph& glyph) {
    return glyph.position.x + glyph.font->getGlyphAdvance(glyph.index).x;
}

// A line is cut at its right end. One that reads from right to left is cut as its mirror image, and so at its end too.
void Mirror(ParagraphLayout::Line& line) {
    // The line must not be empty, and its width has to be read before the order is reversed.
    // Glyphs at 0 and 10 with advances 10 and 20 make it 30 wide; mirrored, the second comes first
    // at 0 and the other follows at 20.
    const RealFloat width = RightEdge(line.back());
    std::ranges::reverse(line);
    for (PlacedGlyph& glyph : line) {
        glyph.position.x = width - RightEdge(glyph);
    }
}

// `pen` is the glyph's place in the mirror image of a line that is `width` wide.
void MirrorBack(GlyphInstance& instance, RealFloat pen, RealFloat width) {
    // The pen moves from `pen` to width - pen - advance, and the difference is added. In a width
    // of 30, a glyph with pen 20 and advance 10 moves by 30 - 40 - 10 = -20 to 0. The glyph's
    // shape is not mirrored, but its corner colors were chosen in the mirror image and so change
    // sides.
    instance.m_position.x += width - 2 * pen - instance.m_glyph->m_advance.x;
    std::swap(instance.m_colors[Corner::TopLeft], instance.m_colors[Corner::TopRight]);
    std::swap(instance.m_colors[Corner::BottomLeft], instance.m_colors[Corner::BottomRight]);
}

bool LineContainsImages(const ParagraphLayout::Line& line) {
    // An adapter without a font belongs to an image.
    return std::ranges::any_of(line, [](const PlacedGlyph& glyph) { return !AdapterOf(glyph).GetFont(); });
}

// The line height of the main face, in the size and style of that font.
RealFloat MainLineHeight(const String& mainFace, const Font& font) {
    // Taken before the font is read, which a reload changes in place.
    const FontLibrary::Reference library = LibraryManager::Instance().GetCurrentFontLibrary();
    const Ref<Font> mainFont = library->FindFont(font.GetAttributes().InFace(mainFace, font.GetFontFlags()));
    if (mainFont && mainFont->IsLayoutInfoValid()) {
        return mainFont->GetLineHeight();
    }
    Debug::Trace(TraceLevel::Warning, "Cannot find main font to estimate original font height\n");
    return font.GetLineHeight();
}

// A font that has the character, in the size and style of that one: the main face, or what stands in for it.
Ref<Font> FindFontFor(CodePoint character, const String& mainFace, const Font& font) {
    const FontLibrary::Reference library =
        LibraryManager::Instance().GetCurrentFontLibrary();  // keeps the font as it is
    const FontIdAttributes wanted = font.GetAttributes().InFace(mainFace, font.GetFontFlags());
    return FontFallback::Instance().GetChain(wanted)->GetFontForCharacter(character);
}

void TraceMissingFont(const RichTextLayoutRuns::Run& run, const String& text) {
    Debug::Trace(TraceLevel::Warning, "Failed to get font for run %d - %d (%s); codepoints follow:\n", run.start,
                 run.End(), text);
    for (const CodePoint character : text) {
        Debug::Trace(TraceLevel::Warning, "Codepoint: %x\n", character);
    }
    Debug::Trace(TraceLevel::Warning, "End codepoints\n");
}

}

bool LayoutICU::Layout(IGlyphLayout& layout, const RichTextLayoutRuns& runs, const LayoutParameters& parameters) {
    // A fresh object for each call, so that extents, line count and run position start anew.
    return LayoutICU(layout, runs, parameters).Layout();
}

LayoutICU::LayoutICU(IGlyphLayout& layout, const RichTextLayoutRuns& runs, const LayoutParameters& parameters)
    : m_layout(layout), m_runs(runs), m_parameters(parameters) {}

// ---- Paragraphs

bool LayoutICU::Layout() {
    const std::u16string_view text = m_runs.GetText().View();
    for (auto start = text.begin(); start != text.end() && !m_full;) {
        // For "ab\n\ncd" the paragraphs are 0 to 2, the blank 3 to 3, and 4 to 6.
        const auto limit = std::find_if(start, text.end(), IsLineBreak);
        if (!LayoutParagraph(start - text.begin(), limit - text.begin())) {
            return false;
        }
        // Steps over the break itself. A break at the very end opens no further line, since the
        // loop then stops.
        start = limit == text.end() ? limit : limit + 1;
    }
    m_layout.SetExtents(m_extents);
    return true;
}

bool LayoutICU::LayoutParagraph(int start, int limit) {
    m_paragraph = m_runs.GetText().Sub(start, limit - start);
    const bool blank = m_paragraph.empty();  // it is as high as the font of its line break
    // A blank paragraph borrows the range of its break. That character exists, because no
    // paragraph starts at the end of the text.
    const std::optional<Adapters> adapters = CreateFontInstances(start, blank ? start + 1 : limit);
    if (!adapters) {
        // A paragraph without a font is traced and left out, and the following ones are still laid
        // out. Only a failure within ICU ends the whole layout.
        return true;
    }
    if (blank) {
        // A single placeholder glyph carries the adapter into the usual height calculation; no
        // other member of it is read there.
        m_extents.height += CalculateLineHeight({{.font = adapters->owned.front().get()}});
        ++m_lineCount;
        return true;
    }
    UErrorCode status = U_ZERO_ERROR;
    // The placed glyphs point to the adapters, which must therefore live until the lines have been
    // added.
    ParagraphLayout paragraph(m_paragraph.View(), adapters->fonts, FindSoftHyphens(start, limit), MeasureBlankForTabs(),
                              status);
    if (U_FAILURE(status)) {
        Debug::Trace(TraceLevel::Error, "Unable to layout paragraph: %s\n", m_paragraph);
        return false;
    }
    m_rightToLeft = paragraph.IsRightToLeft();
    // As long as no line had any width, each paragraph may still set the direction, so the first
    // with visible text decides. This must come before LayoutLines, which changes the width.
    if (m_extents.width == 0) {
        m_layout.SetRightToLeft(m_rightToLeft);
    }
    LayoutLines(paragraph);
    return true;
}

std::optional<LayoutICU::Adapters> LayoutICU::CreateFontInstances(int start, int limit) {
    const List<Run>& runs = m_runs.GetRuns();
    // Skips the runs that end before this paragraph. The last one used stays current, as it may
    // reach into the next paragraph. The runs must cover `start`, or the loop would leave the
    // list.
    while (runs[m_firstRun].End() <= start) {
        ++m_firstRun;
    }
    Adapters adapters;
    for (const Run* run = &runs[m_firstRun]; run != runs.end() && run->start < limit; ++run) {
        const int from = std::max(run->start, start);
        const int to = std::min(run->End(), limit);
        const String text = m_runs.GetText().Sub(from, to - from);
        std::unique_ptr<ICUInterface> adapter = CreateFontInstance(*run, text);
        if (!adapter) {
            TraceMissingFont(*run, text);
            return std::nullopt;
        }
        // ICU wants the end of each stretch relative to the paragraph: runs 0 to 5 and 5 to 12
        // give a paragraph from 3 to 8 the ends 2 and 5. The address is taken before the adapter
        // is moved and stays valid, since only its owner moves.
        adapters.fonts.push_back({adapter.get(), to - start});
        adapters.owned.push_back(std::move(adapter));
    }
    return adapters;
}

std::unique_ptr<ICUInterface> LayoutICU::CreateFontInstance(const Run& run, const String& text) const {
    if (run.image) {
        return std::make_unique<ICUFontImageInterface>(MakeRef<ImageGlyph>(run.image),
                                                       SaturatingCast<int>(run.imageDescent),
                                                       SaturatingCast<int>(run.imageAscentExtra));
    }
    // White space needs no glyph of its own font, so it may borrow one nearby. Other text without
    // a font yields null, and with it the paragraph is given up.
    const bool borrowsFont = !run.font && std::ranges::all_of(text.View(), IsWhitespace);
    const Ref<Font> font = borrowsFont ? FindNearestFont(run) : run.font;
    return font ? std::make_unique<ICUFontInterface>(font, run.color) : nullptr;
}

// Only those within words count: elsewhere a line may break without, or not at all.
std::vector<int> LayoutICU::FindSoftHyphens(int start, int limit) const {
    const List<int>& all = m_runs.GetSoftHyphens();
    std::vector<int> found;
    // The list has to be sorted. With start 10, limit 20 and hyphens at 10, 14 and 20 only 14
    // remains, reported as 4 if a letter or digit stands there.
    for (auto place = std::ranges::upper_bound(all, start); place != all.end() && *place < limit; ++place) {
        if (u_isalnum(m_paragraph.GetChar(*place - start))) {
            found.push_back(*place - start);
        }
    }
    return found;
}

Ref<Font> LayoutICU::FindNearestFont(const Run& run) const {
    const List<Run>& runs = m_runs.GetRuns();
    const auto hasFont = [](const Run& other) { return other.font != nullptr; };
    // The address of `run` serves as an iterator, so it must be an element of the list and not a
    // copy. The reverse iterator begins with the run before it; fonts after it are tried next, and
    // the main font last.
    if (const auto before = std::find_if(std::reverse_iterator(&run), runs.rend(), hasFont); before != runs.rend()) {
        return before->font;
    }
    const Run* after = std::find_if(&run, runs.end(), hasFont);
    return after != runs.end() ? after->font : m_parameters.m_mainFont;
}

RealFloat LayoutICU::MeasureBlankForTabs() const {
    // The font is looked up only for paragraphs with a tab, since nothing else needs the width.
    const Font* look = m_paragraph.ContainsChar(u'\t') ? m_parameters.m_mainFont.get() : nullptr;
    const Ref<Font> font = look ? FindFontFor(u' ', m_parameters.m_mainFontFace, *look) : nullptr;
    if (!font) {
        return 0;
    }
    const ICUFontInterface adapter(font, Color::White);
    return adapter.getGlyphAdvance(adapter.mapCharToGlyph(u' ')).x;
}

// ---- Lines

// Only a line that its own paragraph's next one cannot follow is truncated.
void LayoutICU::LayoutLines(ParagraphLayout& paragraph) {
    const RealFloat width = m_parameters.m_size.width;
    std::optional<MeasuredLine> line = NextLine(paragraph, width);
    // If not even the first line fits, the paragraph is dropped whole and the layout ends.
    m_full = !line || !LineFitsVertically(m_lineCount + 1, m_extents.height + line->extents.height);
    for (int linesBefore = 0; line && !m_full; ++linesBefore) {
        std::optional<MeasuredLine> next = NextLine(paragraph, width);
        m_full = next &&
                 !LineFitsVertically(m_lineCount + 2, m_extents.height + line->extents.height + next->extents.height);
        if (m_full) {
            // This moves the paragraph's reading position, which does no harm because m_full ends
            // the loop.
            TryGetLongLine(paragraph, linesBefore, *line);
        }
        AddLine(std::move(*line), /*truncated=*/m_full);
        line = std::move(next);
    }
}

std::optional<LayoutICU::MeasuredLine> LayoutICU::NextLine(ParagraphLayout& paragraph, float width) const {
    std::optional<Line> line = paragraph.nextLine(width);
    if (!line) {
        return std::nullopt;
    }
    // Measured before the line is moved into the result, which would leave nothing to measure.
    const SizeF extents = CalculateLineExtents(*line);
    return MeasuredLine{std::move(*line), extents};
}

bool LayoutICU::LineFitsVertically(int lineNumber, RealFloat height) const {
    // The first line is accepted however high it is, so that a small box still shows something.
    if (lineNumber == 1) {
        return true;
    }
    if (!m_parameters.m_multiline) {
        return false;
    }
    // A limit of 0 means none, both here and for the line count.
    if (m_parameters.m_labelHeightMode == TextHeightMode::MaxHeight && m_parameters.m_size.height > 0) {
        return height <= m_parameters.m_size.height;
    }
    if (m_parameters.m_labelHeightMode == TextHeightMode::MaxLineCount && m_parameters.m_maxLineCount > 0) {
        return lineNumber <= m_parameters.m_maxLineCount;
    }
    return true;
}

// The last line takes all the rest of its paragraph, so that it can be cut at any character, unless that is too high.
void LayoutICU::TryGetLongLine(ParagraphLayout& paragraph, int linesBefore, MeasuredLine& line) const {
    const RealFloat width = m_parameters.m_size.width;
    // Starts over and skips the lines already added. The width must be the same as before, or the
    // breaks would fall elsewhere.
    paragraph.reflow();
    for (int skipped = 0; skipped < linesBefore; ++skipped) {
        paragraph.skipLine(width);
    }
    // A width of 0 asks for a line without a break.
    std::optional<MeasuredLine> rest = NextLine(paragraph, 0);
    if (rest && LineFitsVertically(m_lineCount + 1, m_extents.height + rest->extents.height)) {
        line = std::move(*rest);
        // The rest may be far wider than the box, but it will be cut, so 500 in a box of 100
        // counts as 100.
        line.extents.width = std::min(line.extents.width, width);
    }
}

void LayoutICU::AddLine(MeasuredLine line, bool truncated) {
    std::optional<int> last;
    // Kept apart from the line's extents: the cut width aligns the glyphs, while the extents of
    // the whole layout grow by the uncut one.
    SizeF shown = line.extents;
    if (truncated && !line.glyphs.empty()) {
        if (m_rightToLeft) {
            Mirror(line.glyphs);
        }
        last = DetermineLineTruncation(line.glyphs);
        shown.width = ShownWidth(line.glyphs[*last]);
    }
    // Must come before the extents grow, because their height is still the top of this line.
    LayoutLineGlyphs(line.glyphs, shown, last);
    m_extents.width = std::max(m_extents.width, line.extents.width);
    m_extents.height += line.extents.height;
    ++m_lineCount;
}

// ---- Measuring

bool LayoutICU::IsSpace(const PlacedGlyph& glyph) const {
    return u_isspace(m_paragraph[glyph.character]);
}

bool LayoutICU::IsAccent(const PlacedGlyph& glyph) const {
    return u_hasBinaryProperty(m_paragraph[glyph.character], UCHAR_GRAPHEME_EXTEND);
}

// White space at the right end does not count, but for a tab with which a line begins there.
SizeF LayoutICU::CalculateLineExtents(const Line& line) const {
    const auto counts = [this](const PlacedGlyph& glyph) {
        return !IsSpace(glyph) || (m_rightToLeft && m_paragraph[glyph.character] == u'\t');
    };
    // With advances 10, 10 and 5 for "ab " the width is 20, not 25. A line of spaces has width 0
    // but keeps its height.
    const auto last = std::find_if(line.rbegin(), line.rend(), counts);
    return {last == line.rend() ? 0 : RightEdge(*last), CalculateLineHeight(line)};
}

RealFloat LayoutICU::CalculateLineHeight(const Line& line) const {
    switch (m_parameters.m_lineHeightMode) {
        case TextLineHeightMode::Fixed:
            // A fixed height applies as it stands to pure text. With an image it is a minimum, so
            // that the image has room, and 0 leaves the measured height.
            if (m_parameters.m_lineHeight != 0 && !LineContainsImages(line)) {
                return m_parameters.m_lineHeight;
            }
            return std::max<RealFloat>(GetLineLimitedHeight(line), m_parameters.m_lineHeight);
        case TextLineHeightMode::Proportional:
            return GetLineLimitedHeight(line) * m_parameters.m_lineHeightFactor;
        default:
            return 0;
    }
}

int LayoutICU::GetLineLimitedHeight(const Line& line) const {
    int height = 0;
    const LEFontInstance* measured = nullptr;
    for (const PlacedGlyph& glyph : line) {
        // Neighbours mostly share an adapter, so the font lookup runs once per stretch and not
        // once per glyph.
        if (std::exchange(measured, glyph.font) == glyph.font) {
            continue;
        }
        if (const Font* font = AdapterOf(glyph).GetFont()) {
            // Text is measured by the main face even where another font supplies the glyphs, so a
            // substitute does not change the line spacing.
            height = std::max(height, SaturatingCast<int>(MainLineHeight(m_parameters.m_mainFontFace, *font)));
        } else {
            height = std::max(height, glyph.font->getAscent() - glyph.font->getDescent());
        }
    }
    return height;
}

Vector2 LayoutICU::CalculateLinePosition(const SizeF& lineExtents) const {
    const RealFloat baseline = m_extents.height + lineExtents.height;
    switch (m_parameters.m_horzAlignment) {
        case TextHorzAlignment::Center:
            // Positions are relative to the anchor. A width of 25 starts at ceil(-12.5) = -12,
            // which keeps the pen on a whole unit.
            return {std::ceil(-lineExtents.width / 2), baseline};
        case TextHorzAlignment::Right:
            return {-lineExtents.width, baseline};
        default:
            return {0, baseline};
    }
}

// ---- Truncating and placing

bool LayoutICU::HasEllipsis() const {
    return m_parameters.m_ellipsis == TextEllipsis::Character || m_parameters.m_ellipsis == TextEllipsis::Word;
}

// Returns the slot of the last glyph shown, which is the one replaced if there is an ellipsis.
// Take glyphs and an ellipsis of width 10 in a box of 100: ten glyphs fit, nine are kept, and slot
// 9 becomes the ellipsis. Without one, ten are kept and slot 9 is shown as it is.
int LayoutICU::DetermineLineTruncation(const Line& line) const {
    const auto overflows = [this](const PlacedGlyph& glyph) { return RightEdge(glyph) > m_parameters.m_size.width; };
    const auto fitting = static_cast<int>(std::ranges::find_if(line, overflows) - line.begin());
    const auto countKept = [&](bool wholeWords) {
        int count = std::max(fitting - HasEllipsis(), 0);  // it takes the place of one
        while (count > 0 && !MayCutAfter(line, count, wholeWords)) {
            --count;
        }
        return count;
    };
    const bool keepsWords =
        m_parameters.m_ellipsis == TextEllipsis::CutWord || m_parameters.m_ellipsis == TextEllipsis::Word;
    int kept = countKept(keepsWords);
    if (kept == 0 && keepsWords) {  // the first word alone is too long
        kept = countKept(false);
    }
    return HasEllipsis() ? kept : std::max(kept - 1, 0);
}

// The count must be at least 1. A cut must not follow a space, part an accent from its letter or,
// for whole words, split a word; an ellipsis must also fit. For whole words in "one two", 5 and 4
// are refused because the cut falls before "w" and "t", and 3 leaves "one".
bool LayoutICU::MayCutAfter(const Line& line, int count, bool wholeWords) const {
    const bool cutsWord = count < std::ssize(line) && !IsSpace(line[count]);
    const bool cutsLetter = cutsWord && IsAccent(line[count]);
    return !IsSpace(line[count - 1]) && !cutsLetter && !(wholeWords && cutsWord) &&
           (!HasEllipsis() || ShownWidth(line[count]) <= m_parameters.m_size.width);
}

RealFloat LayoutICU::ShownWidth(const PlacedGlyph& last) const {
    if (!HasEllipsis()) {
        return RightEdge(last);
    }
    // The ellipsis replaces the last glyph, so it counts from that glyph's pen with its own
    // advance. If no font supplies one, nothing is added.
    const GlyphInstance ellipsis = PlaceEllipsis(AdapterOf(last), last.position);
    return last.position.x + (ellipsis.m_glyph ? ellipsis.m_glyph->m_advance.x : 0);
}

void LayoutICU::LayoutLineGlyphs(const Line& line, const SizeF& shown, std::optional<int> last) {
    const Vector2 position = CalculateLinePosition(shown);
    // Without a cut, value_or(slot) makes the second condition hold for the whole line.
    for (int slot = 0; slot < std::ssize(line) && slot <= last.value_or(slot); ++slot) {
        const PlacedGlyph& glyph = line[slot];
        const Vector2 pen = position + glyph.position;
        GlyphInstance instance = slot == last && HasEllipsis() ? PlaceEllipsis(AdapterOf(glyph), pen)
                                                               : AdapterOf(glyph).Place(glyph.index, pen);
        // Has to precede the steps below, since MirrorBack reads the glyph.
        if (!instance.m_glyph) {
            continue;
        }
        if (last) {
            // Comes before MirrorBack, so that the corners are chosen in the mirror image and
            // change sides together with the glyph.
            Fade(instance.m_colors, slot == 0, slot == last);
        }
        if (last && m_rightToLeft) {
            MirrorBack(instance, glyph.position.x, shown.width);
        }
        m_layout.Add(std::move(instance));
    }
}

GlyphInstance LayoutICU::PlaceEllipsis(const ICUInterface& run, const Vector2& pen) const {
    const Font* font = run.GetFont();
    // An image has no font to ask, so it is treated like a font that lacks the character and takes
    // the main font and color below.
    const GlyphIndex index = font ? run.mapCharToGlyph(kEllipsis) : kMissingGlyph;
    if (index != kMissingGlyph) {
        return run.Place(index, pen);
    }
    const Font* look = font ? font : m_parameters.m_mainFont.get();
    if (const Ref<Font> other = look ? FindFontFor(kEllipsis, m_parameters.m_mainFontFace, *look) : nullptr) {
        const ICUFontInterface adapter(other, font ? run.GetColor() : m_parameters.m_mainColor);
        return adapter.Place(adapter.mapCharToGlyph(kEllipsis), pen);
    }
    // As a last resort the run's font shows its missing glyph; after an image there is no
    // ellipsis.
    return font ? run.Place(index, pen) : GlyphInstance();
}

void LayoutICU::Fade(CornerColors& colors, bool isFirst, bool isLast) const {
    const auto fade = [&](Corner::Enum from, Corner::Enum to) {
        // A strength of 0.75 leaves a quarter of the alpha at the faded corners, and the colors
        // blend from there to the untouched ones.
        colors[from].a *= 1 - m_parameters.m_fadingEdgeStrength;
        colors[to].a *= 1 - m_parameters.m_fadingEdgeStrength;
    };
    const int direction = m_parameters.m_fadingDirection;
    // Left and right fade a single glyph at the edge, top and bottom every glyph of the line. Only
    // cut lines get here.
    if (direction == TextFadingDirection::Left && isFirst) {
        fade(Corner::TopLeft, Corner::BottomLeft);
    } else if (direction == TextFadingDirection::Right && isLast) {
        fade(Corner::TopRight, Corner::BottomRight);
    } else if (direction == TextFadingDirection::Top) {
        fade(Corner::TopLeft, Corner::TopRight);
    } else if (direction == TextFadingDirection::Bottom) {
        fade(Corner::BottomLeft, Corner::BottomRight);
    }
}

}
