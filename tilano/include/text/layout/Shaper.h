#pragma once

#include "text/layout/LEFontInstance.h"

#include <unicode/uscript.h>

#include <mutex>
#include <string_view>
#include <vector>

struct hb_face_t;

namespace morvik::tilano {

// A stretch of a paragraph in one font, script and direction.
struct StyleRun {
    const LEFontInstance* font = nullptr;
    int start = 0;
    int limit = 0;
    UScriptCode script = USCRIPT_COMMON;
    bool rightToLeft = false;
};

struct ShapedGlyph {
    const LEFontInstance* font = nullptr;
    GlyphIndex index = kNoGlyph;
    int character = 0;  // where in the paragraph the first of its characters is
    float advance = 0;
    Vector2 offset;  // from the pen
};

// Turns characters into the glyphs of one face, through HarfBuzz. That sees only the character map and the "kern"
// table: it kerns pairs, composes accents and joins Arabic through presentation forms. May be used from any thread.
class Shaper {
public:
    Shaper() = default;
    ~Shaper();

    // Appends the run's glyphs in logical order. Tabs, breaks, direction marks and white space that the font lacks
    // become fillers. The run's font must be of the same face each time, and its tables outlive the shaper.
    void Shape(std::u16string_view paragraph, const StyleRun& run, std::vector<ShapedGlyph>& glyphs);

private:
    std::once_flag m_faceCreated;
    hb_face_t* m_face = nullptr;  // kept for the plans that HarfBuzz makes for it
};

}
