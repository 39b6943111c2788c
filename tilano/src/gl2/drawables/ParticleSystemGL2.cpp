/*
 * Draws particles as quads from one static vertex buffer and one index buffer. StaticInit fills
 * both once, with as many quads as one draw may hold, and no vertex is written after that. Each
 * vertex carries only its corner, its texture coordinates and the number of its particle; what
 * differs between particles has to be looked up by that number. RenderInstance then draws as many
 * quads from the front of the buffers as there are particles.
 */
#include "gl2/drawables/ParticleSystemGL2.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/buffers/IndexBuffer.h"
#include "gl2/graphics/buffers/VertexBuffer.h"
#include "gl2/material/MaterialRenderScopeGL2.h"

#include "drawables/particles/ParticleMaterial.h"
#include "graphics/GraphicsStatistics.h"
#include "material/MaterialProperty.h"

namespace morvik::tilano {

namespace {

// A unit square around the origin, so that scaling or turning a particle leaves its centre in
// place.
constexpr Vector3 kCorners[] = {{-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}, {-0.5f, -0.5f, 0}};
// Matches kCorners entry by entry: u is x + 0.5 and v is y + 0.5.
constexpr Vector2 kCornerUVs[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};  // y leads down on the screen
// Both triangles share the diagonal from 0 to 2 and run the same way round, so face culling treats
// them alike.
constexpr size_t kCornersOfTriangles[] = {0, 1, 2, 2, 3, 0};

// A vertex finds its particle as a skinned one finds its bone.
constexpr AttributeType kParticleIndexStream = AttributeType::BoneIndices;

struct QuadBuffers {
    VertexBuffer vertices;
    IndexBuffer indices;
};

// Allocated once and never deleted, so no destructor runs at process exit. StaticShudown releases
// the contents instead.
QuadBuffers& GetQuadBuffers() {
    static QuadBuffers& buffers = *new QuadBuffers;
    return buffers;
}

bool FillVertices(VertexBuffer& buffer, uint32_t quads) {
    List<Vector3> positions;
    List<Vector2> uvs;
    List<RealFloat> particleIndices;
    for (uint32_t quad = 0; quad < quads; ++quad) {
        for (size_t corner = 0; corner < std::size(kCorners); ++corner) {
            positions.push_back(kCorners[corner]);
            uvs.push_back(kCornerUVs[corner]);
            // All four corners repeat the number, so vertices 8 to 11 carry 2. It is a float
            // because GLSL ES 1.00 has no integer attributes.
            particleIndices.push_back(static_cast<RealFloat>(quad));
        }
    }
    buffer.SetVertexCount(static_cast<uint32_t>(positions.size()));
    return buffer.AddVertexData(AttributeType::Position, VertexType::Float3, 1, positions.data()) &&
           buffer.AddVertexData(AttributeType::TextureCoordinate, VertexType::Float2, 1, uvs.data()) &&
           buffer.AddVertexData(kParticleIndexStream, VertexType::Float1, 1, particleIndices.data()) &&
           buffer.Init(VertexBufferType::Static);
}

bool FillIndices(IndexBuffer& buffer, uint32_t quads) {
    List<uint16_t> indices;
    for (uint32_t quad = 0; quad < quads; ++quad) {
        for (const size_t corner : kCornersOfTriangles) {
            // Quad 1 gives 4, 5, 6, 6, 7, 4. Sixteen bits reach index 65535, so
            // GetParticlesPerDraw() must not exceed 16384.
            indices.push_back(static_cast<uint16_t>(quad * std::size(kCorners) + corner));
        }
    }
    return buffer.Init(static_cast<uint32_t>(indices.size()), indices.data(), IndexType::UInt16);
}

}

bool ParticleSystemGL2::StaticInit(GraphicsDeviceGL2& device) {
    auto& [vertices, indices] = GetQuadBuffers();
    // The base class comes first, and a failure at any step skips the rest.
    return ParticleSystem::StaticInit(device) && FillVertices(vertices, GetParticlesPerDraw()) &&
           FillIndices(indices, GetParticlesPerDraw());
}

void ParticleSystemGL2::StaticShudown() {
    GetQuadBuffers().vertices.Release();
    GetQuadBuffers().indices.Release();
    ParticleSystem::StaticShutdown();
}

// The variant without a texture does not read the texture coordinates, so one buffer serves both.
void ParticleSystemGL2::RenderInstance(GraphicsDevice& device, MaterialProperty& material, size_t count) {
    auto& [vertices, indices] = GetQuadBuffers();
    // With the data in a buffer, the material gets byte offsets into it, not pointers. They must
    // be set before the scope below is made from the material.
    material.SetPerVertexAttributeVBuffer<Vector3>(particles::kPosition,
                                                   vertices.GetDataOffset(AttributeType::Position), 0);
    material.SetPerVertexAttributeVBuffer<Vector2>(particles::kUV,
                                                   vertices.GetDataOffset(AttributeType::TextureCoordinate), 0);
    material.SetPerVertexAttributeVBuffer<RealFloat>(particles::kParticleIndex,
                                                     vertices.GetDataOffset(kParticleIndexStream), 0);

    auto& deviceGL2 = static_cast<GraphicsDeviceGL2&>(device);
    if (const MaterialRenderScopeGL2 scope(deviceGL2, material, &vertices, &indices); scope) {
        // Six indices a particle: 3 particles draw 18. `count` must not exceed
        // GetParticlesPerDraw(), or the draw would read past the index buffer.
        const auto indexCount = static_cast<GLsizei>(count * std::size(kCornersOfTriangles));
        // With an index buffer bound, the null pointer means an offset of 0 into it.
        glDrawElements(GL_TRIANGLES, indexCount, indices.GetGLType(), nullptr);
        stats::Graphics_DrawCalls.Increment();
    }
}

}
