#include "scene/timeline/Timeline.h"

#include "scene/Dirty.h"
#include "scene/timeline/TimelineDeformer.h"

#include "graphics/GraphicsDevice.h"

#include "core/diagnostics/Trace.h"

#include <utility>

// Changing a timeline's children, and updating them.
namespace morvik::tilano {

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
        return false;
    }
    const bool changed = ApplyChange(change);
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
    Dirty::SetDirty();
}

bool Timeline::ApplyChange(const AttachDetachInfo& change) {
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
    }
    return false;
}

void Timeline::ApplyPendingChanges() {
    if (!m_rebuildPending && m_pendingAttachDetach.empty()) {
        return;
    }
    BeginNodeUpdate();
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
    m_inNodeUpdate = false;
    BuildUpdateTree();
}

void Timeline::BuildUpdateTree() {
    m_rebuildPending = IsWalkingChildren();
    if (m_rebuildPending) {
        return;
    }
    // These may be the last holders of detached children, whose destructors must find this timeline in order.
    const List<UpdateEntry> oldEntries = std::move(m_updateEntries);
    m_updateRoots.resize(0);
    m_lights.resize(0);
    m_camera = nullptr;

    m_updateEntries.reserve(GetChildren().size());
    for (const Ref<Node>& child : GetChildren()) {
        child->SetIsLayerParent(m_deformer && m_deformer->Watches(*child));
        m_updateEntries.push_back({child});
        if (!m_camera) {
            m_camera = tilano_cast<Camera>(child);
        }
        if (const Ref<Light> light = tilano_cast<Light>(child)) {
            m_lights.push_back(light);
        }
    }
    LinkLayers();
    Dirty::SetDirty();
}

// A child whose layer parent is missing is in no list, and so is never updated.
void Timeline::LinkLayers() {
    for (uint32_t index = 0; index < m_updateEntries.size(); ++index) {
        const int layer = m_updateEntries[index].node->LayerParent.Value();
        if (layer == kUnset) {
            m_updateRoots.push_back(index);
        } else if (const int parent = FindLayer(layer); parent >= 0) {
            m_updateEntries[parent].node->SetIsLayerParent(true);
            m_updateEntries[parent].layerChildren.push_back(index);
        }
    }
}

// ---- Updating

void Timeline::UpdateChildren(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) {
    const bool wasSkipped = std::exchange(m_childrenUpdateSkipped, false);
    const bool forced = IsNeedForceUpdate();
    m_forceUpdate = false;
    m_wasVisible = Visible.Value();
    m_lastOpacity = GetOpacity();

    const bool running = forced || (Visible.Value() && GetOpacity() != 0 && !m_still);
    if (running) {
        ApplyPendingChanges();
    }
    if (!running || (m_freezeFrameTaken && !forced)) {
        m_childrenUpdateSkipped = true;
        if (!wasSkipped) {
            IterateChildrenUpdateSkipped(true);
        }
        return;
    }

    device.PushTransformMatrix(GetWorldMatrix());
    device.PushOpacity(GetOpacity());
    PushLights(device);
    PushEffects(device);
    UpdateTree(m_updateRoots, device, dt, frame, synchronous);
    device.PopTransformMatrix();
    device.PopOpacity();
    PopLights(device);
    PopEffects(device);
}

void Timeline::UpdateTree(const List<uint32_t>& entries, GraphicsDevice& device, RealFloat dt, RealFloat frame,
                          bool synchronous) {
    const bool nested = std::exchange(m_updatingChildren, true);
    for (const uint32_t index : entries) {
        const auto& [child, layerChildren] = m_updateEntries[index];
        child->Update(device, dt, frame, synchronous);
        if (!layerChildren.empty()) {
            device.PushTransformMatrix(child->GetWorldMatrix());
            UpdateTree(layerChildren, device, dt, frame, synchronous);
            device.PopTransformMatrix();
        }
    }
    m_updatingChildren = nested;
}

// Children that have just gone out of sight get one more update, to learn of it.
bool Timeline::IsNeedForceUpdate() const {
    const bool justHidden = m_wasVisible && !Visible.Value();
    const bool justFadedOut = m_lastOpacity > 0 && GetOpacity() == 0;
    return justHidden || justFadedOut || m_pendingSnapshots > 0 || m_forceUpdate;
}

void Timeline::IterateChildrenUpdateSkipped(bool skipped) {
    for (Node* child : GetChildren()) {
        if (auto* timeline = tilano_cast<Timeline>(child)) {
            timeline->m_childrenUpdateSkipped = skipped;
            timeline->IterateChildrenUpdateSkipped(skipped);
        }
    }
}

void Timeline::ForceParentUpdate() {
    for (Node* parent = GetParent(); parent; parent = parent->GetParent()) {
        if (auto* timeline = tilano_cast<Timeline>(parent)) {
            timeline->ForceUpdate();
        }
    }
}

void Timeline::ForceChildrenUpdate() {
    for (Node* child : GetChildren()) {
        if (auto* timeline = tilano_cast<Timeline>(child)) {
            timeline->ForceUpdate();
            timeline->ForceChildrenUpdate();
        }
    }
}

}
