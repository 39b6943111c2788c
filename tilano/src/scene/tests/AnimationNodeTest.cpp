/*
 * Checks a node that slips between a timeline and its children and moves them from where the
 * timeline stood to where it stands now. Adopt hands the children over and samples the start; the
 * play state's percentage then decides how far along they are. Each check changes the timeline,
 * steps the stage and looks at the children's matrices, frames, layout or drawing order.
 */
#include "scene/timeline/AnimationNode.h"

#include "core/statistics/Statistics.h"
#include "scene/Dirty.h"
#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace morvik::tilano {
namespace {

using namespace test;

// A quaternion holds half the angle, so degrees are divided by 360 instead of 180: 90 degrees give
// sine and cosine of pi / 4.
Quaternion TurnedBy(RealFloat degrees) {
    const RealFloat half = degrees * std::numbers::pi_v<RealFloat> / 360;
    return {0, 0, std::sin(half), std::cos(half)};
}

// The timeline "clip" with the boxes "front" and "back".
class AnimationNodeTest : public ::testing::Test, protected Stage {
protected:
    // The start is sampled here, so what a test sets on the clip before this call is the old place
    // and what it sets afterwards is the new one.
    void Adopt() {
        node->AdoptParentsChildren(*clip);
        node->SampleStartPosition();
    }

    const Ref<Timeline> clip = AddTimeline(*root, u"clip");
    const Ref<Box> front = Add<Box>(*clip, u"front");
    const Ref<Box> back = Add<Box>(*clip, u"back");
    const Ref<AnimationPlayState> playState = MakeRef<AnimationPlayState>();
    const Ref<AnimationNode> node = MakeRef<AnimationNode>(playState);
};

TEST_F(AnimationNodeTest, carriesTheChildrenFromTheOldPlaceToTheNew) {
    clip->Position = Vector3{10, 0, 0};
    clip->Opacity = 0.8f;
    Step();
    Adopt();
    clip->Position = Vector3{110, 40, 0};
    clip->Scale = Vector3{3, 5, 1};
    clip->Rotation = TurnedBy(90);
    clip->Opacity = 0.4f;

    struct Case {
        RealFloat percentage;
        Vector2 origin, unitX;
        RealFloat opacity;
    };
    // Halfway the scale in x is (1 + 3) / 2 = 2 and the turn is 45 degrees, so the unit x vector
    // becomes 2 * (cos 45, sin 45), which is the root of two in both parts.
    const RealFloat diagonal = std::numbers::sqrt2_v<RealFloat>;
    for (const auto& [percentage, origin, unitX, opacity] : {
             Case{0, {10, 0}, {1, 0}, 0.8f},
             Case{0.5f, {60, 20}, {diagonal, diagonal}, 0.6f},
             Case{1, {110, 40}, {0, 3}, 0.4f},
         }) {
        SCOPED_TRACE(percentage);
        playState->SetPercentage(percentage);
        Statistics::Instance().BeginFrame();
        Step();
        const Matrix4& world = front->GetWorldMatrix();
        EXPECT_NEAR(world.GetTranslation().x, origin.x, 1e-3);
        EXPECT_NEAR(world.GetTranslation().y, origin.y, 1e-3);
        // The first two entries of the matrix are where the unit x vector points, so they show
        // scale and rotation at once.
        EXPECT_NEAR(world[0], unitX.x, 1e-3);
        EXPECT_NEAR(world[1], unitX.y, 1e-3);
        EXPECT_NEAR(front->GetOpacity(), opacity, 1e-5);
    }
}

TEST_F(AnimationNodeTest, letsTheHostRestWhileItStandsStill) {
    Adopt();
    playState->SetPercentage(0.5f);
    Step();
    // The first step may still make the scene dirty; only the second, at the same percentage, has
    // to leave it alone.
    Dirty::ClearDirty();
    Statistics::Instance().BeginFrame();
    Step();
    EXPECT_FALSE(Dirty::IsDirty());
}

TEST_F(AnimationNodeTest, keepsTheOrderOfTheChildrenAndGivesThemBack) {
    Adopt();
    Step();
    EXPECT_EQ(clip->GetChildren(), List<Ref<Node>>{node});
    EXPECT_EQ(Draw(), "back front");

    node->UnAdoptParentsChildren();
    // Giving the children back twice must not attach them twice.
    node->UnAdoptParentsChildren();
    Step();
    EXPECT_EQ(clip->GetChildren(), (List<Ref<Node>>{front, back}));
    EXPECT_EQ(Draw(), "back front");
    // Only the fixture still holds the node, so the clip has let go of it.
    EXPECT_TRUE(node->IsUniquelyReferenced());
}

TEST_F(AnimationNodeTest, theChildrenGoOnSeeingTheFrameOfTheirTimeline) {
    // The position in x equals the frame, so the 7 expected below shows directly which frame the
    // child saw.
    Animate(front->Position, 0, 99, [](RealFloat frame) { return Vector3{frame, 0, 0}; });
    clip->Synchronous = false;
    clip->Stop();
    clip->SetFrame(7);

    struct Case {
        const char* what;
        RealFloat inFrame, duration;
    };
    for (const auto& [what, inFrame, duration] :
         {Case{"the root of a scene", Node::kUnset, Node::kUnset}, Case{"one that comes in late", 30, 100}}) {
        SCOPED_TRACE(what);
        clip->InFrame = inFrame;
        clip->Duration = duration;
        Step();
        Adopt();
        Step();
        EXPECT_EQ(Draw(), "back front");
        EXPECT_EQ(front->Position.Value().x, 7);
        // Each case has to begin with the children back under the clip.
        node->UnAdoptParentsChildren();
    }
}

TEST_F(AnimationNodeTest, layoutReachesTheChildren) {
    front->LayoutAlignment = Alignment{Alignment::Stretch};
    clip->SetLayoutSizeOffset({10, 0, 0});
    Adopt();
    // The offset was 10 at the adoption. Going to 0 and then 20 shows that the children follow
    // later changes in both directions.
    for (const RealFloat growth : {0.0f, 20.0f}) {
        clip->SetLayoutSizeOffset({growth, 0, 0});
        EXPECT_EQ(front->GetLayoutSizeOffset().x, growth);
    }
}

TEST_F(AnimationNodeTest, aParentWithoutSizeLeavesTheChildrenToIt) {
    Step();
    Adopt();
    // A scale of zero has no inverse, so the clip's transform cannot be cancelled out; the
    // children then take it over as it is.
    clip->Scale = Vector3{0, 0, 1};
    Step();
    EXPECT_EQ(front->GetWorldMatrix(), clip->GetWorldMatrix());
}

}
}
