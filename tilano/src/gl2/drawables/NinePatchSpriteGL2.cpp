/*
 * Draws a nine-patch in one of three ways. With a render object the built-in program draws it;
 * otherwise the Batched flag, which set-up may clear, decides between a shared batch and a draw of
 * its own. Set-up has to come before Draw, because it picks the matrix that fits the flag. Both
 * material paths draw only the indices that belong to the current pass.
 */
#include "gl2/drawables/NinePatchSpriteGL2.h"

#include "gl2/drawables/SpriteDrawing.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/batching/SpriteBatcher.h"
#include "gl2/material/DrawArrays.h"

namespace morvik::tilano {

// A patch without indices skips the base set-up altogether.
void NinePatchSpriteGL2::DrawSetup(GraphicsDevice& device) {
    if (!GetIndices().empty()) {
        NinePatchSprite::DrawSetup(device);
    }
}

// With a render object neither the base set-up nor batching applies: DrawWithPolicy prepares that
// draw by itself.
void NinePatchSpriteGL2::InternalDrawSetup(GraphicsDevice& device, DrawParams& params) {
    if (m_renderObject) {
        return;
    }
    NinePatchSprite::InternalDrawSetup(device, params);
    SetUpBatching(*this, device, params);
}

void NinePatchSpriteGL2::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    NinePatchSprite::Draw(device, params, pass);
    if (m_renderObject) {
        DrawWithPolicy(device, params, pass);
        return;
    }
    auto& deviceGL2 = static_cast<GraphicsDeviceGL2&>(device);
    SetZOffset(MaterialInstance, params.depth);
    if (params.flags & DrawFlags::Batched) {
        InternalDrawBatched(deviceGL2, params, pass);
    } else {
        InternalDrawNonBatched(deviceGL2, pass);
    }
}

// A split patch keeps its transparent indices in front of the opaque ones. With 54 indices, 48 of
// them transparent, the transparent pass gets 0 to 47 and the opaque pass 48 to 53. An unsplit
// patch gives the whole list whatever the pass.
std::span<const uint16_t> NinePatchSpriteGL2::GetIndexRange(DrawPass::Enum pass) const {
    const std::span<const uint16_t> all = GetIndices();
    if (!IsSplit()) {
        return all;
    }
    return pass == DrawPass::Transparent ? all.first(GetTransparentIndexCount())
                                         : all.subspan(GetTransparentIndexCount());
}

// The built-in program draws all regions at once.
void NinePatchSpriteGL2::DrawWithPolicy(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    // The transparent pass already draws the whole split patch, so drawing here too would show it
    // twice.
    if (pass == DrawPass::Opaque && IsSplit()) {
        return;
    }
    auto& object = static_cast<SpriteRenderObject&>(*m_renderObject);
    object.item->texture = GetTexture();
    PreparePolicyDraw(device, params, object);
    m_shaderPolicy->Draw(device, this, &object);
}

void NinePatchSpriteGL2::InternalDrawNonBatched(GraphicsDeviceGL2& device, DrawPass::Enum pass) {
    // Sprites still waiting in a batch were submitted earlier, so they must reach GL before this
    // patch to keep the order.
    device.FlushBatchedDraws();
    SetVertices(MaterialInstance, GetVertices(), GetVertices());
    DrawIndexedTriangles(device, MaterialInstance, GetIndexRange(pass));
}

void NinePatchSpriteGL2::InternalDrawBatched(GraphicsDeviceGL2& device, const DrawParams& params, DrawPass::Enum pass) {
    SpriteBatcher& batcher = OpenSpriteBatch(device, params);

    const SpriteVertexList& vertices = GetVertices();
    const std::span<const uint16_t> range = GetIndexRange(pass);
    const Color color{1, 1, 1, GetOpacity()};
    const uint16_t first = batcher.BeginBatch(device, &MaterialInstance, GetTexture(), color, vertices.size());
    SpriteVertexList& batch = batcher.GetVertices();
    batcher.BatchVertices(vertices.size());
    // The size shows whether the batch really grew by this patch's vertices. If it did not, no
    // indices are asked for and nothing is written.
    uint16_t* indices = batch.size() == first + vertices.size() ? batcher.BatchIndices(range.size()) : nullptr;
    if (!indices) {
        return;
    }
    // Positions go to view space here, since the batch's matrix is only the projection. Normals
    // stay as they are: lit nodes are never batched.
    for (size_t index = 0; index < vertices.size(); ++index) {
        batch.SetAt(first + index, params.modelView * vertices.positions[index], vertices.uvs[index],
                    vertices.normals[index]);
    }
    // Indices count from the patch's own first vertex, so they shift by its place in the batch:
    // with `first` at 8, index 5 becomes 13.
    for (const uint16_t index : range) {
        *indices++ = first + index;
    }
}

}
