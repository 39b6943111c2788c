#pragma once

#include "core/text/Characters.h"
#include "text/glyphs/Glyph.h"

#include <memory>
#include <span>

namespace morvik::tilano {

// Finds the glyphs of characters in a font's "cmap" table. Nothing in the table is trusted: content can bring any.
class CMAPMapper {
public:
    // The table must outlive the mapper. Null unless it has a Windows Unicode subtable of format 4 or 12.
    static std::unique_ptr<CMAPMapper> createUnicodeMapper(std::span<const std::byte> table);

    virtual ~CMAPMapper() = default;

    // kMissingGlyph when the font has none.
    virtual GlyphIndex unicodeToGlyph(CodePoint character) const = 0;
};

}
