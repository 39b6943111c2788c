#pragma once

#include "core/math/Rectangle.h"

namespace morvik::tilano {

class GraphicsDeviceGL2;
class MaterialProperty;

// Covers the viewport with a material that takes its positions in clip space. The texture coordinates run over
// `uv`, whose top lies at GL's first row, so a texture that is copied this way keeps its row order.
void DrawFullscreenQuad(GraphicsDeviceGL2& device, MaterialProperty& material, const RectangleF& uv = {0, 0, 1, 1});

}
