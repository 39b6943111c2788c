#pragma once

#include "core/math/Color.h"
#include "text/fonts/Font.h"
#include "text/glyphs/Glyph.h"

#include <array>

namespace morvik::tilano {

struct Corner {
    enum Enum { TopLeft, BottomLeft, TopRight, BottomRight };
};

// Indexed by Corner.
using CornerColors = std::array<Color, 4>;

// A glyph at its place in a layout, where x grows to the right and y downwards.
struct GlyphInstance {
    GlyphInstance() = default;
    GlyphInstance(Ref<Font> font, Ref<const Glyph> glyph, const Vector2& position, const Color& color)
        : m_font(std::move(font)),
          m_glyph(std::move(glyph)),
          m_position(position),
          m_colors{color, color, color, color} {}
    GlyphInstance(const GlyphInstance&) = default;
    GlyphInstance(GlyphInstance&&) = default;

    // The old glyph goes before the old font, which may be the last owner of its atlas.
    GlyphInstance& operator=(GlyphInstance other) noexcept {
        m_glyph = std::move(other.m_glyph);
        m_font = std::move(other.m_font);
        m_position = other.m_position;
        m_colors = other.m_colors;
        return *this;
    }

    RectangleF GetArea() const {
        return {m_position.x, m_position.y, m_position.x + m_glyph->m_size.width,
                m_position.y + m_glyph->m_size.height};
    }

    // Where its share of its font's underline and strike-through lies.
    RectangleF GetUnderlineArea() const;
    RectangleF GetStrikeoutArea() const;

    Ref<Font> m_font;          // null for an image
    Ref<const Glyph> m_glyph;  // a FontGlyph, or without a font an ImageGlyph
    Vector2 m_position;        // of its top left corner
    CornerColors m_colors;
};

// A range of instances that are drawn from one texture.
struct GlyphBatch {
    Ref<Font> m_font;  // null for images
    std::uintptr_t m_batchId = 0;
    int m_first = 0;
    int m_count = 0;
};

}

template <>
inline constexpr bool morvik::isRelocatable<morvik::tilano::GlyphInstance> = true;
