#pragma once

#include "core/math/Rectangle.h"
#include "core/math/Vector3.h"

#include <span>

namespace morvik::tilano {

class MaterialProperty;

// Lays the material's alpha texture, which it must have, over that area of a node's plane: gives each of the positions
// its place in the texture, for the very next draw. Render thread.
void LayAlphaTextureOver(const RectangleF& area, std::span<const Vector3> positions, MaterialProperty& material);

}
