/*
 * Puts text labels into a scene and brings them to the window with their layouts done.
 * LabelTest::Show saves the root, loads it as a new scene in place of the last one, and runs
 * ShowLayouts on both sides of that, after which pixels can be read.
 */
#include "testing/fx/Labels.h"

#include "text/TextLayoutWorker.h"

namespace morvik::test {

using namespace fx;
using namespace tilano;
using controls::FxTextLabel;

String Blocks(int count) {
    return std::u16string(count, u'\u2588');
}

Ref<Text> AddLabel(Node& parent, const String& name, const String& text, const ControlAttributes& attributes) {
    const AutoHostLock lock;  // the render thread hands the node its layouts
    const Ref<Text> node = AddText(parent, 20, {40, 30});
    node->Name = name;
    node->Size = SizeF{100, 30};
    node->String = text;
    ControlInformation::AddTo(*node, FxTextLabel::GetTypeIdStatic(), name, attributes);
    return node;
}

void ShowLayouts() {
    constexpr uint32_t kPatienceMs = 60'000;

    // The order matters: posted changes must run before the wait can cover their layouts, and the
    // step afterwards takes the results in and draws them.
    RunningHost::Settle();
    ASSERT_TRUE(TextLayoutWorker::Instance().WaitForLayouts(kPatienceMs));
    RunningHost::Step(0);
}

LabelTest::LabelTest() {
    root->Dimensions = SizeI{200, 60};
    root->PlaybackState = PlaybackState::Stopped;
    const AutoHostLock lock;
    view->SetClearColor(Color::Black);
}

Ref<FxTextLabel> LabelTest::Show() {
    ShowLayouts();
    if (scene) {
        view->RemoveChild(scene);
    }
    scene = files.Load(*root);
    view->AddChild(scene);
    ShowLayouts();
    return scene->GetDescendant<FxTextLabel>(u"Label");
}

Ref<FxTextLabel> LabelTest::Show(const String& text, const ControlAttributes& attributes) {
    // Empties only the root that the test builds on. The scene in the view came from a file and
    // stays until Show replaces it.
    CallAndWait(Rule::HostLock, [this] { root->DetachAll(); });
    AddLabel(*root, u"Label", text, attributes);
    return Show();
}

int LabelTest::BrightnessAt(int x) const {
    // Row 22 crosses the blocks of a label whose baseline is at 30, as they reach from 12 to 34.
    // The shift drops the lower three bytes and leaves the red.
    return static_cast<int>(window.PixelAt(x, 22) >> 24);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_testing_SteppedHost_showLayouts(JNIEnv*, jclass) {
    ShowLayouts();
}

}
