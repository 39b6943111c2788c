#pragma once

#include "drawables/meshes/MeshBase.h"
#include "gl2/graphics/buffers/IndexBuffer.h"
#include "gl2/graphics/buffers/VertexBuffer.h"
#include "material/MaterialProperty.h"

namespace morvik::tilano {

class GraphicsDeviceGL2;

// Stands around the draw of a mesh. It sets depth test, depth write and face culling as the draw's flags ask, and
// points the material's inputs at the streams that all meshes have. At its end the device is as it was. Render thread.
class MeshRenderScopeGL2 {
public:
    MeshRenderScopeGL2(GraphicsDeviceGL2& device, MaterialProperty& material, const DrawParams& params,
                       VertexBuffer& vertices);
    ~MeshRenderScopeGL2();
    MeshRenderScopeGL2(const MeshRenderScopeGL2&) = delete;
    MeshRenderScopeGL2& operator=(const MeshRenderScopeGL2&) = delete;

    // An input whose stream is missing is not read. False when the material has no such input.
    template <class T>
    bool BindStream(uint32_t input, AttributeType attribute, uint32_t set = 0) const {
        return m_material.SetPerVertexAttributeVBuffer<T>(input, m_vertices.GetDataOffset(attribute, set), 0);
    }

    // One counted draw call.
    void DrawTriangles(IndexBuffer& indices) const;

private:
    void BindTextureSets() const;

    GraphicsDeviceGL2& m_device;
    MaterialProperty& m_material;
    VertexBuffer& m_vertices;
    const bool m_culling;
    const bool m_depthTestBefore;
    const bool m_depthWriteBefore;
};

}
