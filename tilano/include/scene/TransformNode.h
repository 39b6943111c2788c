#pragma once

#include "core/math/Color.h"
#include "core/math/Rectangle.h"
#include "core/math/Size.h"
#include "core/math/Vector2.h"
#include "material/MaterialChoices.h"
#include "scene/Effect.h"
#include "scene/Mask.h"
#include "scene/Node.h"
#include "scene/properties/AnimatedProperty.h"

namespace morvik::tilano {

struct RenderObject;

// A node with a place on screen, an opacity, masks and effects. It draws nothing itself.
// A point of it is scaled by layout, moved by the pivot, scaled, rotated, and moved to the position, in that order.
class TransformNode : public Node {
    MORVIK_NODE(TransformNode, Node)

public:
    // From this opacity on, a node counts as opaque.
    static constexpr RealFloat kOpaque = 0.999f;

    TransformNode();

    Vector3AnimatedProperty Position;
    QuaternionAnimatedProperty Rotation;
    Vector3AnimatedProperty Scale{Vector3{1, 1, 1}};
    RealAnimatedProperty Opacity{1};
    PrimitiveProperty<bool> Visible{true};
    Vector3AnimatedProperty PivotPosition;  // the negative of the point that it turns about
    PrimitiveProperty<bool> TwoDimension{true};
    BaseAnimatedProperty<Color> Highlight{Color::None};

    // Unless the host vetoes it.
    virtual void SetVisible(bool visible);

    // Takes the other's place: its node values, transform with animations, opacity and layout.
    // Its masks and effects are added to this node's own.
    void CopyTransform(const TransformNode& other);

    // ---- A frame

    using Node::Update;
    // A node that is disabled, outside its life, invisible or fully transparent is not advanced.
    void Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void Render(GraphicsDevice& device) override;

    const Matrix4& GetWorldMatrix() const override { return m_worldMatrix; }
    RealFloat GetOpacity() const override { return m_effectiveOpacity; }
    bool IsTransparent() const { return m_effectiveOpacity < kOpaque; }
    // Finds the world matrix ahead of the first update. After that it does nothing.
    void FindFirstPlace();

    // These redo a part of the update for the node and all below it, around off-screen rendering.
    void MergeOpacity(RealFloat parentOpacity);
    void UpdateChildrenOpacity();
    // `force` concerns this node only.
    void AdjustRenderFlag(bool force, bool culling);
    virtual void AdjustRenderFlagByCullingState() {}

    // ---- Hit tests

    // Where in the viewport a place of the scene shows, through the cameras that show this node.
    Vector2 ProjectPlace(GraphicsDevice& device, const Vector3& place) const;
    // Whether the selection point lies on that rectangle of the node, and inside all masks around it. `point` is then
    // where in it, from 0 to 1, and `depth` how far away.
    virtual bool IsSelect(GraphicsDevice& device, const RectangleF& area, Vector2& point, RealFloat& depth);
    // Takes a point of this node through its masks.
    virtual void MaskSelectDetect(const Vector3& point, MaskedPoint& sight) const;

    // ---- Layout

    Vector3 GetBasePosition() const override { return Position.Value(); }
    Vector3 GetLayoutPositionOffset() const override { return m_layoutPositionOffset; }
    void SetLayoutPositionOffset(const Vector3& offset) override;
    Vector3 GetLayoutSizeOffset() const override { return m_layoutSizeOffset; }
    void SetLayoutSizeOffsetOverride(const Vector3& offset) override;
    // Moves and stretches each child as its LayoutAlignment asks.
    virtual void SetLayoutSizeOffsetOnChildren(const Vector3& offset);
    // Actual size over base size, but never below 0; 1 on an axis without a base size.
    virtual Vector3 CalculateLayoutScale() const;
    // The factors by which layout stretches the node's points.
    const Vector3& GetLayoutScale() const { return m_layoutScale; }
    void SetLayoutScale(const Vector3& scale);

    // ---- Masks, which nodes may share, and effects, which they never do

    virtual void AddMask(const Ref<Mask>& mask);
    virtual void RemoveMask(const Ref<Mask>& mask);
    virtual void RemoveAllMasks();
    bool HasMask() const { return !m_masks.empty(); }
    const List<Ref<Mask>>& GetMasks() const { return m_masks; }
    const Ref<Mask>* MaskBegin() const { return m_masks.begin(); }
    const Ref<Mask>* MaskEnd() const { return m_masks.end(); }
    // Those by which it stretches the masks.
    virtual Vector3 GetMaskScale() const { return m_layoutScale; }

    // Adds a clone of it.
    virtual void AddEffect(const Effect* effect);
    virtual void VisitEffects(EffectVisitor& visitor);
    const List<Ref<Effect>>& GetEffects() const { return m_effects; }
    // `type` is the name hash of the effect's class or of one of its bases.
    bool HasEffect(uint32_t type) const;
    void RemoveEffects(uint32_t type);
    void RemoveEffect(const Ref<Effect>& effect);

    // ---- What the built-in programs read from a node that draws without the material system

    const Matrix4& GetToNDCMatrix() const { return m_toNDCMatrix; }
    RealFloat GetZOffset() const { return m_zOffset; }
    bool HasHighlight() const { return m_hasHighlight; }
    bool HasOverlay() const { return m_hasOverlay; }
    void SetHasOverlay(bool hasOverlay) { m_hasOverlay = hasOverlay; }
    const Color& GetOverlayColor() const { return m_overlayColor; }
    void SetOverlayColor(const Color& color) { m_overlayColor = color; }
    BlenderAlgorithm::Enum GetOverlayMode() const { return m_overlayMode; }
    void SetOverlayMode(BlenderAlgorithm::Enum mode) { m_overlayMode = mode; }
    virtual bool HasColorAttribute() const { return false; }

    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const TransformNode& other);
    // CopyTransform without the masks and effects.
    void CopyPlacement(const TransformNode& other);

    // Whether it is enabled and lives at that frame of its parent. If not, it is not drawn either.
    bool StartUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time);
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    bool InternalSave(Serializer& out) override;
    bool InternalLoad(Deserializer& in) override;

    // Brings the local matrix up to date when the transform is dirty.
    virtual void CalculateTransform(GraphicsDevice& device);

    // The base size of a node that is a rectangle of that size.
    template <class T>
    Vector3 ScaledSize(const SizeT<T>& size) const {
        return {size.width * Scale.GetX(), size.height * Scale.GetY(), 1};
    }
    // Tells the device of a hit on that rectangle, or on any other.
    void SelectRectangle(GraphicsDevice& device, const SizeI& size);
    void SelectArea(GraphicsDevice& device, const RectangleF& area);

    // Notes the draw's matrix, depth and order where the built-in programs read them.
    void PreparePolicyDraw(const GraphicsDevice& device, const DrawParams& params, RenderObject& object);

    Matrix4 m_localMatrix;
    Matrix4 m_worldMatrix;
    bool m_isPlaced = false;  // the world matrix is known, and stays until the next update
    bool m_transformDirty = true;
    RealFloat m_effectiveOpacity = 1;

    Matrix4 m_toNDCMatrix;
    RealFloat m_zOffset = 0;
    bool m_hasHighlight = false;

private:
    void RegisterProperties();
    void UpdateLocalMatrix();
    void UpdateWorldMatrix(GraphicsDevice& device);
    void CopyEffects(const TransformNode& other);
    void UpdateMasks(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous);
    bool MayRender() const;
    bool LoadEffect(Deserializer& in);

    List<Ref<Mask>> m_masks;
    List<Ref<Effect>> m_effects;

    Vector3 m_layoutScale{1, 1, 1};
    Vector3 m_layoutSizeOffset;
    Vector3 m_layoutPositionOffset;

    bool m_hasOverlay = false;
    Color m_overlayColor = Color::White;
    BlenderAlgorithm::Enum m_overlayMode = BlenderAlgorithm::Multiply;
};

}
