#pragma once

#include "text/fonts/CMAPMapper.h"
#include "text/layout/ICUInterface.h"

namespace morvik::tilano {

// A font, with the colour of its run. Asking for a glyph's advance renders the glyph.
class ICUFontInterface final : public ICUInterface {
public:
    ICUFontInterface(const Ref<Font>& font, const Color& color);

    Font* GetFont() const override { return m_font; }
    Color GetColor() const override { return m_color; }
    GlyphInstance Place(GlyphIndex index, const Vector2& pen) const override;

    Shaper* getShaper() const override;
    std::span<const std::byte> getFontTable(uint32_t tag) const override;
    int getUnitsPerEM() const override;

    // kNoGlyph for a font without a usable character map.
    GlyphIndex mapCharToGlyph(CodePoint character) const override;
    Vector2 getGlyphAdvance(GlyphIndex index) const override;

    float getXPixelsPerEm() const override { return m_font->GetXPixelsPerEm(); }
    float getYPixelsPerEm() const override { return m_font->GetYPixelsPerEm(); }
    float getScaleFactorX() const override { return m_font->GetScaleFactorX(); }
    float getScaleFactorY() const override { return m_font->GetScaleFactorY(); }
    int getAscent() const override;
    int getDescent() const override;
    int getLeading() const override;

private:
    const Glyph* GetGlyph(GlyphIndex index) const;

    const Ref<Font> m_font;
    const Color m_color;
    const std::unique_ptr<CMAPMapper> m_mapper;

    // Spares most look-ups the glyph cache's lock. Valid because no collection runs during a layout.
    mutable std::array<std::pair<GlyphIndex, const Glyph*>, 128> m_recentGlyphs{};
};

}
