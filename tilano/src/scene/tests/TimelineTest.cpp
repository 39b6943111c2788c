/*
 * Checks how a timeline turns elapsed time into frames and how it updates, orders, draws and picks
 * its children. Most tests set up a tree under root, move it with Step or Frames, and look at
 * frames, world matrices or the names drawn. The first step only puts a fresh timeline on its
 * first frame; later ones advance it. Children may also hang on a sibling through Layer and
 * LayerParent, and those links take effect when the update tree is built.
 */
#include "scene/Dirty.h"

#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::Add;
using test::AddTimeline;
using test::Box;

struct TimelineTest : testing::Test, test::Stage {
    // The timeline's frame after each of that many steps.
    std::vector<RealFloat> Frames(const Timeline& timeline, RealFloat step, int count) {
        std::vector<RealFloat> frames;
        for (int index = 0; index < count; ++index) {
            Step(step);
            frames.push_back(timeline.GetFrame());
        }
        return frames;
    }
};

// Counts its updates, and runs a test's code in them.
struct Probe : TransformNode {
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override {
        TransformNode::InternalUpdate(device, dt, time, synchronous);
        ++updates;
        // The function is taken out before it is called, so it runs in one update only. The base
        // class has finished its own update by then.
        std::exchange(inNextUpdate, nullptr)();
    }

    int updates = 0;
    function<void()> inNextUpdate;
};

TEST_F(TimelineTest, aRootPlaysItsOwnRangeInEveryModeAndAtAnySpeed) {
    struct Case {
        const char* what;
        PlaybackMode::Enum mode;
        RealFloat speed, delay;
        std::vector<RealFloat> frames;
        bool stillPlaying;
    };
    // A step of 0.125 at 24 frames per second is 3 frames, and the range runs from 10 to 10 + 11 -
    // 1 = 20. Looping takes 22 to 12, ping-pong at double speed takes 22 back to 18. The delay
    // counts unscaled frames: after 9 of 10 the next step overshoots by 2, which at speed 2 gives
    // frame 14.
    for (const auto& [what, mode, speed, delay, frames, stillPlaying] : std::initializer_list<Case>{
             {"once", PlaybackMode::Once, 1, 0, {10, 13, 16, 19, 20, 20}, false},
             {"loop", PlaybackMode::Loop, 1, 0, {10, 13, 16, 19, 12, 15}, true},
             {"loop backwards", PlaybackMode::Loop, -0.5f, 0, {10, 18.5f, 17, 15.5f, 14, 12.5f}, true},
             {"ping-pong", PlaybackMode::PingPong, 2, 0, {10, 16, 18, 12, 14, 20}, true},
             {"delayed", PlaybackMode::Once, 2, 10, {10, 10, 10, 10, 14, 20}, false},
         }) {
        SCOPED_TRACE(what);
        root = MakeRef<Timeline>();
        root->TimelineInFrame = 10;
        root->TimelineDuration = 11;
        root->FramesPerSecond = 24;
        root->PlaybackMode = mode;
        root->PlaybackSpeed = speed;
        root->SetFrameDelay(delay);
        EXPECT_EQ(Frames(*root, 0.125f, 6), frames);
        EXPECT_EQ(root->IsPlaying(), stillPlaying);
    }
}

TEST_F(TimelineTest, asksForFramesOnlyWhileItMoves) {
    Add<Box>(*AddTimeline(*root));
    // Clears the flag first, so that it tells about this one step.
    const auto dirtiedByAStep = [&] {
        Dirty::ClearDirty();
        Step(1);
        return Dirty::IsDirty();
    };
    Step();
    EXPECT_TRUE(dirtiedByAStep());
    root->Stop();
    EXPECT_FALSE(dirtiedByAStep());
    root->Play();
    // The flag was clear after the step before, so Play itself must have set it.
    EXPECT_TRUE(Dirty::IsDirty());
    root->SetFrameDelay(2);
    // While the delay runs nothing moves, yet frames must still be asked for, or no step would
    // come to end it.
    EXPECT_TRUE(dirtiedByAStep());
    EXPECT_TRUE(dirtiedByAStep()) << "the delay is over, but nothing has moved";
}

TEST_F(TimelineTest, aSynchronousChildFollowsItsParentWhileItLives) {
    const auto child = AddTimeline(*root, u"", 10);
    child->InFrame = 10;
    child->Duration = 50;
    child->TimelineInFrame = 100;
    Add<Box>(*child, u"box");
    // The root is at 0, 5, 10 and 15. The child starts when the root reaches its InFrame of 10, at
    // its own first frame of 100.
    EXPECT_EQ(Frames(*child, 5, 4), (std::vector<RealFloat>{Timeline::kNotStarted, Timeline::kNotStarted, 100, 105}));
    EXPECT_EQ(Draw(), "box");
    Step(5);
    // At root frame 20 the child is no longer drawn, although its Duration of 50 reaches much
    // further.
    EXPECT_EQ(Draw(), "");
}

TEST_F(TimelineTest, aFreeChildRunsUpToItsDurationWhateverItsParentDoes) {
    root->Stop();
    const auto child = AddTimeline(*root);
    child->Synchronous = false;
    child->InFrame = 50;
    child->Duration = 8;
    // InFrame plays no part here: the child starts at once, though the root is stopped and far
    // from 50. After 6 comes 9, which wraps by the duration of 8 to 1.
    EXPECT_EQ(Frames(*child, 3, 4), (std::vector<RealFloat>{0, 3, 6, 1}));

    // Resetting the stopped root also sends the free child back to its start.
    root->Reset();
    EXPECT_EQ(Frames(*child, 3, 1), (std::vector<RealFloat>{0}));
}

TEST_F(TimelineTest, aTimeMapEasesTheFramesInsideItsRange) {
    root->SetTimeMapFunction(Interpolate::InQuad, 10, 20);
    // The map covers frames 10 to 30. Frame 20 is halfway, and 0.5 squared is 0.25, so it becomes
    // 10 + 0.25 * 20 = 15. Frames outside the range stay as they are.
    EXPECT_EQ(Frames(*root, 10, 5), (std::vector<RealFloat>{0, 10, 15, 30, 40}));
    root->SetFrame(20);
    // A negative length maps backwards from 30 to 10: frame 20 is again halfway and becomes 30 -
    // 0.25 * 20 = 25.
    root->SetTimeMapFunction(Interpolate::InQuad, 30, -20);
    EXPECT_EQ(root->GetFrame(), 25);
}

TEST_F(TimelineTest, aControllerPlaysAMarkerAndHearsOfTheTimelinesEnd) {
    struct MarkerPlayer : TimelineController {
        void UpdateTimeline(Timeline* timeline, RealFloat dt, RealFloat, RealFloat, RealFloat frame) override {
            const Marker& marker = timeline->Markers.Value().front();
            // Hands the work back to the timeline with the marker's range in place of its own.
            timeline->UpdateTimeline(PlaybackMode::PingPong, dt, marker.startFrame, marker.EndFrame(), frame);
        }
        void Disconnect() override { disconnected = true; }
        bool disconnected = false;
    };
    const auto player = MakeRef<MarkerPlayer>();
    root->Markers.Set({{u"chorus", 40, 6}});
    root->SetCustomController(player);
    root->SetFrame(40);
    // The marker ends at 40 + 6 - 1 = 45, so 46 is reflected to 44, and 38 to 42 at the other end.
    EXPECT_EQ(Frames(*root, 2, 6), (std::vector<RealFloat>{42, 44, 44, 42, 40, 42}));
    root.reset();
    EXPECT_TRUE(player->disconnected);
}

TEST_F(TimelineTest, aLayerChildMovesWithItsLayerParentEvenWhenThatIsInvisible) {
    // The child names a layer that no sibling has yet. Between the two calls the order of adding
    // does not matter; the links are worked out at the end.
    root->BeginNodeUpdate();
    const auto child = Add<Box>(*root, u"child");
    child->LayerParent = 7;
    child->Position = {1, 0, 0};
    Add<Box>(*root, u"orphan")->LayerParent = 0;
    const auto parent = Add<Box>(*root, u"parent");
    parent->Layer = 7;
    parent->Opacity = 0;
    parent->Position = {10, 0, 0};
    root->EndNodeUpdate();
    Step();
    EXPECT_EQ(child->GetImmediateParent(), parent);
    EXPECT_EQ(child->GetWorldMatrix().GetTranslation().x, 11);
    // The parent's zero opacity hides the parent alone, while its position is still passed on: 10
    // + 1 above. The orphan is not drawn because no sibling has layer 0.
    EXPECT_EQ(Draw(), "child");
}

TEST_F(TimelineTest, aLayerChildStandsInOnePlacePlayedOrSoughtWhileItsLayerParentIsOver) {
    const auto parent = Add<Box>(*root);
    parent->Layer = 7;
    parent->InFrame = 10;
    parent->Duration = 10;
    // These are the parent's own frames, so it moves from 5 to 50 while the root goes from 10 to
    // 19.
    Animate(parent->Position, {{0, {5, 0, 0}}, {9, {50, 0, 0}}});
    const auto child = Add<Box>(*root);
    child->LayerParent = 7;
    root->BuildUpdateTree();
    const auto placeAt = [&](RealFloat frame) {
        root->SetFrame(frame);
        Step();
        return child->GetWorldMatrix().GetTranslation().x;
    };
    // Sought directly, without a visit to the parent's lifetime: its last position must be worked
    // out all the same. Before its start, its first position counts.
    EXPECT_EQ(placeAt(30), 50);
    EXPECT_EQ(placeAt(5), 5);
    for (RealFloat frame = 5; frame < 25; ++frame) {
        placeAt(frame);
    }
    // The same frame after playing through the whole lifetime must give the same place as the jump
    // did.
    EXPECT_EQ(placeAt(30), 50);
}

TEST_F(TimelineTest, aChildThatIsItsOwnLayerParentIsNeverSeen) {
    const auto child = Add<Box>(*root, u"child");
    // The link leads back to the child itself, so nothing at the top of the tree reaches it.
    // Forcing the render flag must not bring it into view either.
    child->Layer = 0;
    child->LayerParent = 0;
    root->BuildUpdateTree();
    Step();
    root->AdjustRenderFlag(true, false);  // as for a snapshot
    EXPECT_EQ(Draw(), "");
    EXPECT_TRUE(Pick({50, 50}).empty());
}

TEST_F(TimelineTest, withoutItsLayerParentAChildIsNeitherSeenNorHit) {
    const auto parent = Add<Box>(*root, u"parent");
    const auto child = AddTimeline(*root, u"child");
    Add<Box>(*child, u"box");
    parent->Layer = 7;
    child->LayerParent = 7;
    root->BuildUpdateTree();
    Step();
    EXPECT_EQ(Draw(), "box parent");
    // The child stays attached to the root, but its link no longer finds a layer, which hides it
    // with all that is inside it.
    root->Detach(parent);
    Step();
    EXPECT_EQ(Draw(), "");
    EXPECT_TRUE(Pick({50, 50}).empty());
}

TEST_F(TimelineTest, whatAnUpdateNoLongerReachesCannotBeHit) {
    struct Case {
        const char* what;
        std::function<void(Timeline&)> change;
    };
    for (const auto& [what, change] : std::initializer_list<Case>{
             {"over", [](Timeline& timeline) { timeline.Duration = timeline.TimelineDuration = 1; }},
             {"disabled", [](Timeline& timeline) { timeline.Enabled = false; }},
             {"hidden", [](Timeline& timeline) { timeline.Visible = false; }}}) {
        SCOPED_TRACE(what);
        const auto outer = AddTimeline(*root);
        const auto still = AddTimeline(*outer);
        Add<Box>(*still);
        Step();
        // The inner timeline stops updating its children, so they will not notice by themselves
        // that the outer one goes out of sight.
        still->SetStill(true);
        // Makes sure there is something to hit first; otherwise the empty result below would prove
        // nothing.
        ASSERT_EQ(Pick({50, 50}).size(), 1u);
        change(*outer);
        Step(5);
        EXPECT_TRUE(Pick({50, 50}).empty());
        root->DetachAll();
    }
}

TEST_F(TimelineTest, aChainOfLayersMayBeOfAnyLength) {
    // So long a chain would exhaust the stack if each layer parent were reached by a recursive
    // call.
    constexpr int kLength = 120'000;
    root->BeginNodeUpdate();
    for (int layer = 0; layer < kLength; ++layer) {
        const auto child = Add<Box>(*root);
        child->Layer = layer;
        child->LayerParent = layer - 1;
        child->Position = {1, 0, 0};
    }
    root->EndNodeUpdate();
    Step();
    // Each link adds 1 to x, so the last of 120,000 boxes stands at 120,000.
    EXPECT_EQ(root->GetChildren().back()->GetWorldMatrix().GetTranslation().x, kLength);
    // The last box ends at kLength + 100 and the one before it at kLength + 99, so this point hits
    // the last alone.
    EXPECT_EQ(Pick({kLength + 99.5f, 50}).size(), 1u);

    // Turns the chain around: the first child gets the highest layer and depends on the second,
    // and so on. Walking the children in their stored order would now use places that are not
    // worked out yet.
    for (int layer = kLength; const Ref<Node>& child : root->GetChildren()) {  // each before its layer parent
        child->Layer = --layer;
        child->LayerParent = layer - 1;
    }
    root->BuildUpdateTree();
    Step();
    EXPECT_EQ(root->GetChildren().front()->GetWorldMatrix().GetTranslation().x, kLength);
}

TEST_F(TimelineTest, changesMadeDuringAnUpdateWaitForTheNextAndKeepTheirOrder) {
    const auto probe = Add<Probe>(*root);
    const auto old = Add<Box>(*root, u"old");
    // Each box comes with a temporary parent that is gone when the function returns; the returned
    // reference keeps the box alive.
    const auto makeBox = [](const String& name) { return Add<Box>(*MakeRef<Node>(), name); };
    // A stopped root does not set the dirty flag by playing, so the flag checked below can only
    // come from the waiting changes.
    root->Stop();
    Step();
    probe->inNextUpdate = [&] {
        // False means that the change was put off. Both boxes are placed relative to the old one,
        // so the changes must be carried out in this order, with the detaching last.
        EXPECT_FALSE(root->AttachBefore(old, makeBox(u"front")));
        EXPECT_FALSE(root->AttachAfter(old, makeBox(u"back")));
        EXPECT_FALSE(root->Detach(old));
    };
    Dirty::ClearDirty();
    Step();
    EXPECT_EQ(Draw(), "old");
    EXPECT_TRUE(Dirty::IsDirty());
    Step();
    EXPECT_EQ(Draw(), "back front");
}

TEST_F(TimelineTest, aChildMovedDuringAnUpdateIsNotLostWithItsNeighbours) {
    const auto first = Add<Box>(*root, u"first");
    const auto probe = Add<Probe>(*root);
    const auto second = Add<Box>(*root, u"second");
    const auto third = Add<Box>(*root, u"third");
    Step();
    // The detached child is moved afterwards, which must not bring it back, and the moves must not
    // lose or skip the siblings around it.
    probe->inNextUpdate = [&] {
        root->Detach(first);
        third->SendToFront();
        first->SendToBack();
    };
    Step();
    Step();
    // The third is drawn last, which is in front, and the first stays away.
    EXPECT_EQ(Draw(), "second third");
}

TEST_F(TimelineTest, childrenOutOfSightGetOneLastUpdateAndThenOnlyForcedOnes) {
    struct Case {
        const char* what;
        std::function<void(Timeline&)> change;
        int lastUpdates;
    };
    // Children that vanish with their parent need one more update to take note of it; those of a
    // still timeline keep their look and get none.
    for (const auto& [what, change, lastUpdates] : std::initializer_list<Case>{
             {"hidden", [](Timeline& timeline) { timeline.Visible = false; }, 1},
             {"faded out", [](Timeline& timeline) { timeline.Opacity = 0; }, 1},
             {"still", [](Timeline& timeline) { timeline.SetStill(true); }, 0},
         }) {
        SCOPED_TRACE(what);
        const auto outer = AddTimeline(*root);
        const auto probe = Add<Probe>(*outer);
        const auto inner = AddTimeline(*outer);
        Step();
        change(*outer);
        Frames(*root, 1, 3);
        EXPECT_EQ(probe->updates, 1 + lastUpdates);
        EXPECT_TRUE(inner->IsChildrenUpdateSkipped());
        // A timeline that is added later must learn at once that its parent's children are being
        // skipped.
        EXPECT_TRUE(AddTimeline(*outer)->IsChildrenUpdateSkipped());

        inner->ForceParentUpdate();
        Frames(*root, 1, 3);
        // The force is used up by one update, though three steps follow.
        EXPECT_EQ(probe->updates, 2 + lastUpdates);
    }
}

}
}
