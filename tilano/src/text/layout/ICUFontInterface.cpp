/*
 * Presents a font to the ICU layout engine: its tables, metrics, advances and character mapping.
 * It also turns glyph indices and pen positions into the instances that are drawn, in the one
 * color it was made with. Glyphs looked up recently are kept in a small table, which const methods
 * change, so an adapter must not be used by two threads at once.
 */
#include "text/layout/ICUFontInterface.h"

#include "text/fonts/FontGenerator.h"

#include "core/math/SaturatingCast.h"

namespace morvik::tilano {

ICUFontInterface::ICUFontInterface(const Ref<Font>& font, const Color& color)
    : m_font(font), m_color(color), m_mapper(CMAPMapper::createUnicodeMapper(font->GetTableCMAP())) {}

const Glyph* ICUFontInterface::GetGlyph(GlyphIndex index) const {
    if (IsFiller(index)) {
        return nullptr;
    }
    // Each index has one fixed place, and one that shares it overwrites the entry, hence the
    // comparison. A null glyph is not trusted as an answer but asked for again.
    auto& [recentIndex, glyph] = m_recentGlyphs[index % m_recentGlyphs.size()];
    if (!glyph || recentIndex != index) {
        recentIndex = index;
        glyph = m_font->GetGlyph(index);
    }
    return glyph;
}

// The origin leads from the pen to the glyph's corner: with pen (50, 40) and origin (2, 15) it
// lands at (52, 25). Without a glyph the instance is empty, which callers must test for.
GlyphInstance ICUFontInterface::Place(GlyphIndex index, const Vector2& pen) const {
    const Glyph* glyph = GetGlyph(index);
    if (!glyph) {
        return {};
    }
    return {m_font, glyph, {pen.x + glyph->m_origin.x, pen.y - glyph->m_origin.y}, m_color};
}

Shaper* ICUFontInterface::getShaper() const {
    FontGenerator* generator = m_font->GetGenerator();
    return generator ? &generator->GetShaper() : nullptr;
}

std::span<const std::byte> ICUFontInterface::getFontTable(uint32_t tag) const {
    switch (tag) {
        case MakeTableTag("GDEF"):
            return m_font->GetTableGDEF();
        case MakeTableTag("GPOS"):
            return m_font->GetTableGPOS();
        case MakeTableTag("cmap"):
            return m_font->GetTableCMAP();
        case MakeTableTag("kern"):
            return m_font->GetTableKERN();
        case MakeTableTag("mort"):
            return m_font->GetTableMORT();
        default:
            // An empty span tells the engine that the font has no such table.
            return {};
    }
}

int ICUFontInterface::getUnitsPerEM() const {
    const FontGenerator* generator = m_font->GetGenerator();
    // Font units are divided by this value when scaled, so without a generator it is 1 and not 0.
    return generator ? generator->GetUnitsPerEm() : 1;
}

GlyphIndex ICUFontInterface::mapCharToGlyph(CodePoint character) const {
    // The mapper can be missing if the font's cmap table offers no usable mapping; then no
    // character has a glyph.
    return m_mapper ? m_mapper->unicodeToGlyph(character) : kNoGlyph;
}

Vector2 ICUFontInterface::getGlyphAdvance(GlyphIndex index) const {
    const Glyph* glyph = GetGlyph(index);
    if (!glyph) {
        return {};
    }
    return {static_cast<RealFloat>(glyph->m_advance.x), static_cast<RealFloat>(glyph->m_advance.y)};
}

int ICUFontInterface::getAscent() const {
    return SaturatingCast<int>(m_font->GetAscent());
}

int ICUFontInterface::getDescent() const {
    return SaturatingCast<int>(m_font->GetDescent());
}

int ICUFontInterface::getLeading() const {
    // Subtracts before the cast, so that one rounding applies instead of three.
    return SaturatingCast<int>(m_font->GetLineHeight() - (m_font->GetAscent() + m_font->GetDescent()));
}

}
