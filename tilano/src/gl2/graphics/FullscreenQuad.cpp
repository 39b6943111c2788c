/*
 * Draws four corners as a triangle strip that spans clip space, after writing them into the
 * caller's material as per-vertex attributes.
 */
#include "gl2/graphics/FullscreenQuad.h"

#include "gl2/material/DrawArrays.h"
#include "material/MaterialProperty.h"

#include <GLES2/gl2.h>

namespace morvik::tilano {

void DrawFullscreenQuad(GraphicsDeviceGL2& device, MaterialProperty& material, const RectangleF& uv) {
    constexpr Vector3 corners[] = {{-1, -1, 0}, {-1, 1, 0}, {1, -1, 0}, {1, 1, 0}};
    // Pairs with `corners` by index: with the default `uv`, (-1, -1) gets (0, 0) and (1, 1) gets
    // (1, 1).
    const Vector2 coordinates[] = {{uv.left, uv.top}, {uv.left, uv.bottom}, {uv.right, uv.top}, {uv.right, uv.bottom}};
    material.SetPerVertexAttribute<Vector3>(blocks::kPosition, corners);
    material.SetPerVertexAttribute<Vector2>(blocks::kUV, coordinates);

    DrawArrays(device, material, GL_TRIANGLE_STRIP, std::size(corners));
}

}
