/*
 * Ties a sprite's texture, effects, visibility and polygon together. A given texture goes into the
 * material, may be replaced there by a blurred version, and is then watched so that a change of
 * its dimensions rebuilds the geometry. m_original keeps the unblurred texture and m_shownBlur the
 * diameter last handled, which lets each update notice when the effects have changed. Loading may
 * hide a sprite until its texture arrives; RelinkTexture shows it again, and Save writes the state
 * without such temporary results.
 */
#include "drawables/Sprite.h"

#include "drawables/LegacySprite.h"
#include "drawables/effects/GaussianBlurEffect.h"

#include "content/IHostInterface.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/ShaderPolicyManager.h"
#include "scene/Dirty.h"

#include "core/callables/ScopeExit.h"
#include "core/math/SaturatingCast.h"

#include <algorithm>
#include <functional>
#include <utility>

// A sprite's texture, its part in a frame, and its files. SpriteGeometry.cpp has the polygon.
namespace morvik::tilano {

Sprite::Sprite() {
    RegisterSpriteProperties();
    MaterialInstance.SetMaterial(materials::kTexture);
    ChooseTextureOrColor(false);
}

Sprite::Sprite(const Ref<Texture>& texture) : Sprite() {
    if (!texture) {
        return;
    }
    SetTextureInner(texture, false);
    const SizeI picture = texture->GetDimensions();
    const Vector2 extents = texture->GetUVExtents();
    // The picture covers only the UV extents of its texture, so it is scaled up: 100 pixels at an
    // extent of 0.5 give a size of 200.
    Size = {SaturatingCast<int>(static_cast<RealFloat>(picture.width) / extents.x),
            SaturatingCast<int>(static_cast<RealFloat>(picture.height) / extents.y)};
}

Sprite::~Sprite() {
    // Disconnects the handler, or the texture could still call a sprite that no longer exists.
    WatchTexture(nullptr);
}

void Sprite::RegisterSpriteProperties() {
    m_properties.Register("Size", &Size);
    m_properties.Register("DiffuseColor", &DiffuseColor);
    m_properties.Register("AntiAliased", &AntiAliased);
    m_properties.Register("ScaleType", &ScaleType);
    m_properties.Register("Vertices", &Vertices);

    Size.GetOnChange().connect(this, &Sprite::OnChangeSize);
    Scale.GetOnChange().connect(this, &Sprite::OnChangeScale);

    if (!ShaderPolicyManager::IsMaterialSystemEnabled()) {
        m_renderObject = SpriteRenderObject::Create(PrimitiveType::TriangleFan);
        m_shaderPolicy = ShaderPolicyManager::Instance().GetShaderPolicy(ShaderPolicyType::Sprite);
    }
}

void Sprite::CopyFrom(const Sprite& other) {
    RenderableNode::CopyFrom(other);
    m_basePolygon = other.m_basePolygon;
    m_fitted = other.m_fitted;
    m_builtSize = other.m_builtSize;
    m_awaitsTexture = other.m_awaitsTexture;
    // Goes through WatchTexture because the clone needs its own connection; copying the reference
    // alone would leave it deaf to changes of dimensions.
    WatchTexture(other.m_watchedTexture);
    m_original = other.m_original;
    m_shownBlur = other.m_shownBlur;
    OnVerticesChanged();
    if (GetLayoutScale() != other.GetLayoutScale()) {  // layout has yet to reach the clone
        UpdateGeometry();
    }
}

// ---- What it shows

void Sprite::SetTextureInner(const Ref<Texture>& given, bool applyEffects) {
    // Given back its own blurred result, the sprite starts again from the original, so that blur
    // is not laid over blur.
    const bool isProcessed = m_original && given == m_watchedTexture;  // the material may hold another by now
    const Ref<Texture> texture = isProcessed ? m_original : given;
    MaterialInstance.SetTexture(blocks::kDiffuseMap, texture);
    ChooseTextureOrColor(texture != nullptr);
    m_original = nullptr;
    // Noted even if no processed texture results; otherwise InternalUpdate would try again on each
    // update.
    m_shownBlur = applyEffects ? GetBlurDiameter() : 0;
    if (const Ref<Texture> processed = texture && applyEffects ? ApplyTextureEffects(texture) : nullptr;
        processed && processed != texture) {
        processed->ID = texture->GetID();  // which is what files name
        MaterialInstance.SetTexture(blocks::kDiffuseMap, processed);
        ChooseTextureOrColor(true);
        m_original = texture;
    }
    WatchTexture(GetTexture());
    OnTextureDimensionsChanged();
}

void Sprite::RelinkTexture() {
    MaterialInstance.ReloadTexture(blocks::kDiffuseMap);
    // The old original does not belong to a newly linked texture. With the shown blur at 0, the
    // next update applies any blur afresh.
    if (GetTexture() != m_watchedTexture) {
        m_original = nullptr;
        m_shownBlur = 0;
    }
    WatchTexture(GetTexture());
    // Shows only a sprite that was hidden for lack of its texture, not one that was hidden on
    // purpose.
    if (m_awaitsTexture && GetTexture()) {
        SetVisible(true);
    }
    UpdateGeometry();
    Dirty::SetDirty();
}

void Sprite::SetVisible(bool visible) {
    // An explicit choice ends the waiting, so a texture that arrives later does not override it.
    m_awaitsTexture = false;
    RenderableNode::SetVisible(visible);
}

void Sprite::SetColor(const Color& color) {
    DiffuseColor = color;
    MaterialInstance.SetFragmentParameter(blocks::kDiffuseColor, color);
    Dirty::SetDirty();
}

// Diameters add up, and those that are not positive are skipped: 4, -1 and 6 give 10.
RealFloat Sprite::GetBlurDiameter() const {
    RealFloat diameter = 0;
    for (const Ref<Effect>& effect : GetEffects()) {
        const auto* blur = dynamic_cast<const GaussianBlurEffect*>(effect.get());
        if (blur && blur->BlurDiameter.Value() > 0) {
            diameter += blur->BlurDiameter.Value();
        }
    }
    return diameter;
}

void Sprite::ChooseTextureOrColor(bool textured) {
    MaterialInstance.SetEnabled(switches::kTexture, textured);
    if (!textured) {
        MaterialInstance.SetFragmentParameter(blocks::kDiffuseColor, DiffuseColor.Value());
    } else {
        LetTextureRepeat();
    }
}

void Sprite::LetTextureRepeat() {
    if (const Ref<Texture> texture = GetTexture(); texture && GetScaleType() == tilano::ScaleType::Repeat) {
        texture->SetWrapMode(TextureWrapMode::Repeat);
    }
}

void Sprite::WatchTexture(const Ref<Texture>& texture) {
    // The old connection goes first, so at most one texture at a time reports to this sprite
    // through here.
    if (m_watchedTexture) {
        m_watchedTexture->OnDimensionsChanged.disconnect(this, &Sprite::OnTextureDimensionsChanged);
    }
    m_watchedTexture = texture;
    if (m_watchedTexture) {
        m_watchedTexture->OnDimensionsChanged.connect(this, &Sprite::OnTextureDimensionsChanged);
    }
}

void Sprite::OnTextureDimensionsChanged() {
    UpdateGeometry();
    Dirty::SetDirty();
}

// ---- A frame

void Sprite::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    // When a blur of 4 is removed, 4 differs from 0 and the texture is set again, this time from
    // the original. Without a texture there is nothing to process yet.
    if (m_shownBlur != GetBlurDiameter() && GetTexture()) {  // it was loaded, or the effect came or went
        SetTextureInner(GetTexture(), true);
    }
    RenderableNode::InternalUpdate(device, dt, time, synchronous);
    m_culled = RenderEnabled() && device.IsViewportCullingEnable() &&
               device.IsViewportCulling(GetWorldMatrix(), Vertices.positions);
    AdjustRenderFlagByCullingState();
}

void Sprite::InternalSelect(GraphicsDevice& device) {
    SelectRectangle(device, Size.Value());
}

// What a sprite builds for itself before it has a size is a mere point.
bool Sprite::IsStoredWithoutSize() const {
    // A stored polygon counts as real if two neighbouring corners differ; a polygon whose points
    // all coincide does not.
    const List<Vector3>& corners = Vertices.positions;
    return Size.Value() == SizeI() && m_builtSize == SizeI() && !Size.IsAnimated() &&
           std::ranges::adjacent_find(corners, std::ranges::not_equal_to()) != corners.end();
}

uint32_t Sprite::GetDrawPasses() const {
    const auto [width, height] = Size.Value();
    if (Vertices.empty() || ((width == 0 || height == 0) && !IsStoredWithoutSize())) {
        return 0;
    }
    if (IsBaseSpriteTransparent()) {
        return DrawPass::Transparent;
    }
    // An antialiased opaque sprite is drawn in both passes.
    return AntiAliased.Value() ? DrawPass::Opaque | DrawPass::Transparent : DrawPass::Opaque;
}

bool Sprite::IsSeeThrough() const {
    const Ref<Texture> texture = GetTexture();
    // A texture decides alone; the colour's alpha matters only when there is none.
    return RenderableNode::IsSeeThrough() || (texture ? texture->IsTransparent() : DiffuseColor.Value().a != 1);
}

// ---- Files

// Loading fits the texture in again, and hides a sprite that lacks it, so the file must hold neither result.
bool Sprite::Save(Serializer& out) {
    const bool isVisible = Visible.Value();
    // Restores the flag on every way out, since saving changes the live property for a moment.
    const ScopeExit restoreVisible([&] { Visible = isVisible; });
    // A sprite that is merely waiting for its texture is saved as visible.
    Visible = isVisible || m_awaitsTexture;
    if (m_fitted == SpriteTransformer()) {
        return RenderableNode::Save(out);
    }
    // Vertices holds the fitted polygon, so the unfitted one takes its place while the base class
    // writes. The second swap must follow whether or not saving succeeded.
    std::swap(Vertices, m_basePolygon);
    const bool saved = RenderableNode::Save(out);
    std::swap(Vertices, m_basePolygon);
    return saved;
}

bool Sprite::InternalLoad(Deserializer& in) {
    const uint32_t version = in.GetVersionStamp();
    if (!LoadLegacySpriteTexture(in, version, MaterialInstance) || !RenderableNode::InternalLoad(in)) {
        return false;
    }
    LoadLegacySpriteVertices(in, version, Vertices);
    // Taken before UpdateGeometry, while the vertices are still as loaded; Save later writes this
    // copy if the polygon has been fitted.
    m_basePolygon = Vertices;

    // A sprite already stored as hidden is left out, so the arrival of its texture will not reveal
    // it.
    if (HasTexture() && !GetTexture() && GetHostInterface() && Visible.Value()) {
        SetVisible(false);
        // Must come after SetVisible, which clears the flag.
        m_awaitsTexture = true;
    }
    // Asks whether a texture is named, not whether it is there, so a sprite still waiting is
    // already set up as textured.
    ChooseTextureOrColor(HasTexture());
    UpdateGeometry();
    return true;
}

void Sprite::Emit(MemoryTracer* tracer) {
    RenderableNode::Emit(tracer);
    tracer->EmitTag(u"Sprite");
    m_basePolygon.Emit(tracer);
}

}
