/*
 * Builds timelines with fixed markers and sends them through real files, so that a test sees a
 * scene as the loader makes it. SceneFolder writes and loads the file; SceneTest::Show then adds
 * the scene to the view and steps the host once.
 */
#include "testing/fx/ControlScenes.h"

namespace morvik::test {

using namespace fx;
using namespace tilano;

Ref<Timeline> AddTimeline(Node* parent, const String& name) {
    const Ref<Timeline> timeline = AddNode<Timeline>(parent, name);
    timeline->FramesPerSecond = kFramesPerSecond;
    timeline->TimelineInFrame = 0;
    timeline->TimelineDuration = 100;
    timeline->Dimensions = SizeI{200, 100};
    timeline->Markers.Set({{u"Intro", 0, 10}, {u"Loop", 10, 10}, {u"End", 20, 0}});
    return timeline;
}

std::string NamesOf(const List<Ref<FxObject>>& objects) {
    std::string names;
    for (const Ref<FxObject>& object : objects) {
        names += names.empty() ? "" : " ";
        names += object ? object->GetName().ToStdString() : "-";
    }
    return names;
}

String SceneFolder::PathOf(const std::string& fileName) const {
    return (m_folder / fileName).string();
}

String SceneFolder::Save(Timeline& root, const std::string& fileName) {
    // Only unnamed files move the counter: they become scene1.tln, scene2.tln and so on, and do
    // not overwrite one another. Saving twice under a given name writes to the same path.
    const std::string name = fileName.empty() ? "scene" + std::to_string(++m_unnamedFiles) + ".tln" : fileName;
    return m_folder.Write(name, SceneBytes(root)).string();
}

Ref<FxScene> SceneFolder::Load(Timeline& root) {
    return FxScene::Create(Save(root), /*visible=*/true);
}

Ref<FxScene> SceneTest::Show(Timeline& timeline) {
    const Ref<FxScene> scene = files.Load(timeline);
    view->AddChild(scene);
    // Zero seconds: the scene gets its first update without any time passing.
    RunningHost::Step(0);
    return scene;
}

}
