/*
 * Checks the container control that holds one guest scene at a time and keeps it in its middle.
 * Most tests show a scene with two containers, load guests from guestRoot, and set, move or remove
 * them. They then check that the tree of controls and the tree of nodes agree on where the guest
 * is. Layout, resets, default scenes and preview scenes are covered too, as are moves that would
 * put a scene inside itself.
 */
#include "controls/FxSceneContainer.h"

#include "host/FxHost.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx::controls {
namespace {

using namespace test;
using namespace tilano;

// A scene with the containers Left, 1280 by 720, and Right, 400 by 300. Guests are 200 by 100.
class SceneContainer : public SceneTest {
protected:
    // Sizes and attributes are given before root is shown. A test calls this itself, so that it
    // can first choose the attributes of Left.
    void ShowWith(const ControlAttributes& leftAttributes = {}) {
        AddControl<FxSceneContainer>(root, u"Left", leftAttributes)->Dimensions = SizeI{1280, 720};
        AddControl<FxSceneContainer>(root, u"Right")->Dimensions = SizeI{400, 300};
        scene = Show(*root);
        left = scene->GetDescendant<FxSceneContainer>(u"Left");
        right = scene->GetDescendant<FxSceneContainer>(u"Right");
    }

    Ref<FxScene> NewGuest() { return files.Load(*guestRoot); }

    // A guest has a parent as a control and another as a node; both must have changed, or the two
    // trees have come apart.
    static bool Hosts(const FxNodeControl& parent, const FxScene& guest) {
        return guest.GetParent().get() == &parent && guest.GetNode()->GetParent() == parent.GetNode();
    }

    // Also asks that the position is back at zero, so nothing of the container's centring may stay
    // behind.
    static bool IsLoose(const FxScene& guest) {
        return !guest.GetParent() && !guest.GetNode()->GetParent() && guest.GetPosition() == Vector3();
    }

    // A guest's corner, not its centre: (1280 - 200) / 2 = 540 and (720 - 100) / 2 = 310, and for
    // Right (400 - 200) / 2 = 100 and (300 - 100) / 2 = 100.
    static constexpr Vector3 kMiddleOfLeft{540, 310, 0};
    static constexpr Vector3 kMiddleOfRight{100, 100, 0};

    // A guest is loaded from this timeline as it stands at the time, so a change to it reaches
    // later guests and not those already made.
    const Ref<Timeline> guestRoot = AddTimeline(nullptr, u"Guest");
    Ref<FxScene> scene;
    Ref<FxSceneContainer> left;
    Ref<FxSceneContainer> right;
};

TEST_F(SceneContainer, showsOneSceneAtATimeInItsMiddle) {
    ShowWith();
    const Ref<FxScene> first = NewGuest();
    guestRoot->Scale = Vector3{0.5f, 0.5f, 1};
    const Ref<FxScene> second = NewGuest();

    left->SetScene(first);
    // Setting null does not empty the container; the first guest stays. The second is half as
    // large, 100 by 50, so its corner is at (1280 - 100) / 2 = 590 and (720 - 50) / 2 = 335.
    left->SetScene(nullptr);
    EXPECT_TRUE(Hosts(*left, *first));
    EXPECT_EQ(first->GetPosition(), kMiddleOfLeft);

    left->SetScene(second);
    EXPECT_TRUE(IsLoose(*first));
    EXPECT_EQ(second->GetPosition(), (Vector3{590, 335, 0}));

    second->DestroyScene();
    EXPECT_FALSE(left->GetScene());
    EXPECT_TRUE(IsLoose(*second));
}

TEST_F(SceneContainer, itsMiddleIsThatOfTheAreaWhichLayoutGives) {
    ShowWith();
    const auto grow = [&](const Ref<FxSceneContainer>& container, const Vector3& growth) {
        CallAndWait(Rule::HostLock, [&] { container->GetNode()->SetLayoutSizeOffset(growth); });
        StepFrames(1);
    };
    for (const auto& [what, alignment] : std::initializer_list<std::pair<const char*, Alignment::Enum>>{
             {"stays", Alignment::Start}, {"moves", Alignment::Center}, {"grows", Alignment::Stretch}}) {
        SCOPED_TRACE(what);
        guestRoot->LayoutAlignment = {alignment, alignment};
        const Ref<FxScene> guest = NewGuest();
        // Adds half of the actual size, so that the same numbers hold for a guest that stretches.
        // With 400 by 100 more, Left is 1680 by 820 and its middle (840, 410). An offset replaces
        // the last one, so 200 makes it 1480 wide: 740.
        const auto middle = [&] { return guest->GetWorldPosition() + guest->GetNode()->GetActualSize() / 2; };

        grow(left, {400, 100, 0});
        left->SetScene(guest);
        StepFrames(1);
        EXPECT_EQ(middle(), (Vector3{840, 410, 0.5f}));
        grow(left, {200, 0, 0});
        EXPECT_EQ(middle(), (Vector3{740, 360, 0.5f}));

        left->MoveScene(right);
        StepFrames(1);
        EXPECT_EQ(middle(), (Vector3{200, 150, 0.5f}));

        // Right is given another size while it holds the guest and loses it again after the guest
        // has left. That second change must not reach a guest that is now in Left.
        grow(right, {100, 0, 0});
        right->MoveScene(left);
        grow(right, {});
        EXPECT_EQ(middle(), (Vector3{740, 360, 0.5f}));
    }
}

// Stretched in y, the guest of height 100 follows Left's growth to 150. Right has not grown, so
// there it is 100 again, and removal must take the 50 away too.
TEST_F(SceneContainer, aGuestTakesNoLayoutAlongFromItsLastContainer) {
    ShowWith();
    guestRoot->LayoutAlignment = {.x = Alignment::Center, .y = Alignment::Stretch};
    const Ref<FxScene> guest = NewGuest();
    const auto height = [&] { return guest->GetNode()->GetActualSize().y; };

    left->SetScene(guest);
    CallAndWait(Rule::HostLock, [&] { left->GetNode()->SetLayoutSizeOffset({40, 50, 0}); });
    EXPECT_EQ(height(), 150);
    right->SetScene(guest);
    StepFrames(1);
    EXPECT_EQ(height(), 100);
    EXPECT_EQ(guest->GetWorldPosition(), kMiddleOfRight);

    left->SetScene(guest);
    EXPECT_EQ(height(), 150);
    left->RemoveScene();
    EXPECT_EQ(height(), 100);
}

TEST_F(SceneContainer, aGuestKeepsTheLayoutThatTheApplicationGaveIt) {
    ShowWith();
    guestRoot->LayoutAlignment = {.x = Alignment::Center, .y = Alignment::Stretch};
    const Ref<FxScene> guest = NewGuest();
    const Vector3 moved{7, 0, 0};
    const Vector3 grown{0, 60, 0};
    guest->GetNode()->SetLayoutPositionOffset(moved);
    guest->GetNode()->SetLayoutSizeOffset(grown);

    left->SetScene(guest);
    left->MoveScene(right);
    StepFrames(1);
    // The application's own offsets survive the move. The 60 extra rows are spread evenly about
    // the middle, so the corner goes up by 30: (100 + 7, 100 - 30) is (107, 70).
    EXPECT_EQ(guest->GetWorldPosition(), kMiddleOfRight + moved - grown / 2);
    right->RemoveScene();
    EXPECT_EQ(guest->GetNode()->GetLayoutSizeOffset(), grown);
}

TEST_F(SceneContainer, anUnloadedGuestLeavesNoNodeBehind) {
    ShowWith();
    const Ref<FxScene> guest = NewGuest();
    left->SetScene(guest);

    guest->Unload();
    guest->DestroyScene();

    EXPECT_TRUE(left->GetNode()->GetChildren().empty());
}

TEST_F(SceneContainer, aGuestThatIsLoadedAnewShowsWhereItWas) {
    ShowWith();
    const Ref<FxScene> guest = NewGuest();
    left->SetScene(guest);
    // Asked for while the guest is still loaded, since the same file is loaded again after Unload.
    const String file = guest->GetLoadedFile();

    guest->Unload();
    EXPECT_TRUE(guest->Load(file, /*visible=*/true));

    EXPECT_TRUE(Hosts(*left, *guest));
    EXPECT_EQ(guest->GetPosition(), kMiddleOfLeft);
}

TEST_F(SceneContainer, guestsThatAreHeldOutliveTheSceneAroundThem) {
    ShowWith();
    AddControl<FxNodeControl>(guestRoot, u"Leaf");
    const Ref<FxScene> guests[] = {NewGuest(), NewGuest()};
    left->SetScene(guests[0]);
    // One guest now hangs directly on the scene and the other in a container, so both kinds of
    // parent are unloaded.
    left->MoveScene(scene);
    left->SetScene(guests[1]);
    const Ref<Node> area = left->GetNode();

    scene->Unload();
    host.Settle();

    EXPECT_TRUE(area->OnLayoutSizeOffset().empty()) << "whoever holds the node may outlive the container";
    for (const Ref<FxScene>& guest : guests) {
        EXPECT_TRUE(!guest->GetParent() && guest->GetNode() && !guest->GetNode()->GetParent());
        EXPECT_TRUE(guest->GetDescendant<FxNodeControl>(u"Leaf")->GetNode());
    }
}

TEST_F(SceneContainer, aGuestThatIsMovedIntoItselfStaysWhereItIs) {
    ShowWith();
    AddControl<FxSceneContainer>(guestRoot, u"Inner");
    const Ref<FxScene> guest = NewGuest();
    left->SetScene(guest);

    // Either target is the guest or lies within it, and the move would close a ring in the tree.
    // It must do nothing.
    left->MoveScene(guest);
    left->MoveScene(guest->GetDescendant(u"Inner"));

    EXPECT_TRUE(Hosts(*left, *guest));
}

TEST_F(SceneContainer, aGuestPlaysAndGoesOnPlayingWhenItMoves) {
    ShowWith();
    const Ref<FxScene> guest = NewGuest();
    left->SetScene(guest);
    guest->PlayMarker(u"Intro", PlaybackMode::Once, 1, false, 0, Interpolate::NoEasing);
    StepFrames(2);

    right->SetScene(guest);
    StepFrames(2);

    EXPECT_FALSE(left->GetScene());
    // Two frames in each container make four: the move neither restarts nor stops the playback.
    EXPECT_EQ(guest->GetFrame(), 4);
    EXPECT_EQ(guest->GetWorldPosition(), kMiddleOfRight);
    EXPECT_TRUE(guest->IsActive());
}

TEST_F(SceneContainer, movesItsSceneToAnyTimelineControl) {
    ShowWith();
    const Ref<FxScene> guest = NewGuest();
    left->SetScene(guest);

    // Right is empty here, so this move has nothing to carry and must not disturb the guest in
    // Left. The view, at the end, is no timeline control: the guest leaves Right but gets no new
    // parent.
    right->MoveScene(left);
    EXPECT_TRUE(Hosts(*left, *guest));
    left->MoveScene(scene);
    EXPECT_TRUE(Hosts(*scene, *guest));

    right->SetScene(guest);
    right->MoveScene(view);
    EXPECT_TRUE(IsLoose(*guest));
}

TEST_F(SceneContainer, refusesTheSceneThatItIsIn) {
    ShowWith();
    const Ref<FxScene> guest = NewGuest();
    left->SetScene(guest);
    const CapturedTraces quiet;

    left->SetScene(scene);

    EXPECT_TRUE(Hosts(*left, *guest));
    EXPECT_EQ(scene->GetParent(), view);
}

TEST_F(SceneContainer, batchesSkipWhatHasNoPartner) {
    ShowWith();
    const Ref<FxScene> first = NewGuest();
    const Ref<FxScene> second = NewGuest();

    // Entries are paired by index. The null container uses up the first scene, Left gets the
    // second, and Right finds none. In the move below, Right has no target and keeps what Left has
    // just passed to it.
    FxSceneContainer::BatchSetScenes({nullptr, left, right}, {first, second});
    EXPECT_TRUE(IsLoose(*first));
    EXPECT_TRUE(Hosts(*left, *second));

    FxSceneContainer::BatchMoveScenes({left, right}, {right});
    EXPECT_TRUE(Hosts(*right, *second));

    FxSceneContainer::BatchRemoveScenes({nullptr, left, right});
    EXPECT_TRUE(IsLoose(*second));
}

TEST_F(SceneContainer, resetLeavesItWithItsDefaultSceneInItsMiddle) {
    const String path = files.Save(*guestRoot);
    ShowWith({{FxSceneContainer::kDefaultScene, path}});
    const auto reset = [&] { CallAndWait(Rule::HostLock, [&] { scene->Reset(); }); };
    const Ref<FxScene> initial = left->GetScene();
    ASSERT_TRUE(initial);
    right->SetScene(NewGuest());

    // The default scene is still in place, so the reset keeps the very same object. Right has no
    // default and ends up empty. After a foreign guest, the default is loaded again from its path.
    reset();
    EXPECT_EQ(left->GetScene(), initial);
    EXPECT_FALSE(right->GetScene());

    left->SetScene(NewGuest());
    reset();
    EXPECT_EQ(left->GetScene()->GetLoadedFile(), path);
    EXPECT_EQ(left->GetScene()->GetPosition(), kMiddleOfLeft);
}

TEST_F(SceneContainer, aFileThatIsItsOwnDefaultSceneDoesNotLoadForEver) {
    const CapturedTraces traces;
    // The three spellings lead to one file, so the expected count holds only if they are
    // recognised as the same.
    for (const char* const name : {"self.tln", "./self.tln", ".\\self.tln"}) {
        AddControl<FxSceneContainer>(root, u"Mirror", {{FxSceneContainer::kDefaultScene, files.PathOf(name)}});
    }

    EXPECT_TRUE(FxScene::Create(files.Save(*root, "self.tln"), true));
    EXPECT_EQ(traces.Count("would contain itself"), 9u) << "three in each of the three scenes that are shown";
}

TEST_F(SceneContainer, showsAPreviewSceneOnlyInPreviewMode) {
    ShowWith();
    const CapturedTraces quiet;
    const auto preview = [&](const String& path) {
        return CallAndWait(Rule::HostLock,
                           [&] { return left->SetPreviewState({{FxSceneContainer::kPreviewScene, path}}); });
    };
    // Outside preview mode the call succeeds without showing anything. Within it, a missing file
    // makes it fail.
    EXPECT_TRUE(preview(files.Save(*guestRoot)));
    EXPECT_FALSE(left->GetScene());

    host->AddHostMode(HOST_MODE_PREVIEW);
    EXPECT_FALSE(preview(files.PathOf("missing.tln")));
    EXPECT_TRUE(preview(files.Save(*guestRoot)));
    EXPECT_TRUE(left->GetScene());
}

}
}
