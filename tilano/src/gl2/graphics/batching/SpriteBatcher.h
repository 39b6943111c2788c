#pragma once

#include "core/math/Color.h"
#include "drawables/SpriteVertexList.h"
#include "gl2/graphics/batching/IBatcher.h"

namespace morvik::tilano {

class Texture;

// Draws sprites that follow each other with one texture and colour in one call, with the first one's material.
// They add their vertices already transformed.
class SpriteBatcher final : public IBatcher {
public:
    // For whoever batches sprites of several cameras. Flushes first when the batch has another projection.
    void SetProjection(GraphicsDeviceGL2& device, const Matrix4& projection);

    // Flushes first when texture or colour differ from the batch's, or `vertexCount` more vertices would not fit.
    // Returns the index that the caller's first vertex will have.
    uint16_t BeginBatch(GraphicsDeviceGL2& device, MaterialProperty* material, Texture* texture, const Color& color,
                        size_t vertexCount);

    // Each appends that many for the caller to fill, and gives the first. Without memory: 0 and null.
    size_t BatchVertices(size_t count);
    uint16_t* BatchIndices(size_t count);
    SpriteVertexList& GetVertices() { return m_vertices; }

    BatcherId GetType() const override { return BatcherId::Sprite; }
    void Flush(GraphicsDeviceGL2& device) override;
    void Emit(MemoryTracer* tracer) override;

private:
    void FlushPrimitives(GraphicsDeviceGL2& device);

    SpriteVertexList m_vertices;
    List<uint16_t> m_indices;
    MaterialProperty* m_material = nullptr;
    const Texture* m_texture = nullptr;
    Color m_color = Color::White;
    Matrix4 m_projection;
};

}
