#pragma once

#include "testing/TemporaryFolder.h"
#include "testing/engine/SceneFiles.h"
#include "testing/fx/RunningHost.h"
#include "view/ControlInformation.h"
#include "view/FxScene.h"
#include "view/FxView.h"

#include <gtest/gtest.h>

// Scene files with controls in them. A host must be running.
namespace morvik::test {

// The rate of the timelines made here. A frame is then an exact number of seconds.
inline constexpr float kFramesPerSecond = 32;

// 100 frames long and 200 by 100 large, with the markers "Intro" (frames 0 to 9), "Loop" (10 to 19) and "End" (20).
Ref<tilano::Timeline> AddTimeline(tilano::Node* parent, const String& name);

// A node that asks for a Control of the same name: such a timeline for a timeline control, else a plain node.
template <class Control>
auto AddControl(tilano::Node* parent, const String& name, const fx::ControlAttributes& attributes = {}) {
    const auto node = [&] {
        if constexpr (std::derived_from<Control, fx::FxTimelineControl>) {
            return AddTimeline(parent, name);
        } else {
            return AddNode<tilano::TransformNode>(parent, name);
        }
    }();
    fx::ControlInformation::AddTo(*node, Control::GetTypeIdStatic(), name, attributes);
    return node;
}

// The names of the objects with a space between them; "-" stands for null.
std::string NamesOf(const List<Ref<fx::FxObject>>& objects);

// A temporary folder for scene files.
class SceneFolder {
public:
    // Where a file of that name lies, or will lie.
    String PathOf(const std::string& fileName) const;
    // Returns the file's path. Without a name the file gets a new one.
    String Save(tilano::Timeline& root, const std::string& fileName = {});
    // Saves it and loads the file, visible and without a parent.
    Ref<fx::FxScene> Load(tilano::Timeline& root);

private:
    TemporaryFolder m_folder;
    int m_unnamedFiles = 0;
};

// A stepped host with one view, and the root of a scene to build on:
//
//     AddControl<FxNodeControl>(root, u"Title");
//     const auto title = Show(*root)->GetDescendant<FxNodeControl>(u"Title");
class SceneTest : public ::testing::Test {
protected:
    explicit SceneTest(RunningHost::Graphics graphics = RunningHost::Graphics::Null) : host(graphics) {}

    // Loads it through a file and puts it into the view, where it is updated once.
    Ref<fx::FxScene> Show(tilano::Timeline& timeline);
    static void StepFrames(int frames) { RunningHost::Step(1 / kFramesPerSecond, frames); }

    RunningHost host;
    SceneFolder files;
    Ref<fx::FxView> view = RunningHost::AddView();
    Ref<tilano::Timeline> root = AddTimeline(nullptr, u"Root");
};

}
