/*
 * Turns a laid-out text into draw calls along one of several paths. PostLayout fills the render
 * object for the shader policy if there is one, and otherwise notes whether the layout is long
 * enough for vertex buffers. DrawSetup then makes or drops those buffers, and Draw sends the
 * shadow and the batches from them or from quads built on the spot. Successive steps share the
 * scratch list and MaterialInstance, so their order matters.
 */
#include "gl2/text/TextGL2.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/batching/BatchingManager.h"
#include "gl2/material/AlphaTexture.h"
#include "gl2/text/TextRenderItems.h"

#include "drawables/effects/WipeEffect.h"
#include "settings/PropertyManager.h"
#include "text/glyphs/GlyphCache.h"

namespace morvik::tilano {
namespace {

// Shared by all texts, and never smaller than it once was: a draw allocates nothing.
TextVertexList& EmptyScratchVertices() {
    // Allocated once and not deleted, so no destructor runs for it at exit. Another call empties
    // the list for earlier callers too, so finish with one batch before building the next.
    static TextVertexList& s_vVertices = *new TextVertexList;
    s_vVertices.Resize(0);
    return s_vVertices;
}

void AppendQuad(const TextQuad& quad, TextVertexList& vertices) {
    constexpr Vector3 kFacingTheViewer{0, 0, 1};
    quad.AppendTo(vertices, kFanCorners);
    // AppendTo writes no normals, so the list is topped up to the vertex count: a second quad
    // takes it from 4 to 8 and fills just the new four.
    vertices.normals.resize(vertices.size(), kFacingTheViewer);
}

}

bool TextGL2::StaticInit(GraphicsDeviceGL2&) {
    s_isTextBatchingEnabled =
        PropertyManager::GetPropertyManager()->GetProperty(PropertyKeys::ENABLE_TEXT_BATCHING, true);
    return true;
}

// The atlases outlive the device, and must be uploaded to the next.
void TextGL2::StaticShutdown() {
    GlyphCache::ReleaseAllTexture();
}

// ---- Preparing

void TextGL2::PostLayout() {
    if (m_renderObject) {
        BuildRenderItems(*this, static_cast<TextRenderObject&>(*m_renderObject));
        return;
    }
    const int threshold = GetVBufferThreshold();
    // The count must exceed the threshold: at 100, a text of 100 glyphs goes without buffers and
    // one of 101 gets them. std::ssize keeps the comparison signed.
    m_wantsBuffers = s_isVBOEnabled && threshold != kNeverUseVBuffers && std::ssize(GetGlyphs()) > threshold;
    // The old buffers hold the previous layout's ranges, which need not fit the new batches;
    // DrawSetup makes new ones if they are wanted.
    m_buffers.reset();
}

// m_wantsBuffers outlives a wipe, so the buffers come back at the first set-up after it ends. They
// are settled before the base set-up because InternalDrawSetup looks at them.
void TextGL2::DrawSetup(GraphicsDevice& device) {
    if (IsWiped()) {
        m_buffers.reset();  // they do not know where the wipe's mask lies
    } else if (m_wantsBuffers && !m_buffers) {
        m_buffers.emplace(*this);
    }
    Text::DrawSetup(device);
}

void TextGL2::InternalDrawSetup(GraphicsDevice& device, DrawParams& params) {
    if (m_renderObject) {
        return;
    }
    Text::InternalDrawSetup(device, params);
    if (m_buffers || IsWiped()) {
        // Buffered vertices stay in the text's own space, and a wiped text needs DrawUnbatched to
        // lay the alpha texture over it. With the flag left on, PrepareMaterials would give the
        // glyph material the projection alone, and buffered glyphs would lose their model-view
        // transform.
        params.flags &= ~DrawFlags::Batched;
    }
}

bool TextGL2::IsWiped() const {
    return HasEffect(WipeEffect::s_ClassNameHash);
}

bool TextGL2::IsBatched(const DrawParams& params) {
    return s_isTextBatchingEnabled && (params.flags & DrawFlags::Batched);
}

// Batched glyphs are handed over in view space, where the camera is at the origin for every text.
void TextGL2::PrepareMaterials(const DrawParams& params) {
    const auto prepare = [&](MaterialProperty& material, const Matrix4& toClipSpace) {
        material.SetVertexParameter(blocks::kWorldToView, toClipSpace);
        SetZOffset(material, params.depth);
    };
    const GlyphTypes types = GetGlyphTypes();
    if (types.glyphs) {
        // DrawFontBatchTransformed multiplies batched positions by modelView itself, so the
        // projection is all that remains. The two choices must agree, or that matrix is applied
        // twice or not at all. Images and lines go unbatched and take the full matrix.
        prepare(MaterialInstance, IsBatched(params) ? params.projection : params.modelViewProjection);
    }
    if (types.glyphs && IsBatched(params)) {
        MaterialInstance.SetVertexParameter(blocks::kCameraPosition, Vector3());
    }
    if (types.images) {
        prepare(m_imageMaterial, params.modelViewProjection);
    }
    if (types.lines) {
        prepare(m_lineMaterial, params.modelViewProjection);
    }
}

// ---- Drawing

void TextGL2::Draw(GraphicsDevice& neutralDevice, const DrawParams& params, DrawPass::Enum pass) {
    Node::Draw(neutralDevice, params, pass);
    if (GetBatches().empty()) {
        return;
    }
    if (m_renderObject) {
        DrawRenderObject(neutralDevice, params);
        return;
    }
    auto& device = static_cast<GraphicsDeviceGL2&>(neutralDevice);
    PrepareMaterials(params);
    if (Shadow.Value() && IsShadowSoft()) {
        DrawSoftShadow(device, params);
    } else if (Shadow.Value()) {
        DrawHardShadow(device, params);
    }
    for (size_t index = 0; index < GetBatches().size(); ++index) {
        if (GetBatches()[index].m_font) {
            DrawFontBatch(device, params, index, /*shadow=*/false);
        } else {
            DrawImageBatch(device, GetBatches()[index]);
        }
    }
}

void TextGL2::DrawRenderObject(GraphicsDevice& device, const DrawParams& params) {
    auto& object = static_cast<TextRenderObject&>(*m_renderObject);
    PreparePolicyDraw(device, params, object);
    RefreshRenderItemTextures(*this, object);
    m_shaderPolicy->Draw(device, this, &object);
}

void TextGL2::DrawHardShadow(GraphicsDeviceGL2& device, const DrawParams& params) {
    for (size_t index = 0; index < GetBatches().size(); ++index) {
        if (GetBatches()[index].m_font) {
            DrawFontBatch(device, params, index, /*shadow=*/true);
        }
    }
    // A single batch has one atlas, so that sorting cannot part its shadow from its glyphs, and
    // both may stay in the batcher.
    if (GetBatches().size() > 1) {
        device.FlushBatchedDraws();  // the batcher sorts by atlas: one atlas's shadow would cover another's glyphs
    }
}

void TextGL2::DrawSoftShadow(GraphicsDeviceGL2& device, const DrawParams& params) {
    if (!GetSoftShadowTexture()) {
        return;
    }
    // Pending draws go out before MaterialInstance is changed for the shadow, and so end up
    // beneath it.
    device.FlushBatchedDraws();
    MaterialInstance.SetTexture(blocks::kAlphaMap, GetSoftShadowTexture());
    MaterialInstance.SetVertexParameter(blocks::kWorldToView, params.modelViewProjection);
    if (m_buffers) {
        m_buffers->DrawSoftShadow(device, MaterialInstance);
    } else {
        TextVertexList& vertices = EmptyScratchVertices();
        const TextQuad quad = TextQuad::Plain(GetShadowRect(), morvik::Color::White);
        AppendQuad(quad.ShadowedBy({GetShadowOffset(), GetShadowColor()}), vertices);
        DrawUnbatched(device, MaterialInstance, vertices);
    }
    // Puts back the glyph matrix, which is the projection alone when the glyphs are batched. The
    // atlas needs no restoring, as DrawFontBatch sets it for each batch.
    PrepareMaterials(params);
}

void TextGL2::DrawFontBatch(GraphicsDeviceGL2& device, const DrawParams& params, size_t index, bool shadow) {
    const GlyphBatch& batch = GetBatches()[index];
    // The first glyph stands for the whole batch, which must not be empty and must share one
    // atlas. Without a texture, the batch's lines are skipped along with its glyphs.
    Texture* atlas = GetTextureOf(GetGlyphs(batch).front());
    if (!atlas) {
        return;
    }
    MaterialInstance.SetTexture(blocks::kAlphaMap, atlas);
    if (m_buffers) {
        m_buffers->DrawGlyphs(device, MaterialInstance, batch, shadow);
        m_buffers->DrawLineVBuffer(device, m_lineMaterial, index, shadow);
    } else {
        DrawFontBatchTransformed(device, params, batch, shadow);
        DrawLineBatchTransformed(device, batch, shadow);
    }
}

void TextGL2::DrawImageBatch(GraphicsDeviceGL2& device, const GlyphBatch& batch) {
    m_imageMaterial.SetTexture(blocks::kDiffuseMap, GetTextureOf(GetGlyphs(batch).front()));
    if (m_buffers) {
        m_buffers->DrawGlyphs(device, m_imageMaterial, batch, /*shadow=*/false);
    } else {
        DrawImageBatchTransformed(device, batch);
    }
}

// ---- Drawing without vertex buffers

void TextGL2::DrawUnbatched(GraphicsDeviceGL2& device, MaterialProperty& material,
                            const TextVertexList& vertices) const {
    // Glyphs still waiting in the batcher must be drawn first, or they would land on top of what
    // follows them.
    device.FlushBatchedDraws();
    if (material.GetTexture(blocks::kAlphaTextureMap)) {
        LayAlphaTextureOver(GetRenderRect(), vertices.positions, material);
    }
    TextBatcher::DrawQuads(device, material, vertices);
}

void TextGL2::AppendQuads(const GraphicsDevice& device, const GlyphBatch& batch, TextQuad::Maker makeQuad, bool shadow,
                          TextVertexList& vertices) const {
    const TextShadow look{GetShadowOffset(), GetShadowColor()};
    for (const GlyphInstance& instance : GetGlyphs(batch)) {
        TextQuad quad = shadow ? makeQuad(instance).ShadowedBy(look) : makeQuad(instance);
        if (device.IsHighlightEnabled()) {
            for (morvik::Color& corner : quad.colors) {
                // Highlighting comes after the shadow's colouring, so it replaces a shadow's
                // colour as well, and is given the alpha already multiplied by the shadow's.
                corner = device.GetHighlightColor(corner.a);
            }
        }
        AppendQuad(quad, vertices);
    }
}

void TextGL2::DrawFontBatchTransformed(GraphicsDeviceGL2& device, const DrawParams& params, const GlyphBatch& batch,
                                       bool shadow) {
    TextVertexList& vertices = EmptyScratchVertices();
    AppendQuads(device, batch, TextQuad::Of, shadow, vertices);
    if (!IsBatched(params)) {
        DrawUnbatched(device, MaterialInstance, vertices);
        return;
    }
    for (Vector3& position : vertices.positions) {
        position = params.modelView * position;
    }
    BatchingManager& batching = device.GetBatchingManager();
    TextBatcher& batcher = batching.GetTextBatcher();
    batching.BeginBatch(device, batcher);
    batcher.BeginBatch(device, &MaterialInstance);
    batcher.BatchGlyphs(GetTextureOf(GetGlyphs(batch).front()), vertices, vertices.size());
}

void TextGL2::DrawLineBatchTransformed(GraphicsDeviceGL2& device, const GlyphBatch& batch, bool shadow) {
    TextVertexList& vertices = EmptyScratchVertices();
    for (const TextQuad::Maker makeBar : GetLineMakers(batch.m_font)) {
        AppendQuads(device, batch, makeBar, shadow, vertices);
    }
    // DrawUnbatched flushes the batcher, so a batch without lines must not get that far, or it
    // would break up the batching for nothing.
    if (vertices.size() > 0) {
        DrawUnbatched(device, m_lineMaterial, vertices);
    }
}

void TextGL2::DrawImageBatchTransformed(GraphicsDeviceGL2& device, const GlyphBatch& batch) {
    TextVertexList& vertices = EmptyScratchVertices();
    for (const GlyphInstance& instance : GetGlyphs(batch)) {
        AppendQuad(TextQuad::Of(instance), vertices);
    }
    DrawUnbatched(device, m_imageMaterial, vertices);
}

}
