/*
 * Lays out one paragraph in two stages. The constructor resolves text direction and shapes the
 * whole text into m_glyphs, in text order; nextLine then cuts lines from that list, reorders each
 * for display and places its glyphs. Levels, breaks, soft hyphens and glyphs are all tied together
 * by character positions in m_text. m_lineStart carries the place from line to line, and m_hyphen
 * belongs to the line measured last, so lines have to be taken one after another.
 */
#include "text/layout/ParagraphLayout.h"

#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <cmath>
#include <memory>

namespace morvik::tilano {
namespace {

// The character at `position`, which moves on to the next.
CodePoint TakeCharacter(std::u16string_view text, int& position) {
    CodePoint character = 0;
    U16_NEXT(text, position, static_cast<int>(text.size()), character);
    return character;
}

// ICU would start a new paragraph at these, and refuse a line that spans two.
std::u16string WithoutSeparators(std::u16string_view text) {
    // Each is replaced by exactly one blank, so that positions and levels found in the copy hold
    // for m_text too.
    const auto separates = [](char16_t c) {
        return IsLineBreak(c) || (c >= 0x1C && c <= 0x1E) || c == 0x85 || c == 0x2029;
    };
    std::u16string result(text);
    std::ranges::replace_if(result, separates, u' ');
    return result;
}

// Blanks, punctuation and accents have none of their own, and join their neighbours.
std::optional<UScriptCode> OwnScriptOf(CodePoint character) {
    UErrorCode status = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(character, &status);
    return script > USCRIPT_INHERITED ? std::optional(script) : std::nullopt;
}

// The longest run from `start` with one level and one script.
StyleRun FindRun(std::u16string_view text, const UBiDiLevel* levels, const FontRun& font, int start) {
    // Empty until a character has a script of its own, so blanks and brackets before it join it.
    // In "(a я" the run is the first three characters, and я ends it. The first character is taken
    // in any case, so ShapeRuns moves on each time.
    std::optional<UScriptCode> script;
    int limit = start;
    while (limit < font.limit && levels[limit] == levels[start]) {
        int next = limit;
        if (const auto own = OwnScriptOf(TakeCharacter(text.substr(0, font.limit), next))) {
            if (script && script != own) {
                break;
            }
            script = own;
        }
        limit = next;
    }
    return {font.font, start, limit, script.value_or(USCRIPT_COMMON), levels[start] % 2 == 1};
}

// In ascending order, from 0. They are found in one pass: to search backwards ICU may go back to the start each time.
std::vector<int> FindLineBreaks(std::u16string_view text) {
    // The 0 stays in the list even when ICU fails, and FindBreakBefore relies on it: there is an
    // entry at or before each position.
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::BreakIterator> iterator(
        icu::BreakIterator::createLineInstance(icu::Locale::getDefault(), status));
    const icu::LocalUTextPointer characters(utext_openUChars(nullptr, text.data(), text.size(), &status));
    std::vector<int> breaks{0};
    if (U_SUCCESS(status)) {
        iterator->setText(characters.getAlias(), status);
        while (iterator->next() != icu::BreakIterator::DONE) {
            breaks.push_back(iterator->current());
        }
    }
    return breaks;
}

bool MayHang(char16_t unit) {
    return u_isWhitespace(unit) || u_iscntrl(unit);
}

}

// ---- Shaping

ParagraphLayout::ParagraphLayout(std::u16string_view text, const FontRuns& fonts, std::vector<int> softHyphens,
                                 float blankWidth, UErrorCode& status)
    : m_text(text),
      m_bidiText(WithoutSeparators(text)),
      m_blankWidth(blankWidth),
      m_bidi(ubidi_open()),
      m_lineBidi(ubidi_open()),
      m_softHyphens(std::move(softHyphens)) {
    // ICU keeps a pointer to this text and makes no copy, so m_bidiText must stay unchanged as
    // long as m_bidi is used.
    ubidi_setPara(m_bidi.getAlias(), m_bidiText.data(), Length(), UBIDI_DEFAULT_LTR, nullptr, &status);
    const UBiDiLevel* levels = ubidi_getLevels(m_bidi.getAlias(), &status);
    // The font runs must end exactly where the text does. On failure no glyphs are made, and
    // nextLine returns nothing.
    if (U_SUCCESS(status) && (fonts.empty() || fonts.back().limit != Length())) {
        status = U_ILLEGAL_ARGUMENT_ERROR;
    }
    if (U_SUCCESS(status)) {
        ShapeRuns(fonts, levels);
    }
}

void ParagraphLayout::ShapeRuns(const FontRuns& fonts, const UBiDiLevel* levels) {
    m_glyphs.reserve(m_text.size());
    // Runs are shaped in text order, which keeps m_glyphs ascending by character, as the search in
    // GlyphAt needs.
    int start = 0;
    for (const FontRun& font : fonts) {
        while (start < font.limit) {
            const StyleRun run = FindRun(m_text, levels, font, start);
            Shape(run);
            start = run.limit;
        }
    }
}

void ParagraphLayout::Shape(const StyleRun& run) {
    if (Shaper* shaper = run.font->getShaper()) {
        shaper->Shape(m_text, run, m_glyphs);
        return;
    }
    for (int next = run.start; next < run.limit;) {
        const int character = next;
        const GlyphIndex index = run.font->mapCharToGlyph(TakeCharacter(m_text, next));
        m_glyphs.push_back({run.font, index, character, run.font->getGlyphAdvance(index).x});
    }
}

// ---- Breaking

size_t ParagraphLayout::GlyphAt(int character) const {
    // A character inside a ligature has no glyph of its own: if one at 3 covers 3 and 4, position
    // 4 gives the glyph after it.
    return std::ranges::lower_bound(m_glyphs, character, {}, &ShapedGlyph::character) - m_glyphs.begin();
}

// A width of 0 or less sets no limit, but the pass is still needed: a tab's advance depends on
// where its line starts.
int ParagraphLayout::FindLineEnd(float width) {
    m_hyphen.reset();
    float used = 0;
    for (ShapedGlyph& glyph : std::span(m_glyphs).subspan(GlyphAt(m_lineStart))) {
        if (m_text[glyph.character] == u'\t') {
            StretchTab(glyph, used);
        }
        used += glyph.advance;
        // The line's first character stays even if it is too wide, or the layout would never move
        // on.
        if (width > 0 && used > width && glyph.advance > 0 && glyph.character > m_lineStart) {
            return FindBreakBefore(glyph.character, width);
        }
    }
    return Length();
}

// To the next stop that leaves room for a blank. The tab itself stands where its room begins: from right to left, at
// the right end of it.
void ParagraphLayout::StretchTab(ShapedGlyph& tab, float used) const {
    constexpr float kBlanksPerStop = 8;
    if (m_blankWidth > 0) {
        const float stop = kBlanksPerStop * m_blankWidth;
        // With blanks of 5 a stop is 40. A tab at 32 gets 8, to reach 40; at 36 no blank fits
        // before 40, so it gets 44, to reach 80.
        tab.advance = std::ceil((used + m_blankWidth) / stop) * stop - used;
        tab.offset.x = IsRightToLeft() ? tab.advance : 0;
    }
}

int ParagraphLayout::FindBreakBefore(int character, float width) {
    while (character < Length() && MayHang(m_text[character])) {
        ++character;
    }
    if (character == Length()) {
        return character;
    }
    if (m_breaks.empty()) {
        m_breaks = FindLineBreaks(m_text);
    }
    // The last break at or before `character`: with breaks at 0, 6 and 12 and an overflow at 9, it
    // is 6. If the line itself starts at 6, it has no break to offer.
    const int opportunity = std::max(*std::prev(std::ranges::upper_bound(m_breaks, character)), m_lineStart);
    // Soft hyphens after that break are tried from the last one backwards, so the fullest line
    // with room for its hyphen wins.
    auto softHyphen = std::ranges::upper_bound(m_softHyphens, character);
    while (softHyphen != m_softHyphens.begin() && *--softHyphen > opportunity) {
        if (HyphenateBefore(*softHyphen, width)) {
            return *softHyphen;
        }
    }
    return opportunity > m_lineStart ? opportunity : FindCutBefore(character);
}

bool ParagraphLayout::HyphenateBefore(int character, float width) {
    const size_t end = GlyphAt(character);
    const ShapedGlyph& last = m_glyphs[end - 1];
    const GlyphIndex index = last.font->mapCharToGlyph(u'-');
    const float advance = last.font->getGlyphAdvance(index).x;
    float used = 0;
    for (size_t glyph = GlyphAt(m_lineStart); glyph < end; ++glyph) {
        used += m_glyphs[glyph].advance;
    }
    // The hyphen will stand on a whole pixel: with 90.4 used, one of 6 still fits a width of 96.
    if (index == kMissingGlyph || std::round(used) + advance > width) {
        return false;
    }
    m_hyphen = {.font = last.font, .index = index, .character = last.character, .advance = advance};
    return true;
}

// For a word that is too long for its line. At a soft hyphen whose hyphen does not fit, it is cut a letter earlier.
int ParagraphLayout::FindCutBefore(int character) const {
    int cut = character;
    // Steps back over accents too, so that they stay with their letter. If no earlier place suits,
    // the line ends at `character` after all.
    for (size_t glyph = GlyphAt(cut); cut > m_lineStart; cut = m_glyphs[--glyph].character) {
        const bool isAccent = cut != character && m_glyphs[glyph].advance == 0;
        if (!isAccent && !std::ranges::binary_search(m_softHyphens, cut)) {
            return cut;
        }
    }
    return character;
}

// ---- Lines

std::optional<ParagraphLayout::Line> ParagraphLayout::nextLine(float width) {
    if (m_glyphs.empty() || m_lineStart >= Length()) {
        return std::nullopt;
    }
    const int start = m_lineStart;
    skipLine(width);

    UErrorCode status = U_ZERO_ERROR;
    ubidi_setLine(m_bidi.getAlias(), start, m_lineStart, m_lineBidi.getAlias(), &status);
    const int runCount = ubidi_countRuns(m_lineBidi.getAlias(), &status);

    Line line;
    line.reserve(m_lineStart - start);
    // From right to left, the blanks at the line's end stand at its left. With 5 pixels of them
    // the pen starts at -5, and the visible text at 0.
    float pen = IsRightToLeft() ? -WidthOfBlanksAtEnd(start) : 0;
    for (int run = 0; run < runCount; ++run) {
        int offset = 0;
        int length = 0;
        const UBiDiDirection direction = ubidi_getVisualRun(m_lineBidi.getAlias(), run, &offset, &length);
        AppendGlyphs(start + offset, start + offset + length, direction == UBIDI_RTL, line, pen);
    }
    return line;
}

float ParagraphLayout::WidthOfBlanksAtEnd(int start) const {
    const std::span line(m_glyphs.begin() + GlyphAt(start), m_glyphs.begin() + GlyphAt(m_lineStart));
    float width = 0;
    for (auto glyph = line.rbegin(); glyph != line.rend() && u_isWhitespace(m_text[glyph->character]); ++glyph) {
        width += glyph->advance;
    }
    return width;
}

// Kerning is in fractions of a pixel, and a glyph between two pixels would be blurred.
void ParagraphLayout::AppendGlyphs(int start, int limit, bool rightToLeft, Line& line, float& pen) const {
    // The position is rounded but the pen is not, so errors do not add up: three glyphs of 7.4
    // stand at 0, 7 and 15.
    const auto append = [&](const ShapedGlyph& glyph) {
        const Vector2 position{std::round(pen + glyph.offset.x), glyph.offset.y};
        line.push_back({glyph.font, glyph.index, glyph.character, position});
        pen += glyph.advance;
    };
    const std::span glyphs(m_glyphs.begin() + GlyphAt(start), m_glyphs.begin() + GlyphAt(limit));
    // Just one run holds the line's end in text order. From right to left that end is on the left,
    // so the hyphen goes before the reversed glyphs.
    const bool hyphenated = m_hyphen && limit == m_lineStart;
    if (rightToLeft) {
        if (hyphenated) {
            append(*m_hyphen);
        }
        std::for_each(glyphs.rbegin(), glyphs.rend(), append);
    } else {
        std::ranges::for_each(glyphs, append);
        if (hyphenated) {
            append(*m_hyphen);
        }
    }
}

}
