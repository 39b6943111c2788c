/*
 * Draws a mesh that follows its bones. Bone indices and weights go into the vertex buffer beside
 * the common streams, once, when the mesh is initialized; each draw binds them to the material
 * inputs made for that number of influences. The debug methods have no shader to move their
 * points, so they work out the bones' effect on the CPU.
 */
#include "gl2/drawables/meshes/SkeletalMeshGL2.h"

#include "gl2/drawables/meshes/MeshRenderScopeGL2.h"
#include "gl2/drawables/meshes/MeshUtilsGL2.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"

namespace morvik::tilano {

namespace {

// By the number of influences.
constexpr VertexType kBoneStreamTypes[] = {VertexType::None, VertexType::Float1, VertexType::Float2, VertexType::Float3,
                                           VertexType::Float4};

constexpr RealFloat kDebugLineWidth = 1;

// T must have as many components as a vertex has influences, to match the type the streams were
// added with.
template <class T>
void BindBones(const MeshRenderScopeGL2& scope, BlockName indices, BlockName weights) {
    scope.BindStream<T>(indices, AttributeType::BoneIndices);
    scope.BindStream<T>(weights, AttributeType::BoneWeights);
}

}

bool SkeletalMeshGL2::InternalInit() {
    MeshUtilsGL2::SetupCommonVertexAttr(*this, m_vertices);
    // All streams have to be added before the vertex buffer is initialized, and after the common
    // ones, since that setup starts the streams anew.
    AddBoneStreams();
    return MeshUtilsGL2::InitializeVertexBuffer(m_vertices, MeshBufferType::Static) &&
           MeshUtilsGL2::InitializeIndexBuffer(*this, m_indices);
}

void SkeletalMeshGL2::AddBoneStreams() {
    const uint32_t influences = VertexInfluenceCount.Value();
    // The table ends at four influences. A mesh with more gets no bone streams, and
    // BindBoneStreams binds none for it either.
    if (influences >= std::size(kBoneStreamTypes)) {
        return;
    }
    if (const auto indices = GetStream(BoneIndices, influences); !indices.empty()) {
        const List<RealFloat> reals(indices.begin(), indices.end());  // GLES2 has no integer attributes
        m_vertices.AddVertexData(AttributeType::BoneIndices, kBoneStreamTypes[influences], 1, reals.data());
    }
    if (const auto weights = GetStream(BoneWeights, influences); !weights.empty()) {
        m_vertices.AddVertexData(AttributeType::BoneWeights, kBoneStreamTypes[influences], 1, weights.data());
    }
}

void SkeletalMeshGL2::Draw(GraphicsDevice& device, MaterialProperty& material, const DrawParams& params) {
    // A vertex buffer that is no longer initialized takes the mesh's flag down with it before the
    // base class draws. The flag is read again afterwards, and a mesh that is still not ready is
    // left out.
    m_initialized = m_initialized && m_vertices.IsInitialized();
    SkeletalMesh::Draw(device, material, params);
    if (!m_initialized) {
        return;
    }
    const MeshRenderScopeGL2 scope(static_cast<GraphicsDeviceGL2&>(device), material, params, m_vertices);
    BindBoneStreams(scope);
    scope.DrawTriangles(m_indices);
}

void SkeletalMeshGL2::BindBoneStreams(const MeshRenderScopeGL2& scope) const {
    switch (VertexInfluenceCount.Value()) {
        case 1:
            // A single influence has no weight input, as its bone counts in full. Skin does the
            // same.
            scope.BindStream<RealFloat>(BlockName(u"BoneIndex1_In"), AttributeType::BoneIndices);
            break;
        case 2:
            BindBones<Vector2>(scope, u"BoneIndex2_In", u"BoneWeight2_In");
            break;
        case 3:
            BindBones<Vector3>(scope, u"BoneIndex3_In", u"BoneWeight3_In");
            break;
        case 4:
            BindBones<Vector4>(scope, u"BoneIndex4_In", u"BoneWeight4_In");
            break;
        default:
            break;
    }
}

// ---- Drawing aids

void SkeletalMeshGL2::DebugMesh(GraphicsDeviceGL2& device, const Matrix4& world,
                                std::span<const Matrix4> boneSpaces) const {
    constexpr RealFloat kAxisLength = 10;
    // Without a skeleton the span is empty and no bone is drawn.
    const auto bindPose = GetSkeleton() ? GetSkeleton()->GetBindPose() : std::span<const Matrix4>();
    for (size_t bone = 0; bone < std::min(bindPose.size(), boneSpaces.size()); ++bone) {
        // The matrices apply from left to right: bind pose, bone, world, then view.
        const Matrix4 toView = bindPose[bone] * boneSpaces[bone] * world * device.GetViewMatrix();
        const Vector3 origin = toView.GetTranslation();
        for (const Vector3& axis : {Vector3{1, 0, 0}, Vector3{0, 1, 0}, Vector3{0, 0, 1}}) {
            // Taking the origin away leaves the direction alone, and normalizing it makes each
            // axis 10 long in view space, however the bone is scaled. The axis also serves as the
            // colour, so x, which is (1, 0, 0), comes out red.
            Vector3 direction = toView * axis - origin;
            direction.Normalize();
            device.DebugLine(origin, origin + direction * kAxisLength, device.GetProjectionMatrix(),
                             {axis.x, axis.y, axis.z, 1}, kDebugLineWidth);
        }
    }
}

void SkeletalMeshGL2::DebugNormals(GraphicsDeviceGL2& device, const Matrix4& world,
                                   std::span<const Matrix4> boneSpaces) const {
    const Matrix4 toClipSpace = world * device.GetViewMatrix() * device.GetProjectionMatrix();
    const auto normals = GetStream(Normals);
    for (size_t vertex = 0; vertex < normals.size(); ++vertex) {
        const Vector3& position = Vertices.Value()[vertex];
        // Both ends are moved by the bones, so the line turns with the surface.
        device.DebugLine(Skin(vertex, position, boneSpaces), Skin(vertex, position + normals[vertex], boneSpaces),
                         toClipSpace, Color::White, kDebugLineWidth);
    }
}

// Moves the point as the shader moves that vertex.
Vector3 SkeletalMeshGL2::Skin(size_t vertex, const Vector3& point, std::span<const Matrix4> boneSpaces) const {
    const uint32_t influences = VertexInfluenceCount.Value();
    const auto indices = GetStream(BoneIndices, influences);
    const auto weights = GetStream(BoneWeights, influences);
    // A mesh without usable bone data stays where it is. Weights may be missing only with one
    // influence, where they are not read.
    if (indices.empty() || (influences > 1 && weights.empty())) {
        return point;
    }
    Vector3 skinned;
    // Each vertex has its entries in a row: with 4 influences, vertex 2 has the entries 8 to 11.
    for (size_t entry = vertex * influences; entry < (vertex + 1) * influences; ++entry) {
        // An index past the given bones adds nothing to the sum.
        if (indices[entry] < boneSpaces.size()) {
            skinned += boneSpaces[indices[entry]] * point * (influences == 1 ? 1 : weights[entry]);
        }
    }
    return skinned;
}

}
