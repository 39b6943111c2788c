#pragma once

#include "drawables/meshes/StaticMesh.h"
#include "gl2/graphics/buffers/IndexBuffer.h"
#include "gl2/graphics/buffers/VertexBuffer.h"

// What both kinds of mesh do with their buffers. Render thread.
namespace morvik::tilano::MeshUtilsGL2 {

// Starts the buffer's streams anew, with those of position, normal, tangent and texture coordinate that the mesh has.
void SetupCommonVertexAttr(const MeshBase& mesh, VertexBuffer& vertices);

// Both make the GL buffer and fill it. The indices must name vertices that are there.
bool InitializeVertexBuffer(VertexBuffer& vertices, MeshBufferType::Enum type);
bool InitializeIndexBuffer(const MeshBase& mesh, IndexBuffer& indices);

}
