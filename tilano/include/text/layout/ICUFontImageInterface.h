/*
 * Lets a layout treat an inline image as a font: each glyph index places the same image and
 * advances the pen by its width. The image must not be null, since placing and measuring read it.
 */
#pragma once

#include "text/glyphs/ImageGlyph.h"
#include "text/layout/ICUInterface.h"

namespace morvik::tilano {

// An inline image, as a font that shows it for every character.
class ICUFontImageInterface final : public ICUInterface {
public:
    // The image is raised by `descent`, and its line is higher by `extraAscent`.
    ICUFontImageInterface(const Ref<const ImageGlyph>& image, int descent, int extraAscent)
        : m_image(image), m_descent(descent), m_extraAscent(extraAscent) {}

    GlyphInstance Place(GlyphIndex, const Vector2& pen) const override {
        // The null font marks an image. Subtracting raises it, as y grows downwards: pen 100,
        // origin 20 and descent 4 put its top at 76.
        return {nullptr, m_image, {pen.x, pen.y - m_image->m_origin.y - m_descent}, GetColor()};
    }

    Shaper* getShaper() const override { return nullptr; }
    std::span<const std::byte> getFontTable(uint32_t) const override { return {}; }
    int getUnitsPerEM() const override { return 1; }
    GlyphIndex mapCharToGlyph(CodePoint character) const override { return character; }
    Vector2 getGlyphAdvance(GlyphIndex) const override { return {getXPixelsPerEm(), 0}; }

    float getXPixelsPerEm() const override { return m_image->m_size.width; }
    float getYPixelsPerEm() const override { return m_image->m_size.height; }
    float getScaleFactorX() const override { return 1; }
    float getScaleFactorY() const override { return 1; }
    // Includes the descent by which the image is raised: height 20, descent 4 and extra ascent 2
    // give 26.
    int getAscent() const override { return m_extraAscent + m_descent + m_image->m_size.height; }
    int getDescent() const override { return m_descent; }
    int getLeading() const override { return 0; }

private:
    const Ref<const ImageGlyph> m_image;
    const int m_descent;
    const int m_extraAscent;
};

}
