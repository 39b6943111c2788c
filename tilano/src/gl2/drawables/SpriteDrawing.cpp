/*
 * Holds the steps that sprites and nine-patches share. SetUpBatching runs during set-up and
 * decides whether the node may join a batch, leaving the answer in the draw flags and a matching
 * matrix in the material. When the node is drawn, OpenSpriteBatch serves those that stayed batched
 * and SetVertices those that draw alone.
 */
#include "gl2/drawables/SpriteDrawing.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/batching/BatchingManager.h"
#include "gl2/material/AlphaTexture.h"

#include "drawables/SpriteVertexList.h"
#include "scene/RenderableNode.h"

namespace morvik::tilano {

namespace {

// A batch is drawn with the material and the depth of its first node, and compares no more than texture, colour and
// camera.
bool CanShareDraw(const RenderableNode& node, const GraphicsDevice& device) {
    // These are states that a batch does not compare, so a node with one of them could pass it on
    // to its neighbours or lose it.
    const bool recolored = !node.GetEffects().empty() || device.GetActiveColorBlend() ||
                           device.GetActiveColorAdjust() || device.GetActiveColorCurve() || device.IsHighlightEnabled();
    const bool lit = node.AcceptsLights.Value() || node.AcceptsShadows.Value();
    // Nodes in a batch share one depth, which will not do where depth decides what is seen.
    const bool hasDepth = device.GetDrawMode() == DeviceDrawMode::FrontToBack;
    const MaterialProperty& material = node.MaterialInstance;
    return !recolored && !lit && !hasDepth && material.GetMaterialID() == materials::kTexture &&
           !material.GetTexture(blocks::kAlphaTextureMap) &&
           !BlendMode::NeedsPremultipliedColor(material.GetBlendMode());
}

}

void SetUpBatching(RenderableNode& node, const GraphicsDevice& device, DrawParams& params) {
    if ((params.flags & DrawFlags::Batched) && CanShareDraw(node, device)) {
        node.MaterialInstance.SetVertexParameter(blocks::kWorldToView, params.projection);  // a batch is in view space
        return;
    }
    // The flag and the matrix must change together. Vertices drawn alone stay in the node's own
    // space and need the full matrix; with the projection only, they would miss the node's place
    // and the camera's.
    params.flags &= ~DrawFlags::Batched;
    node.MaterialInstance.SetVertexParameter(blocks::kWorldToView, params.modelViewProjection);
}

SpriteBatcher& OpenSpriteBatch(GraphicsDeviceGL2& device, const DrawParams& params) {
    BatchingManager& batching = device.GetBatchingManager();
    SpriteBatcher& batcher = batching.GetSpriteBatcher();
    batching.BeginBatch(device, batcher);
    batcher.SetProjection(device, params.projection);
    return batcher;
}

// The lists must outlive the draw, since only their pointers are stored here.
void SetVertices(MaterialProperty& material, const SpriteVertexList& vertices, const SpriteVertexList& shape) {
    material.SetPerVertexAttribute<Vector3>(blocks::kPosition, vertices.positions.data());
    material.SetPerVertexAttribute<Vector2>(blocks::kUV, vertices.uvs.data());
    material.SetPerVertexAttribute<Vector3>(blocks::kNormal, vertices.normals.data());
    if (material.GetTexture(blocks::kAlphaTextureMap)) {
        // The bounds come from `shape`, not from `vertices`, because the edge bands of a sprite
        // reach beyond its body. Measured over the bands, the mask would be stretched and no
        // longer line up with the body's.
        const auto [from, to] = shape.GetAABounds(Matrix4());
        LayAlphaTextureOver({from.x, from.y, to.x, to.y}, vertices.positions, material);
    }
}

}
