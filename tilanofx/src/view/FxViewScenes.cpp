// The scenes of a view: how they come and go, and how the live preview changes them.

#include "content/Loading.h"
#include "core/diagnostics/Trace.h"
#include "host/HostCalls.h"
#include "view/FxScene.h"
#include "view/FxView.h"

namespace morvik::fx {

// A scene that fails to load is only traced, and the caller gets null. InitializePerfText runs in
// both cases.
Ref<FxScene> FxView::CreateScene(const Ref<SceneLoader>& loader, bool visible) {
    const Ref<FxScene> scene = FxScene::Create(loader, visible);
    if (scene) {
        AddChild(scene);
    } else {
        Debug::Trace(TraceLevel::Error, "Scene load failed\n");
    }
    InitializePerfText();
    return scene;
}

Ref<FxScene> FxView::CreateScene(const String& path, bool visible) {
    return CreateScene(SceneLoader::CreateInstance(path), visible);
}

// Refuses a scene that has a parent already, even if that is this view, so a second call for the
// same scene gives false. The check and the adding share one turn under the host lock; in two
// turns another thread could give the scene a parent in between.
bool FxView::AddScene(FxScene& scene) {
    return CallAndWait(Rule::HostLock, [&] {
        if (const Ref<FxObject> parent = scene.GetParent_HostLocked()) {
            Debug::Trace(TraceLevel::Debug, "FxView::addScen([%s](%p)) parent[%s](%p)\n", scene.GetName(), &scene,
                         parent->GetName(), parent);
            return false;
        }
        Debug::Trace(TraceLevel::Debug, "FxView::addScen([%s](%p))\n", scene.GetName(), &scene);
        return AddChild_HostLocked(&scene);
    });
}

void FxView::RemoveScene(FxScene& scene) {
    // The lambda holds the scene by reference, which is sound only because this call waits until
    // the removal is done.
    CallAndWait(Rule::HostLock, [&] {
        Debug::Trace(TraceLevel::Debug, "FxView::removeScene([%s](%p)\n", scene.GetName(), &scene);
        RemoveChild_HostLocked(&scene);
    });
}

bool FxView::LoadLibraries(const String& path) {
    return CallAndWait(Rule::HostLock, [&] { return tilano::LoadLibraries(path, {}, /*prepare=*/true); });
}

// Without a loader this gives false at once and does not wait for the host lock.
bool FxView::UpdateTimeline(const Ref<SceneLoader>& loader) {
    return loader && CallAndWait(Rule::HostLock, [&] { return UpdateTimeline_HostLocked(*loader); });
}

bool FxView::UpdateTimeline(const Ref<tilano::Timeline>& timeline, const String& path) {
    if (!timeline) {
        Debug::Trace(TraceLevel::Error, "Input timeline is NULL \n");
        return false;
    }
    return UpdateTimeline(SceneLoader::CreateInstance(path, timeline, /*resetTimeline=*/true));
}

// The loader may outlive the scene, so they are connected only for the length of the reload.
bool FxView::UpdateTimeline_HostLocked(SceneLoader& loader) {
    // The scene has to be known before the reload, since Reload raises its events while it runs. A
    // loader made from a path alone has no root yet; no scene is found then, and the reload goes
    // ahead with no scene connected.
    const Ref<FxScene> scene = FindSceneAround_HostLocked(loader.GetRootTimeline());
    if (scene) {
        loader.m_controlUpdated.connect(scene.get(), &FxScene::OnControlUpdated);
        loader.m_controlCleared.connect(scene.get(), &FxScene::OnControlCleared);
    }
    const bool reloaded = loader.Reload();
    // The result is kept until the scene is disconnected, so that a failed reload does not leave
    // it connected.
    if (scene) {
        loader.m_controlUpdated.disconnect(scene.get(), &FxScene::OnControlUpdated);
        loader.m_controlCleared.disconnect(scene.get(), &FxScene::OnControlCleared);
    }

    if (!reloaded) {
        Debug::Trace(TraceLevel::Error, "Timeline reload failure\n");
        return false;
    }
    if (!loader.GetRootTimeline()) {
        Debug::Trace(TraceLevel::Error, "Timeline loaded but no root\n");
        return false;
    }
    return true;
}

// The first scene whose own timeline is among the parents of the given one. The chain is filled
// only because GetParents asks for a list; the answer alone counts. A null timeline finds nothing.
Ref<FxScene> FxView::FindSceneAround_HostLocked(const Ref<tilano::Timeline>& timeline) const {
    for (const auto& scene : GetScenes_HostLocked()) {
        List<Ref<tilano::Node>> chain;
        if (timeline && scene->GetTimeline() && timeline->GetParents(scene->GetTimeline(), chain)) {
            return scene;
        }
    }
    return nullptr;
}

// False for a null control, and otherwise what SetPreviewState answers.
bool FxView::UpdateContent(const Ref<FxNodeControl>& control, const ControlAttributes& state) {
    return control && CallAndWait(Rule::HostLock, [&] { return control->SetPreviewState(state); });
}

Ref<FxNodeControl> FxView::FindControlByNode(const tilano::Node* node) const {
    return CallAndWait(Rule::HostLock, [&]() -> Ref<FxNodeControl> {
        for (const auto& control : GetChildrenByType_HostLocked<FxNodeControl>(kWholeSubtree)) {
            // A null argument must not match a control that has no node. If several controls share
            // a node, the first in the subtree's order is given.
            if (node && control->GetNode() == node) {
                return control;
            }
        }
        return nullptr;
    });
}

}
