#pragma once

#include "gl2/material/MaterialRenderScopeGL2.h"
#include "graphics/GraphicsStatistics.h"

#include <GLES2/gl2.h>

#include <span>

namespace morvik::tilano {

// One counted draw call, from the memory that the material's attributes point at.
inline void DrawArrays(GraphicsDeviceGL2& device, MaterialProperty& material, GLenum primitive, size_t vertexCount) {
    if (const MaterialRenderScopeGL2 scope(device, material); scope) {
        glDrawArrays(primitive, 0, static_cast<GLsizei>(vertexCount));
        stats::Graphics_DrawCalls.Increment();
    }
}

// The same with indices. False when the material cannot draw.
inline bool DrawIndexedTriangles(GraphicsDeviceGL2& device, MaterialProperty& material,
                                 std::span<const uint16_t> indices) {
    const MaterialRenderScopeGL2 scope(device, material);
    if (scope) {
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_SHORT, indices.data());
        stats::Graphics_DrawCalls.Increment();
    }
    return static_cast<bool>(scope);
}

}
