/*
 * Picks the GL call that matches the primitive type, draws all vertices or indices with it, and
 * counts the draw.
 */
#include "gl2/graphics/buffers/VertexDataGL2.h"

#include "graphics/GraphicsStatistics.h"

#include <GLES2/gl2.h>

namespace morvik::tilano {

void VertexDataGL2::Draw() const {
    const auto vertexCount = static_cast<GLsizei>(positions.size());
    switch (primitive) {
        case PrimitiveType::None:
            return;
        case PrimitiveType::Triangles:
            glDrawArrays(GL_TRIANGLES, 0, vertexCount);
            break;
        case PrimitiveType::TriangleFan:
            glDrawArrays(GL_TRIANGLE_FAN, 0, vertexCount);
            break;
        case PrimitiveType::TriangleStrip:
            glDrawArrays(GL_TRIANGLE_STRIP, 0, vertexCount);
            break;
        case PrimitiveType::IndexedTriangles:
            // The pointer is a client address only while no element buffer is bound; otherwise GL
            // takes it as an offset into that buffer.
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_SHORT, indices.data());
            break;
    }
    stats::Graphics_DrawCalls.Increment();
}

}
