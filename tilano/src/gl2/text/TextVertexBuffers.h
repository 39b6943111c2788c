#pragma once

#include "gl2/graphics/buffers/VertexBuffer.h"
#include "text/TextVertexList.h"

#include <vector>

namespace morvik::tilano {

class GraphicsDeviceGL2;
class MaterialProperty;
class Text;
struct GlyphBatch;

// One layout of a text on the GPU, with the shadow that the text had when they were made. Render thread.
class TextVertexBuffers {
public:
    explicit TextVertexBuffers(const Text& text);

    // The material has its texture and its matrix. A shadow that is not in the buffers is not drawn.
    void DrawGlyphs(GraphicsDeviceGL2& device, MaterialProperty& material, const GlyphBatch& batch, bool shadow);
    void DrawLineVBuffer(GraphicsDeviceGL2& device, MaterialProperty& material, size_t batchIndex, bool shadow);
    void DrawSoftShadow(GraphicsDeviceGL2& device, MaterialProperty& material);

private:
    struct Range {
        size_t first = 0;
        size_t count = 0;
    };

    void FillGlyphs(const Text& text);
    void FillLines(const Text& text);
    void FillSoftShadow(const Text& text);
    static void Draw(GraphicsDeviceGL2& device, MaterialProperty& material, VertexBuffer& buffer, GLenum mode,
                     Range vertices);

    const bool m_hasShadow;
    const bool m_hasHardShadow;
    VertexBuffer m_glyphs;  // the glyphs, then their hard shadows
    VertexBuffer m_lines;   // the shadows of the lines, then the lines
    VertexBuffer m_softShadow;
    std::vector<Range> m_linesOfBatch;  // in vertices, within either half
};

}
