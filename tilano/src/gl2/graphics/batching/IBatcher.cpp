/*
 * Issues indexed triangles for a batch and adds to the draw-call statistic only when the draw
 * reports success.
 */
#include "gl2/graphics/batching/IBatcher.h"

#include "gl2/material/DrawArrays.h"
#include "graphics/GraphicsStatistics.h"

namespace morvik::tilano {

void IBatcher::DrawTriangles(GraphicsDeviceGL2& device, MaterialProperty& material, std::span<const uint16_t> indices) {
    if (DrawIndexedTriangles(device, material, indices)) {
        stats::Batch_DrawCalls.Increment();
    }
}

}
