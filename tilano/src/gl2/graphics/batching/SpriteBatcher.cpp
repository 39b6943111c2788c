/*
 * Collects sprite vertices and indices in lists until another texture, colour or projection, or
 * the vertex limit, forces a draw. A caller goes through BeginBatch, then BatchVertices and
 * BatchIndices, and offsets its indices by what BeginBatch returned.
 */
#include "gl2/graphics/batching/SpriteBatcher.h"

#include "gl2/material/DrawArrays.h"
#include "material/MaterialProperty.h"

namespace morvik::tilano {

void SpriteBatcher::SetProjection(GraphicsDeviceGL2& device, const Matrix4& projection) {
    if (projection != m_projection) {
        Flush(device);
        m_projection = projection;
    }
}

uint16_t SpriteBatcher::BeginBatch(GraphicsDeviceGL2& device, MaterialProperty* material, Texture* texture,
                                   const Color& color, size_t vertexCount) {
    // Exactly 65536 vertices still fit, as the last one then has index 65535. With 65534 held, a
    // sprite of 4 flushes first and starts at index 0.
    if (texture != m_texture || color != m_color || m_vertices.size() + vertexCount > kMostVerticesPerDraw) {
        Flush(device);
        m_texture = texture;
        m_color = color;
    }
    if (!m_material) {
        m_material = material;
    }
    return static_cast<uint16_t>(m_vertices.size());
}

size_t SpriteBatcher::BatchVertices(size_t count) {
    const size_t first = m_vertices.size();
    return m_vertices.Grow(count) ? first : 0;
}

uint16_t* SpriteBatcher::BatchIndices(size_t count) {
    const size_t first = m_indices.size();
    return m_indices.resize(first + count) ? m_indices.data() + first : nullptr;
}

void SpriteBatcher::Flush(GraphicsDeviceGL2& device) {
    // A batch that lacks either list, as after a failed allocation, is dropped undrawn.
    if (m_material && !m_vertices.empty() && !m_indices.empty()) {
        FlushPrimitives(device);
    }
    m_material = nullptr;
    m_texture = nullptr;
    m_color = Color::None;
    m_vertices.Clear();
    m_indices.resize(0);
}

void SpriteBatcher::FlushPrimitives(GraphicsDeviceGL2& device) {
    // The lists can move as they grow, so their addresses are taken only now that the batch is
    // complete.
    m_material->SetPerVertexAttribute<Vector3>(blocks::kPosition, m_vertices.positions.data());
    m_material->SetPerVertexAttribute<Vector2>(blocks::kUV, m_vertices.uvs.data());
    m_material->SetPerVertexAttribute<Vector3>(blocks::kNormal, m_vertices.normals.data());
    if (DrawIndexedTriangles(device, *m_material, m_indices)) {
        stats::Batch_DrawCalls.Increment();
    }
}

void SpriteBatcher::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"SpriteBatcher");
    tracer->EmitAllocation(sizeof(SpriteBatcher) + m_indices.capacity() * sizeof(uint16_t));
    tracer->EmitAllocation(m_vertices.positions.capacity() * (2 * sizeof(Vector3) + sizeof(Vector2)));
}

}
