/*
 * Lets a live-preview plug-in find controls by their scene nodes and clear old content out of a
 * timeline. Lookups go through the host's views or the control itself, while changes to a scene
 * run under the host lock through CallAndWait. The children of a node are copied before a loop
 * that detaches some of them.
 */
#include "host/IDebugHost.h"

#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "scene/timeline/Timeline.h"
#include "view/FxScene.h"
#include "view/FxView.h"

namespace morvik::debug {

using namespace fx;
using namespace tilano;

namespace {

// A copy, since the caller detaches some of them.
List<Ref<Node>> ChildrenOfType(const Node& parent, uint32_t type) {
    List<Ref<Node>> children = parent.GetChildren();
    children.RemoveIf([type](const Ref<Node>& child) { return !child->IsType(type); });
    return children;
}

// Takes the meshes out of the timelines directly below. False when there were none.
bool DetachMeshes(FxScene& scene, const Node& timeline) {
    bool found = false;
    for (const auto& holder : ChildrenOfType(timeline, Timeline::s_ClassNameHash)) {
        for (const auto& mesh : ChildrenOfType(*holder, NameHash("MeshInstance"))) {
            // The scene is told while the mesh still hangs in its timeline; only then is it
            // detached.
            scene.OnControlCleared(mesh);
            holder->Detach(mesh);
            found = true;
        }
    }
    return found;
}

}

// Asks the views in turn, and the first that knows the node wins.
Ref<FxNodeControl> IDebugHost::GetControlForNode(const Ref<Node>& node) {
    for (const auto& view : FxHost::Instance().GetViews()) {
        if (const Ref<FxNodeControl> control = view->FindControlByNode(node)) {
            return control;
        }
    }
    return nullptr;
}

void IDebugHost::ClearControlOnScene(const Ref<FxScene>& scene, const Ref<Node>& node) {
    if (scene) {
        // Capturing by reference is fine, since CallAndWait returns only after the work has run or
        // been cancelled.
        CallAndWait(Rule::HostLock, [&] { scene->OnControlCleared(node); });
    }
}

Ref<Timeline> IDebugHost::GetTimelineForControl(const Ref<FxTimelineControl>& control) {
    AutoHostLock lock;
    return control ? control->GetTimeline() : nullptr;
}

void IDebugHost::CleanupTimelineForUpdate(const Ref<FxScene>& scene, const Ref<Timeline>& timeline) {
    if (!scene || !timeline) {
        return;
    }
    CallAndWait(Rule::HostLock, [&] {
        const List<Ref<Node>> children = timeline->GetChildren();
        for (const auto& child : children) {
            if (!child->IsType(Timeline::s_ClassNameHash)) {
                scene->OnControlCleared(child);
            } else if (DetachMeshes(*scene, *child)) {
                // Meshes count only two timelines down. If child B holds timeline C with a mesh,
                // the mesh leaves C and then B leaves the timeline. A B with a mesh directly below
                // it, but no such C, stays.
                timeline->Detach(child);
            }
        }
    });
}

}
