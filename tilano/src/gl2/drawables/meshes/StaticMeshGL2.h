#pragma once

#include "drawables/meshes/StaticMesh.h"
#include "gl2/graphics/buffers/IndexBuffer.h"
#include "gl2/graphics/buffers/VertexBuffer.h"

namespace morvik::tilano {

// The mesh that draws with GLES2. It fills its buffers at its first draw on each device. Render thread.
class StaticMeshGL2 : public StaticMesh {
public:
    StaticMeshGL2() = default;
    StaticMeshGL2(const StaticMeshGL2& other) : StaticMesh(other) {}

    void UpdateVertices() override { m_verticesChanged = true; }
    void Draw(GraphicsDevice& device, MaterialProperty& material, const DrawParams& params) override;

protected:
    bool InternalInit() override;

private:
    void UpdateBuffers();

    VertexBuffer m_vertices;
    IndexBuffer m_indices;
    bool m_verticesChanged = false;
};

}
