#include "gl2/drawables/SpriteDrawing.h"

#include "drawables/SpriteVertexList.h"
#include "graphics/GraphicsDevice.h"
#include "scene/RenderableNode.h"

namespace morvik::tilano {

bool CanShareDraw(const RenderableNode& node, const GraphicsDevice& device) {
    const bool recolored = !node.GetEffects().empty() || device.GetActiveColorBlend() ||
                           device.GetActiveColorAdjust() || device.GetActiveColorCurve() || device.IsHighlightEnabled();
    return !recolored && node.MaterialInstance.GetMaterialID() == materials::kTexture &&
           !node.MaterialInstance.GetTexture(blocks::kAlphaTextureMap);
}

void SetVertices(MaterialProperty& material, const SpriteVertexList& vertices) {
    material.SetPerVertexAttribute<Vector3>(blocks::kPosition, vertices.positions.data());
    material.SetPerVertexAttribute<Vector2>(blocks::kUV, vertices.uvs.data());
    material.SetPerVertexAttribute<Vector2>(blocks::kAlphaTextureUV, vertices.uvs.data());
    material.SetPerVertexAttribute<Vector3>(blocks::kNormal, vertices.normals.data());
}

}
