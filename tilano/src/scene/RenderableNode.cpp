/*
 * Turns a node's material, lights, shadows and effects into shader switches and parameters, and
 * queues its draws. DrawSetup refreshes the overlay, picks the transparent or the opaque list and
 * pushes a record there while the node's masks are in force. InternalDrawSetup then adds the flags
 * and calls ApplyStandardLighting, which InternalRender calls as well. Since a material may be
 * shared, the Apply methods switch stages off as well as on instead of counting on what its last
 * use left. They read the world matrix as it stands, so the node must have been placed before.
 */
#include "scene/RenderableNode.h"

#include "scene/Camera.h"
#include "scene/lights/ParallelLight.h"

#include "graphics/GraphicsDevice.h"
#include "graphics/Texture.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {

namespace {

// Up to this intensity, a kind of light is not worth its part of the shader.
constexpr RealFloat kFaintestLight = 0.001f;

}

RenderableNode::RenderableNode() {
    RegisterProperties();
}

void RenderableNode::RegisterProperties() {
    m_properties.Register("MaterialInstance", &MaterialInstance);
    m_properties.Register("AcceptsLights", &AcceptsLights);
    m_properties.Register("AmbientIntensity", &AmbientIntensity);
    m_properties.Register("DiffuseIntensity", &DiffuseIntensity);
    m_properties.Register("SpecularIntensity", &SpecularIntensity);
    m_properties.Register("Shininess", &Shininess);
    m_properties.Register("Metal", &Metal);
    m_properties.Register("CastsShadows", &CastsShadows);
    m_properties.Register("ShadowSoftness", &ShadowSoftness);
    m_properties.Register("AcceptsShadows", &AcceptsShadows);
}

void RenderableNode::CopyRenderable(const RenderableNode& other) {
    // A source without an initialised material gives nothing at all, not even its lighting and
    // shadow values, and this node keeps what it had.
    if (!other.MaterialInstance.IsInitialized()) {
        return;
    }
    MaterialInstance.Set(other.MaterialInstance);
    AcceptsLights = other.AcceptsLights;
    AmbientIntensity = other.AmbientIntensity;
    DiffuseIntensity = other.DiffuseIntensity;
    SpecularIntensity = other.SpecularIntensity;
    Shininess = other.Shininess;
    Metal = other.Metal;
    CastsShadows = other.CastsShadows;
    ShadowSoftness = other.ShadowSoftness;
    AcceptsShadows = other.AcceptsShadows;
}

// Can only take the flag away. AdjustRenderFlag works the flag out first and asks for culling
// after that, so a culled node stays undrawn even when it was forced.
void RenderableNode::AdjustRenderFlagByCullingState() {
    m_renderEnabled = m_renderEnabled && !m_culled;
}

// The base has to store the offset first, because CalculateLayoutScale reads it from there. A base
// width of 200 with an offset of 50 gives a scale of 250 / 200 = 1.25 in x.
void RenderableNode::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    TransformNode::SetLayoutSizeOffsetOverride(offset);
    SetLayoutScale(CalculateLayoutScale());
}

// ---- Queueing draws

uint32_t RenderableNode::GetDrawPasses() const {
    // The result is one of the two bits, so a node that blends is not drawn as opaque too.
    // DrawSetup still tests each bit by itself.
    return NeedsBlending() ? DrawPass::Transparent : DrawPass::Opaque;
}

// One reason is enough. The material is asked for its own blend mode, as ApplyEffects may override
// the one in force; the effects answer for themselves.
bool RenderableNode::NeedsBlending() const {
    return IsTransparent() || IsSeeThrough() ||
           BlendMode::NeedsPremultipliedColor(MaterialInstance.GetOwnBlendMode()) ||
           std::ranges::any_of(GetEffects(), [](const Ref<Effect>& effect) { return effect->NeedsBlending(); });
}

bool RenderableNode::IsSeeThrough() const {
    // An initialised material with an ID other than kTexture goes to the blending pass even at
    // full opacity. A node without a material does not count as see-through.
    return MaterialInstance.IsInitialized() && MaterialInstance.GetMaterialID() != materials::kTexture;
}

void RenderableNode::DrawSetup(GraphicsDevice& device) {
    if (m_renderObject) {
        UpdateOverlay(device);
    }
    const uint32_t passes = GetDrawPasses();
    if (passes == 0) {
        return;
    }

    // The factors stand in the order in which they apply: node to world, world to view, view to
    // projection. Swapping them would give another transform.
    const Matrix4 modelView = GetWorldMatrix() * device.GetViewMatrix();
    const Matrix4 projection = device.GetProjectionMatrix();
    const Matrix4 modelViewProjection = modelView * projection;
    // Taken once and captured below, so that records in both lists would carry the same index.
    const uint32_t drawIndex = device.GetNextDrawIndex();
    const auto queueIn = [&](DrawList& list) -> DrawParams& {
        DrawParams& params = *list.PushDraw(this, drawIndex);
        SetupDrawParams(params, device, modelView, modelViewProjection, projection);
        return params;
    };

    // The masks hold only while the records are queued. The return for a node without passes lies
    // above this line, which keeps push and pop paired.
    device.PushMasks(GetMasks(), modelView);
    if (passes & DrawPass::Transparent) {
        InternalDrawSetupTransparent(device, queueIn(device.GetTransparentDrawList()));
    }
    if (passes & DrawPass::Opaque) {
        InternalDrawSetupOpaque(device, queueIn(device.GetOpaqueDrawList()));
    }
    device.PopMasks(GetMasks());
}

void RenderableNode::SetupDrawParams(DrawParams& params, const GraphicsDevice& device, const Matrix4& modelView,
                                     const Matrix4& modelViewProjection, const Matrix4& projection) {
    params.modelView = modelView;
    params.projection = projection;
    params.modelViewProjection = modelViewProjection;
    params.viewport = device.GetViewport();
}

void RenderableNode::InternalDrawSetupOpaque(GraphicsDevice& device, DrawParams& params) {
    InternalDrawSetup(device, params);
}

void RenderableNode::InternalDrawSetupTransparent(GraphicsDevice& device, DrawParams& params) {
    InternalDrawSetup(device, params);
}

// Flags are only added, so bits that are already set in params survive.
void RenderableNode::InternalDrawSetup(GraphicsDevice& device, DrawParams& params) {
    if (device.GetDepthTestFlag()) {
        params.flags |= DrawFlags::DepthTest;
    }
    if (TwoDimension.Value()) {
        params.flags |= DrawFlags::TwoDimension;
    }
    if (device.IsBatchingEnabled()) {
        params.flags |= DrawFlags::Batched;
    }
    ApplyStandardLighting(device, MaterialInstance);
}

void RenderableNode::InternalRender(GraphicsDevice& device) {
    ApplyStandardLighting(device, MaterialInstance);
}

// A node has one overlay, so a timeline's colour blend displaces the node's own effects.
void RenderableNode::UpdateOverlay(GraphicsDevice& device) {
    SetHasOverlay(false);  // the effect may be gone
    // These two change the material, whereas the blend and the node's own effects below are handed
    // the node itself.
    for (const Ref<Effect>& inherited : {device.GetActiveColorAdjust(), device.GetActiveColorCurve()}) {
        if (inherited) {
            inherited->UpdateMaterialProperty(MaterialInstance);
        }
    }
    if (const Ref<Effect> blend = device.GetActiveColorBlend()) {
        blend->UpdateMaterialProperty(this);
    } else {
        for (const Ref<Effect>& effect : GetEffects()) {
            effect->UpdateMaterialProperty(this);
        }
    }

    // Comes after the effects, so that the highlight's colour is the last one written to the
    // overlay.
    m_hasHighlight = device.IsHighlightEnabled();
    if (m_hasHighlight) {
        SetOverlayColor(device.GetHighlightColor(1));
    }
}

// ---- Preparing the material

void RenderableNode::SetZOffset(MaterialProperty& material, RealFloat depth) {
    material.SetEnabled(switches::kZOffset, depth >= 0);
    if (depth >= 0) {
        material.SetVertexParameter(blocks::kZOffset, depth);
    }
}

// The switch is touched only if the material takes the parameter. The value is written even when
// the switch goes off, as in the shadow pass.
void RenderableNode::ApplyOpacity(MaterialProperty& material, bool transparent, RealFloat opacity) {
    if (material.SetFragmentParameter(blocks::kOpacity, opacity)) {
        material.SetEnabled(switches::kOpacity, transparent);
    }
}

void RenderableNode::ApplyHighlight(MaterialProperty& material, bool highlighted, const Color& color) {
    // SetEnabled stands first in the condition so that it also runs to turn the switch off; the
    // colour and the blender are needed only when it is on.
    if (material.SetEnabled(switches::kHighlight, highlighted) && highlighted) {
        material.SetFragmentParameter(blocks::kHighlight, color);
        material.SetBlenderAlgorithm(blocks::kApplyHighlight, BlenderAlgorithm::Atop);
    }
}

// In the shadow map pass the opacity, highlight and lighting stages are switched off, whatever the
// node's own values. Effects come last, after the lights and shadows are set.
void RenderableNode::ApplyStandardLighting(GraphicsDevice& device, MaterialProperty& material) const {
    const bool shadowPass = device.GetRenderMode() == RenderMode::ShadowMap;
    material.SetEnabled(switches::kShadowWrite, shadowPass);
    ApplyOpacity(material, !shadowPass && IsTransparent(), GetOpacity());
    ApplyHighlight(material, !shadowPass && device.IsHighlightEnabled(), device.GetHighlightColor(1));

    // Either kind of light turns the lighting on; the two are then switched separately.
    const bool hasLight = device.GetActiveDirLight() || device.HasActiveAmbientLight();
    const bool lit = !shadowPass && hasLight && AcceptsLights.Value();
    if (material.SetEnabled(switches::kLighting, lit) && lit) {
        ApplyAmbientLight(device, material);
        ApplyParallelLight(device, material);
    }
    ApplyShadows(device, material);

    using CameraPosition = MaterialBlock_VertexGlobalVariable<Vector3>;
    if (device.GetActiveCamera() && material.GetMaterialBlock<CameraPosition>(blocks::kCameraPosition)) {
        const Vector3 eye = device.GetEye();
        // Outside the shadow pass the eye is brought into the node's own space, where
        // ApplyParallelLight also gives the light's direction, so that the two can be combined.
        material.SetVertexParameter(blocks::kCameraPosition, shadowPass ? eye : GetWorldToLocal() * eye);
    }
    ApplyEffects(device, material);
}

void RenderableNode::ApplyAmbientLight(const GraphicsDevice& device, MaterialProperty& material) const {
    const RealFloat intensity = AmbientIntensity.Value();
    // The limit itself is off: an intensity of 0.001 gives no ambient part, 0.002 does if an
    // ambient light is active. The colour is written in both cases.
    if (material.SetFragmentParameter(blocks::kAmbientLightColor, device.GetAmbientLightColor() * intensity)) {
        material.SetEnabled(switches::kAmbient, device.HasActiveAmbientLight() && intensity > kFaintestLight);
    }
}

void RenderableNode::ApplyParallelLight(const GraphicsDevice& device, MaterialProperty& material) const {
    const ParallelLight* light = device.GetActiveDirLight();
    // Without a light both come out false and are still written, which clears what an earlier use
    // of the material switched on.
    const bool diffuse = light && DiffuseIntensity.Value() > kFaintestLight;
    const bool specular = light && SpecularIntensity.Value() > kFaintestLight;
    material.SetEnabled(switches::kDiffuse, diffuse);
    material.SetEnabled(switches::kSpecular, specular);

    if (diffuse || specular) {
        // Going from light to world and from world to node gives the direction in the node's
        // space; the minus turns it back towards the light. If the light shines along (0, 0, 1)
        // there, the shader gets (0, 0, -1).
        const Vector3 towardsLight = -ParallelLight::GetLightDirection(light->GetWorldMatrix() * GetWorldToLocal());
        material.SetVertexParameter(blocks::kLightDirection, towardsLight);
        material.SetFragmentParameter(blocks::kLightDirection, towardsLight);
        material.SetFragmentParameter(blocks::kDiffuseLightColor, light->LightColor.Value() * light->Intensity.Value());
    }
    if (diffuse) {
        material.SetFragmentParameter(blocks::kDiffuseIntensity, DiffuseIntensity.Value());
    }
    if (specular) {
        material.SetFragmentParameter(blocks::kMetal, Metal.Value());
        material.SetFragmentParameter(blocks::kShininess, Shininess.Value());
        material.SetFragmentParameter(blocks::kSpecularIntensity, SpecularIntensity.Value());
    }
}

void RenderableNode::ApplyShadows(GraphicsDevice& device, MaterialProperty& material) const {
    ParallelLight* light = device.GetActiveDirLight();
    // Checks the light for null before its setting is read; the lines below use the light only
    // when this holds.
    const bool shadowed = AcceptsShadows.Value() && light && light->CastsShadows.Value();
    const Ref<Texture> map = shadowed ? light->GetShadowMap(device) : nullptr;
    material.SetEnabled(switches::kShadowMap, map != nullptr);
    if (map) {
        material.SetTexture(blocks::kShadowMap, map);
        material.SetVertexParameter(blocks::kShadowMapTransform, light->GetShadowMapTransform(device));
        material.SetFragmentParameter(blocks::kShadowDarkness, light->ShadowDarkness.Value());
        // The step from one texel to the next in texture coordinates: a map of 1024 by 512 gives
        // about 0.00098 and 0.00195.
        material.SetFragmentParameter(blocks::kShadowMapTexelSize,
                                      Vector2{1.0f / map->Width.Value(), 1.0f / map->Height.Value()});
    } else if (shadowed) {
        Debug::Trace(TraceLevel::Error, "Shadow map allocation failed?\n");
    }
}

// Those of the timelines around the node come last, and so win over its own.
void RenderableNode::ApplyEffects(const GraphicsDevice& device, MaterialProperty& material) const {
    for (const MaterialSwitch& stage :
         {switches::kColorOverlay, switches::kColorHSLAdjust, switches::kColorCurve, switches::kAlphaTexture}) {
        material.SetEnabled(stage, false);  // the material may be shared, or the effect gone
    }
    // Drops the override of an earlier use before the effects get to set their own.
    material.OverrideBlendMode(std::nullopt);
    for (const Ref<Effect>& effect : GetEffects()) {
        effect->UpdateMaterialProperty(material);
    }
    for (const Ref<Effect>& inherited :
         {device.GetActiveColorBlend(), device.GetActiveColorAdjust(), device.GetActiveColorCurve()}) {
        if (inherited) {
            inherited->UpdateMaterialProperty(material);
        }
    }
}

// Inverts anew at each call, so the result follows the world matrix of the last update.
Matrix4 RenderableNode::GetWorldToLocal() const {
    Matrix4 inverse;
    GetWorldMatrix().GetInverse(inverse, 0);
    return inverse;
}

}
