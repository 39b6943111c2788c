#pragma once

#include "core/math/Vector3.h"
#include "text/glyphs/GlyphInstance.h"

namespace morvik::tilano {

// The order in which a quad's corners become vertices: for indexed triangles or a fan, and for plain triangles.
inline constexpr Corner::Enum kFanCorners[] = {Corner::TopLeft, Corner::BottomLeft, Corner::BottomRight,
                                               Corner::TopRight};
inline constexpr Corner::Enum kTriangleCorners[] = {Corner::TopLeft,     Corner::BottomLeft, Corner::BottomRight,
                                                    Corner::BottomRight, Corner::TopRight,   Corner::TopLeft};

// Where and in what colour a shadow is drawn.
struct TextShadow {
    Vector3 offset;
    Color color;
};

// A rectangle that a text draws: a glyph, an image, a glyph's piece of a line, or the soft shadow.
struct TextQuad {
    using Maker = TextQuad (*)(const GlyphInstance&);

    // The glyph or the image itself.
    static TextQuad Of(const GlyphInstance& instance);
    static TextQuad UnderlineOf(const GlyphInstance& instance);
    static TextQuad StrikeoutOf(const GlyphInstance& instance);

    // Shows the whole of a texture.
    static TextQuad Plain(const RectangleF& area, const Color& color);

    // Moved, and in the shadow's colour wherever the quad shows.
    TextQuad ShadowedBy(const TextShadow& shadow) const;

    // Appends one vertex for each of the corners to the lists `positions`, `uvs` and `colors`.
    template <class Vertices>
    void AppendTo(Vertices& vertices, std::span<const Corner::Enum> corners) const {
        for (const Corner::Enum corner : corners) {
            const Vector2 position = CornerOf(area, corner);
            vertices.positions.push_back({position.x, position.y, 0});
            vertices.uvs.push_back(CornerOf(uvs, corner));
            vertices.colors.push_back(colors[corner]);
        }
    }

    RectangleF area;
    RectangleF uvs;
    CornerColors colors;

private:
    static Vector2 CornerOf(const RectangleF& rectangle, Corner::Enum corner);
};

// The lines that a font's glyphs have: none, one or both.
std::span<const TextQuad::Maker> GetLineMakers(const Font* font);

// That of the glyph's atlas, which may be null, or of the image.
Texture* GetTextureOf(const GlyphInstance& instance);

}
