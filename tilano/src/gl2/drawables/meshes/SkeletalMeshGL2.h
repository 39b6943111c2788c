#pragma once

#include "drawables/meshes/SkeletalMesh.h"
#include "gl2/graphics/buffers/IndexBuffer.h"
#include "gl2/graphics/buffers/VertexBuffer.h"

namespace morvik::tilano {

class GraphicsDeviceGL2;
class MeshRenderScopeGL2;

// The skinned mesh that draws with GLES2. Its buffers hold the bind pose, which the material moves. Render thread.
class SkeletalMeshGL2 : public SkeletalMesh {
public:
    SkeletalMeshGL2() = default;
    SkeletalMeshGL2(const SkeletalMeshGL2& other) : SkeletalMesh(other) {}

    void Draw(GraphicsDevice& device, MaterialProperty& material, const DrawParams& params) override;

    // Drawing aids: the axes of each bone in red, green and blue, and the normal of each vertex in white.
    void DebugMesh(GraphicsDeviceGL2& device, const Matrix4& world, std::span<const Matrix4> boneSpaces) const;
    void DebugNormals(GraphicsDeviceGL2& device, const Matrix4& world, std::span<const Matrix4> boneSpaces) const;

protected:
    bool InternalInit() override;

private:
    void AddBoneStreams();
    void BindBoneStreams(const MeshRenderScopeGL2& scope) const;
    Vector3 Skin(size_t vertex, const Vector3& point, std::span<const Matrix4> boneSpaces) const;

    VertexBuffer m_vertices;
    IndexBuffer m_indices;
};

}
