/*
 * Lets an animation add a scene to a container or take it out through the container's own child
 * methods, so that an arriving scene is centred like one set directly.
 */
#include "controls/FxSceneAnimationEndPoint.h"

#include "core/diagnostics/Trace.h"

namespace morvik::fx {

void FxSceneAnimationEndPoint::AttachChild(const Ref<FxNodeControl>& child) {
    if (!m_container || !fx_cast<FxScene>(child)) {
        Debug::Trace(TraceLevel::Error, "Attach child is fail due to invalid parent or child information\n");
        return;
    }
    // One that glides loses its place, but its node is seen until its glide ends or takes it elsewhere.
    if (const Ref<FxScene> hosted = m_container->GetScene(); hosted && hosted->IsGliding_HostLocked()) {
        hosted->Reparent(nullptr);
    }
    m_container->AddChildNode_HostLocked(child);
}

bool FxSceneAnimationEndPoint::DetachChild(const Ref<FxNodeControl>& child) {
    if (!m_container || !fx_cast<FxScene>(child)) {
        Debug::Trace(TraceLevel::Error, "Detach child is fail due to invalid parent or child information\n");
        return false;
    }
    const Ref<FxObject> parent = child->GetParent_HostLocked();
    const bool isSeen = child->GetNode() && child->GetNode()->GetParent();
    // No parent, but a node that still hangs in the tree, is how AttachChild may leave a gliding
    // scene, so that counts as being here; another control as the parent does not.
    if (!isSeen || (parent && parent != m_container)) {
        return false;
    }
    m_container->RemoveChildNode_HostLocked(child);
    return true;
}

}
