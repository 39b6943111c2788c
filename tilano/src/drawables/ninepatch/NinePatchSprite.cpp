/*
 * Holds a nine-patch sprite's texture and cut lines, works out which regions are opaque, and
 * brings the geometry up to date in a frame. Setters and loading mark the layout stale, and the
 * next Update or InternalUpdate rebuilds it. The opaque flags link the parts: CalculateRegions
 * derives them from the texture, the layout sorts the indices by them, and GetDrawPasses chooses
 * passes from that split.
 */
#include "drawables/ninepatch/NinePatchSprite.h"

#include "drawables/LegacySprite.h"
#include "drawables/TextureFit.h"

#include "content/IHostInterface.h"
#include "content/LibraryManager.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/ShaderPolicyManager.h"
#include "graphics/TextureLibrary.h"
#include "scene/Dirty.h"

#include "core/diagnostics/Trace.h"

// A nine-patch's texture, its part in a frame, and its files. NinePatchLayout.cpp has the geometry.
namespace morvik::tilano {

namespace {

// The first content versions with each of these.
constexpr uint32_t kVersionWithOpaqueRegions = 17;
constexpr uint32_t kVersionWithInfoLibrary = 18;

Ref<NinePatchInfo> FindInfo(const Texture& texture) {
    return LibraryManager::Instance().GetCurrentNinePatchInfoLibrary().FindRef(texture.GetID());
}

}

NinePatchSprite::NinePatchSprite() {
    RegisterNinePatchProperties();
    MaterialInstance.SetMaterial(materials::kTexture);
}

void NinePatchSprite::RegisterNinePatchProperties() {
    m_properties.Register("Size", &Size);
    m_properties.Register("NinePatchPairX", &NinePatchPairX);
    m_properties.Register("NintPatchPairY", &NinePatchPairY);  // as files spell it
    m_properties.Register("ContentMargin", &ContentMargin);
    m_properties.Register("OpaqueRegions", &OpaqueRegions);
    m_properties.Register("Mode", &Mode);

    // Size and Scale both feed the layout, so a change of either leaves the vertices stale.
    Size.GetOnChange().connect(this, &NinePatchSprite::OnNeedNinePatchLayout<SizeI>);
    Scale.GetOnChange().connect(this, &NinePatchSprite::OnNeedNinePatchLayout<Vector3>);
    PivotPosition.GetOnChange().connect(this, &NinePatchSprite::OnNeedNinePatchLayout<Vector3>);

    // With the material system on, no render object is made here, and OnVerticesChanged copies
    // nothing while there is none.
    if (!ShaderPolicyManager::IsMaterialSystemEnabled()) {
        m_renderObject = SpriteRenderObject::Create(PrimitiveType::IndexedTriangles);
        m_shaderPolicy = ShaderPolicyManager::Instance().GetShaderPolicy(ShaderPolicyType::Sprite);
    }
}

// ---- What it shows

void NinePatchSprite::SetTexture(const Ref<Texture>& texture) {
    MaterialInstance.SetTexture(blocks::kDiffuseMap, texture);
    MaterialInstance.SetEnabled(switches::kTexture, true);  // the material may come from a sprite of one colour
    if (texture && LibraryManager::Instance().GetCurrentTextureLibrary().EntryExists(texture.get())) {
        SetNinePatchInfo(FindInfo(*texture));
    } else if (texture && OpaqueRegions.Value().empty()) {
        CalculateRegions();  // or it would draw none
    }
    m_needsLayout = true;
    Dirty::SetDirty();
}

// Null or invalid info counts as an empty one, so no pairs or margin of an earlier info linger.
// The pairs are set before CalculateRegions, which cuts by them.
void NinePatchSprite::SetNinePatchInfo(const Ref<NinePatchInfo>& info) {
    const NinePatchInfo none;
    const NinePatchInfo& source = info && info->IsValid() ? *info : none;
    NinePatchPairX = source.NinePatchPairX.Value();
    NinePatchPairY = source.NinePatchPairY.Value();
    ContentMargin = source.ContentMargin.Value();
    CalculateRegions();
    m_needsLayout = true;
    Dirty::SetDirty();
}

// Stores the flags row by row, the order in which IsCellOpaque looks them up: 3 columns and 3 rows
// give 9 flags, with column 2 of row 1 at index 5. Without a texture the old flags stay.
void NinePatchSprite::CalculateRegions() {
    const Ref<Texture> texture = GetTexture();
    if (!texture) {
        Debug::Trace(TraceLevel::Error, "[NinePatchSprite] %s has no texture\n", Name.Value());
        return;
    }
    CutRegions(*texture);
    List<bool>& opaque = OpaqueRegions.Reference();
    opaque.resize(0);
    for (size_t row = 0; row < m_rows.GetRegionCount(); ++row) {
        for (size_t column = 0; column < m_columns.GetRegionCount(); ++column) {
            opaque.push_back(!texture->IsTransparent(GetRegion(column, row)));
        }
    }
}

// The pairs, the source size and the rectangles of GetRegion share one unit. Region counts and
// dimensions hold only after this has run with the current pairs.
void NinePatchSprite::CutRegions(const Texture& texture) {
    m_columns.Cut(NinePatchPairX.Value(), texture.SourceWidth.Value());
    m_rows.Cut(NinePatchPairY.Value(), texture.SourceHeight.Value());
}

RectangleI NinePatchSprite::GetRegion(size_t column, size_t row) const {
    const auto [left, right] = m_columns.GetRegionDimension(column);
    const auto [top, bottom] = m_rows.GetRegionDimension(row);
    return {left, top, right, bottom};
}

Vector3 NinePatchSprite::GetBaseSize() const {
    return ScaledSize(Size.Value());
}

void NinePatchSprite::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    RenderableNode::SetLayoutSizeOffsetOverride(offset);
    m_needsLayout = true;
}

// ---- A frame

// For a node that is not shown now, and so has no InternalUpdate.
void NinePatchSprite::Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    RenderableNode::Update(device, dt, time, synchronous);
    LayOutIfNeeded();
}

// The layout comes before the culling, which would otherwise judge by the last one.
void NinePatchSprite::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    RenderableNode::InternalUpdate(device, dt, time, synchronous);
    LayOutIfNeeded();
    // False too when rendering is off, and the matrix test is then skipped.
    m_culled = RenderEnabled() && device.IsViewportCullingEnable() &&
               device.IsViewportCulling(GetWorldMatrix(), m_vertices.positions);
    AdjustRenderFlagByCullingState();
}

// Asks for passes of its own only when some cells are transparent and the sprite as a whole needs
// no blending. Of 54 indices, 30 transparent ones ask for both passes, and 54 for the transparent
// pass alone. The counts are those of the last layout.
uint32_t NinePatchSprite::GetDrawPasses() const {
    const Ref<Texture> texture = GetTexture();
    if (!texture) {
        return 0;
    }
    if (NeedsBlending() || !texture->IsTransparent() || m_transparentIndexCount == 0) {
        return RenderableNode::GetDrawPasses();
    }
    const bool partlyOpaque = m_transparentIndexCount < m_indices.size();
    return partlyOpaque ? DrawPass::Transparent | DrawPass::Opaque : DrawPass::Transparent;
}

// ---- Files

bool NinePatchSprite::InternalLoad(Deserializer& in) {
    const uint32_t version = in.GetVersionStamp();
    if (!LoadLegacySpriteTexture(in, version, MaterialInstance)) {
        return false;
    }
    const Ref<Texture> texture = GetTexture();
    // Version 16 works the flags out, 17 does neither step, and 18 and later take the library's
    // info if it is valid. Unlike in SetTexture, a missing info leaves the pairs as they are.
    if (version < kVersionWithOpaqueRegions) {
        CalculateRegions();
    } else if (version >= kVersionWithInfoLibrary && texture) {
        if (const Ref<NinePatchInfo> info = FindInfo(*texture); info && info->IsValid()) {
            SetNinePatchInfo(info);
        }
    }
    m_needsLayout = true;

    // With a host interface, a sprite that should have a texture but cannot get it is hidden.
    if (HasTexture() && !texture && GetHostInterface()) {
        SetVisible(false);
    }
    if (texture && Mode.Value() == NinePatchMode::Tile) {
        // Nearest sampling keeps the edge of a tile from blending with the texels beside it. The
        // mode is set on the texture itself, so it reaches whoever shares that texture.
        texture->SetWrapMode(TextureWrapMode::ClampNearest);
    }
    MaterialInstance.SetEnabled(switches::kTexture, true);
    return RenderableNode::InternalLoad(in);
}

void NinePatchSprite::Emit(MemoryTracer* tracer) {
    RenderableNode::Emit(tracer);
    tracer->EmitTag(u"NinePatchSprite");
    tracer->EmitAllocation(m_indices.size() * sizeof(uint16_t), MemoryType::Node);
    m_vertices.Emit(tracer);
}

}
