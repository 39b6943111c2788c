/*
 * Draws the body of a sprite as a fan of triangles, either in a draw call of its own or as
 * vertices added to a batch that other sprites share. Setup runs first and settles the params'
 * flags, and the draw then picks its way by the Batched flag among them. With a render object,
 * setup does nothing and the shader policy does the drawing. Blurs are worked into a copy of the
 * texture beforehand, so the drawing has no part in them.
 */
#include "gl2/drawables/SpriteGL2.h"

#include "gl2/drawables/SpriteDrawing.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/batching/SpriteBatcher.h"
#include "gl2/graphics/framebuffers/GaussianBlurTextureEffect.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/material/DrawArrays.h"

#include "drawables/effects/GaussianBlurEffect.h"

#include <algorithm>

// The body of a sprite. SpriteEdgesGL2.cpp has its anti-aliased edges.
namespace morvik::tilano {

namespace {

// By the inverse of the transpose, which keeps a normal upright on its surface.
Vector3 TransformNormal(const Matrix4& inverse, const Vector3& normal) {
    // The starts 0, 4 and 8 leave out the translation, which must not move a normal. The result is
    // not brought back to length 1.
    const auto column = [&](size_t first) { return Vector3{inverse[first], inverse[first + 1], inverse[first + 2]}; };
    return {column(0).DotProduct(normal), column(4).DotProduct(normal), column(8).DotProduct(normal)};
}

}

Ref<TextureGL2> SpriteGL2::GetTextureGL2() const {
    return dynamic_pointer_cast<TextureGL2>(GetTexture());
}

Ref<Texture> SpriteGL2::ApplyTextureEffects(const Ref<Texture>& texture) {
    Ref<Texture> result = texture;
    // The region is measured on the picture without its padding: if that ends at 0.5 and the
    // sprite shows 0 to 0.5, the region is 0 to 1.
    const auto [right, bottom] = texture->GetUVExtents();  // padding may follow
    const RectangleF shown = GetTextureCoordinates();
    RectangleF region{shown.left / right, shown.top / bottom, shown.right / right, shown.bottom / bottom};
    for (const Ref<Effect>& effect : GetEffects()) {
        const auto* blur = dynamic_cast<const GaussianBlurEffect*>(effect.get());
        if (!blur || !result || blur->BlurDiameter.Value() <= kEpsilon) {
            continue;
        }
        const Vector2 units = ToVector(Size.Value());
        const Vector2 texels = ToVector(result->GetDimensions());
        // Turns the diameter from the sprite's units into texels. A sprite 64 wide that shows all
        // of a 256 texel picture has 0.25 units per texel, so a diameter of 10 becomes 40 texels.
        // The larger ratio of the two axes counts.
        const RealFloat unitsPerTexel =
            std::max(units.x / (texels.x * region.Width()), units.y / (texels.y * region.Height()));
        if (unitsPerTexel > kEpsilon && std::isfinite(unitsPerTexel)) {
            constexpr RectangleF whole{0, 0, 1, 1};
            const bool repeats = GetScaleType() == ScaleType::Repeat;  // then so will its blurred copy
            result = GaussianBlurTextureEffect::Apply(result, repeats ? whole : region,
                                                      blur->BlurDiameter.Value() / unitsPerTexel);
            region = whole;
        }
    }
    return result;
}

// ---- Setting a draw up

void SpriteGL2::InternalDrawSetup(GraphicsDevice& device, DrawParams& params) {
    if (m_renderObject) {
        return;
    }
    Sprite::InternalDrawSetup(device, params);
    if (AntiAliased.Value()) {
        SetUpAntialiasEdge(device);
        // An edged sprite is drawn on its own, so the flag goes before SetUpBatching gets the
        // params.
        params.flags &= ~DrawFlags::Batched;
    }
    SetUpBatching(*this, device, params);
}

// ---- Playing it

void SpriteGL2::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    Sprite::Draw(device, params, pass);
    if (m_renderObject) {
        DrawWithPolicy(device, params);
        return;
    }
    auto& deviceGL2 = static_cast<GraphicsDeviceGL2&>(device);
    if (pass == DrawPass::Opaque || IsBaseSpriteTransparent()) {
        SetZOffset(MaterialInstance, params.depth);
        if (params.flags & DrawFlags::Batched) {
            InternalDrawBatched(deviceGL2, params);
        } else {
            InternalDrawNonBatched(deviceGL2);
        }
    }
    // Edges fade into what is behind them, so they come in the transparent pass, and after the
    // body if that is drawn there too.
    if (pass == DrawPass::Transparent && AntiAliased.Value()) {
        DrawAntialiasEdge(deviceGL2, params.modelViewProjection, params.depth);
    }
}

void SpriteGL2::DrawWithPolicy(GraphicsDevice& device, const DrawParams& params) {
    auto& object = static_cast<SpriteRenderObject&>(*m_renderObject);
    object.item->texture = GetTexture();
    object.color = DiffuseColor.Value();
    PreparePolicyDraw(device, params, object);
    m_shaderPolicy->Draw(device, this, &object);
}

void SpriteGL2::InternalDrawNonBatched(GraphicsDeviceGL2& device) {
    // What was batched earlier has to be drawn first, or this sprite would slip in before it.
    device.FlushBatchedDraws();
    SetVertices(MaterialInstance, Vertices, Vertices);

    // Blending that changes nothing still costs a read of every pixel, and most sprites are opaque photos.
    const bool blending = device.IsBlendingEnabled();
    device.SetBlendingEnabled(blending && NeedsBlending());
    DrawArrays(device, MaterialInstance, GL_TRIANGLE_FAN, Vertices.size());
    device.SetBlendingEnabled(blending);
}

void SpriteGL2::InternalDrawBatched(GraphicsDeviceGL2& device, const DrawParams& params) {
    const size_t count = Vertices.size();
    Matrix4 worldToLocal;
    // Fewer than three vertices make no triangle, and count - 2 would wrap round below. The
    // normals need the world matrix's inverse.
    if (count < 3 || count > IBatcher::kMostVerticesPerDraw || !GetWorldMatrix().IsAffine() ||
        !GetWorldMatrix().GetInverse(worldToLocal, 0)) {
        return;
    }
    SpriteBatcher& batcher = OpenSpriteBatch(device, params);

    Color color = GetTexture() ? Color::White : DiffuseColor.Value();
    color.a *= GetOpacity();
    const uint16_t first = batcher.BeginBatch(device, &MaterialInstance, GetTexture(), color, count);
    SpriteVertexList& batch = batcher.GetVertices();
    batcher.BatchVertices(count);
    // Indices are asked for only when the list has grown by just this sprite's vertices, as the
    // loop below writes that many from first on.
    uint16_t* indices = batch.size() == first + count ? batcher.BatchIndices(3 * (count - 2)) : nullptr;
    if (!indices) {
        return;
    }
    for (size_t index = 0; index < count; ++index) {
        batch.SetAt(first + index, params.modelView * Vertices.positions[index], Vertices.uvs[index],
                    TransformNormal(worldToLocal, Vertices.normals[index]));
    }
    // Four vertices from 8 on give the triangles 8, 9, 10 and 8, 10, 11, which fill the 3 * (4 -
    // 2) = 6 indices.
    for (size_t corner = 1; corner + 1 < count; ++corner) {
        *indices++ = first;
        *indices++ = first + corner;
        *indices++ = first + corner + 1;
    }
}

}
