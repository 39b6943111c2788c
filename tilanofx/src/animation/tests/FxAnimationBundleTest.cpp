/*
 * Plays bundles of timeline markers and compares the frames at which their controls stand and the
 * messages that the bundle sends. The fixture shows three controls, Add puts a marker of one of
 * them into the bundle, and Frames reads all three at once after some frames have run. The log
 * listens to the bundle and not to its members; Take empties it, so each check sees what has come
 * since the last one.
 */
#include "animation/FxAnimationBundle.h"

#include "animation/FxTimelineAnimation.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/AnimationLog.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

// The controls A, B and C, each with the markers Short, frames 0 to 7, Long, 0 to 15, and Late, 40 to 47.
class AnimationBundle : public SceneTest {
protected:
    AnimationBundle() {
        for (const String name : {u"A", u"B", u"C"}) {
            AddControl<FxTimelineControl>(root, name)
                ->Markers.Set({{u"Short", 0, 8}, {u"Long", 0, 16}, {u"Late", 40, 8}});
        }
        scene = Show(*root);
    }

    Ref<FxTimelineControl> Control(const String& name) const { return scene->GetDescendant<FxTimelineControl>(name); }

    void Add(const String& control, const String& marker, const BundlePlacement& placement = {}) {
        bundle->AddAnimation(FxTimelineAnimation::CreateAnimation(Control(control), marker), placement);
    }

    Vector3 Frames() const { return {Control(u"A")->GetFrame(), Control(u"B")->GetFrame(), Control(u"C")->GetFrame()}; }

    Ref<FxScene> scene;
    // Has to be declared before the log, which is bound to it when the fixture is built.
    const Ref<FxAnimationBundle> bundle = FxAnimationBundle::CreateAnimationBundle();
    AnimationLog log{*bundle};
};

TEST_F(AnimationBundle, playsItsMembersTogetherAndEndsWithTheLongest) {
    Add(u"A", u"Short");
    Add(u"B", u"Long");
    Add(u"C", u"Short", {FxAnimationBundleAddMode::Stretch});
    EXPECT_EQ(bundle->GetDuration(), 16 / kFramesPerSecond);

    bundle->Play();
    StepFrames(10);
    // Stretched from 8 frames to 16, C runs at half speed and is at 5 after 10 frames, while A has
    // stood at its last frame since the seventh. The duration counts 16 frames but the way has 15
    // steps, so the percentage is 10 / 15.
    EXPECT_EQ(Frames(), (Vector3{7, 10, 5}));
    EXPECT_FLOAT_EQ(bundle->GetPlaybackPercentage(), 10 / 15.0f);
    EXPECT_EQ(log.Take(), "start");

    StepFrames(10);
    EXPECT_EQ(Frames(), (Vector3{7, 15, 7}));
    EXPECT_EQ(log.Take(), "stop:Stop");

    // 0.25 of the 16 frames are 4, half of the duration of A, so it stands at 0.5 * 7 = 3.5. B is
    // at 0.25 * 15, and the stretched C at 0.25 * 7.
    bundle->SetPlaybackPercentage(0.25f);
    EXPECT_LT((Frames() - Vector3{3.5f, 3.75f, 1.75f}).Length(), 1e-5);
}

TEST_F(AnimationBundle, aMarkerWhoseTimelineStandsElsewhereBeginsWithTheOthers) {
    Add(u"A", u"Long");
    Add(u"B", u"Short");
    // Frame 50 is outside Short, so it tells nothing of a place on the way, and B starts from the
    // beginning of its marker instead of being held to be at its end.
    Control(u"B")->SetFrame(50);
    bundle->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 1);
    StepFrames(2);
    EXPECT_EQ(Frames(), (Vector3{2, 2, 0}));
}

TEST_F(AnimationBundle, markersThatHaveNeverPlayedBeginTogetherFromWhereverTheyStand) {
    Add(u"A", u"Late");
    Add(u"B", u"Late");
    // The controls stand at frame 0, before the marker at 40. Setting the bundle to the percentage
    // that it tells itself may not pull them into the marker; the Play after it does.
    bundle->SetPlaybackPercentage(bundle->GetPlaybackPercentage());
    EXPECT_EQ(Frames(), Vector3());
    bundle->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 1);
    StepFrames(2);
    EXPECT_EQ(Frames(), (Vector3{42, 42, 0}));
}

TEST_F(AnimationBundle, passesItsOperationsOnAndAddsAMessageOfItsOwn) {
    Add(u"A", u"Short");
    Add(u"B", u"Long");
    bundle->Play();
    StepFrames(2);
    bundle->Pause();
    bundle->Pause();
    StepFrames(2);
    // A call that interrupts running members adds a stop:Pause to the bundle's own message. The
    // first Pause therefore gives two, and the second, which finds them standing, gives one.
    EXPECT_EQ(log.Take(), "start stop:Pause stop:Pause stop:Pause");

    bundle->Proceed();
    StepFrames(1);
    EXPECT_EQ(Frames(), (Vector3{3, 3, 0}));
    bundle->Stop();
    EXPECT_FLOAT_EQ(bundle->GetPlaybackPercentage(), 1);
    bundle->Reset();
    EXPECT_EQ(Frames(), Vector3());
    EXPECT_EQ(log.Take(), "start:Proceed stop:Pause stop:Stop stop:Reset");

    // Four frames at speed 5 are 20, beyond the 16 of Long once and beyond the 8 of Short twice,
    // yet the bundle tells of a single loop.
    bundle->Play(0, 1, 5, AnimationPlayMode::Loop);
    StepFrames(4);
    EXPECT_EQ(log.Take(), "start loop:Stop");
}

TEST_F(AnimationBundle, playedAnewItStillTellsOfItsEnd) {
    Add(u"A", u"Short");
    bundle->Play();
    StepFrames(2);
    bundle->Play();
    StepFrames(8);
    EXPECT_EQ(log.Take(), "start stop:Pause start stop:Stop");

    // Plays the bundle again from within its stop message, twice. The three plays of 8 frames fill
    // the 24 that are run, so no frame may be lost between an end and the next start.
    int ends = 0;
    MessageCallbackListener<FxAnimationPlaybackInfo> replay([&](const auto&) {
        if (++ends < 3) {
            bundle->Play();
        }
    });
    bundle->GetStopPlayEventSource().Bind(&replay);
    bundle->Play();
    StepFrames(24);
    EXPECT_EQ(log.Take(), "start stop:Stop start stop:Stop start stop:Stop");
}

TEST_F(AnimationBundle, pausedAndProceededItStillTellsOfItsEnd) {
    Add(u"A", u"Short");
    bundle->Play();
    StepFrames(2);
    bundle->Pause();
    bundle->Proceed();
    log.Take();

    StepFrames(8);

    EXPECT_EQ(log.Take(), "stop:Stop");
}

TEST_F(AnimationBundle, goesOnWithoutTheMembersOfASceneThatHasEnded) {
    Add(u"A", u"Long");
    // The first member belongs to the old scene and the second to the new one, as Add looks its
    // control up in the current scene. When the old scene is gone, the duration falls from 16
    // frames to 8.
    const Ref<FxScene> ended = std::exchange(scene, Show(*root));
    Add(u"A", u"Short");

    ended->DestroyScene();
    host.Settle();
    bundle->Play();
    StepFrames(10);

    EXPECT_EQ(bundle->GetDuration(), 8 / kFramesPerSecond);
    EXPECT_EQ(log.Take(), "start stop:Stop");
}

TEST_F(AnimationBundle, whatItRefusesLeavesNoMark) {
    const CapturedTraces traces;
    bundle->AddAnimation(nullptr);
    bundle->AddAnimation(bundle);
    EXPECT_EQ(bundle->GetDuration(), -1);
    EXPECT_EQ(bundle->GetPlaybackPercentage(), -1);

    Add(u"A", u"Short");
    // A is already driven by the first member, so a second marker of it is refused with an error,
    // and the duration stays that of Short.
    Add(u"A", u"Long");
    EXPECT_EQ(bundle->GetDuration(), 8 / kFramesPerSecond);
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "could not add Animation([A/Long])"));

    bundle->Play();
    StepFrames(10);
    EXPECT_EQ(Frames(), (Vector3{7, 0, 0}));
    EXPECT_EQ(log.Take(), "start stop:Stop");
}

}
}
