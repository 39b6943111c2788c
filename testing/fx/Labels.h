#pragma once

#include "controls/FxTextLabel.h"
#include "testing/TestWindow.h"
#include "testing/engine/Texts.h"
#include "testing/fx/ControlScenes.h"

// Scenes with text labels in them. A host must be running.
namespace morvik::test {

// A text of that many solid blocks. In a label each is kBlockWidth wide, from 18 above the baseline to 4 below.
String Blocks(int count);
inline constexpr int kBlockWidth = 15;

// A white text of 20 pixels that asks for a label of the same name. It starts at (40, 30), in a box 100 wide.
Ref<tilano::Text> AddLabel(tilano::Node& parent, const String& name, const String& text,
                           const fx::ControlAttributes& attributes = {});

// Lets the host take in all changes of texts, and draw them. No time passes.
void ShowLayouts();

// A stepped host that draws into a black window of 200 by 60 pixels.
class LabelTest : public ::testing::Test {
protected:
    LabelTest();

    // Loads the root through a file into the view, and lets its texts be laid out. Returns the label "Label".
    Ref<fx::controls::FxTextLabel> Show();
    Ref<fx::controls::FxTextLabel> Show(const String& text, const fx::ControlAttributes& attributes = {});

    // The red of a pixel in the middle of a label's line.
    int BrightnessAt(int x) const;

    RunningHost host{RunningHost::Graphics::Real};
    TestWindow window{200, 60};
    SceneFolder files;
    Ref<fx::FxView> view = RunningHost::AddView(window);
    Ref<tilano::Timeline> root = AddTimeline(nullptr, u"Root");
    Ref<fx::FxScene> scene;
};

}
