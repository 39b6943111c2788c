#pragma once

#include "core/math/AABB.h"
#include "graphics/RenderObject.h"
#include "graphics/ShaderPolicy.h"
#include "material/MaterialProperty.h"
#include "scene/TransformNode.h"

namespace morvik::tilano {

// The base of all that is drawn. It owns a material, queues the node's draws, and writes opacity, highlight, light,
// shadow and effects into the material. A subclass plays the draws, in Draw.
class RenderableNode : public TransformNode {
    MORVIK_NODE(RenderableNode, TransformNode)

public:
    RenderableNode();

    MaterialProperty MaterialInstance;
    BaseAnimatedProperty<bool> AcceptsLights{false};
    RealAnimatedProperty AmbientIntensity{1};
    RealAnimatedProperty DiffuseIntensity{1};
    RealAnimatedProperty SpecularIntensity{1};
    RealAnimatedProperty Shininess{1};
    RealAnimatedProperty Metal{0};
    BaseAnimatedProperty<bool> CastsShadows{false};
    PrimitiveProperty<int> ShadowSoftness{2};  // only stored
    BaseAnimatedProperty<bool> AcceptsShadows{false};

    // Takes the values of the properties above, unless the other has no material.
    void CopyRenderable(const RenderableNode& other);

    void DrawSetup(GraphicsDevice& device) override;
    // The DrawPass bits of the lists that it is queued in; 0 while there is nothing to draw.
    virtual uint32_t GetDrawPasses() const;
    // Whether what is behind it may show through: because it fades, by an effect or its blend mode, or by its look.
    bool NeedsBlending() const;
    // The box around it when it is placed by that matrix.
    virtual AABB GetAABounds(const Matrix4& /*world*/) const { return {}; }

    void AdjustRenderFlagByCullingState() override;
    // Stretches it to the new size.
    void SetLayoutSizeOffsetOverride(const Vector3& offset) override;

    // Prepares a material with the standard stages for a draw of this node. What the material lacks is skipped.
    void ApplyStandardLighting(GraphicsDevice& device, MaterialProperty& material) const;
    static void ApplyOpacity(MaterialProperty& material, bool transparent, RealFloat opacity);
    static void ApplyHighlight(MaterialProperty& material, bool highlighted, const Color& color);
    // `depth` is that of the draw's parameters.
    static void SetZOffset(MaterialProperty& material, RealFloat depth);
    static void SetupDrawParams(DrawParams& params, const GraphicsDevice& device, const Matrix4& modelView,
                                const Matrix4& modelViewProjection, const Matrix4& projection);

protected:
    void InternalRender(GraphicsDevice& device) override;

    // Whether one can see through a part of what it shows, at full opacity. The base assumes so of every material but
    // "Texture", because it is not known where their alpha comes from.
    virtual bool IsSeeThrough() const;

    // Called for each queued draw, whose matrices and viewport are filled in already.
    virtual void InternalDrawSetupOpaque(GraphicsDevice& device, DrawParams& params);
    virtual void InternalDrawSetupTransparent(GraphicsDevice& device, DrawParams& params);
    virtual void InternalDrawSetup(GraphicsDevice& device, DrawParams& params);

    // Set only by a subclass that draws with a built-in program, and not with its material.
    // Colour effects and the highlight then go into the node's overlay.
    Ref<RenderObject> m_renderObject;
    Ref<ShaderPolicy> m_shaderPolicy;

    bool m_culled = false;  // the subclass's update has found it outside the viewport

private:
    void RegisterProperties();
    void UpdateOverlay(GraphicsDevice& device);

    void ApplyAmbientLight(const GraphicsDevice& device, MaterialProperty& material) const;
    void ApplyParallelLight(const GraphicsDevice& device, MaterialProperty& material) const;
    void ApplyShadows(GraphicsDevice& device, MaterialProperty& material) const;
    void ApplyEffects(const GraphicsDevice& device, MaterialProperty& material) const;
    Matrix4 GetWorldToLocal() const;
};

}
