#pragma once

#include "core/math/Vector2.h"
#include "core/text/Characters.h"
#include "text/glyphs/Glyph.h"

#include <span>

namespace morvik::tilano {

class Shaper;

// The name of a table in a font file: MakeTableTag("kern").
constexpr uint32_t MakeTableTag(const char (&name)[5]) {
    return name[0] << 24 | name[1] << 16 | name[2] << 8 | name[3];
}

// All that the paragraph layout knows of a font in one size. Lengths are in pixels.
class LEFontInstance {
public:
    virtual ~LEFontInstance() = default;

    // That of the font's face. Without one, each character is one glyph.
    virtual Shaper* getShaper() const = 0;

    // Empty for a table that is not offered.
    virtual std::span<const std::byte> getFontTable(uint32_t tag) const = 0;
    virtual int getUnitsPerEM() const = 0;

    virtual GlyphIndex mapCharToGlyph(CodePoint character) const = 0;
    virtual Vector2 getGlyphAdvance(GlyphIndex glyph) const = 0;

    virtual float getXPixelsPerEm() const = 0;
    virtual float getYPixelsPerEm() const = 0;
    virtual float getScaleFactorX() const = 0;
    virtual float getScaleFactorY() const = 0;
    virtual int getAscent() const = 0;
    virtual int getDescent() const = 0;
    virtual int getLeading() const = 0;
};

}
