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

    // Of the bands, filled anew for every draw.
    List<SpriteGL2::SpriteAALine> lines;
    SpriteVertexList vertices;
};

// The two triangles of a band.
struct BandCorner {
    bool atEnd;  // of the edge, and not at its start
    bool outside;
};
constexpr BandCorner kBandCorners[] = {{false, false}, {true, false}, {true, true},
                                       {false, false}, {true, true},  {false, true}};

Vector3 MiddleOf(const List<Vector3>& points) {
    Vector3 sum;
    for (const Vector3& point : points) {
        sum += point;
    }
    return sum * (1 / static_cast<RealFloat>(points.size()));
}

// What leads from a point on the edge to the outer side of its band. `outward` gives the direction, and roughly the
// length: that depends on how the sprite is stretched and tilted.
Vector3 ToOuterSide(const Matrix4& toWindow, const SpriteGL2::SpriteAALine& line, const Vector3& point,
                    const Vector3& outward) {
    const Vector2 reached = Project(toWindow, point + outward);
    const RealFloat share = std::abs(line[0].DotProduct({reached.x, reached.y, 1}) - 1);
    return share > kEpsilon ? outward * (1 / share) : Vector3();
}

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
    Shared().vertices.Clear();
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

// The bands lie around the body and share its corners: GL then draws no pixel twice, which would show in a sprite that
// lets its background through, and leaves none out.
void SpriteGL2::DrawAntialiasEdge(GraphicsDeviceGL2& device, const Matrix4& modelViewProjection, RealFloat depth) {
    const size_t corners = Vertices.size();
    List<SpriteAALine>& lines = Shared().lines;
    SpriteVertexList& bands = Shared().vertices;
    if (!lines.resize(corners * std::size(kBandCorners)) || !bands.Resize(lines.size())) {
        return;
    }
    const Matrix4 toWindow = modelViewProjection * device.GetViewportMatrix();
    const Vector3 middle = MiddleOf(Vertices.positions);
    for (size_t corner = 0, index = 0; corner < corners; ++corner) {
        const size_t next = (corner + 1) % corners;
        const Vector3& start = Vertices.positions[corner];
        const Vector3& end = Vertices.positions[next];
        const SpriteAALine line = CalculateLineEq(toWindow, start, end);
        const RealFloat pixels = (Project(toWindow, end) - Project(toWindow, start)).Length();
        Vector3 outward = Vector3{end.y - start.y, start.x - end.x, 0} * (kBandWidth / 2 / pixels);
        if (outward.DotProduct(middle - start) > 0) {
            outward = -outward;
        }
        for (const auto& [atEnd, outside] : kBandCorners) {
            bands.SetVertex(Vertices, atEnd ? next : corner, index);
            if (outside) {
                bands.positions[index] += ToOuterSide(toWindow, line, atEnd ? end : start, outward);
            }
            lines[index++] = line;
        }
    }

    SetZOffset(m_edgeMaterial, depth);
    m_edgeMaterial.SetVertexParameter(blocks::kWorldToView, modelViewProjection);
    m_edgeMaterial.SetFragmentParameter(blocks::kViewportHeight, static_cast<RealFloat>(device.GetViewport().Height()));
    SetVertices(m_edgeMaterial, bands, Vertices);
    for (uint32_t offset = 0; const BlockName& side : blocks::kEdges) {
        m_edgeMaterial.SetPerVertexAttribute<Vector3>(side, lines.data(), offset, sizeof(SpriteAALine));
        offset += sizeof(Vector3);
    }

    device.FlushBatchedDraws();
    DrawArrays(device, m_edgeMaterial, GL_TRIANGLES, bands.size());
}

}
