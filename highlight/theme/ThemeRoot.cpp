/*
 * Loads a theme's scene together with a clone, and takes the segments and transitions out of both.
 * The pieces of the root scene are kept in lists, and their counterparts from the clone become
 * their backups. The clone is made while the root scene is still whole, and the pairing goes by
 * position, so both scenes have to list their pieces in the same order. Loading and destroying run
 * under the host lock.
 */
#include "highlight/theme/ThemeRoot.h"

#include "core/diagnostics/Trace.h"
#include "highlight/controls/ZarvoSegment.h"
#include "highlight/controls/ZarvoTransition.h"
#include "host/HostCalls.h"
#include "text/Text.h"

#include <algorithm>

namespace morvik::zarvo {

namespace {

// Each text shows its layer's name until it is given a real one.
void EnsureStringsInTextLayersRecursive(const Ref<tilano::Node>& node) {
    if (!node) {
        Debug::Trace(TraceLevel::Error, "Null node reference\n");
        return;
    }
    if (const Ref<tilano::Text> text = tilano::tilano_cast<tilano::Text>(node)) {
        Debug::Trace(TraceLevel::Debug, "Filling in Text \"%s\"\n", node->Name.Value());
        text->String = node->Name.Value();
        // Nodes below a text are not visited.
        return;
    }
    for (const Ref<tilano::Node>& child : node->GetChildren()) {
        EnsureStringsInTextLayersRecursive(child);
    }
}

void EnsureStringsInTextLayers(const fx::FxNodeControl& control) {
    EnsureStringsInTextLayersRecursive(control.GetNode());
}

// Takes them out of the scene, with their nodes.
template <class Control>
List<Ref<Control>> GetZarvoControlsFromScene(fx::FxScene& scene) {
    // The list holds references of its own, which keep the controls alive once their parents let
    // go of them.
    const List<Ref<Control>> controls = scene.GetChildrenByType_HostLocked<Control>(fx::FxObject::kWholeSubtree);
    if (controls.empty()) {
        Debug::Trace(TraceLevel::Error, "GetZarvoControlsFromScene(); No %s's found!\n", Control::GetTypeNameStatic());
    }
    for (const Ref<Control>& control : controls) {
        const Ref<fx::FxObject> parent = control->GetParent_HostLocked();
        const Ref<tilano::Node> node = control->GetNode();
        if (!parent || !node) {
            Debug::Trace(TraceLevel::Error, "GetZarvoControlsFromScene(); Invalid %s '%s'!\n",
                         Control::GetTypeNameStatic(), control->GetName());
            // An empty list means failure as well as "none found". For the root scene, either
            // makes load_HostLocked() give up.
            return {};
        }
        // Controls and nodes form two separate trees, so a piece has to leave both. A node without
        // a parent has nothing to be detached from.
        parent->RemoveChild_HostLocked(control.get());
        if (tilano::Node* parentNode = node->GetParent()) {
            parentNode->Detach(node.get());
        }
    }
    return controls;
}

template <class Control>
void PairWithBackups(const List<Ref<Control>>& controls, fx::FxScene& clonedScene) {
    const List<Ref<Control>> twins = GetZarvoControlsFromScene<Control>(clonedScene);
    // The shorter list sets the limit: with three controls and two twins, the third control gets
    // no backup.
    for (size_t index = 0; index < std::min(controls.size(), twins.size()); ++index) {
        controls[index]->SetBackupControl(twins[index]);
    }
}

template <class Control>
Ref<Control> FindByName(const List<Ref<Control>>& controls, const String& name) {
    const auto found = std::ranges::find_if(controls, [&](const auto& control) { return control->GetName() == name; });
    return found == controls.end() ? nullptr : *found;
}

}

std::shared_ptr<ThemeRoot> ThemeRoot::Load(const Ref<fx::SceneLoader>& loader, const ThemeRootData& data) {
    // The constructor is private, which rules out std::make_shared.
    const std::shared_ptr<ThemeRoot> root(new ThemeRoot(data));
    // The call waits for the lambda, so capturing locals by reference is fine. If loading fails,
    // the last reference goes here and the destructor clears up a half-loaded scene.
    return fx::CallAndWait(fx::Rule::HostLock, [&] { return root->load_HostLocked(loader); }) ? root : nullptr;
}

ThemeRoot::ThemeRoot(ThemeRootData data) : m_data(std::move(data)) {}

ThemeRoot::~ThemeRoot() {
    destroy();
}

bool ThemeRoot::load_HostLocked(const Ref<fx::SceneLoader>& loader) {
    m_rootScene = loader ? fx::FxScene::Create(loader, /*visible=*/false) : nullptr;
    if (!m_rootScene) {
        Debug::Trace(TraceLevel::Error, "ThemeRoot::Load(); Failed to create root scene.\n");
        return false;
    }
    EnsureStringsInTextLayers(*m_rootScene);

    m_clonedScene = fx::FxScene::Clone(m_rootScene->GetLoadedFile(), m_rootScene->GetTimeline(), /*visible=*/false);
    if (!m_clonedScene) {
        Debug::Trace(TraceLevel::Error, "ThemeRoot::Load(); Failed to clone scene.\n");
        return false;
    }
    // The backups come from this scene, so its texts need their strings too.
    EnsureStringsInTextLayers(*m_clonedScene);

    // Pieces are taken out of the root scene before their twins are sought. An early return leaves
    // the members half filled, which does no harm because Load() then drops the object.
    m_segments = GetZarvoControlsFromScene<ZarvoSegment>(*m_rootScene);
    if (m_segments.empty()) {
        Debug::Trace(TraceLevel::Error, "ThemeRoot::Load(): No segments found!\n");
        return false;
    }
    m_transitions = GetZarvoControlsFromScene<ZarvoTransition>(*m_rootScene);
    if (m_transitions.empty()) {
        Debug::Trace(TraceLevel::Error, "ThemeRoot::Load(): No transitions found!\n");
        return false;
    }
    PairWithBackups(m_segments, *m_clonedScene);
    PairWithBackups(m_transitions, *m_clonedScene);
    return true;
}

Ref<ZarvoSegment> ThemeRoot::findSegmentByName(const String& name) const {
    return FindByName(m_segments, name);
}

Ref<ZarvoTransition> ThemeRoot::findTransitionByName(const String& name) const {
    return FindByName(m_transitions, name);
}

// May run more than once, since the destructor calls it again: the lists are then empty and the
// scene is null.
void ThemeRoot::destroy() {
    const fx::AutoHostLock lock;
    m_segments.clear();
    m_transitions.clear();
    // The member is emptied before the scene is destroyed, so a second call finds nothing to
    // destroy.
    if (const Ref<fx::FxScene> scene = std::exchange(m_rootScene, nullptr)) {
        scene->DestroyScene();
    }
}

}
