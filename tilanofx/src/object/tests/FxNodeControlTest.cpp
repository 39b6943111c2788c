/*
 * Checks that a node control passes position, visibility and order on to the node it wraps, and
 * that its visibility callbacks are answered in every case tried here. The fixture shows a fresh
 * scene for each test, and the tests move time forward with StepFrames. Code that looks at the
 * nodes themselves runs through CallAndWait under the host lock.
 */
#include "object/FxNodeControl.h"

#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

// scene: Panel at (100, 0), which has Front at (1, 2) and Back.
class NodeControl : public SceneTest {
protected:
    NodeControl() {
        const auto panelNode = AddControl<FxTimelineControl>(root, u"Panel");
        panelNode->Position = Vector3{100, 0, 0};
        AddControl<FxNodeControl>(panelNode, u"Front")->Position = Vector3{1, 2, 0};
        AddControl<FxNodeControl>(panelNode, u"Back");
        scene = Show(*root);
        panel = scene->GetDescendant<FxNodeControl>(u"Panel");
        front = scene->GetDescendant<FxNodeControl>(u"Front");
    }

    // Lists the node's children in their order, each name followed by a space. The front one comes
    // first: SendToBack puts a name at the end.
    static std::string NodesUnder(const FxNodeControl& control) {
        return CallAndWait(Rule::HostLock, [&] {
            std::string names;
            for (const Ref<Node>& node : control.GetNode()->GetChildren()) {
                names += node->Name.Value().ToStdString() + " ";
            }
            return names;
        });
    }

    Ref<FxScene> scene;
    Ref<FxNodeControl> panel;
    Ref<FxNodeControl> front;
};

TEST_F(NodeControl, movesAndReordersItsNode) {
    front->SetPosition({5, 6, 0});
    front->SendToBack();
    StepFrames(1);

    // The panel stands at x = 100 and the control at 5 within it, which makes 105.
    EXPECT_EQ(front->GetWorldPosition(), (Vector3{105, 6, 0}));
    EXPECT_EQ(NodesUnder(*panel), "Back Front ");
    front->SendToFront();
    EXPECT_EQ(NodesUnder(*panel), "Front Back ");
}

TEST_F(NodeControl, resetBringsBackVisibilityAndPositionButNotTheHighlight) {
    front->SetPosition({5, 6, 0});
    front->SetVisibility(false);
    front->SetHighlight(Color::White);
    host.Settle();
    ASSERT_FALSE(front->GetVisibility());

    // Only the position and the visibility return to what the scene was loaded with. The highlight
    // is not part of the saved state and stays white.
    CallAndWait(Rule::HostLock, [&] { scene->Reset(); });

    EXPECT_TRUE(front->GetVisibility());
    EXPECT_EQ(front->GetPosition(), (Vector3{1, 2, 0}));
    EXPECT_EQ(front->GetHighlight(), Color::White);
}

TEST_F(NodeControl, tellsWhenANewVisibilityIsSetAndWhenItIsOnScreen) {
    std::string log;
    const auto note = [&](std::string what) { return [&, what](bool yes) { log += what + (yes ? "+ " : "- "); }; };

    front->SetVisibilityFuture(true, note("set"), note("shown"));
    // Asks again while the first request still waits for its frame. This one is told false at
    // once, and the first keeps its claim and hears true after the frames below.
    front->SetVisibilityFuture(true, {}, note("again"));
    host.Settle();
    EXPECT_EQ(log, "set+ again- ");

    StepFrames(3);
    EXPECT_EQ(log, "set+ again- shown+ ");
}

TEST_F(NodeControl, mayEndWithTheNewsOfItsVisibility) {
    bool isShown = true;
    CallAndWait(Rule::RenderThread, [&] {
        Ref<FxNodeControl> control = FxNodeControl::CreateInstance(nullptr);
        // The first callback drops the last reference while SetVisibilityFuture is still running,
        // so the call must keep the object alive itself. The flag starts as true, so the test also
        // fails if the second callback is never called.
        FxNodeControl& held = *control;
        held.SetVisibilityFuture(true, [&](bool) { control = nullptr; }, [&](bool shown) { isShown = shown; });
    });
    EXPECT_FALSE(isShown);
}

TEST_F(NodeControl, nobodyWaitsForAFrameOfAPausedView) {
    std::string log;
    const auto note = [&](bool shown) { log += shown ? "+" : "-"; };

    front->SetVisibilityFuture(true, {}, note);
    host.Settle();
    view->PauseRendering();
    host.Settle();
    EXPECT_EQ(log, "-");

    // The first request was waiting when the view paused, this one comes during the pause. Both
    // are answered false, since no frame would ever answer them.
    front->SetVisibilityFuture(false, {}, note);
    host.Settle();
    EXPECT_EQ(log, "--");
}

TEST_F(NodeControl, aChildTakesItsNodeAlong) {
    scene->AddChildNode(front);
    EXPECT_EQ(front->GetParent(), scene);
    EXPECT_EQ(NodesUnder(*scene), "Panel Front ");
    EXPECT_EQ(NodesUnder(*panel), "Back ");

    // The scene is an ancestor of the panel, so this would close a circle. It is refused and the
    // nodes stay as they are.
    panel->AddChildNode(scene);
    EXPECT_EQ(NodesUnder(*panel), "Back ");

    scene->RemoveChildNode(front);
    EXPECT_FALSE(front->GetParent());
    EXPECT_EQ(NodesUnder(*scene), "Panel ");
}

TEST_F(NodeControl, withoutANodeDoesNothingAndAnswersZeros) {
    const Ref<FxNodeControl> bare = FxNodeControl::CreateInstance(scene);
    bare->SetVisibility(true);
    bare->SetPosition({1, 1, 1});
    bare->SendToFront();
    bare->AddChildNode(front);

    EXPECT_FALSE(bare->GetVisibility());
    EXPECT_EQ(bare->GetPosition(), Vector3());
    EXPECT_EQ(bare->GetSize(), SizeF());
    // The objects are linked even though there is no node to attach to. Front's own node therefore
    // stays where it was, under Panel.
    EXPECT_EQ(front->GetParent(), bare);
    EXPECT_EQ(NodesUnder(*panel), "Front Back ");
}

}
}
