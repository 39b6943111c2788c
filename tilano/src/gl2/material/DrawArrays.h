#pragma once

#include "gl2/material/MaterialRenderScopeGL2.h"
#include "graphics/GraphicsStatistics.h"

#include <GLES2/gl2.h>

namespace morvik::tilano {

// One counted draw call, from the memory that the material's attributes point at.
inline void DrawArrays(GraphicsDeviceGL2& device, MaterialProperty& material, GLenum primitive, size_t vertexCount) {
    if (const MaterialRenderScopeGL2 scope(device, material); scope) {
        glDrawArrays(primitive, 0, static_cast<GLsizei>(vertexCount));
        stats::Graphics_DrawCalls.Increment();
    }
}

}
