/*
 * Places nodes in the scene and decides whether each is drawn and can be picked. Update advances
 * the opacity, then the other properties; InternalUpdate builds the matrices, merges the opacity
 * with that of the surroundings and lets MayRender settle the render flag. As that flag depends on
 * the parent's, parents have to be updated first. Changes of placement only set m_transformDirty,
 * and UpdateLocalMatrix does the work when it is next called. Hit tests climb to the outer
 * timelines through ViewOfParents, to test the node where it is seen. Masks may be shared between
 * nodes, whereas AddEffect clones each effect for its node.
 */
#include "scene/TransformNode.h"

#include "scene/Dirty.h"
#include "scene/timeline/Timeline.h"

#include "content/IHostInterface.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/RenderObject.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <array>
#include <ranges>

namespace morvik::tilano {

namespace {

// What a transparent node is given while an animation below it may still have something to show.
constexpr RealFloat kBarelyVisible = 0.01f;

// By the number of edges that a ray from the point crosses.
bool IsInside(const Vector2& point, std::span<const Vector2> polygon) {
    bool inside = false;
    // Starting from the last corner closes the outline. The polygon must not be empty.
    Vector2 from = polygon.back();
    for (const Vector2& to : polygon) {
        // Comparing with > on both ends counts a corner shared by two edges once, and skips level
        // edges, so the division has no zero below it. In a square from (0, 0) to (10, 10), the
        // point (4, 5) crosses only the right side, as 4 < 10 but not 4 < 0: one crossing, so
        // inside.
        if ((from.y > point.y) != (to.y > point.y) &&
            point.x < to.x + (from.x - to.x) * (point.y - to.y) / (from.y - to.y)) {
            inside = !inside;
        }
        from = to;
    }
    return inside;
}

// Puts in force what a node is seen through while it is drawn: the cameras of the timelines around it. On the way in it
// finds out whether their masks let the selection point through.
class ViewOfParents {
public:
    // Gathers the timelines from the innermost outwards, then enters them from the outermost
    // inwards, since each one is drawn within the view of those around it.
    ViewOfParents(GraphicsDevice& device, const TransformNode& node) : m_device(device) {
        device.SetCameraDepth(node.TwoDimension.Value());  // the parents decide, if there are any
        for (auto* timeline = tilano_cast<Timeline>(node.GetParent()); timeline;
             timeline = tilano_cast<Timeline>(timeline->GetParent())) {
            m_timelines.push_back(timeline);
        }
        for (Timeline* timeline : std::views::reverse(m_timelines)) {
            timeline->PreDrawChildren(m_device);
            m_rendered = m_rendered && timeline->RenderEnabled();
            if (timeline->HasMask()) {
                // Uses the shift of the outer timelines only. The timeline's own freeze frame
                // moves its children, not the carrier of its mask, and is added below.
                timeline->MaskSelectDetect(PickOn(timeline->GetCarrier().GetWorldMatrix() * m_shift), m_sight);
            }
            m_shift = timeline->GetFreezeFrameShift() * m_shift;
        }
    }
    // Leaves the timelines from the innermost outwards, the reverse of how they were entered. The
    // device keeps their cameras until then, so the object has to live as long as the projections
    // made with it.
    ~ViewOfParents() {
        for (Timeline* timeline : m_timelines) {
            timeline->PostDrawChildren(m_device);
        }
    }

    // Whether they are all drawn themselves. One that is not leaves the flags of its children as they were.
    bool IsRendered() const { return m_rendered; }
    MaskedPoint GetSight() const { return m_sight; }
    // From where the last update has left the children to where they are seen.
    const Matrix4& GetShift() const { return m_shift; }

private:
    // Where the selection point lies in the plane of a node with that matrix.
    Vector3 PickOn(const Matrix4& world) const {
        constexpr RealFloat kSide = 1000;  // two short edges would seem to be parallel
        Vector2 point;
        RealFloat depth = 0;
        m_device.HitProjection(world, {}, {kSide, 0, 0}, {0, kSide, 0}, point, depth);
        // The hit comes back as fractions of the two edges, so 0.25 along an edge of 1000 is 250
        // in the node's units.
        return {point.x * kSide, point.y * kSide, 0};
    }

    GraphicsDevice& m_device;
    List<Timeline*> m_timelines;
    bool m_rendered = true;
    MaskedPoint m_sight;
    Matrix4 m_shift;
};

}

TransformNode::TransformNode() {
    RegisterProperties();
}

void TransformNode::RegisterProperties() {
    m_properties.Register("Position", &Position);
    m_properties.Register("Rotation", &Rotation);
    m_properties.Register("Scale", &Scale);
    // Kept off the update list: it is advanced first and by itself, to see whether the others need to be.
    m_properties.Register("Opacity", static_cast<IPropertySerialize*>(&Opacity));
    m_properties.Register("Visible", &Visible);
    m_properties.Register("PivotPosition", &PivotPosition);
    m_properties.Register("TwoDimension", &TwoDimension);
    m_properties.Register("Highlight", &Highlight);

    // These four values go into the local matrix. The layout setters set the same flag by hand;
    // opacity and visibility leave the matrix as it is.
    const auto markDirty = [this](const auto&) { m_transformDirty = true; };
    Position.GetOnChange().connect(markDirty);
    Rotation.GetOnChange().connect(markDirty);
    Scale.GetOnChange().connect(markDirty);
    PivotPosition.GetOnChange().connect(markDirty);
}

void TransformNode::SetVisible(bool visible) {
    IHostInterface* host = GetHostInterface();
    // The host may refuse the change, and then the old value stays. Without a host the change goes
    // through.
    if (!host || !host->IsDisabled(Ref<TransformNode>(this), visible)) {
        Visible = visible;
    }
}

// ---- Copies

void TransformNode::CopyFrom(const TransformNode& other) {
    Node::CopyFrom(other);
    for (const Ref<Mask>& mask : other.m_masks) {
        AddMask(mask->IsAnimated() ? MakeRef<Mask>(*mask) : mask);  // the copy may play at another frame
    }
    // Effects are cloned even if they are not animated, as each one is tied to a single node.
    CopyEffects(other);
    m_zOffset = other.m_zOffset;
    m_hasHighlight = other.m_hasHighlight;
    m_hasOverlay = other.m_hasOverlay;
    m_overlayColor = other.m_overlayColor;
    m_overlayMode = other.m_overlayMode;
}

// Masks are shared here even if animated, unlike in CopyFrom. Masks and effects are added to those
// already present, not put in their place.
void TransformNode::CopyTransform(const TransformNode& other) {
    // Copying a node to itself would append to the list of effects while walking through it.
    if (&other != this) {
        CopyPlacement(other);
        for (const Ref<Mask>& mask : other.m_masks) {
            AddMask(mask);
        }
        CopyEffects(other);
    }
}

void TransformNode::CopyPlacement(const TransformNode& other) {
    CopyNode(other);
    Position.Clone(other.Position);
    Rotation.Clone(other.Rotation);
    Scale.Clone(other.Scale);
    Opacity.Clone(other.Opacity);
    PivotPosition.Clone(other.PivotPosition);
    Highlight.Clone(other.Highlight);
    Visible = other.Visible;
    TwoDimension = other.TwoDimension;
    m_effectiveOpacity = other.m_effectiveOpacity;
    m_layoutScale = other.m_layoutScale;
    m_layoutSizeOffset = other.m_layoutSizeOffset;
    m_layoutPositionOffset = other.m_layoutPositionOffset;
    // The local matrix is not copied, so it has to be built again from the values above.
    m_transformDirty = true;
}

void TransformNode::CopyEffects(const TransformNode& other) {
    for (const Ref<Effect>& effect : other.m_effects) {
        AddEffect(effect);
    }
}

// ---- A frame

void TransformNode::Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    if (!StartUpdate(device, dt, time)) {
        return;
    }
    const RealFloat localTime = ToLocalTime(time);
    Opacity.Update(dt, localTime);
    // An invisible node can stop here, with its render flag still off. A layer parent goes on,
    // because others take their place from its matrix.
    if (!IsLayerParent() && (!Visible.Value() || Opacity.Value() == 0)) {
        return;
    }
    m_properties.Update(dt, localTime);
    // Has to be set before InternalUpdate, which can only narrow it down.
    m_renderEnabled = true;
    InternalUpdate(device, dt, localTime, synchronous);
}

// Clears the render flag first, so that a node that is disabled or outside its duration stays
// undrawn by whichever way Update returns.
bool TransformNode::StartUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time) {
    m_renderEnabled = false;
    if (Enabled.Value() && InDuration(time)) {
        return true;
    }
    if (IsLayerParent()) {  // those who move with it may live on, and stand in one place however time got here
        if (Enabled.Value()) {
            m_properties.Update(dt, ToLocalTime(time));
        }
        UpdateWorldMatrix(device);
    }
    return false;
}

// The local matrix has to be current before it is merged. Once a node has been through here,
// FindFirstPlace leaves it alone.
void TransformNode::UpdateWorldMatrix(GraphicsDevice& device) {
    CalculateTransform(device);
    m_worldMatrix = device.MergeTransformMatrix(m_localMatrix);
    m_isPlaced = true;
}

// Without recursion: the layer parents may be a long chain.
void TransformNode::FindFirstPlace() {
    List<TransformNode*> unplaced;
    // Climbs until it meets a node that already has a place, a stranded one, or the end of the
    // chain.
    for (auto* node = this; node && !node->m_isPlaced && !node->IsStranded();
         node = tilano_cast<TransformNode>(node->GetImmediateParent())) {
        unplaced.push_back(node);
    }
    // Works from the top down, so that the matrix around each node is ready when it is needed.
    for (TransformNode* node : std::views::reverse(unplaced)) {
        const auto* timeline = tilano_cast<Timeline>(node->GetParent());
        // A step of 0 sets the properties for the frame without advancing them.
        node->m_properties.Update(0, timeline ? node->ToLocalTime(timeline->GetFrame()) : 0);
        node->UpdateLocalMatrix();
        const Node* around = node->GetImmediateParent();
        // With a parent at x = 100, a node at x = 20 lands at 120 if nothing is scaled or turned.
        // m_isPlaced stays false, so another call before the first real update works the place out
        // again.
        node->m_worldMatrix = around ? node->m_localMatrix * around->GetWorldMatrix() : node->m_localMatrix;
    }
}

void TransformNode::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    UpdateWorldMatrix(device);
    m_effectiveOpacity = device.MergeOpacity(Opacity.Value());

    UpdateMasks(device, dt, time, synchronous);
    for (const Ref<Effect>& effect : m_effects) {
        effect->Update(device, dt, time, synchronous);
    }
    // Children multiply their opacity by this one in MergeOpacity, so a 0 would wipe out the
    // animation below. It becomes 0.01 instead.
    if (m_effectiveOpacity == 0 && HasAnimationNodeBelow()) {
        m_effectiveOpacity = kBarelyVisible;
    }
    // Narrows the flag after the opacity is final, since MayRender reads it.
    m_renderEnabled = m_renderEnabled && MayRender();
}

void TransformNode::CalculateTransform(GraphicsDevice& /*device*/) {
    UpdateLocalMatrix();
}

// Applies layout scale, pivot, scale, rotation and position in this order. With a pivot of -50, a
// scale of 2 and a position of 100, the point 50 goes to 0, stays 0 and lands on 100, while the
// point 0 goes to -50, -100 and 0. So scaling and turning happen about the point that ends up on
// the position.
void TransformNode::UpdateLocalMatrix() {
    if (!m_transformDirty) {
        return;
    }
    m_localMatrix = Matrix4::Scale(m_layoutScale);
    m_localMatrix.AddTranslation(PivotPosition.Value());
    m_localMatrix.AddScale(Scale.Value());
    // The default rotation changes nothing, which saves a matrix product.
    if (Rotation.Value() != Quaternion()) {
        Matrix4 rotation;
        rotation.SetRotation(Rotation.Value());
        m_localMatrix = m_localMatrix.MultiplyAffine(rotation);
    }
    m_localMatrix.AddTranslation(GetBasePosition() + GetLayoutPositionOffset());
    m_transformDirty = false;
}

// Masks run by the frame of the timeline around the node, not by the node's local time, which
// serves only when the parent is no timeline.
void TransformNode::UpdateMasks(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    if (!HasMask()) {
        return;
    }
    const auto* timeline = tilano_cast<Timeline>(GetParent());
    if (!timeline) {
        Debug::Trace(TraceLevel::Debug,
                     "Unexpected parent node not a timeline when determining TransformNode %s's parent\n",
                     Name.Value());
    }
    for (const Ref<Mask>& mask : m_masks) {
        mask->Update(device, dt, timeline ? timeline->GetFrame() : time, synchronous);
    }
}

// Asks for the animation below once more because MergeOpacity can leave an opacity of 0 without
// raising it. The parent's flag must already be settled.
bool TransformNode::MayRender() const {
    const bool shows = m_effectiveOpacity != 0 || HasAnimationNodeBelow();
    return shows && Visible.Value() && (!GetParent() || GetParent()->RenderEnabled());
}

void TransformNode::Render(GraphicsDevice& device) {
    if (!m_renderEnabled) {
        return;
    }
    if (device.GetRenderMode() == RenderMode::Selection) {
        InternalSelect(device);
    } else {
        InternalRender(device);
    }
}

void TransformNode::PreparePolicyDraw(const GraphicsDevice& device, const DrawParams& params, RenderObject& object) {
    const bool frontToBack = device.GetDrawMode() == DeviceDrawMode::FrontToBack;
    object.renderOrder = frontToBack ? RenderOrder::FrontToBack : RenderOrder::BackToFront;
    m_toNDCMatrix = params.modelViewProjection;
    // A draw without a depth of its own gets an offset of 1.
    m_zOffset = params.depth == DrawParams::kNoDepth ? 1 : params.depth;
}

// Starts from the node's own opacity and not from the last result, so repeated calls do not add
// up. With 0.5 under a parent of 0.8 the node gets 0.4, and a child of 0.5 gets 0.2.
void TransformNode::MergeOpacity(RealFloat parentOpacity) {
    m_effectiveOpacity = Opacity.Value() * parentOpacity;
    UpdateChildrenOpacity();
}

void TransformNode::UpdateChildrenOpacity() {
    for (Node* node : GetChildren()) {
        if (auto* child = tilano_cast<TransformNode>(node)) {
            child->MergeOpacity(m_effectiveOpacity);
        }
    }
}

// Force holds for this node alone. The children are judged by their own state, but as MayRender
// looks at the parent's flag, a forced parent can let them through; that is why the flag is set
// before the loop. Culling comes after force and can still undo it.
void TransformNode::AdjustRenderFlag(bool force, bool culling) {
    const bool lives = !GetParent() || InDuration();
    m_renderEnabled = force || (Enabled.Value() && lives && !IsStranded() && MayRender());
    if (culling) {
        AdjustRenderFlagByCullingState();
    }
    for (Node* node : GetChildren()) {
        if (auto* child = tilano_cast<TransformNode>(node)) {
            child->AdjustRenderFlag(false, culling);
        }
    }
}

// ---- Hit tests

Vector2 TransformNode::ProjectPlace(GraphicsDevice& device, const Vector3& place) const {
    const ViewOfParents view(device, *this);
    return device.ProjectCoordinate(view.GetShift(), {place.x, place.y, place.z, 1});
}

// On success, point holds fractions of the area and depth the distance of the hit. The outputs are
// set to -1 if the projection fails, but the earlier returns leave them untouched.
bool TransformNode::IsSelect(GraphicsDevice& device, const RectangleF& area, Vector2& point, RealFloat& depth) {
    if (!Visible.Value()) {
        return false;
    }
    const ViewOfParents view(device, *this);
    if (!view.IsRendered()) {
        return false;
    }
    const Matrix4 world = m_worldMatrix * view.GetShift();
    const auto [left, top, right, bottom] = area;
    const auto project = [&](RealFloat x, RealFloat y) { return device.ProjectCoordinate(world, {x, y, 0, 1}); };
    // The corners run around the outline. In another order the sides would cross and IsInside
    // would miss parts of the area.
    const std::array corners = {project(left, top), project(right, top), project(right, bottom), project(left, bottom)};
    if (!IsInside(device.GetSelectionPoint(), corners)) {
        return false;
    }
    if (!device.HitProjection(world, {left, top, 0}, {right, top, 0}, {left, bottom, 0}, point, depth)) {
        point = {-1, -1};
        depth = -1;
        return false;
    }
    MaskedPoint sight = view.GetSight();
    // Turns the fractions back into node units: with left = 10, a width of 200 and point.x = 0.25,
    // x is 60.
    const Vector3 inNode{left + point.x * area.Width(), top + point.y * area.Height(), 0};  // which is flat
    // Adds the node's own masks to what the outer timelines have let through, so both have a say.
    MaskSelectDetect(inNode, sight);
    return sight.IsShown();
}

void TransformNode::SelectRectangle(GraphicsDevice& device, const SizeI& size) {
    SelectArea(device, {0, 0, static_cast<RealFloat>(size.width), static_cast<RealFloat>(size.height)});
}

void TransformNode::SelectArea(GraphicsDevice& device, const RectangleF& area) {
    Vector2 point;
    RealFloat depth = 0;
    if (IsSelect(device, area, point, depth)) {
        device.PushSelected(this, point, depth);
    }
}

// Takes a point in the node's plane before layout, and scales it as UpdateLocalMatrix does in its
// first step.
void TransformNode::MaskSelectDetect(const Vector3& point, MaskedPoint& sight) const {
    const Vector3 laidOut = Matrix4::Scale(m_layoutScale) * point;  // as the masks are
    for (const Ref<Mask>& mask : m_masks) {
        sight.Pass(*mask, mask->PointInMask(laidOut, GetMaskScale()));
    }
}

// ---- Layout

void TransformNode::SetLayoutPositionOffset(const Vector3& offset) {
    // An unchanged offset stops here, so laying out the same tree again does not mark it dirty.
    if (offset != m_layoutPositionOffset) {
        m_layoutPositionOffset = offset;
        m_transformDirty = true;
        Dirty::SetDirty();
    }
}

// Stores the offset and tells the children, but leaves the layout scale alone; RenderableNode adds
// that step. An unchanged offset is not passed on.
void TransformNode::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    if (offset != m_layoutSizeOffset) {
        m_layoutSizeOffset = offset;
        m_transformDirty = true;
        SetLayoutSizeOffsetOnChildren(offset);
    }
}

void TransformNode::SetLayoutSizeOffsetOnChildren(const Vector3& offset) {
    for (const Ref<Node>& child : List(GetChildren())) {  // a copy: those who hear of a new size may change the tree
        child->FollowGrowth(offset);
    }
}

// A base of 200 gives 1.25 for an offset of 50, and 0 for -250, where the quotient would be -0.25.
// A base of 0 gives 1, which avoids the division.
Vector3 TransformNode::CalculateLayoutScale() const {
    const auto scale = [](RealFloat base, RealFloat offset) {
        return base == 0 ? 1 : std::max<RealFloat>((base + offset) / base, 0);  // less than nothing is not mirrored
    };
    const Vector3 base = GetBaseSize();
    const Vector3& offset = m_layoutSizeOffset;
    return {scale(base.x, offset.x), scale(base.y, offset.y), scale(base.z, offset.z)};
}

void TransformNode::SetLayoutScale(const Vector3& scale) {
    if (scale != m_layoutScale) {
        m_layoutScale = scale;
        m_transformDirty = true;
    }
}

// ---- Masks and effects

void TransformNode::AddMask(const Ref<Mask>& mask) {
    // Drops null and repeated masks, since a mask applied twice would also be updated twice.
    if (mask && !m_masks.Contains(mask)) {
        m_masks.push_back(mask);
    }
}

void TransformNode::RemoveMask(const Ref<Mask>& mask) {
    m_masks.Remove(mask);
}

void TransformNode::RemoveAllMasks() {
    m_masks.clear();
}

// The caller's effect is left as it was. Repeated calls with one effect add one clone each.
void TransformNode::AddEffect(const Effect* effect) {
    if (effect) {
        const Ref<Effect> own = effect->Clone();
        own->SetNode(this);
        m_effects.push_back(own);
    }
}

void TransformNode::VisitEffects(EffectVisitor& visitor) {
    for (const Ref<Effect>& effect : m_effects) {
        visitor.Visit(effect);
    }
}

bool TransformNode::HasEffect(uint32_t type) const {
    return std::ranges::any_of(m_effects, [&](const Ref<Effect>& effect) { return effect->IsType(type); });
}

void TransformNode::RemoveEffects(uint32_t type) {
    m_effects.RemoveIf([&](const Ref<Effect>& effect) { return effect->IsType(type); });
}

// The list holds the clones made by AddEffect, so the reference has to come from this node's own
// list.
void TransformNode::RemoveEffect(const Ref<Effect>& effect) {
    m_effects.Remove(effect);
}

// ---- Files

bool TransformNode::InternalSave(Serializer& out) {
    if (!std::ranges::all_of(m_masks, [&](const Ref<Mask>& mask) { return mask->Save(out); })) {
        Debug::Trace(TraceLevel::Debug, "Failed to save mask!\n");
        return false;
    }
    if (!std::ranges::all_of(m_effects, [&](const Ref<Effect>& effect) { return effect->Save(out); })) {
        Debug::Trace(TraceLevel::Debug, "Failed to save effect!\n");
        return false;
    }
    return true;
}

bool TransformNode::InternalLoad(Deserializer& in) {
    const auto loadMask = [&] {
        // A mask that does not load is left out and does not fail the node.
        if (const auto mask = MakeRef<Mask>(); mask->Load(in)) {
            m_masks.push_back(mask);
        }
    };
    // If reading the masks fails, the effects are not read at all.
    if (!in.ForEachNode("Mask", loadMask) || !in.ForEachNode("Effect", [&] { return LoadEffect(in); })) {
        return false;
    }
    if (HasEffect(NameHash("LinearWipeEffect"))) {  // both want the material's one alpha texture
        RemoveEffects(NameHash("AntiAliasWipeEffect"));
    }
    return true;
}

// An effect that is unknown or broken is left out; only one without a type fails the node.
bool TransformNode::LoadEffect(Deserializer& in) {
    if (!in.ReadBytes("Type")) {
        return false;
    }
    if (const Ref<Effect> effect = in.CreateObject<Effect>()) {
        // Tied to its node before loading, so that the link is there while the effect reads its
        // data.
        effect->SetNode(this);
        if (effect->Load(in)) {
            m_effects.push_back(effect);
        }
    }
    return true;
}

// A mask shared by several nodes is handed to the tracer by each of them.
void TransformNode::Emit(MemoryTracer* tracer) {
    tracer->EmitListAllocation(m_masks);
    tracer->EmitListAllocation(m_effects);
    for (const Ref<Mask>& mask : m_masks) {
        tracer->EmitObject(mask);
    }
    for (const Ref<Effect>& effect : m_effects) {
        tracer->EmitObject(effect);
    }
    Node::Emit(tracer);
}

}
