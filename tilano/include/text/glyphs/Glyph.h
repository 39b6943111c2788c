#pragma once

#include "core/math/Size.h"
#include "core/math/Vector2.h"

#include <cstddef>
#include <cstdint>

namespace morvik::tilano {

// The number of a glyph in its font.
using GlyphIndex = uint32_t;

inline constexpr GlyphIndex kMissingGlyph = 0;  // what a font shows for a character that it lacks
inline constexpr GlyphIndex kNoGlyph = 0xFFFF;  // a filler: it shows nothing and has no width

constexpr bool IsFiller(GlyphIndex index) {
    return index >= 0xFFFE;
}

// Something that stands in a line of text: a small picture and its place relative to the pen. All in whole pixels.
// It can be held by a Ref; what that means is up to each kind. A plain one is not counted.
class Glyph {
public:
    Glyph(const SizeT<uint16_t>& size, const Vector2I& origin, const Vector2I& advance)
        : m_size(size), m_origin(origin), m_advance(advance) {}
    virtual ~Glyph() = default;

    // Equal for glyphs that are drawn from one texture.
    virtual std::uintptr_t GetBatchId() const { return 0; }

    // Writes its coverage, one byte a pixel, into rows that lie `pitch` bytes apart.
    virtual void CopyOutContent(uint8_t* /*destination*/, size_t /*pitch*/) const {}

    // Both return the new count.
    virtual int32_t AddRef() const { return kNotCounted; }
    virtual int32_t Release() const { return kNotCounted; }

    SizeT<uint16_t> m_size;
    Vector2I m_origin;  // its left edge lies x right of the pen, its top y above the baseline
    Vector2I m_advance;

private:
    static constexpr auto kNotCounted = static_cast<int32_t>(0x82345678);
};

}
