#pragma once

#include "text/glyphs/GlyphInstance.h"
#include "text/layout/LEFontInstance.h"

namespace morvik::tilano {

// Presents a run of rich text to the paragraph layout, and turns the glyphs that come back into instances.
class ICUInterface : public LEFontInstance {
public:
    // Null for an image.
    virtual Font* GetFont() const { return nullptr; }
    virtual Color GetColor() const { return Color::White; }

    // The glyph as it stands when the pen is there. It has no glyph when that cannot be rendered.
    virtual GlyphInstance Place(GlyphIndex index, const Vector2& pen) const = 0;
};

}
