// What controls do to the picture on the screen, with a real device.

#include "animation/FxControlsAnimation.h"
#include "controls/FxSceneContainer.h"
#include "graphics/Texture.h"
#include "testing/TestWindow.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/AnimationLog.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace test::colors;
using namespace tilano;

// The container Slot fills the window, with the red sprite Cover over a blue one.
class Pictures : public SceneTest {
protected:
    static constexpr SizeI kSize{64, 48};
    static constexpr RectangleI kWhole{0, 0, kSize.width, kSize.height};

    Pictures() : SceneTest(RunningHost::Graphics::Real) {
        // Gives up the view that the base fixture made before another is added for this test's own
        // window.
        view = nullptr;
        view = host.AddView(window);

        const auto slotNode = AddControl<controls::FxSceneContainer>(root, u"Slot");
        slotNode->Dimensions = kSize;
        // The first child is drawn in front, so red hides the blue sprite added after it. Only the
        // red one gets a control.
        ControlInformation::AddTo(*AddSprite(*slotNode, kWhole, kRed), typeids::kFxNodeControl, u"Cover");
        AddSprite(*slotNode, kWhole, kBlue);
        scene = Show(*root);
        slot = scene->GetDescendant<controls::FxSceneContainer>(u"Slot");
        cover = scene->GetDescendant<FxNodeControl>(u"Cover");
    }

    // 8 x 8 large, and green.
    Ref<FxScene> NewGuest() {
        const Ref<Timeline> guestRoot = AddTimeline(nullptr, u"Guest");
        guestRoot->Dimensions = SizeI{8, 8};
        AddSprite(*guestRoot, {0, 0, 8, 8}, kGreen);
        return files.Load(*guestRoot);
    }

    // Draws one frame and reads the pixel in the middle, at (32, 24).
    uint32_t NextColor() {
        StepFrames(1);
        return window.PixelAt(kSize.width / 2, kSize.height / 2);
    }

    TestWindow window{kSize.width, kSize.height};
    Ref<FxScene> scene;
    Ref<controls::FxSceneContainer> slot;
    Ref<FxNodeControl> cover;
};

TEST_F(Pictures, aFrozenTimelineShowsChangesOnlyWhenItIsPulsedOrThawed) {
    slot->Freeze(1);
    EXPECT_EQ(NextColor(), kRed);
    EXPECT_TRUE(slot->WaitForFreeze(0));
    EXPECT_TRUE(slot->GetTouchFilter());

    cover->SendToBack();
    // A timeline that is frozen already keeps its picture, so this repeated request changes
    // nothing and the reordering stays hidden.
    slot->Freeze(1);
    EXPECT_EQ(NextColor(), kRed);
    EXPECT_TRUE(slot->WaitForFreeze(0)) << "the picture was there already";
    // The pulse makes the old picture count as outdated. Waiting without any time fails until the
    // next frame has drawn a new one.
    slot->PulseFreeze();
    EXPECT_FALSE(slot->WaitForFreeze(0));
    EXPECT_EQ(NextColor(), kBlue);

    cover->SendToFront();
    // Without keeping resources, the buffer that held the frozen picture is released as well, and
    // touches reach the children again.
    slot->Thaw(/*keepResources=*/false);
    EXPECT_EQ(NextColor(), kRed);
    EXPECT_FALSE(slot->GetTouchFilter());
    EXPECT_FALSE(slot->GetTimeline()->GetStaticFramebuffer());
}

TEST_F(Pictures, resetBringsBackTheSavedFreezing) {
    const auto saveThenChangeThenReset = [&](const function<void()>& change) {
        CallAndWait(Rule::HostLock, [&] { scene->SaveStateForReset(); });
        change();
        // One frame lets the freeze or thaw take effect, so that the reset has something to undo.
        StepFrames(1);
        CallAndWait(Rule::HostLock, [&] { scene->Reset(); });
        return scene->IsFrozen();
    };

    EXPECT_FALSE(saveThenChangeThenReset([&] { scene->Freeze(1); }));
    scene->Freeze(1);
    StepFrames(1);
    EXPECT_TRUE(saveThenChangeThenReset([&] { scene->Thaw(true); }));
}

TEST_F(Pictures, aSceneThatWasPlayedFrozenSnapshottedAndDestroyedLeavesNothingBehind) {
    slot->PlayMarker(u"Loop", PlaybackMode::Loop, 1, true, 0, Interpolate::NoEasing);
    slot->Freeze(1);
    StepFrames(2);
    bool taken = false;
    const Ref<Texture> snapshot = slot->GetSnapshot({}, 0.5f)->Get(taken, 20'000);  // the host is paused
    ASSERT_TRUE(snapshot);
    // Half of 64 x 48.
    EXPECT_EQ(snapshot->GetDimensions(), (SizeI{32, 24}));
    // Parents stand before their children. A parent in the tree also holds its child, so each
    // DetachAll below frees the next node for its own check.
    List<Ref<Node>> nodes{scene->GetNode(), slot->GetNode(), cover->GetNode()};

    // A pulse and a snapshot are left pending on purpose, to see that destroying the scene drops
    // them along with their references.
    slot->PulseFreeze();
    slot->GetSnapshot({}, 1);
    scene->DestroyScene();
    scene = nullptr;
    slot = nullptr;
    cover = nullptr;

    // The shift leaves out the lowest byte and keeps the colour, which is zero where nothing was
    // drawn.
    EXPECT_EQ(NextColor() >> 8, 0u);
    EXPECT_TRUE(snapshot->IsUniquelyReferenced());
    for (const Ref<Node>& node : nodes) {
        const AutoHostLock lock;
        EXPECT_TRUE(node->IsUniquelyReferenced()) << node->Name.Value().ToStdString();
        node->DetachAll();
    }
    CallAndWait(Rule::HostLock, [&] { nodes.clear(); });  // their GL objects go at once on the render thread
}

TEST_F(Pictures, aSceneInsideASceneIsDrawnInTheMiddleOfItsContainer) {
    const Ref<FxScene> guest = NewGuest();

    slot->SetScene(guest);
    guest->SendToFront();

    EXPECT_EQ(NextColor(), kGreen);
    // The guest is 8 x 8 in a slot of 64 x 48, so its corner lies at ((64 - 8) / 2, (48 - 8) / 2),
    // which is (28, 20). The pixel diagonally before it still belongs to the background.
    EXPECT_EQ(window.PixelAt(28, 20), kGreen);
    EXPECT_EQ(window.PixelAt(27, 19), kBlue) << "Cover was what the container hosted before";
}

TEST_F(Pictures, aSceneThatIsFrozenOnItsWayGlidesOnIntoItsContainer) {
    view->RemoveChild(scene);
    const Ref<Timeline> wall = AddTimeline(nullptr, u"Wall");
    AddControl<controls::FxSceneContainer>(wall, u"Left")->Dimensions = SizeI{8, 8};
    AddControl<controls::FxSceneContainer>(wall, u"Right")->Dimensions = SizeI{56, 40};
    const Ref<FxScene> shown = Show(*wall);
    const Ref<FxScene> guest = NewGuest();
    shown->GetDescendant<controls::FxSceneContainer>(u"Left")->SetScene(guest);
    StepFrames(1);

    // The guest starts with its corner at (0, 0) and ends in the middle of Right, at ((56 - 8) /
    // 2, (40 - 8) / 2), which is (24, 16). Over four frames that is 6 across and 4 down in each.
    const auto glide =
        shown->GetDescendant<controls::FxSceneContainer>(u"Right")->CreateControlAnimation(4 / kFramesPerSecond, guest);
    AnimationLog log(*glide);
    glide->Play();
    StepFrames(2);
    // Two frames have brought the corner to (12, 8). Freezing keeps the guest's picture but must
    // not hold up its movement.
    guest->Freeze(1);
    // The corner in the third, fourth and fifth frame. It arrives at 24 in the fourth and stays
    // there. The pixel to its left must be empty, which shows that the guest has not lagged
    // behind.
    for (const int x : {18, 24, 24}) {
        StepFrames(1);
        EXPECT_EQ(window.PixelAt(x, x * 2 / 3), kGreen);
        EXPECT_EQ(window.PixelAt(x - 1, x * 2 / 3) >> 8, 0u);
    }
    EXPECT_EQ(log.Take(), "start stop:Stop");
}

}
}
