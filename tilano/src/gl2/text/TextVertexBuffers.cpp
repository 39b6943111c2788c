/*
 * Keeps a text's quads in static vertex buffers, so that a draw picks a range instead of building
 * vertices. The constructor fills the buffers, and the first draw from a buffer initialises it.
 * Where glyphs or lines have shadows stored, their buffer is split into two equal halves, and the
 * flags fixed at construction tell which half to use. Batches passed in later must belong to the
 * layout that the buffers were made from.
 */
#include "gl2/text/TextVertexBuffers.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/material/MaterialRenderScopeGL2.h"
#include "gl2/text/TextQuad.h"

#include "graphics/GraphicsStatistics.h"
#include "text/Text.h"

namespace morvik::tilano {
namespace {

constexpr size_t kVerticesPerQuad = std::size(kTriangleCorners);

TextShadow ShadowOf(const Text& text) {
    return {text.GetShadowOffset(), text.GetShadowColor()};
}

void Store(const TextVertexList& vertices, bool textured, VertexBuffer& buffer) {
    if (vertices.size() == 0) {
        return;
    }
    buffer.SetVertexCount(vertices.size());
    buffer.AddVertexData(AttributeType::Position, VertexType::Float3, 1, vertices.positions.data());
    if (textured) {
        buffer.AddVertexData(AttributeType::TextureCoordinate, VertexType::Float2, 1, vertices.uvs.data());
    }
    buffer.AddVertexData(AttributeType::Color, VertexType::Float4, 1, vertices.colors.data());
}

// A stream that the buffer lacks is not read.
template <class T>
void PointInto(const VertexBuffer& buffer, AttributeType stream, MaterialProperty& material, uint32_t block) {
    material.SetPerVertexAttributeVBuffer<T>(block, buffer.GetDataOffset(stream), 0);
}

}

// m_hasHardShadow is computed from m_hasShadow, so the header must go on declaring m_hasShadow
// first.
TextVertexBuffers::TextVertexBuffers(const Text& text)
    : m_hasShadow(text.Shadow.Value()), m_hasHardShadow(m_hasShadow && !text.IsShadowSoft()) {
    FillGlyphs(text);
    FillLines(text);
    if (m_hasShadow && !m_hasHardShadow) {
        FillSoftShadow(text);
    }
}

void TextVertexBuffers::FillGlyphs(const Text& text) {
    TextVertexList vertices;
    for (const GlyphInstance& instance : text.GetGlyphs()) {
        TextQuad::Of(instance).AppendTo(vertices, kTriangleCorners);
    }
    if (m_hasHardShadow) {
        // Images get shadow quads too, though TextGL2 draws no hard shadow for them: DrawGlyphs
        // finds the shadows at half the vertex count, so the halves must be equal.
        for (const GlyphInstance& instance : text.GetGlyphs()) {
            TextQuad::Of(instance).ShadowedBy(ShadowOf(text)).AppendTo(vertices, kTriangleCorners);
        }
    }
    Store(vertices, /*textured=*/true, m_glyphs);
}

void TextVertexBuffers::FillLines(const Text& text) {
    std::vector<TextQuad> bars;
    for (const GlyphBatch& batch : text.GetBatches()) {
        const size_t first = bars.size();
        for (const TextQuad::Maker makeBar : GetLineMakers(batch.m_font)) {
            std::ranges::transform(text.GetGlyphs(batch), std::back_inserter(bars), makeBar);
        }
        // A range is stored even for a batch without lines, so that batch indices fit. Three
        // underlined glyphs give {0, 18}, an image batch after them {18, 0}, and then two glyphs
        // with both lines {18, 24}.
        m_linesOfBatch.push_back({first * kVerticesPerQuad, (bars.size() - first) * kVerticesPerQuad});
    }
    TextVertexList vertices;
    // DrawLineVBuffer goes by the same flag to find the lines behind their shadows, so the two
    // must change together.
    if (m_hasShadow) {
        for (const TextQuad& bar : bars) {
            bar.ShadowedBy(ShadowOf(text)).AppendTo(vertices, kTriangleCorners);
        }
    }
    for (const TextQuad& bar : bars) {
        bar.AppendTo(vertices, kTriangleCorners);
    }
    Store(vertices, /*textured=*/false, m_lines);
}

void TextVertexBuffers::FillSoftShadow(const Text& text) {
    TextVertexList vertices;
    TextQuad::Plain(text.GetShadowRect(), Color::White).ShadowedBy(ShadowOf(text)).AppendTo(vertices, kFanCorners);
    Store(vertices, /*textured=*/true, m_softShadow);
}

// ---- Drawing

void TextVertexBuffers::DrawGlyphs(GraphicsDeviceGL2& device, MaterialProperty& material, const GlyphBatch& batch,
                                   bool shadow) {
    if (!shadow || m_hasHardShadow) {
        // With 10 glyphs and a hard shadow the buffer has 120 vertices. A batch of 3 glyphs
        // starting at glyph 4 lies at 24, and its shadow at 60 + 24 = 84, both 18 vertices long.
        const size_t half = shadow ? m_glyphs.GetVertexCount() / 2 : 0;
        Draw(device, material, m_glyphs, GL_TRIANGLES,
             {half + batch.m_first * kVerticesPerQuad, batch.m_count * kVerticesPerQuad});
    }
}

void TextVertexBuffers::DrawLineVBuffer(GraphicsDeviceGL2& device, MaterialProperty& material, size_t batchIndex,
                                        bool shadow) {
    if (!shadow || m_hasShadow) {
        const size_t half = m_hasShadow && !shadow ? m_lines.GetVertexCount() / 2 : 0;
        const Range& lines = m_linesOfBatch[batchIndex];
        Draw(device, material, m_lines, GL_TRIANGLES, {half + lines.first, lines.count});
    }
}

void TextVertexBuffers::DrawSoftShadow(GraphicsDeviceGL2& device, MaterialProperty& material) {
    // A fan over the whole buffer works because it holds a single quad.
    Draw(device, material, m_softShadow, GL_TRIANGLE_FAN, {0, m_softShadow.GetVertexCount()});
}

void TextVertexBuffers::Draw(GraphicsDeviceGL2& device, MaterialProperty& material, VertexBuffer& buffer, GLenum mode,
                             Range vertices) {
    // An empty range leaves before the flush, which would break up the batching for nothing, and
    // before a buffer without data is initialised.
    if (vertices.count == 0) {
        return;
    }
    device.FlushBatchedDraws();
    if (!buffer.IsInitialized() && !buffer.Init(VertexBufferType::Static)) {
        return;
    }
    // One material serves several buffers, such as the glyphs and the soft shadow, so its offsets
    // are set anew for each draw.
    PointInto<Vector3>(buffer, AttributeType::Position, material, blocks::kPosition);
    PointInto<Vector3>(buffer, AttributeType::Normal, material, blocks::kNormal);
    PointInto<Vector2>(buffer, AttributeType::TextureCoordinate, material, blocks::kUV);
    PointInto<Color>(buffer, AttributeType::Color, material, blocks::kVertexColor);
    if (const MaterialRenderScopeGL2 scope(device, material, &buffer); scope) {
        glDrawArrays(mode, static_cast<GLint>(vertices.first), static_cast<GLsizei>(vertices.count));
        stats::Graphics_DrawCalls.Increment();
    }
}

}
