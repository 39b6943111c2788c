/*
 * Maps positions linearly from an area to the picture's UV rectangle and hands the result to the
 * material.
 */
#include "gl2/material/AlphaTexture.h"

#include "graphics/Texture.h"
#include "material/MaterialProperty.h"

namespace morvik::tilano {

void LayAlphaTextureOver(const RectangleF& area, std::span<const Vector3> positions, MaterialProperty& material) {
    // Shared by all calls, and the attribute points into it: the next call overwrites these
    // coordinates, so draw first.
    static auto& s_uvs = *new std::vector<Vector2>;
    const RectangleF picture = material.GetTexture(blocks::kAlphaTextureMap)->GetUVCoordinates();
    const Vector2 scale{picture.Width() / area.Width(), picture.Height() / area.Height()};
    s_uvs.clear();
    for (const Vector3& position : positions) {
        s_uvs.push_back(
            {picture.left + (position.x - area.left) * scale.x, picture.top + (position.y - area.top) * scale.y});
    }
    material.SetPerVertexAttribute<Vector2>(blocks::kAlphaTextureUV, s_uvs.data());
}

}
