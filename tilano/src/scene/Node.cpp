/*
 * Keeps the scene tree and the behaviour common to its nodes: copying, layers, user data, timing
 * and layout growth. A node owns its children through references, while the link to the parent is
 * a plain pointer that Insert sets and Disown clears. All changes to the child list pass through
 * those two, which also keep a count of animation nodes current in every ancestor. Drawing,
 * visiting and resetting walk down the same tree.
 */
#include "scene/Node.h"

#include "scene/Dirty.h"
#include "scene/SceneStatistics.h"
#include "scene/properties/PropertyOverrideCollection.h"
#include "scene/timeline/Timeline.h"

#include "graphics/GraphicsDevice.h"

#include <ranges>

namespace morvik::tilano {

namespace {

// A node counts as above itself, so Insert refuses both a node's own ancestors and the node
// itself; either would close a cycle.
bool IsAtOrAbove(const Node& ancestor, const Node* node) {
    while (node && node != &ancestor) {
        node = node->GetParent();
    }
    return node != nullptr;
}

}

// The three events are allocated once and never destroyed, so nodes that die during shutdown can
// still reach them.
Node::NodeEvent& Node::BeginNodeSerialization() {
    static NodeEvent& it = *new NodeEvent;
    return it;
}

Node::NodeEvent& Node::EndNodeSerialization() {
    static NodeEvent& it = *new NodeEvent;
    return it;
}

Node::NodeEvent& Node::NodeAttached() {
    static NodeEvent& it = *new NodeEvent;
    return it;
}

Node::Node() {
    RegisterProperties();
    stats::Count_Node.Increment();
}

// With the parent cleared first, the count updates in SafeReleaseAll stop at this node. A parent
// that detached it has already taken off the whole subtree.
Node::~Node() {
    stats::Count_Node.Decrement();
    m_parent = nullptr;  // one that still held this node could not have let it die
    SafeReleaseAll();
}

void Node::RegisterProperties() {
    m_properties.Register("Name", &Name);
    m_properties.Register("Enabled", &Enabled);
    m_properties.Register("InFrame", &InFrame);
    m_properties.Register("Duration", &Duration);
    m_properties.Register("Layer", &Layer);
    m_properties.Register("LayerParent", &LayerParent);
    m_properties.Register("Guid", &Guid);
    m_properties.Register("LayoutAlignment", &LayoutAlignment);
}

// ---- Copies

Ref<Node> Node::Clone() const {
    auto clone = MakeRef<Node>();
    clone->CopyFrom(*this);
    return clone;
}

Ref<Node> Node::CloneRecursive() const {
    const Ref<Node> clone = Clone();
    for (const Ref<Node>& child : m_children) {
        // The child's copy is complete before it is attached, so NodeAttached subscribers see its
        // whole subtree.
        clone->Attach(child->CloneRecursive());
    }
    return clone;
}

// Children are left out; CloneRecursive adds them. The user data list copies references, so both
// nodes share the same records.
void Node::CopyFrom(const Node& other) {
    m_properties.CopyValues(other.m_properties);
    m_userData = other.m_userData;
    m_isLayerParent = other.m_isLayerParent;
}

// Copies just the base class properties by name, whereas CopyFrom takes all registered ones.
// Rendering is switched off for the target.
void Node::CopyNode(const Node& other) {
    Name = other.Name;
    Enabled = other.Enabled;
    InFrame = other.InFrame;
    Duration = other.Duration;
    Layer = other.Layer;
    LayerParent = other.LayerParent;
    Guid = other.Guid;
    LayoutAlignment = other.LayoutAlignment;
    m_userData = other.m_userData;
    m_isLayerParent = other.m_isLayerParent;
    m_renderEnabled = false;
}

// ---- The tree

Node* Node::GetImmediateParent() const {
    // A layer parent is a sibling, found by its layer number among the tree parent's children. If
    // no sibling has that number the result is null, not the tree parent.
    if (!m_parent || LayerParent.Value() == kUnset) {
        return m_parent;
    }
    const int index = m_parent->FindLayer(LayerParent.Value());
    return index < 0 ? nullptr : m_parent->m_children[index].get();
}

// Tries the index equal to the layer number before searching. With duplicate numbers the child at
// that index wins, otherwise the first match.
int Node::FindLayer(int layer) const {
    const int count = static_cast<int>(m_children.size());
    const auto isAt = [&](int index) { return m_children[index]->Layer.Value() == layer; };
    if (layer >= 0 && layer < count && isAt(layer)) {  // content numbers its layers in order
        return layer;
    }
    for (int index = 0; index < count; ++index) {
        if (isAt(index)) {
            return index;
        }
    }
    return -1;
}

// The chain runs from this node up to and including the ancestor. It is replaced only on success,
// and a null ancestor never matches.
bool Node::GetParents(const Node* ancestor, List<Ref<Node>>& chain) {
    List<Ref<Node>> visited;
    for (Node* node = this; node; node = node->m_parent) {
        visited.push_back(node);
        if (node == ancestor) {
            chain.swap(visited);
            return true;
        }
    }
    return false;
}

bool Node::Attach(Node* node) {
    return Insert(m_children.size(), node);
}

bool Node::AttachBefore(Node* existing, Node* node) {
    const int index = m_children.IndexOf(existing);
    return index >= 0 && Insert(index, node);
}

bool Node::AttachAfter(Node* existing, Node* node) {
    const int index = m_children.IndexOf(existing);
    return index >= 0 && Insert(index + 1, node);
}

// Refuses null and anything that would close a cycle. A former parent's list is not touched, so
// that parent may still hold the child after m_parent has moved here; Disown allows for this.
bool Node::Insert(size_t index, Node* node) {
    const Ref<Node> child = node;  // a subscriber may detach it again
    if (!child || IsAtOrAbove(*child, this) || !m_children.insert(index, child)) {
        return false;
    }
    child->m_parent = this;
    // The parent and the counts are set before the event, so subscribers see a finished tree.
    UpdateNumberDescedantAnimationNodes(child->CountAnimationNodes());
    NodeAttached()(child);
    return true;
}

// Gives false only for null; a node that is not a child here counts as already detached.
bool Node::Detach(Node* node) {
    if (!node) {
        return false;
    }
    if (const int index = m_children.IndexOf(node); index >= 0) {
        // This reference keeps the child alive after the erase, when Disown still needs it.
        const Ref<Node> child = m_children[index];
        m_children.erase(index);
        Disown(*child);
    }
    return true;
}

bool Node::DetachAll() {
    SafeReleaseAll();
    return true;
}

void Node::SafeReleaseAll() {
    // Moving the list out first leaves this node childless while its children are disowned; they
    // are released when the local list ends.
    const List<Ref<Node>> children = std::move(m_children);
    for (const Ref<Node>& child : children) {
        Disown(*child);
    }
}

void Node::Disown(Node& child) {
    // Undoes what Insert added. A child that is an animation node with two more below it takes 3
    // off this node and each ancestor.
    UpdateNumberDescedantAnimationNodes(-child.CountAnimationNodes());
    if (child.m_parent == this) {  // else it has moved on without being detached
        child.m_parent = nullptr;
        child.ResetRenderEnabled();
    }
}

// The stored count excludes the node itself, so its own type is added here.
int Node::CountAnimationNodes() const {
    constexpr uint32_t kAnimationNode = NameHash("AnimationNode");
    return m_animationNodesBelow + (IsType(kAnimationNode) ? 1 : 0);
}

void Node::UpdateNumberDescedantAnimationNodes(int change) {
    for (Node* node = this; node && change != 0; node = node->m_parent) {
        node->m_animationNodesBelow += change;
    }
}

bool Node::SendToFront() {
    return m_parent && m_parent->SendChildToFront(this);
}

bool Node::SendToBack() {
    return m_parent && m_parent->SendChildToBack(this);
}

bool Node::SendChildToFront(const Ref<Node>& child) {
    if (!m_children.empty() && m_children.front() != child) {
        const Ref<Node> moved = child;  // the argument may be the list's own element
        Detach(moved);
        // Another child was in front, so the list cannot be empty after the detach. Moving this
        // way clears the render flags of the subtree and raises NodeAttached again.
        AttachBefore(m_children.front(), moved);
    }
    return true;
}

bool Node::SendChildToBack(const Ref<Node>& child) {
    if (!m_children.empty() && m_children.back() != child) {
        const Ref<Node> moved = child;
        Detach(moved);
        AttachAfter(m_children.back(), moved);
    }
    return true;
}

void Node::Accept(NodeVisitor& visitor) {
    // Parents are visited before their children.
    ApplyVisitor(visitor);
    for (const Ref<Node>& child : m_children) {
        child->Accept(visitor);
    }
}

void Node::Reset() {
    for (const Ref<Node>& child : m_children) {
        child->Reset();
    }
}

// ---- User data

void Node::SetUserData(const Ref<NodeUserdata>& userData) {
    if (!userData) {
        return;
    }
    // Keeps one record per class: a new one takes the place of its predecessor, so the order is
    // stable.
    for (Ref<NodeUserdata>& record : m_userData) {
        // Unknown records of different classes share their runtime id.
        if (record->GetClassRuntimeId() == userData->GetClassRuntimeId() &&
            record->GetClassSerializationId() == userData->GetClassSerializationId()) {
            record = userData;
            return;
        }
    }
    m_userData.push_back(userData);
}

NodeUserdata* Node::FindUserData(uint32_t runtimeId) const {
    for (const Ref<NodeUserdata>& record : m_userData) {
        if (record->GetClassRuntimeId() == runtimeId) {
            return record;
        }
    }
    return nullptr;
}

bool Node::IsPropertyOverridden(const IPropertySerialize* property) const {
    const auto overrides = GetUserData<PropertyOverrideCollection>();
    return overrides && overrides->Contains(GetPropertyId(property));
}

// ---- A frame

void Node::DrawSetup(GraphicsDevice& device) {
    if (!m_renderEnabled) {
        return;
    }
    // Runs from the last child to the first, so the front child is set up last.
    for (const Ref<Node>& child : std::views::reverse(m_children)) {
        device.DrawSetup(child);
    }
}

void Node::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum /*pass*/) {
    if (params.viewport != device.GetViewport()) {
        device.SetViewport(params.viewport);
        device.ApplyViewport(params.viewport);
    }
}

void Node::ResetRenderEnabled() {
    m_renderEnabled = false;
    for (const Ref<Node>& child : m_children) {
        child->ResetRenderEnabled();
    }
}

bool Node::InDuration(RealFloat frame) const {
    // The out frame is excluded: in frame 10 with duration 5 covers 10 up to, but not including,
    // 15. An unset duration covers every frame.
    return Duration.Value() == kUnset || (InFrame.Value() <= frame && frame < InFrame.Value() + Duration.Value());
}

bool Node::InDuration() const {
    // Only a timeline as direct parent supplies a frame. Under any other parent the answer is
    // false, even with no duration set.
    const auto* timeline = tilano_cast<Timeline>(m_parent);
    return timeline && InDuration(timeline->GetFrame());
}

RealFloat Node::ToLocalTime(RealFloat time) const {
    // Frame 12 of a node that starts at 10 is local time 2; without a duration, time is not
    // shifted.
    return Duration.Value() == kUnset ? time : time - InFrame.Value();
}

void Node::SetLayoutSizeOffset(const Vector3& offset) {
    // The class applies the offset before subscribers are told, so they can read the new state.
    SetLayoutSizeOffsetOverride(offset);
    m_onLayoutSizeOffset(offset);
    Dirty::SetDirty();
}

void Node::FollowGrowth(const Vector3& parentsGrowth) {
    Vector3 position;
    Vector3 size;
    bool moves = false;
    bool grows = false;
    // If the parent grows by 20 on an axis, a centred node moves by 10, one aligned to the end
    // moves by 20 and a stretched one grows by 20. The flags depend on alignment, not on the
    // amount, so growth that returns to zero is still passed on and replaces the earlier offset.
    const auto follow = [&](Alignment::Enum alignment, RealFloat Vector3::* axis) {
        const RealFloat growth = parentsGrowth.*axis;
        if (alignment == Alignment::Center || alignment == Alignment::End) {
            position.*axis = alignment == Alignment::Center ? growth / 2 : growth;
            moves = true;
        } else if (alignment == Alignment::Stretch) {
            size.*axis = growth;
            grows = true;
        }
    };
    const Alignment alignment = LayoutAlignment.Value();
    follow(alignment.x, &Vector3::x);
    follow(alignment.y, &Vector3::y);
    follow(alignment.z, &Vector3::z);
    if (moves) {
        SetLayoutPositionOffset(position);
    }
    if (grows) {
        SetLayoutSizeOffset(size);
    }
}

void Node::Emit(MemoryTracer* tracer) {
    constexpr int kWidthTag = 1;
    constexpr int kHeightTag = 2;
    const Vector3 size = GetActualSize();
    tracer->EmitTag(Name.Value());
    tracer->EmitTag(size.x, kWidthTag);
    tracer->EmitTag(size.y, kHeightTag);
    tracer->EmitType(MemoryType::Node);
    tracer->EmitAllocation(GetClassSize());
    tracer->EmitListAllocation(m_children);
    for (const Ref<NodeUserdata>& record : m_userData) {
        record->Emit(tracer);
    }
    for (const Ref<Node>& child : m_children) {
        tracer->EmitObject(child);
    }
    m_properties.Emit(tracer);
}

}
