/*
 * Draws a mesh from buffers that it keeps between draws. A change to the vertices only raises a
 * flag, and the next draw then refills the vertex buffer or, if need be, has both buffers made
 * again.
 */
#include "gl2/drawables/meshes/StaticMeshGL2.h"

#include "gl2/drawables/meshes/MeshRenderScopeGL2.h"
#include "gl2/drawables/meshes/MeshUtilsGL2.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"

namespace morvik::tilano {

bool StaticMeshGL2::InternalInit() {
    m_verticesChanged = false;
    MeshUtilsGL2::SetupCommonVertexAttr(*this, m_vertices);
    return MeshUtilsGL2::InitializeVertexBuffer(m_vertices, GetBufferType()) &&
           MeshUtilsGL2::InitializeIndexBuffer(*this, m_indices);
}

void StaticMeshGL2::UpdateBuffers() {
    m_verticesChanged = false;
    MeshUtilsGL2::SetupCommonVertexAttr(*this, m_vertices);
    m_vertices.UpdateVertexData();
}

void StaticMeshGL2::Draw(GraphicsDevice& device, MaterialProperty& material, const DrawParams& params) {
    // A refill suits only the same number of vertices, so another count calls for a new start, as
    // a lost buffer does.
    if (!m_vertices.IsInitialized() || m_vertices.GetVertexCount() != Vertices.Value().size()) {
        m_initialized = false;
    }
    StaticMesh::Draw(device, material, params);
    if (!m_initialized) {
        return;
    }
    // Tested after the base draw, since an initialization has already taken in the change and
    // lowered the flag.
    if (m_verticesChanged) {
        UpdateBuffers();
    }
    const MeshRenderScopeGL2 scope(static_cast<GraphicsDeviceGL2&>(device), material, params, m_vertices);
    scope.DrawTriangles(m_indices);
}

}
