#pragma once

#include "core/math/Vector2.h"

namespace morvik::tilano {
class GraphicsDevice;
class Node;
}

namespace morvik::fx {

// Whether the node, as it was last drawn, covers that point of the viewport. If so, gives the place on the node and
// its depth to whoever asks. On the render thread.
bool HitTest(tilano::GraphicsDevice& device, tilano::Node& node, const Vector2& point, Vector2* position = nullptr,
             RealFloat* depth = nullptr);

}
