/*
 * Plays a marker of a control's timeline through its animation object and checks, after a known
 * number of frame steps, where the timeline stands and which events were told. The fixture shows a
 * scene with one control, makes the animation for it and logs its events; a test then makes
 * requests, steps the host and compares frame, share and log. Shares run from 0 at the marker's
 * first frame to 1 at its last, so the middle of Loop is 10 + 0.5 * 9 = 14.5. Taking the log
 * empties it, so each expectation covers just the events since the take before.
 */
#include "animation/FxTimelineAnimation.h"

#include "testing/fx/AnimationLog.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

// The animation of the marker Loop, frames 10 to 19, of the control Clip.
class TimelineAnimation : public SceneTest {
protected:
    Ref<FxScene> ShowClip() {
        // The control has to be under the root before Show, which makes the scene from that root.
        AddControl<FxTimelineControl>(root, u"Clip");
        return Show(*root);
    }

    // Members are built in the order in which they are declared, and each one after the scene is
    // made from the one above it. Reordering them would use a null reference.
    Ref<FxScene> scene = ShowClip();
    Ref<FxTimelineControl> clip = scene->GetDescendant<FxTimelineControl>(u"Clip");
    Ref<FxTimelineAnimation> animation = FxTimelineAnimation::CreateAnimation(clip, u"Loop");
    AnimationLog log{*animation};
};

TEST_F(TimelineAnimation, playsItsPartOfTheMarker) {
    constexpr RealFloat kCurrent = IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE;
    struct Case {
        const char* what;
        AnimationRequest request;
        RealFloat afterThreeFrames, inTheEnd;
    };
    // One step is one frame at speed 1. The slow case stands at 10 + 3 * 0.5 = 11.5 after three
    // steps, the delayed one at 10 + (3 - 2) = 11. The last case begins at share 0.5 of the
    // marker, frame 14.5, and so comes to 17.5.
    const Case cases[] = {
        {"all of it", {}, 13, 19},
        {"backwards", {1, 0}, 16, 10},
        {"its first half, slowly", {0, 0.5f, 0.5f}, 11.5f, 14.5f},
        {"after a delay", {.delay = 2 / kFramesPerSecond}, 11, 19},
        {"from the share of the whole timeline where it stands", {kCurrent, 1}, 17.5f, 19},
    };
    for (const auto& [what, request, afterThreeFrames, inTheEnd] : cases) {
        SCOPED_TRACE(what);
        // Frame 50 lies outside the marker and is half of the timeline, which gives the last case
        // its share of 0.5. It also undoes where the case before has ended.
        clip->SetFrame(50);
        animation->Play(request);
        StepFrames(3);
        EXPECT_EQ(clip->GetFrame(), afterThreeFrames);
        EXPECT_EQ(log.Take(), "start");
        // Fifteen steps in all are enough for the longest case, which waits for 2 and then plays
        // for 9.
        StepFrames(12);
        EXPECT_EQ(clip->GetFrame(), inTheEnd);
        EXPECT_EQ(log.Take(), "stop:Stop");
    }
}

TEST_F(TimelineAnimation, hearsItsEndHoweverItsMarkerWasSpelt) {
    // Finding the marker and telling of its end must both disregard case, or the stop event would
    // be missing here.
    const Ref<FxTimelineAnimation> shouted = FxTimelineAnimation::CreateAnimation(clip, u"LOOP");
    AnimationLog shoutedLog(*shouted);

    shouted->Play(AnimationRequest());
    StepFrames(15);
    EXPECT_EQ(shoutedLog.Take(), "start stop:Stop");
}

TEST_F(TimelineAnimation, tellsOfEveryTurnOfItsOwnMarkerOnly) {
    const Ref<FxTimelineAnimation> intro = FxTimelineAnimation::CreateAnimation(clip, u"Intro");
    AnimationLog introLog(*intro);

    // At speed 3 the nine frames take three steps, so seven steps hold two turns, after the third
    // and the sixth.
    animation->Play(0, 1, 3, AnimationPlayMode::PingPong);
    StepFrames(7);
    EXPECT_EQ(log.Take(), "start loop:Stop loop:Stop");
    EXPECT_EQ(introLog.Take(), "");
}

TEST_F(TimelineAnimation, pausesProceedsStopsAndResets) {
    // A pause before anything has played tells nothing.
    animation->Pause();
    EXPECT_EQ(log.Take(), "");

    animation->Play();
    StepFrames(3);
    animation->Pause();
    StepFrames(2);
    // The one call to Pause is heard as two pauses, and the steps after it add no event and no
    // movement.
    EXPECT_EQ(log.Take(), "start stop:Pause stop:Pause");
    EXPECT_NEAR(animation->GetPlaybackPercentage(), 3 / 9.0f, 1e-5);

    animation->Proceed();
    StepFrames(2);
    EXPECT_EQ(clip->GetFrame(), 15);
    // Stop goes to the last frame, not to where the animation was. As it was still running, a
    // pause is told ahead of the stop.
    animation->Stop();
    EXPECT_EQ(log.Take(), "start:Proceed stop:Pause stop:Stop");
    EXPECT_FLOAT_EQ(clip->GetFrame(), 19);

    animation->Reset();
    EXPECT_EQ(log.Take(), "stop:Reset");
    EXPECT_FLOAT_EQ(clip->GetFrame(), 10);
}

TEST_F(TimelineAnimation, proceedsFromItsBeginningTheFirstTime) {
    animation->Proceed();
    StepFrames(2);
    EXPECT_FLOAT_EQ(clip->GetFrame(), 12);
    StepFrames(8);
    EXPECT_EQ(log.Take(), "start:Proceed stop:Stop");

    // Plays the marker from the control itself at speed 2. The new animation then begins at frame
    // 0 although the control has already moved on, and takes over that speed: 3 * 2 = 6.
    clip->PlayMarker(u"Intro", PlaybackMode::Loop, 2, false, 0, Interpolate::NoEasing);
    StepFrames(1);
    FxTimelineAnimation::CreateAnimation(clip, u"Intro")->Proceed();
    StepFrames(3);
    EXPECT_EQ(clip->GetFrame(), 6) << "in the manner in which its marker was last played";
}

TEST_F(TimelineAnimation, proceedsOverItsOwnMarkerWhateverWasPlayedMeanwhile) {
    const Ref<FxTimelineAnimation> intro = FxTimelineAnimation::CreateAnimation(clip, u"Intro");
    AnimationLog introLog(*intro);
    // The wait of two frames applies at the turn as well. Two steps of waiting and three of
    // playing reach frame 19, and the sixth step is the first of the wait there.
    animation->Play(0, 1, 3, AnimationPlayMode::PingPong, Interpolate::NoEasing, 2 / kFramesPerSecond);
    StepFrames(6);
    EXPECT_EQ(clip->GetFrame(), 19) << "it waits to turn round";
    animation->Pause();
    intro->Play();
    StepFrames(4);

    // What is left of the wait is kept through the pause: one step ends it and the next goes back
    // by 3, from 19 to 16.
    animation->Proceed();
    EXPECT_EQ(clip->GetFrame(), 19);
    StepFrames(2);
    EXPECT_EQ(clip->GetFrame(), 16);
    EXPECT_EQ(introLog.Take(), "start stop:Pause");

    // Intro had come to frame 4 when it was interrupted, so one more step gives 5.
    intro->Proceed();
    StepFrames(1);
    EXPECT_EQ(clip->GetFrame(), 5);
    // Put at its end, the animation keeps its way back and its speed of 3, now with no wait left.
    animation->SetPlaybackPercentage(1);
    animation->Proceed();
    StepFrames(1);
    EXPECT_FLOAT_EQ(clip->GetFrame(), 16);

    animation->Pause();
    // Resetting the scene forgets where Intro had paused, so it begins at frame 0 again.
    scene->Reset();
    intro->Proceed();
    StepFrames(1);
    EXPECT_EQ(clip->GetFrame(), 1);
}

TEST_F(TimelineAnimation, proceedsAfterAnotherMarkerWasShownThatHasNeverPlayed) {
    animation->Play();
    StepFrames(3);
    animation->Pause();
    // Showing the end of Intro moves the shared timeline to frame 9, yet Loop has to go on from
    // its own frame 13.
    FxTimelineAnimation::CreateAnimation(clip, u"Intro")->SetPlaybackPercentage(1);
    EXPECT_EQ(clip->GetFrame(), 9);

    animation->Proceed();
    StepFrames(1);
    EXPECT_EQ(clip->GetFrame(), 14);
}

TEST_F(TimelineAnimation, proceedsFromWhereItIsPutAheadOfThePartThatItPlayed) {
    // This begins at 14.5. Share 0 lies ahead of that part, and the next step must lead to 11
    // rather than jump back into the part.
    animation->Play(0.5f, 1);
    StepFrames(2);
    animation->SetPlaybackPercentage(0);
    animation->Proceed();
    StepFrames(1);
    EXPECT_EQ(clip->GetFrame(), 11);
}

TEST_F(TimelineAnimation, ofALoopIsLeftWhenTheWholeTimelineIsPutElsewhere) {
    animation->Play({.mode = AnimationPlayMode::Loop});
    StepFrames(3);
    // This moves the control and not the animation. The position kept by the running loop must
    // give way to it, so the next play starts at 14.5 and gets to 17.5.
    clip->SetPlaybackPercentage(0.5f);
    animation->Play({IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, 1});
    StepFrames(3);
    EXPECT_EQ(clip->GetFrame(), 17.5f) << "from the middle of the marker";
}

TEST_F(TimelineAnimation, turnsRoundAgainWhereItHasSwungPastItsEnd) {
    animation->Play(0, 1, 1, AnimationPlayMode::Once, Interpolate::OutElastic);
    StepFrames(1);
    const RealFloat beyond = clip->GetFrame();
    // More than two frames beyond 19, so that the two single steps below still end past the
    // marker's last frame.
    EXPECT_GT(beyond, 21);
    // From out there both ends lie in the same direction, so heading for 0 and then for 1 each
    // takes one frame off.
    for (const RealFloat end : {0, 1}) {
        animation->Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, end);
        StepFrames(1);
    }
    EXPECT_FLOAT_EQ(clip->GetFrame(), beyond - 2);
}

TEST_F(TimelineAnimation, standsExactlyAtTheEndThatItHasReached) {
    // Its last frame is 53 of 100, a share that rounding makes smaller.
    AddControl<FxTimelineControl>(root, u"Other")->Markers.Set({{u"Way", 40, 14}});
    // The scene is shown anew, because the fixture made its own before this control was added.
    const auto way =
        FxTimelineAnimation::CreateAnimation(Show(*root)->GetDescendant<FxTimelineControl>(u"Other"), u"Way");
    // The comparisons below are exact on purpose: a share of 0.99999 at the last frame would fail
    // them.
    way->Play();
    StepFrames(14);
    EXPECT_EQ(way->GetPlaybackPercentage(), 1);
    way->Reset();
    EXPECT_EQ(way->GetPlaybackPercentage(), 0);
    way->Stop();
    EXPECT_EQ(way->GetPlaybackPercentage(), 1);
}

TEST_F(TimelineAnimation, standsWhereItIsPutOnATimelineWithoutADurationToo) {
    // Without a duration there is no whole to divide by, so frame and share must come from the
    // marker alone.
    clip->GetTimeline()->TimelineDuration = -1;
    animation->SetPlaybackPercentage(1);
    EXPECT_FLOAT_EQ(clip->GetFrame(), 19);
    EXPECT_FLOAT_EQ(animation->GetPlaybackPercentage(), 1);
}

TEST_F(TimelineAnimation, outsideAViewIsNeitherStoppedNorResetNorProceeded) {
    view->RemoveChild(scene);
    animation->Stop();
    animation->Reset();
    animation->Proceed();
    EXPECT_EQ(log.Take(), "");
}

TEST_F(TimelineAnimation, overAMissingMarkerMovesNothing) {
    const Ref<FxTimelineAnimation> nothing = FxTimelineAnimation::CreateAnimation(clip, u"Nothing");
    nothing->Play();
    nothing->SetPlaybackPercentage(0.5f);
    StepFrames(2);

    EXPECT_EQ(clip->GetFrame(), 0);
    // The -1 lies outside the range from 0 to 1, so it cannot be taken for a position.
    EXPECT_EQ(nothing->GetPlaybackPercentage(), -1);
    EXPECT_EQ(nothing->GetDuration(), 0);
    EXPECT_EQ(FxTimelineAnimation::CreateAnimation(clip, u"End")->GetPlaybackPercentage(), -1);
}

TEST_F(TimelineAnimation, ofASceneGoesOnWithTheNextFile) {
    const Ref<FxTimelineAnimation> ofScene = FxTimelineAnimation::CreateAnimation(scene, u"Loop");
    AnimationLog sceneLog(*ofScene);
    const String file = scene->GetLoadedFile();
    // The scene object stays while its contents are replaced. An animation made for the scene
    // finds the marker in the new file, whereas one made for the old control has nothing left to
    // play.
    scene->Unload();
    host.Settle();
    EXPECT_TRUE(scene->Load(file, /*visible=*/true));

    ofScene->Play(AnimationRequest());
    animation->Play(AnimationRequest());
    StepFrames(15);

    EXPECT_EQ(sceneLog.Take(), "start stop:Stop");
    EXPECT_EQ(log.Take(), "") << "its control is gone";
}

TEST_F(TimelineAnimation, ofAFileThatCameWhileItsSceneWasShownDoesAllThatItIsAsked) {
    const String file = scene->GetLoadedFile();
    scene->Unload();
    host.Settle();
    EXPECT_TRUE(scene->Load(file, /*visible=*/true));
    // The fixture's control and animation belong to the contents that were unloaded, so both are
    // fetched again.
    clip = scene->GetDescendant<FxTimelineControl>(u"Clip");
    animation = clip->GetTimelineAnimationByMarkerName(u"Loop");

    animation->Proceed();
    StepFrames(2);
    EXPECT_EQ(clip->GetFrame(), 12);
    animation->Stop();
    EXPECT_EQ(clip->GetFrame(), 19);
    animation->Reset();
    EXPECT_EQ(clip->GetFrame(), 10);
}

TEST_F(TimelineAnimation, allHearOfItsEndThoughTheFirstOfThemDestroysTheScene) {
    // Bound before lateLog, so the scene is already being destroyed when that log's turn comes.
    MessageCallbackListener<FxAnimationPlaybackInfo> destroyer([&](const auto&) { scene->DestroyScene(); });
    animation->GetStopPlayEventSource().Bind(&destroyer);
    AnimationLog lateLog(*animation);
    const Ref<FxTimelineAnimation> other = FxTimelineAnimation::CreateAnimation(clip, u"Loop");
    AnimationLog otherLog(*other);

    animation->Play(AnimationRequest());
    StepFrames(15);

    EXPECT_EQ(lateLog.Take(), "start stop:Stop");
    // Another animation over the same marker hears of the end, but not of a start that was not
    // asked of it.
    EXPECT_EQ(otherLog.Take(), "stop:Stop");
}

TEST_F(TimelineAnimation, theControlKeepsOneForEachSpellingUntilItsSceneEnds) {
    EXPECT_EQ(clip->GetTimelineAnimationByMarkerName(u"Loop"), clip->GetTimelineAnimationByMarkerName(u"Loop"));
    EXPECT_NE(clip->GetTimelineAnimationByMarkerName(u"Loop"), clip->GetTimelineAnimationByMarkerName(u"LOOP"));
    EXPECT_FALSE(clip->GetTimelineAnimationByMarkerName(u"Nothing"));

    // Both ways of ending a scene must release the animations that it and its control keep. The
    // exchange gives up the test's own reference to the scene, and after Settle the two local
    // references have to be the last ones.
    for (const auto end : {&FxScene::DestroyScene, &FxScene::Unload}) {
        Ref<FxScene> other = Show(*root);
        const Ref<FxTimelineAnimation> ofScene = other->GetTimelineAnimationByMarkerName(u"Loop");
        const Ref<FxTimelineAnimation> ofClip =
            other->GetDescendant<FxTimelineControl>(u"Clip")->GetTimelineAnimationByMarkerName(u"Loop");
        (std::exchange(other, nullptr).get()->*end)();
        host.Settle();
        EXPECT_TRUE(ofScene->IsUniquelyReferenced() && ofClip->IsUniquelyReferenced());
    }
}

}
}
