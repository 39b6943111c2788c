/*
 * Moves a mesh's lists into its vertex and index buffers. The streams are described first, and
 * only then can the vertex buffer be initialized with them.
 */
#include "gl2/drawables/meshes/MeshUtilsGL2.h"

namespace morvik::tilano::MeshUtilsGL2 {

void SetupCommonVertexAttr(const MeshBase& mesh, VertexBuffer& vertices) {
    const auto add = [&](AttributeType attribute, VertexType type, const auto& list, uint32_t sets) {
        if (const auto stream = mesh.GetStream(list, sets); !stream.empty()) {
            vertices.AddVertexData(attribute, type, sets, stream.data());
        }
    };
    // AddVertexData gets bare pointers without a length, so the count has to be known before the
    // first stream is added.
    vertices.SetVertexCount(static_cast<uint32_t>(mesh.Vertices.Value().size()));
    add(AttributeType::Position, VertexType::Float3, mesh.Vertices, 1);
    add(AttributeType::Normal, VertexType::Float3, mesh.Normals, 1);
    add(AttributeType::Tangent, VertexType::Float4, mesh.Tangents, mesh.UVSetCount.Value());
    add(AttributeType::TextureCoordinate, VertexType::Float2, mesh.TextureCoords, mesh.UVSetCount.Value());
}

bool InitializeVertexBuffer(VertexBuffer& vertices, MeshBufferType::Enum type) {
    return vertices.Init(type == MeshBufferType::Dynamic ? VertexBufferType::Dynamic : VertexBufferType::Static);
}

bool InitializeIndexBuffer(const MeshBase& mesh, IndexBuffer& indices) {
    const List<uint16_t>& list = mesh.Indices.Value();
    // The index check comes first, so a mesh that fails it gets no index buffer.
    return mesh.HasValidIndices() && indices.Init(static_cast<uint32_t>(list.size()), list.data(), IndexType::UInt16);
}

}
