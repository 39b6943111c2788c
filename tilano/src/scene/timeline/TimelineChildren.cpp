/*
 * Changes a timeline's children and passes updates down to them. A change is applied at once, or
 * queued while the children are being walked and applied by a later UpdateChildren. The update
 * entries are then rebuilt as a flat list in which a child follows its layer parent and the
 * camera's group comes first. UpdateTree walks that list and uses the depths to push and pop the
 * layer parents' matrices. Timelines that are hidden, still or frozen skip their children, save
 * for forced updates and animation nodes.
 */
#include "scene/timeline/Timeline.h"

#include "scene/Dirty.h"
#include "scene/timeline/AnimationNode.h"
#include "scene/timeline/TimelineDeformer.h"

#include "graphics/GraphicsDevice.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <unordered_map>
#include <utility>
#include <vector>

// Changing a timeline's children, and updating them.
namespace morvik::tilano {

namespace {

// The index that FindLayer gives for each Layer. Asking it for every child takes the square of their number.
std::unordered_map<int, uint32_t> IndexLayers(const List<Ref<Node>>& children) {
    std::unordered_map<int, uint32_t> indices;
    for (uint32_t index = 0; index < children.size(); ++index) {
        const int layer = children[index]->Layer.Value();
        // A child whose Layer is its own index wins over earlier ones; otherwise the first with
        // that Layer does. Layers 2, 7, 2 give index 2 for layer 2 and index 1 for layer 7.
        if (std::cmp_equal(layer, index)) {
            indices[layer] = index;
        } else {
            indices.emplace(layer, index);
        }
    }
    return indices;
}

}

bool Timeline::Attach(Node* node) {
    return ChangeChildren({AttachDetachType::Attach, node});
}

bool Timeline::AttachBefore(Node* existing, Node* node) {
    return ChangeChildren({AttachDetachType::AttachBefore, node, existing});
}

bool Timeline::AttachAfter(Node* existing, Node* node) {
    return ChangeChildren({AttachDetachType::AttachAfter, node, existing});
}

bool Timeline::Detach(Node* node) {
    return ChangeChildren({AttachDetachType::Detach, node});
}

bool Timeline::DetachAll() {
    return ChangeChildren({AttachDetachType::DetachAll});
}

bool Timeline::ChangeChildren(const AttachDetachInfo& change) {
    if (IsWalkingChildren()) {
        Defer(change);
        // False means "not yet" here: the change waits in the queue, and its later result is not
        // reported.
        return false;
    }
    const bool changed = ApplyChange(change);
    // New children of a timeline that rests must be marked as resting too.
    if (changed && m_childrenUpdateSkipped && change.Attaches()) {
        IterateChildrenUpdateSkipped(true);
    }
    if (!m_inNodeUpdate) {
        BuildUpdateTree();
    }
    return changed;
}

void Timeline::Defer(const AttachDetachInfo& change) {
    if (change.type == AttachDetachType::AttachAfter) {
        Debug::Trace(TraceLevel::Warning, "Trying to attach during Update/Render pass. Deferring attach\n");
    } else if (change.Attaches()) {
        Debug::Trace(TraceLevel::Warning, "Trying to attach during Update/Render pass.  Deferring attach\n");
    } else {
        Debug::Trace(TraceLevel::Warning, "Trying to detach during Update/Render pass.  Deferring detach\n");
    }
    m_pendingAttachDetach.push_back(change);
    // Asks for another frame, in which the queue can be applied.
    Dirty::SetDirty();
}

bool Timeline::ApplyChange(const AttachDetachInfo& change) {
    // The base class is called directly, since this class's own versions would go through
    // deferring and rebuilding again.
    switch (change.type) {
        case AttachDetachType::Attach:
            return TransformNode::Attach(change.node);
        case AttachDetachType::AttachAfter:
            return TransformNode::AttachAfter(change.existing, change.node);
        case AttachDetachType::AttachBefore:
            return TransformNode::AttachBefore(change.existing, change.node);
        case AttachDetachType::Detach:
            return TransformNode::Detach(change.node);
        case AttachDetachType::DetachAll:
            return TransformNode::DetachAll();
        case AttachDetachType::SendToFront:
            // A queued request may find its child detached in the meantime.
            return GetChildren().Contains(change.node) && TransformNode::SendChildToFront(change.node);
        case AttachDetachType::SendToBack:
            return GetChildren().Contains(change.node) && TransformNode::SendChildToBack(change.node);
    }
    return false;
}

void Timeline::ApplyPendingChanges() {
    if (!m_rebuildPending && m_pendingAttachDetach.empty()) {
        return;
    }
    BeginNodeUpdate();
    // The queue is emptied before the loop, so a change that is deferred again lands in a new one
    // and does not disturb the iteration.
    for (const AttachDetachInfo& change : std::exchange(m_pendingAttachDetach, {})) {
        ChangeChildren(change);
    }
    EndNodeUpdate();
}

bool Timeline::SendChildToFront(const Ref<Node>& child) {
    if (DepthSort.Value()) {
        Debug::Trace(TraceLevel::Error,
                     "Timeline::SendToFront(): Depth sorting is enabled; node maybe re-ordered due to depth\n");
    }
    if (IsWalkingChildren()) {
        Defer({AttachDetachType::SendToFront, child});
        // Unlike a deferred attach, a deferred move reports success, although it comes to nothing
        // if the child is gone by then.
        return true;
    }
    BeginNodeUpdate();
    const bool sent = TransformNode::SendChildToFront(child);
    EndNodeUpdate();
    return sent;
}

bool Timeline::SendChildToBack(const Ref<Node>& child) {
    if (DepthSort.Value()) {
        Debug::Trace(TraceLevel::Error,
                     "Timeline::SendChildToBack(): Depth sorting is enabled; node maybe re-ordered due to depth\n");
    }
    if (IsWalkingChildren()) {
        Defer({AttachDetachType::SendToBack, child});
        return true;
    }
    BeginNodeUpdate();
    const bool sent = TransformNode::SendChildToBack(child);
    EndNodeUpdate();
    return sent;
}

Ref<Node> Timeline::CloneRecursive() const {
    const Ref<Timeline> clone = static_pointer_cast<Timeline>(Clone());
    clone->BeginNodeUpdate();
    for (const Ref<Node>& child : GetChildren()) {
        clone->Attach(child->CloneRecursive());
    }
    clone->EndNodeUpdate();
    if (Deformable.Value()) {
        clone->DeformableLoad();
    }
    return clone;
}

// ---- The order of updates

void Timeline::EndNodeUpdate() {
    // A flag and not a count, so pairs must not be nested: the inner end would let changes rebuild
    // again within the outer pair.
    m_inNodeUpdate = false;
    BuildUpdateTree();
}

void Timeline::BuildUpdateTree() {
    // A rebuild replaces the entries that UpdateTree may be iterating, so it is put off.
    // ApplyPendingChanges makes up for it, even with an empty queue.
    m_rebuildPending = IsWalkingChildren();
    if (m_rebuildPending) {
        return;
    }
    // These may be the last holders of detached children, whose destructors must find this timeline in order.
    const List<UpdateEntry> oldEntries = std::move(m_updateEntries);
    m_lights.resize(0);
    m_camera = nullptr;

    for (const Ref<Node>& child : GetChildren()) {
        // This also clears the mark of former layer parents; OrderByLayers sets it again for those
        // that still are.
        child->SetIsLayerParent(m_deformer && m_deformer->Watches(*child));
        if (!m_camera) {
            m_camera = tilano_cast<Camera>(child);
        }
        if (const Ref<Light> light = tilano_cast<Light>(child)) {
            m_lights.push_back(light);
        }
    }
    // An animation node has taken over the children, a camera among them, so its camera counts
    // here.
    if (const AnimationNode* glide = AnimationNode::FindBelow(*this)) {
        m_camera = glide->m_camera;
    }
    OrderByLayers();
    Dirty::SetDirty();
}

// Without recursion: all the children may be one chain. One whose layer parent is missing, or moves with the child
// itself, is never reached, and so never updated.
void Timeline::OrderByLayers() {
    struct Step {
        uint32_t index;
        uint32_t depth;
    };
    const List<Ref<Node>>& children = GetChildren();
    std::vector<std::vector<uint32_t>> layerChildren(children.size());
    std::unordered_map<int, uint32_t> layers;  // filled for the first child that has a layer parent
    std::vector<Step> steps;                   // from the last to the next
    std::vector<bool> reached(children.size());
    // Going backwards leaves the first child on top of the stack and gathers layer children in
    // reverse, so both come off in list order. For A, B, C, D with C and D below A, the result is
    // A, C, D, B.
    for (uint32_t index = children.size(); index-- > 0;) {
        const int layer = children[index]->LayerParent.Value();
        if (layer == kUnset) {
            steps.push_back({index, 0});
            continue;
        }
        if (layers.empty()) {
            layers = IndexLayers(children);
        }
        if (const auto parent = layers.find(layer); parent != layers.end()) {
            children[parent->second]->SetIsLayerParent(true);
            layerChildren[parent->second].push_back(index);
        }
    }
    m_updateEntries.reserve(children.size());
    while (!steps.empty()) {
        const auto [index, depth] = steps.back();
        steps.pop_back();
        reached[index] = true;
        m_updateEntries.push_back({children[index], depth});
        for (const uint32_t child : layerChildren[index]) {
            steps.push_back({child, depth + 1});
        }
    }
    for (uint32_t index = 0; index < children.size(); ++index) {
        children[index]->SetIsStranded(!reached[index]);
    }
    MoveCameraToStart();
}

// With those that it moves with, so that the others find it where this frame has it.
void Timeline::MoveCameraToStart() {
    const auto start = m_updateEntries.begin();
    const auto end = m_updateEntries.end();
    auto first = std::ranges::find(start, end, m_camera, &UpdateEntry::node);
    // With no camera, or one held by an animation node, there is nothing to move.
    if (first == end) {
        return;
    }
    // The group reaches from the camera's topmost layer parent to the next entry of depth 0. With
    // depths 0, 1, 0, 1, 0 and the camera fourth, the third and fourth entries go first and the
    // others keep their order.
    const auto next = std::find_if(first + 1, end, [](const UpdateEntry& entry) { return entry.depth == 0; });
    while (first->depth > 0) {
        --first;
    }
    std::rotate(start, first, next);
}

// ---- Updating

void Timeline::UpdateChildren(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) {
    const bool wasSkipped = std::exchange(m_childrenUpdateSkipped, false);
    // Children that rest are drawn and touched as they were left, which must not be hidden or flat.
    const auto wereLost = [this] {
        Matrix4 inverse;
        return !m_wasVisible || m_lastOpacity == 0 || !m_childrenMatrix.GetInverse(inverse, /*threshold=*/0);
    };
    const bool shown = Visible.Value() && GetOpacity() != 0;
    // This reads the visibility and opacity of the last update, so it must come before they are
    // overwritten.
    const bool forced = IsNeedForceUpdate() || (shown && (m_still || m_freezeFrameTaken) && wereLost());
    m_forceUpdate = false;
    m_wasVisible = Visible.Value();
    m_lastOpacity = GetOpacity();

    if (forced || (shown && !m_still)) {
        ApplyPendingChanges();
    }
    // A timeline that has just been hidden is forced once, and its children are skipped from the
    // next update on.
    m_childrenUpdateSkipped = !forced && (!shown || m_still || m_freezeFrameTaken);
    if (m_childrenUpdateSkipped && !wasSkipped) {
        IterateChildrenUpdateSkipped(true);
    }
    AnimationNode* glide = AnimationNode::FindBelow(*this);
    if (glide) {
        glide->SetStill(m_childrenUpdateSkipped);  // it goes on, and carries its children as they are
    }
    if (m_childrenUpdateSkipped && !(glide && shown)) {
        return;
    }

    if (m_deformer) {
        m_deformer->OnUpdate();
    }
    // Kept so that a later update can tell whether resting children were left flat.
    m_childrenMatrix = GetWorldMatrix();
    device.PushTransformMatrix(m_childrenMatrix);
    device.PushOpacity(GetOpacity());
    PushLights(device);
    PushEffects(device);
    PushView(device);
    UpdateTree(device, dt, frame, synchronous);
    PopView(device);
    device.PopTransformMatrix();
    device.PopOpacity();
    PopLights(device);
    PopEffects(device);
}

void Timeline::UpdateTree(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) {
    // The old value is put back at the end, so a nested walk does not clear the mark of the outer
    // one.
    const bool nested = std::exchange(m_updatingChildren, true);
    uint32_t pushed = 0;  // the layer parents whose transforms are in force
    const Node* previous = nullptr;
    const auto popDownTo = [&](uint32_t depth) {
        for (; pushed > depth; --pushed) {
            device.PopTransformMatrix();
        }
    };
    for (const auto& [child, depth] : m_updateEntries) {
        popDownTo(depth);
        // Depth grows by at most one from entry to entry, so one push is enough. The previous
        // entry is then the layer parent, already updated in this pass.
        if (pushed < depth) {
            device.PushTransformMatrix(previous->GetWorldMatrix());
            ++pushed;
        }
        child->Update(device, dt, frame, synchronous);
        previous = child;
    }
    popDownTo(0);
    m_updatingChildren = nested;
}

// Children that have just gone out of sight get one more update, to learn of it.
bool Timeline::IsNeedForceUpdate() const {
    const bool justHidden = m_wasVisible && !Visible.Value();
    const bool justFadedOut = m_lastOpacity > 0 && GetOpacity() == 0;
    // UpdateChildren clears m_forceUpdate, so that holds for one pass, while pending snapshots go
    // on forcing until their count is zero.
    return justHidden || justFadedOut || m_pendingSnapshots > 0 || m_forceUpdate;
}

void Timeline::IterateChildrenUpdateSkipped(bool skipped) {
    for (Node* child : GetChildren()) {
        // Other kinds of node end the descent, so timelines below them are not marked.
        if (auto* timeline = tilano_cast<Timeline>(child)) {
            timeline->m_childrenUpdateSkipped = skipped;
            timeline->IterateChildrenUpdateSkipped(skipped);
        }
    }
}

void Timeline::ForceParentUpdate() {
    // A resting ancestor would stop the update on its way down, so the whole chain is forced, past
    // nodes that are not timelines.
    for (Node* parent = GetParent(); parent; parent = parent->GetParent()) {
        if (auto* timeline = tilano_cast<Timeline>(parent)) {
            timeline->ForceUpdate();
        }
    }
}

void Timeline::ForceChildrenUpdate() {
    for (Node* child : GetChildren()) {
        // Unlike the way up, the way down ends at a node that is not a timeline.
        if (auto* timeline = tilano_cast<Timeline>(child)) {
            timeline->ForceUpdate();
            timeline->ForceChildrenUpdate();
        }
    }
}

}
