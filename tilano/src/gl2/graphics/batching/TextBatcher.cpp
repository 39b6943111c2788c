/*
 * Gathers glyph quads in one entry for each texture under a shared material, and draws the entries
 * in turn at a flush. BeginBatch sets the material that the glyphs from BatchGlyphs will use.
 * Entries outlive the flush with their texture cleared, so later batches can reuse them. DrawQuads
 * also works alone, without a batch.
 */
#include "gl2/graphics/batching/TextBatcher.h"

#include "gl2/material/DrawArrays.h"
#include "graphics/GraphicsStatistics.h"
#include "material/MaterialProperty.h"

#include <algorithm>

namespace morvik::tilano {

std::span<const uint16_t> TextBatcher::GetScratchIndices(size_t vertexCount) {
    constexpr uint16_t kQuad[] = {0, 1, 2, 0, 2, 3};
    static auto& s_indices = *new std::vector<uint16_t>;

    // Vertices short of a whole quad are ignored: 10 vertices make 2 quads and 12 indices, of
    // which the second six are 4, 5, 6, 4, 6, 7.
    const size_t quads = std::min(vertexCount, kMostVerticesPerDraw) / kVerticesPerQuad;
    for (size_t quad = s_indices.size() / std::size(kQuad); quad < quads; ++quad) {
        for (const uint16_t corner : kQuad) {
            s_indices.push_back(static_cast<uint16_t>(quad * kVerticesPerQuad + corner));
        }
    }
    return std::span(s_indices).first(quads * std::size(kQuad));
}

void TextBatcher::BeginBatch(GraphicsDeviceGL2& device, MaterialProperty* material) {
    if (m_material && (*m_material != *material || m_material->GetBlendMode() != material->GetBlendMode())) {
        Flush(device);
    }
    // An equal material replaces the pointer without a flush, so the batch draws with the latest
    // one.
    m_material = material;
}

void TextBatcher::BatchGlyphs(Texture* texture, const TextVertexList& glyphs, size_t vertexCount) {
    if (!texture) {
        return;
    }
    // Finds the texture's own entry or else the first free one. As free entries come last, an
    // entry in use cannot be missed.
    const auto found = std::ranges::find_if(
        m_batches, [=](const BatchInfo& batch) { return batch.texture == texture || !batch.texture; });
    BatchInfo& batch = found == m_batches.end() ? m_batches.emplace_back() : *found;
    batch.texture = texture;
    batch.vertices.Merge(glyphs, vertexCount);
}

void TextBatcher::Flush(GraphicsDeviceGL2& device) {
    for (BatchInfo& batch : m_batches) {
        if (batch.texture && m_material) {
            m_material->SetTexture(blocks::kAlphaMap, batch.texture);
            stats::Batch_DrawCalls.Increment(DrawQuads(device, *m_material, batch.vertices));
        }
        // All entries are freed together, which keeps the free ones behind those in use.
        batch.texture.reset();
        batch.vertices.Resize(0);
    }
    m_material = nullptr;
}

int TextBatcher::DrawQuads(GraphicsDeviceGL2& device, MaterialProperty& material, const TextVertexList& vertices) {
    int drawCalls = 0;
    // 70000 vertices take two calls, of 65536 and 4464. The attribute pointers move on to `first`,
    // so the indices can start at 0 again.
    for (size_t first = 0; first < vertices.size(); first += kMostVerticesPerDraw) {
        material.SetPerVertexAttribute<Vector3>(blocks::kPosition, &vertices.positions[first]);
        material.SetPerVertexAttribute<Vector2>(blocks::kUV, &vertices.uvs[first]);
        material.SetPerVertexAttribute<Color>(blocks::kVertexColor, &vertices.colors[first]);
        material.SetPerVertexAttribute<Vector3>(blocks::kNormal, &vertices.normals[first]);
        if (DrawIndexedTriangles(device, material, GetScratchIndices(vertices.size() - first))) {
            ++drawCalls;
        }
    }
    return drawCalls;
}

void TextBatcher::Emit(MemoryTracer* tracer) {
    constexpr size_t kVertexSize = 2 * sizeof(Vector3) + sizeof(Vector2) + sizeof(Color);
    tracer->EmitTag(u"TextBatcher");
    tracer->EmitAllocation(sizeof(TextBatcher));
    for (const BatchInfo& batch : m_batches) {
        tracer->EmitAllocation(sizeof batch + batch.vertices.positions.capacity() * kVertexSize);
    }
}

}
