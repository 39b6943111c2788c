#include "gl2/graphics/batching/IBatcher.h"

#include "gl2/material/MaterialRenderScopeGL2.h"
#include "graphics/GraphicsStatistics.h"

#include <GLES2/gl2.h>

namespace morvik::tilano {

void IBatcher::DrawTriangles(GraphicsDeviceGL2& device, MaterialProperty& material, std::span<const uint16_t> indices) {
    if (const MaterialRenderScopeGL2 scope(device, material); scope) {
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_SHORT, indices.data());
        stats::Graphics_DrawCalls.Increment();
        stats::Batch_DrawCalls.Increment();
    }
}

}
