/*
 * Makes the rectangles that a text is drawn from, with texture coordinates and corner colours. A
 * glyph becomes a quad through one of the makers, ShadowedBy can turn that into its shadow, and
 * CornerOf yields the points for the vertices. Whether an instance has a font decides which glyph
 * class it is cast to.
 */
#include "gl2/text/TextQuad.h"

#include "text/glyphs/FontGlyph.h"
#include "text/glyphs/ImageGlyph.h"

namespace morvik::tilano {
namespace {

RectangleF UVsOf(const GlyphInstance& instance) {
    if (instance.m_font) {
        return static_cast<const FontGlyph&>(*instance.m_glyph).GetUVs();
    }
    // An image starts at the texture's origin and ends at the texture's UV extents, which need not
    // be 1.
    const Vector2 extents = GetTextureOf(instance)->GetUVExtents();
    return {0, 0, extents.x, extents.y};
}

}

TextQuad TextQuad::Of(const GlyphInstance& instance) {
    return {instance.GetArea(), UVsOf(instance), instance.m_colors};
}

TextQuad TextQuad::UnderlineOf(const GlyphInstance& instance) {
    return {instance.GetUnderlineArea(), {}, instance.m_colors};
}

TextQuad TextQuad::StrikeoutOf(const GlyphInstance& instance) {
    return {instance.GetStrikeoutArea(), {}, instance.m_colors};
}

TextQuad TextQuad::Plain(const RectangleF& area, const Color& color) {
    return {area, {0, 0, 1, 1}, {color, color, color, color}};
}

TextQuad TextQuad::ShadowedBy(const TextShadow& shadow) const {
    const auto& [offset, color] = shadow;
    TextQuad result = *this;
    result.area = {area.left + offset.x, area.top + offset.y, area.right + offset.x, area.bottom + offset.y};
    for (Color& corner : result.colors) {
        // The alphas multiply: a shadow of 0.5 on a corner of 0.5 gives 0.25, so a faded glyph has
        // a fainter shadow.
        corner = {color.r, color.g, color.b, color.a * corner.a};
    }
    return result;
}

Vector2 TextQuad::CornerOf(const RectangleF& rectangle, Corner::Enum corner) {
    const bool left = corner == Corner::TopLeft || corner == Corner::BottomLeft;
    const bool top = corner == Corner::TopLeft || corner == Corner::TopRight;
    return {left ? rectangle.left : rectangle.right, top ? rectangle.top : rectangle.bottom};
}

std::span<const TextQuad::Maker> GetLineMakers(const Font* font) {
    static constexpr TextQuad::Maker kBoth[] = {TextQuad::UnderlineOf, TextQuad::StrikeoutOf};
    if (!font) {
        return {};
    }
    // Each missing line cuts one end off the pair: strikeout alone leaves [1, 2), and neither
    // leaves [1, 1), which is empty.
    return {std::begin(kBoth) + !font->Underline.Value(), std::end(kBoth) - !font->Strikeout.Value()};
}

Texture* GetTextureOf(const GlyphInstance& instance) {
    if (instance.m_font) {
        return static_cast<const FontGlyph&>(*instance.m_glyph).GetTexture();
    }
    return static_cast<const ImageGlyph&>(*instance.m_glyph).GetTexture();
}

}
