#include "gl2/drawables/SpriteGL2.h"

#include "gl2/drawables/SpriteDrawing.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/material/DrawArrays.h"

#include "core/math/Projection.h"

#include <cmath>
#include <numbers>

// The anti-aliased edges of sprites.
namespace morvik::tilano {

namespace {

// From one side of an edge's faded band to the other, in pixels.
constexpr RealFloat kBandWidth = 2 * SpriteGL2::ANTIALIAS_FILTER_RADIUS + SpriteGL2::ANTIALIAS_LINE_WIDTH;

struct Antialiasing {
    Ref<Texture> filter;  // the alpha at each distance from the side of the band
    MaterialProperty solidMaterial;
    MaterialProperty texturedMaterial;

    // Two entries an edge, filled anew for every draw.
    List<SpriteGL2::SpriteAALine> lines;
    SpriteVertexList lineVertices;
};

Antialiasing& Shared() {
    static Antialiasing& it = *new Antialiasing;
    return it;
}

}

bool SpriteGL2::StaticInit(GraphicsDeviceGL2& /*device*/) {
    return CreateAntialiasFilter() && Shared().solidMaterial.SetMaterial(materials::kSolidAntiAliased) &&
           Shared().texturedMaterial.SetMaterial(materials::kTextureAntiAliased);
}

void SpriteGL2::StaticShutdown() {
    ReleaseAntialiasFilter();
    Shared().solidMaterial.Reset();
    Shared().texturedMaterial.Reset();
    Shared().lines.clear();
    Shared().lineVertices.Clear();
}

// A raised cosine from 0 up.
bool SpriteGL2::CreateAntialiasFilter() {
    constexpr int width = 32;
    std::array<uint8_t, width> ramp;
    for (int texel = 0; texel < width; ++texel) {
        ramp[texel] = static_cast<uint8_t>(255 * (1 - std::cos(std::numbers::pi * texel / width)) / 2);
    }
    Shared().filter = Texture::CreateTexture(width, 1, TextureFormat::Alpha8, ramp.data(), width);
    return Shared().filter != nullptr;
}

void SpriteGL2::ReleaseAntialiasFilter() {
    Shared().filter = nullptr;
}

Ref<Texture> SpriteGL2::GetAntialiasFilter() {
    return Shared().filter;
}

SpriteGL2::SpriteAALine SpriteGL2::CalculateLineEq(const Matrix4& toWindow, const Vector3& from, const Vector3& to) {
    const Vector2 start = Project(toWindow, from);
    const Vector2 end = Project(toWindow, to);
    const RealFloat length = (end - start).Length();
    if (length == 0) {
        return {};
    }
    const Vector2 along = (end - start) * (2 / (kBandWidth * length));
    const Vector2 across{along.y, -along.x};
    const auto risingTo = [](const Vector2& point, const Vector2& slope) {
        return Vector3{slope.x, slope.y, 1 - slope.DotProduct(point)};
    };
    return {risingTo(start, across), risingTo(end, -along), risingTo(start, -across), risingTo(start, along)};
}

void SpriteGL2::SetUpAntialiasEdge(GraphicsDevice& device) {
    const Ref<Texture> texture = GetTexture();
    const MaterialProperty& model = texture ? Shared().texturedMaterial : Shared().solidMaterial;
    if (m_edgeMaterial.GetMaterial() != model.GetMaterial()) {
        m_edgeMaterial.Set(model);
    }
    m_edgeMaterial.SetTexture(blocks::kDiffuseMap, texture);
    m_edgeMaterial.SetFragmentParameter(blocks::kDiffuseColor, DiffuseColor.Value());
    m_edgeMaterial.SetTexture(blocks::kDistribution, GetAntialiasFilter());
    m_edgeMaterial.SetBlendMode(MaterialInstance.GetOwnBlendMode());
    ApplyStandardLighting(device, m_edgeMaterial);
}

void SpriteGL2::DrawAntialiasEdge(GraphicsDeviceGL2& device, const Matrix4& modelViewProjection, RealFloat depth) {
    const size_t corners = Vertices.size();
    List<SpriteAALine>& lines = Shared().lines;
    SpriteVertexList& ends = Shared().lineVertices;
    if (!lines.resize(2 * corners) || !ends.Resize(2 * corners)) {
        return;
    }
    const Matrix4 toWindow = modelViewProjection * device.GetViewportMatrix();
    for (size_t corner = 0; corner < corners; ++corner) {
        const size_t next = (corner + 1) % corners;
        ends.SetVertex(Vertices, corner, 2 * corner);
        ends.SetVertex(Vertices, next, 2 * corner + 1);
        lines[2 * corner] = CalculateLineEq(toWindow, Vertices.positions[corner], Vertices.positions[next]);
        lines[2 * corner + 1] = lines[2 * corner];
    }

    SetZOffset(m_edgeMaterial, depth);
    m_edgeMaterial.SetVertexParameter(blocks::kWorldToView, modelViewProjection);
    m_edgeMaterial.SetFragmentParameter(blocks::kViewportHeight, static_cast<RealFloat>(device.GetViewport().Height()));
    SetVertices(m_edgeMaterial, ends, Vertices);
    for (uint32_t offset = 0; const BlockName& side : blocks::kEdges) {
        m_edgeMaterial.SetPerVertexAttribute<Vector3>(side, lines.data(), offset, sizeof(SpriteAALine));
        offset += sizeof(Vector3);
    }

    device.FlushBatchedDraws();
    glLineWidth(Ceil(kBandWidth * std::numbers::sqrt2_v<RealFloat>));  // GL measures it along an axis
    DrawArrays(device, m_edgeMaterial, GL_LINES, ends.size());
}

}
