/*
 * Turns calls from any thread into work on one engine node. Visibility and highlight run under the
 * Timeline rule and act on m_node itself, while position and order run under the host lock and act
 * on GetPlacedNode, which a subclass can direct to a different node. Adding or removing a child
 * control changes the object tree first and then moves the child's node to match.
 */
#include "object/FxNodeControl.h"

#include "content/IHostInterface.h"
#include "host/HostCalls.h"
#include "object/FxLayoutSession.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "scene/TransformNode.h"
#include "scene/timeline/AnimationNode.h"
#include "view/FxView.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxNodeControl> registration;

}

Ref<FxNodeControl> FxNodeControl::CreateInstance(FxObject* parent) {
    return CreateControl<FxNodeControl>(parent);
}

TransformNode* FxNodeControl::GetTransformNode() const {
    return tilano_cast<TransformNode>(m_node.get());
}

template <class Query>
auto FxNodeControl::AskPlacedNode(Query query) const {
    using Result = std::invoke_result_t<Query, Node&>;
    return CallAndWait(Rule::HostLock, [&] {
        // The reference keeps the node alive while the query works on it. Without a node the
        // caller gets Result(), which is a null reference for BeginLayoutSession.
        const Ref<Node> node = GetPlacedNode();
        return node ? query(*node) : Result();
    });
}

// ---- Appearance

bool FxNodeControl::GetVisibility() const {
    return CallAndWait(Rule::Timeline, [this] {
        const TransformNode* node = GetTransformNode();
        return node && node->Visible.Value();
    });
}

void FxNodeControl::SetVisibility(bool visible) {
    PostWhileHeld(Rule::Timeline, this, [this, visible] { SetVisibility_HostLocked(visible); });
}

void FxNodeControl::SetVisibility_HostLocked(bool visible) {
    if (TransformNode* node = GetTransformNode()) {
        node->SetVisible(visible);
        Dirty::SetDirty();
    }
}

void FxNodeControl::SetVisibilityFuture(bool visible, SetVisibilityCallbackHolder onSet,
                                        SetVisibilityCallbackHolder onFrame) {
    PostWhileHeld(Rule::Timeline, this, [this, visible, onSet, onFrame] {
        // The comparison is with the last request made here, not with what the node shows. As the
        // member starts as false, a first call with true looks up the view, and a second call with
        // true leaves it null, so that onFrame has no frame to wait for. The view is fetched now
        // because the control may not survive onSet.
        const Ref<FxView> view = std::exchange(m_futureVisibility, visible) != visible ? GetView() : nullptr;
        SetVisibility(visible);
        onSet(true);  // it may destroy the control
        // Uses only the local view and the captured callback, and nothing of the control.
        CallWhenShown(view, onFrame);
    });
}

Color FxNodeControl::GetHighlight() const {
    return CallAndWait(Rule::Timeline, [&] {
        const TransformNode* node = GetTransformNode();
        return node ? node->Highlight.Value() : Color::None;
    });
}

void FxNodeControl::SetHighlight(const Color& color) {
    PostWhileHeld(Rule::Timeline, this, [this, color] {
        if (TransformNode* node = GetTransformNode()) {
            node->Highlight.Set(color);
            Dirty::SetDirty();
        }
    });
}

// ---- Place

void FxNodeControl::SendToFront() {
    PostWhileHeld(Rule::HostLock, this, [this] {
        if (const Ref<Node> node = GetPlacedNode()) {
            node->SendToFront();
        }
    });
}

void FxNodeControl::SendToBack() {
    PostWhileHeld(Rule::HostLock, this, [this] {
        if (const Ref<Node> node = GetPlacedNode()) {
            node->SendToBack();
        }
    });
}

Vector3 FxNodeControl::GetPosition() const {
    return AskPlacedNode([](const Node& node) { return node.GetBasePosition(); });
}

void FxNodeControl::SetPosition(const Vector3& position) {
    PostWhileHeld(Rule::HostLock, this, [this, position] {
        if (const auto node = tilano_cast<TransformNode>(GetPlacedNode())) {
            node->Position.Set(position);
            Dirty::SetDirty();
        }
    });
}

// Where it is seen. A marquee's text has a place of its own in its box, and a control that glides is where its
// animation has it, which is not yet where its node is.
Vector3 FxNodeControl::GetWorldPosition() const {
    return CallAndWait(Rule::HostLock, [this] {
        if (!m_node) {
            return Vector3();
        }
        const auto* timeline = tilano_cast<Timeline>(m_node.get());
        // A timeline is seen through its carrier, so the matrix is taken from there; other nodes
        // give their own.
        const Node* seen = timeline ? &timeline->GetCarrier() : m_node.get();
        const Vector3 place = seen->GetWorldMatrix().GetTranslation();
        const TransformNode* node = GetTransformNode();
        const Ref<FxView> view = GetView();
        // Without a transform node or a view there is nothing to correct for, and the place from
        // the matrix is the answer.
        return node && view ? view->FindTouchLocation(*node, place) : place;
    });
}

SizeF FxNodeControl::GetSize() const {
    return CallAndWait(Rule::HostLock, [&] {
        // Asks m_node and not GetPlacedNode, so a subclass that places another node still reports
        // the size of its own. The depth is dropped.
        const Vector3 size = m_node ? m_node->GetBaseSize() : Vector3();
        return SizeF{size.x, size.y};
    });
}

Ref<FxLayoutSession> FxNodeControl::BeginLayoutSession() {
    return AskPlacedNode([](Node& node) { return FxLayoutSession::CreateInstance(&node); });
}

void FxNodeControl::SetTouchFilter(bool filter) {
    PostWhileHeld(Rule::HostLock, this, [this, filter] {
        // The view is told only of a real change, and before the member is written: during that
        // call GetTouchFilter still gives the old value. Without a view the flag is just stored.
        if (const Ref<FxView> view = GetView(); view && filter != m_touchFilter) {
            view->SetTouchFilterForNodeControl(this, filter);
        }
        m_touchFilter = filter;
    });
}

// ---- Child nodes

void FxNodeControl::AddChildNode(const Ref<FxNodeControl>& child) {
    CallAndWait(Rule::HostLock, [&] { AddChildNode_HostLocked(child); });
}

void FxNodeControl::RemoveChildNode(const Ref<FxNodeControl>& child) {
    CallAndWait(Rule::HostLock, [&] { RemoveChildNode_HostLocked(child); });
}

void FxNodeControl::AddChildNode_HostLocked(const Ref<FxNodeControl>& child) {
    // AddChild_HostLocked refuses a null child, and the && then keeps the child from being
    // dereferenced. If this control has no node, the objects are joined all the same and the nodes
    // are left alone.
    const Ref<Node> node = AddChild_HostLocked(child) && m_node ? child->GetPlacedNode() : nullptr;
    if (!node) {
        return;
    }
    // The node may hang somewhere else than the object tree suggests, so it is detached from its
    // actual parent.
    if (Node* oldParent = node->GetParent()) {
        oldParent->Detach(node);
    }
    GetNodeForChildren()->Attach(node);
}

// Needs a node, since m_node is dereferenced; callers test that first. While an animation node
// lies below it, children belong under that one.
Node* FxNodeControl::GetNodeForChildren() const {
    AnimationNode* animationNode = AnimationNode::FindBelow(*m_node);
    return animationNode ? animationNode : m_node.get();
}

void FxNodeControl::RemoveChildNode_HostLocked(const Ref<FxNodeControl>& child) {
    if (!child) {
        return;
    }
    child->Reparent(nullptr);
    const Ref<Node> node = child->GetPlacedNode();
    Node* parentNode = node ? node->GetParent() : nullptr;
    // An animation node counts as well, because the child may have been attached through
    // GetNodeForChildren while this control was gliding.
    if (parentNode && (parentNode == m_node || tilano_cast<AnimationNode>(parentNode))) {
        parentNode->Detach(node);
    }
}

// ---- What flows through the tree

void FxNodeControl::Accept(NodeVisitor& visitor) {
    if (m_node) {
        m_node->Accept(visitor);
    }
}

void FxNodeControl::OnUnload() {
    // Comes first, so the listeners of m_onEnd and the children's OnUnload still find this control
    // with its node.
    FxControl::OnUnload();
    SetNode(nullptr);
}

void FxNodeControl::SaveStateForReset() {
    FxControl::SaveStateForReset();
    // The qualified calls bypass overrides and read what the node itself has. Reset writes the
    // values back through the virtual setters.
    m_savedVisibility = FxNodeControl::GetVisibility();
    m_savedPosition = FxNodeControl::GetPosition();
    SetTouchFilter(false);
}

void FxNodeControl::Reset() {
    FxControl::Reset();
    SetVisibility(m_savedVisibility);
    SetPosition(m_savedPosition);
}

// What a preview adds below the node is not to be saved with the scene.
bool FxNodeControl::SetPreviewState(const ControlAttributes& state) {
    if (m_node && !state.empty() && IsHostInMode(HOST_MODE_PREVIEW)) {
        m_node->SetSaveChildren(false);
    }
    return true;
}

void FxNodeControl::Emit(MemoryTracer* tracer) {
    FxControl::Emit(tracer);
    tracer->EmitAllocation(sizeof(FxNodeControl) - sizeof(FxControl), MemoryType::Control);
    tracer->EmitSubstitutionObject(m_node.get());
}

}
