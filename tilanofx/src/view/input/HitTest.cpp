/*
 * Draws the node in selection mode and takes the first hit that belongs to this very node, so hits
 * reported for other nodes during that drawing do not count.
 */
#include "view/input/HitTest.h"

#include "graphics/GraphicsDevice.h"
#include "graphics/SelectionPoint.h"

namespace morvik::fx {

bool HitTest(tilano::GraphicsDevice& device, tilano::Node& node, const Vector2& point, Vector2* position,
             RealFloat* depth) {
    if (!node.RenderEnabled()) {
        return false;
    }
    List<tilano::SelectionPoint> hits;
    device.SetSelectionMode(point, &hits);
    node.Render(device);
    // Comes before both returns below, so neither leaves selection mode on.
    device.SetRenderMode();

    const auto* hit = std::ranges::find_if(hits, [&](const auto& each) { return each.node == &node; });
    if (hit == hits.end()) {
        return false;
    }
    if (position) {
        *position = hit->point;
    }
    if (depth) {
        *depth = hit->depth;
    }
    return true;
}

}
