/*
 * Readies the device and the material for one mesh and undoes the device's part afterwards. The
 * constructor notes the depth state, sets what the draw's flags ask and points the material's
 * inputs at offsets in the vertex buffer; the triangles are drawn while the object lives, and its
 * destructor puts the state back.
 */
#include "gl2/drawables/meshes/MeshRenderScopeGL2.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/material/MaterialRenderScopeGL2.h"

#include "graphics/GraphicsStatistics.h"
#include "scene/DrawParams.h"

#include <cstdio>

namespace morvik::tilano {

namespace {

// Made in every draw, so without the heap.
uint32_t InputOfSet(const char* stem, uint32_t set) {
    // The longest name, "Tangent4294967295_in", takes 21 characters with its end, so it fits.
    char name[32];
    std::snprintf(name, sizeof name, "%s%u_in", stem, set);
    return NameHash(name);
}

}

MeshRenderScopeGL2::MeshRenderScopeGL2(GraphicsDeviceGL2& device, MaterialProperty& material, const DrawParams& params,
                                       VertexBuffer& vertices)
    : m_device(device),
      m_material(material),
      m_vertices(vertices),
      m_culling(params.flags & (DrawFlags::CullFront | DrawFlags::CullBack)),
      m_depthTestBefore(device.IsDepthTestEnabled()),
      m_depthWriteBefore(device.IsDepthWriteEnabled()) {
    // Draws still waiting in a batch belong to the old state, so they go out before it changes.
    device.FlushBatchedDraws();
    device.SetDepthTestEnabled(params.flags & DrawFlags::DepthTest);
    device.SetDepthWriteEnabled(params.flags & DrawFlags::DepthWrite);
    if (m_culling) {
        glCullFace(params.flags & DrawFlags::CullFront ? GL_FRONT : GL_BACK);
        glEnable(GL_CULL_FACE);
    }
    BindStream<Vector3>(blocks::kNormal, AttributeType::Normal);
    BindStream<Vector3>(blocks::kPosition, AttributeType::Position);
    BindTextureSets();
    BindStream<Vector2>(blocks::kAlphaTextureUV, AttributeType::TextureCoordinate);
}

MeshRenderScopeGL2::~MeshRenderScopeGL2() {
    m_device.SetDepthTestEnabled(m_depthTestBefore);
    m_device.SetDepthWriteEnabled(m_depthWriteBefore);
    // Culling is turned off and not put back from a note, so it must be off when a scope begins.
    if (m_culling) {
        glDisable(GL_CULL_FACE);
    }
}

// Goes on past the mesh's sets while the material has inputs, which may still point into an earlier mesh.
void MeshRenderScopeGL2::BindTextureSets() const {
    for (uint32_t set = 0;; ++set) {
        // Both inputs are bound before either result is tested. With one set in the mesh and
        // UV0_in and UV1_in in the material, sets 0 and 1 are bound and set 2 ends the loop.
        const bool wantsUV = BindStream<Vector2>(InputOfSet("UV", set), AttributeType::TextureCoordinate, set);
        const bool wantsTangent = BindStream<Vector4>(InputOfSet("Tangent", set), AttributeType::Tangent, set);
        const bool hasSet = m_vertices.GetDataOffset(AttributeType::TextureCoordinate, set) >= 0 ||
                            m_vertices.GetDataOffset(AttributeType::Tangent, set) >= 0;
        if (!wantsUV && !wantsTangent && !hasSet) {
            return;
        }
    }
}

void MeshRenderScopeGL2::DrawTriangles(IndexBuffer& indices) const {
    // The material's scope has to last until the draw call is made. If it fails, nothing is drawn
    // or counted.
    if (const MaterialRenderScopeGL2 scope(m_device, m_material, &m_vertices, &indices); scope) {
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices.GetCount()), indices.GetGLType(), nullptr);
        stats::Graphics_DrawCalls.Increment();
    }
}

}
