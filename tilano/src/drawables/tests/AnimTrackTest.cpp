/*
 * Plays skeletal animations on a small skinned limb and checks where its bones end up, so that
 * sampling, easing, blending, delays and cloning can be read as plain numbers. Most tests slide
 * the first bone along x: AddSlide gives an animation one keyframe per distance, Step moves the
 * stage on, and Slid reads the bone back. The bones are read after a Step, if only one of 0
 * seconds, as the update carries a track's state over to them.
 */
#include "core/statistics/Statistics.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

class AnimTrackTest : public ::testing::Test {
protected:
    void Step(RealFloat seconds) {
        Statistics::Instance().BeginFrame();
        stage.Step(seconds);
    }

    // Of one bone, which moves by these distances along x.
    Ref<AsyncAnimTrack> AddSlide(const List<RealFloat>& distances) {
        List<List<SkeletalTypes::BoneTransformation>> keyframes;
        for (const RealFloat distance : distances) {
            keyframes.push_back({{.translation = {distance, 0, 0}}});
        }
        return AddTrack<AsyncAnimTrack>(*limb, MakeAnimation(keyframes));
    }

    RealFloat Slid() const { return limb->GetBoneSpaces()[0].GetTranslation().x; }

    // The order matters: members are built from top to bottom and destroyed in reverse. The limb
    // is added to the root of the stage, so the stage must come before it, and the engine is there
    // before both and outlives them.
    ToolEngine engine;
    Stage stage;
    Ref<SkeletalMeshInstance> limb = AddSkinned(*stage.root, MakeLimb(10, 4));
};

TEST_F(AnimTrackTest, samplesBetweenKeyframesAndHoldsTheEnds) {
    const auto track = AddSlide({0, 10, 20, 60});
    // The percentage is multiplied by the number of keyframes, not by the gaps between them:
    // 0.5625 * 4 = 2.25 lies a quarter of the way from 20 to 60, which is 30. From 0.75 on the
    // last keyframe holds. Values below 0 and NaN give the first one.
    for (const auto& [percentage, distance] :
         {std::pair{-0.2f, 0}, {0.125f, 5}, {0.5f, 20}, {0.5625f, 30}, {0.9f, 60}, {1, 60}, {NAN, 0}}) {
        track->SetPlaybackPercentage(percentage);
        Step(0);
        EXPECT_FLOAT_EQ(Slid(), distance) << percentage;
    }
}

TEST_F(AnimTrackTest, aBoneTurnsAboutItsJointAndTakesTheShorterArc) {
    // Halfway between the keyframes, the second bone stands between 60 and 120 degrees, at 90. The
    // factor -1 leaves the rotation of a quaternion as it is but puts it on the far side, so a
    // blend that ignored the sign would go the long way round, to -90.
    const auto animation = MakeAnimation({{{.translation = {0, 5, 0}}, {Turn(60)}, {Turn(10)}},
                                          {{.translation = {0, 5, 0}}, {Turn(120) * -1}, {Turn(10)}}});
    AddTrack<AsyncAnimTrack>(*limb, animation)->SetPlaybackPercentage(0.25f);
    Step(0);

    // The joint is at x = 10. A point 10 beyond it turns by 90 degrees to (10, 10), and the 5 by
    // which the first bone moves lifts it to (10, 15).
    const Vector3 tip = limb->GetBoneSpaces()[1] * Vector3{20, 0, 0};
    EXPECT_NEAR(tip.x, 10, 1e-4);
    EXPECT_NEAR(tip.y, 15, 1e-4);
    const AABB bounds = limb->GetAABounds(Matrix4::Scale({2, 2, 2}));
    EXPECT_NEAR((bounds.min.y + bounds.max.y) / 2, 2 * (2 + 5), 1e-4);
    EXPECT_NEAR(bounds.max.z, std::hypot(20, 4), 1e-4);
}

TEST_F(AnimTrackTest, anEaseTurnsRoundWhereItStandsAndEndsTheTrack) {
    const auto track = AddSlide({100, 100});
    track->SetEaseParameters(AnimEaseFunction::Linear, 500, AnimEaseFunction::Quad, 1000);
    track->PlayRange(0, 1, AnimationPlayMode::Loop, 1);
    Step(0);
    Step(0.2f);
    EXPECT_NEAR(Slid(), 40, 1e-3);

    // The progress of 0.4 is kept and now runs back at the pace of the second ease: 0.2 of 1
    // second leaves 0.2, and the quadratic curve makes of it 1 - 0.8 * 0.8 = 0.36. The track goes
    // on playing until the ease is over.
    track->SetActive(false);
    Step(0.2f);
    EXPECT_NEAR(Slid(), 36, 1e-3);
    EXPECT_TRUE(track->IsPlaying());

    Step(0.3f);
    EXPECT_EQ(Slid(), 0);
    EXPECT_FALSE(track->IsActive());
    EXPECT_FALSE(track->IsPlaying());
}

TEST_F(AnimTrackTest, soDoesTheEaseOfATrackThatItsTimelineSwitches) {
    const auto track = AddTrack<SyncAnimTrack>(*limb, MakeAnimation({{{.translation = {100, 0, 0}}}}));
    track->SetBlendMode(AnimBlendMode::Additive);
    track->SetEaseParameters(AnimEaseFunction::Linear, 1000, AnimEaseFunction::Linear, 1000);
    // Each step is worth 0.4 of the ease. Switching off at 0.8 goes down from there to 0.4, and
    // switching on again climbs from 0.4, not from 0.
    for (const auto& [enabled, slid] : {std::pair{true, 40}, {true, 80}, {false, 40}, {true, 80}}) {
        track->AnimationEnabled = enabled;
        Step(0.4f);
        EXPECT_NEAR(Slid(), slid, 1e-3);
    }
}

TEST_F(AnimTrackTest, weightsAreSharedOutOrAdded) {
    const auto first = AddSlide({30});
    const auto second = AddSlide({300});
    first->SetEaseParameters(AnimEaseFunction::Linear, 1000, AnimEaseFunction::Linear, 0);
    second->SetEaseParameters(AnimEaseFunction::Linear, 500, AnimEaseFunction::Linear, 0);
    first->SetPlaybackPercentage(0);
    second->SetPlaybackPercentage(0);
    Step(0);
    EXPECT_EQ(Slid(), 0) << "no weight to share out yet";

    Step(0.3f);
    // After 0.3 seconds the weights are 0.3 and 0.6. Divided by their sum, they become one third
    // and two thirds.
    EXPECT_NEAR(Slid(), 30 / 3 + 300 * 2 / 3, 1e-3);
    // An additive track leaves the sharing: the first now has the whole share to itself, and the
    // second adds its 300 at its own weight of 0.6.
    second->SetBlendMode(AnimBlendMode::Additive);
    Step(0);
    EXPECT_NEAR(Slid(), 30 + 300 * 0.6, 1e-3);
}

TEST_F(AnimTrackTest, playsAfterItsDelayAndTellsOfItsEnd) {
    const auto track = AddSlide({0, 10});
    int ends = 0;
    track->OnEnd.connect([&] { ++ends; });
    track->PlayRange(0, 1, AnimationPlayMode::Once, 1, nullptr, 0.3f);
    Step(0.2f);
    EXPECT_FALSE(track->IsActive());

    // Goes well past the delay and the two seconds of the animation, so that an end reported again
    // in a later frame would be counted.
    for (int frame = 0; frame < 6; ++frame) {
        Step(0.5f);
    }
    EXPECT_EQ(Slid(), 10);
    EXPECT_EQ(ends, 1);
}

TEST_F(AnimTrackTest, stoppingItDropsADelayThatRunsButNoneThatComesAfter) {
    const auto track = AddSlide({0, 10});
    track->PlayRange(0, 1, AnimationPlayMode::Once, 1, nullptr, 0.5f);
    Step(0);
    Step(0.2f);
    track->Stop();
    for (int frame = 0; frame < 3; ++frame) {
        Step(0.5f);
    }
    EXPECT_FALSE(track->IsActive());

    track->SetPlaybackPercentage(1);
    Step(0.1f);
    // No update comes between this and the next call, so a stop that was merely remembered until
    // the next frame would take the new delay with it.
    track->Stop();
    track->PlayRange(0, 1, AnimationPlayMode::Once, 1, nullptr, 0.5f);
    for (int frame = 0; frame < 6; ++frame) {
        Step(0.5f);
    }
    EXPECT_EQ(Slid(), 10);
}

TEST_F(AnimTrackTest, aLoopThatCannotMoveJumps) {
    const CapturedTraces traces;
    const auto track = AddSlide({0, 10});
    // 0.25 of two keyframes is half a step, hence the 5.
    track->PlayRange(0.25f, 0.25f, AnimationPlayMode::Loop, 1);
    Step(0);
    EXPECT_EQ(Slid(), 5);
    EXPECT_FALSE(track->IsPlaying());
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "start == end"));
}

TEST_F(AnimTrackTest, aCloneFollowsTheTimelineWithTracksOfItsOwn) {
    const auto track = AddTrack<SyncAnimTrack>(*limb, MakeAnimation({{{}}, {{.translation = {10, 0, 0}}}}));
    track->AnimationEnabled = true;
    Animate(track->AnimationPercentage, {{0, 0}, {8, 1}});
    const auto clone = tilano_cast<SkeletalMeshInstance>(limb->Clone());
    stage.root->Attach(clone);
    // The clone was made while the track was enabled and must keep that. After 2 of 8 seconds its
    // percentage is 0.25, halfway from 0 to 10.
    track->AnimationEnabled = false;
    Step(0);
    Step(2);
    EXPECT_EQ(Slid(), 0);
    EXPECT_EQ(clone->GetBoneSpaces()[0].GetTranslation().x, 5);
}

}
}
