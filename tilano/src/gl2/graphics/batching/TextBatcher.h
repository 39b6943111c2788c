#pragma once

#include "core/memory/Ref.h"
#include "gl2/graphics/batching/IBatcher.h"
#include "graphics/Texture.h"
#include "text/TextVertexList.h"

namespace morvik::tilano {

// Draws the glyphs of texts with equal materials in one call for each glyph texture.
class TextBatcher final : public IBatcher {
public:
    static constexpr size_t kVerticesPerQuad = 4;

    // Two triangles for each whole quad among the vertices, which are kMostVerticesPerDraw at most.
    // Valid until the next call.
    static std::span<const uint16_t> GetScratchIndices(size_t vertexCount);

    // Draws the quads at once, and gives the number of draw calls that it took.
    static int DrawQuads(GraphicsDeviceGL2& device, MaterialProperty& material, const TextVertexList& vertices);

    // Flushes first when the material or its blend mode is not the batch's.
    void BeginBatch(GraphicsDeviceGL2& device, MaterialProperty* material);
    // Takes the first `vertexCount` vertices.
    void BatchGlyphs(Texture* texture, const TextVertexList& glyphs, size_t vertexCount);

    BatcherId GetType() const override { return BatcherId::Text; }
    void Flush(GraphicsDeviceGL2& device) override;
    void Emit(MemoryTracer* tracer) override;

private:
    struct BatchInfo {
        Ref<Texture> texture;  // null marks a free entry; those follow all others
        TextVertexList vertices;
    };

    MaterialProperty* m_material = nullptr;
    std::vector<BatchInfo> m_batches;
};

}
