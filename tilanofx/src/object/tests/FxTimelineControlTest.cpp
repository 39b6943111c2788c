/*
 * Checks playback, freezing and snapshots of a timeline control, mostly on one control named Clip.
 * A test asks for playback, lets single frames pass with StepFrames and compares where the clip
 * stands. The outcome of each request arrives as a message at the listener, which collects them as
 * text. TakeMessages settles the host before it reads that text, so that messages still under way
 * are counted.
 */
#include "object/FxTimelineControl.h"

#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using Mode = tilano::PlaybackMode;

class TimelineControl : public SceneTest {
protected:
    TimelineControl() {
        AddControl<FxTimelineControl>(root, u"Clip");
        scene = Show(*root);
        clip = scene->GetDescendant<FxTimelineControl>(u"Clip");
        clip->GetPlaybackCompleteSource().Bind(&listener);
    }

    void Play(const String& marker, Mode::Enum mode = Mode::Once) {
        clip->PlayMarker(marker, mode, 1, /*notify=*/true, 0, Interpolate::NoEasing);
    }

    // Where the clip stands after each of so many frames.
    std::vector<RealFloat> Watch(size_t frames) {
        std::vector<RealFloat> seen;
        while (seen.size() < frames) {
            StepFrames(1);
            seen.push_back(clip->GetFrame());
        }
        return seen;
    }

    std::string TakeMessages() {
        host.Settle();
        return std::exchange(messages, "");
    }

    Ref<FxScene> scene;
    Ref<FxTimelineControl> clip;
    std::string messages;
    // Each message adds the marker's name and how the request ended. PlayFrames names no marker,
    // so its messages read " end;" or " stop;" with nothing before the blank.
    MessageCallbackListener<FxPlaybackInfo> listener{[this](const Message<FxPlaybackInfo>& message) {
        const FxPlaybackInfo& info = message.payload;
        messages += info.m_markerName.ToStdString() + (info.m_result == PlaybackResult::Completed ? " end;" : " stop;");
    }};
};

TEST_F(TimelineControl, standsStillUntilItIsAskedToPlay) {
    EXPECT_EQ(Watch(2), (std::vector<RealFloat>{0, 0}));
    EXPECT_EQ(scene->GetFrame(), 0);
    // Nothing was playing, so there is nobody to tell about a stop.
    clip->Stop();
    EXPECT_EQ(TakeMessages(), "");
}

// What goes beyond an end is carried over, not lost. The loop from 10 to 14 at speed 3 reaches 13,
// then 16, which is 2 too far and becomes 12, then 15, which becomes 11. Ping-pong turns the
// surplus around: 16 becomes 12, and on the way back 9 becomes 11. In mode Once the surplus is cut
// off, so 14.5 becomes 14. Without a mode the clip simply runs on past the end.
TEST_F(TimelineControl, playsARangeInEveryMode) {
    struct Case {
        const char* what;
        PlayRequest request;
        std::vector<RealFloat> frames;
        const char* messages;  // with those of a Stop after the last frame
    };
    // A delay uses up parts of frames too. In the loop from 10 to 16 at speed 4, the third frame
    // needs half its time to go from 14 to 16 and waits at 10 for the other half. The fourth waits
    // half a frame more and then moves 2, to 12. With a delay of 0.25 the first frame has 0.75
    // left for moving and reaches 13. The eased case covers a quarter of the way per frame,
    // squared: 4 times 0.0625 gives 10.25.
    for (const auto& [what, request, frames, expected] : std::initializer_list<Case>{
             {"once", {u"", 10, 14, Mode::Once, 1.5f, true}, {11.5f, 13, 14, 14}, " end;"},
             {"backwards", {u"", 14, 10, Mode::Once, 2, true}, {12, 10, 10}, " end;"},
             {"unannounced", {u"", 10, 14, Mode::Once, 2, false}, {12, 14}, ""},
             {"an empty range", {u"", 5, 5, Mode::Once, 1, true}, {5, 5}, " end;"},
             {"a loop", {u"", 10, 14, Mode::Loop, 3, true}, {13, 12, 11}, " end; end; stop;"},
             {"ping-pong", {u"", 10, 14, Mode::PingPong, 3, true}, {13, 12, 11, 14}, " end; end; end; stop;"},
             {"no mode", {u"", 10, 14, PlayRequest::kModeNotSet, 3, true}, {13, 16}, " stop;"},
             {"a delay at every pass, where that begins",
              {u"", 10, 16, Mode::Loop, 4, true, 1},
              {10, 14, 10, 12, 10, 10, 14},
              " end; end; stop;"},
             {"a delay at every turn",
              {u"", 10, 16, Mode::PingPong, 4, true, 1},
              {10, 14, 16, 14, 10},
              " end; end; stop;"},
             {"a delay that is over within the frame",
              {u"", 10, 18, Mode::Loop, 4, true, 0.25f},
              {13, 17, 12},
              " end; stop;"},
             {"the same when a frame falls on the end",
              {u"", 10, 14, Mode::Loop, 2, true, 1},
              {10, 12, 10, 10, 12},
              " end; stop;"},
             {"the same when that frame is a hair short of it",
              {u"", 10, 14.00001f, Mode::Loop, 2, true, 1},
              {10, 12, 10, 10, 12},
              " end; stop;"},
             {"eased", {u"", 10, 14, Mode::Once, 1, true, 0, Interpolate::InQuad}, {10.25f, 11, 12.25f, 14}, " end;"},
         }) {
        SCOPED_TRACE(what);
        clip->PlayFrames(request.startFrame, request.endFrame, request.mode, request.speed, request.notifyOnComplete,
                         request.frameDelay, request.function);
        EXPECT_EQ(Watch(frames.size()), frames);
        // Ends what is still running, so that the next case starts clean. A request that has
        // completed sends nothing more.
        clip->Stop();
        EXPECT_EQ(TakeMessages(), expected);
    }
}

TEST_F(TimelineControl, aNewRequestStopsTheOldButAnUnknownMarkerDoesNot) {
    Play(u"intro");
    const CapturedTraces traces;
    EXPECT_FALSE(clip->PlayMarker(u"Nothing", Mode::Once, 1, true, 0, Interpolate::NoEasing));
    EXPECT_TRUE(traces.Contains("marker 'Nothing' not found in control 'Clip' in file '/"));
    // The failed call left Intro playing, so the clip moves on to frame 1.
    EXPECT_EQ(Watch(1)[0], 1);

    // Markers are found whatever the case of the letters, but the messages carry the name as the
    // timeline spells it.
    Play(u"LOOP");
    StepFrames(20);
    EXPECT_EQ(clip->GetFrame(), 19);
    EXPECT_FALSE(clip->IsPlaying());
    EXPECT_EQ(TakeMessages(), "Intro stop;Loop end;");
}

// Asks for something in the middle of the next update, as another thread may.
class Interrupter : public TransformNode {
public:
    explicit Interrupter(function<void()> ask) : m_ask(std::move(ask)) {}
    // Updates in which no time passes are let go by. The exchange empties the function before the
    // call, so that the question is asked once.
    void Update(GraphicsDevice&, RealFloat dt, RealFloat, bool) override {
        if (dt > 0) {
            std::exchange(m_ask, {})();
        }
    }

private:
    function<void()> m_ask;
};

TEST_F(TimelineControl, theEndOfARequestIsHeardBeforeTheNextBeginsThatWasAskedForInItsLastFrame) {
    Play(u"Intro");
    // Intro ends at frame 9, so the clip is now one frame short of it.
    StepFrames(8);
    clip->m_onPlay.connect([&](const PlayRequest&) { messages += "next;"; });
    // Placed ahead of the clip's node, the interrupter asks for Loop in the very update that
    // brings Intro to its end. The new request must wait until the end of the old one has been
    // reported, instead of turning it into a stop.
    CallAndWait(Rule::HostLock,
                [&] { scene->GetNode()->AttachBefore(clip->GetNode(), MakeRef<Interrupter>([&] { Play(u"Loop"); })); });

    StepFrames(12);

    EXPECT_EQ(TakeMessages(), "Intro end;next;Loop end;");
}

TEST_F(TimelineControl, continuesAStoppedRequestToItsEnd) {
    Play(u"Intro");
    StepFrames(3);
    // There is nothing to continue while the request is still playing.
    EXPECT_FALSE(clip->Continue());
    clip->Stop();
    clip->SetFrame(7);
    clip->SetMarkerName(u"Renamed");

    // Goes on from where the clip stands now, not from where it was stopped: from 7 it takes two
    // frames to the old end at 9. The message carries the new name.
    EXPECT_TRUE(clip->Continue());
    EXPECT_EQ(Watch(3), (std::vector<RealFloat>{8, 9, 9}));
    EXPECT_EQ(TakeMessages(), "Intro stop;Renamed end;");
}

TEST_F(TimelineControl, continuesWithTheRestOfItsDelay) {
    clip->PlayFrames(10, 14, Mode::Once, 1, true, /*frameDelay=*/3, Interpolate::NoEasing);
    EXPECT_EQ(Watch(2), (std::vector<RealFloat>{10, 10}));
    clip->Stop();
    EXPECT_EQ(Watch(2), (std::vector<RealFloat>{10, 10}));

    // Two of the three frames of delay were used before the stop. One is left, so the clip waits
    // at 10 once more and then moves.
    clip->Continue();
    EXPECT_EQ(Watch(3), (std::vector<RealFloat>{10, 11, 12}));

    clip->PlayFrames(10, 14, Mode::Once, 1, true, /*frameDelay=*/3, Interpolate::NoEasing);
    clip->Stop();
    clip->SetFrame(12);
    clip->Continue();
    EXPECT_EQ(Watch(1)[0], 13) << "elsewhere there is nothing to wait for";
}

TEST_F(TimelineControl, aPausedViewHoldsPlaybackAndAStopMeanwhileCounts) {
    Play(u"Intro");
    StepFrames(2);
    view->PauseRendering();
    host.Settle();
    // The pause makes the clip count as not playing, but its request is kept and goes on from
    // frame 2 afterwards.
    EXPECT_FALSE(clip->IsPlaying());
    view->ResumeRendering();
    EXPECT_EQ(Watch(1)[0], 3);

    view->PauseRendering();
    host.Settle();
    // A stop during the pause ends the held request at once, so resuming must not revive it and
    // the clip remains at 3.
    clip->Stop();
    EXPECT_EQ(TakeMessages(), "Intro stop;");
    view->ResumeRendering();
    EXPECT_EQ(Watch(1)[0], 3);
}

TEST_F(TimelineControl, goesOnInAViewThatRendersAfterItWasTakenOutOfAPausedOne) {
    Play(u"Intro", Mode::Loop);
    StepFrames(2);
    view->PauseRendering();
    view->RemoveChild(scene);
    view->ResumeRendering();

    // The view resumed while the scene was outside it, so the scene missed that news. Being added
    // to a view that renders has to lift the hold.
    view->AddChild(scene);

    EXPECT_EQ(Watch(1)[0], 3);
    EXPECT_TRUE(clip->IsPlaying());
}

TEST_F(TimelineControl, playsPartsOfMarkersAndMeasuresInPercent) {
    clip->SetPlaybackPercentage(0.5f);
    EXPECT_EQ(clip->GetFrame(), 50);

    // The clip stands at half its timeline, so the range starts halfway between Loop's frames 10
    // and 19, at 14.5, and runs backwards to 10. The delay is given in seconds and amounts to two
    // frames.
    clip->PlayRange(u"Loop", FxTimelineControl::kCurrentPercentage, 0, 1, true, 2 / kFramesPerSecond,
                    AnimationPlayMode::Once, Interpolate::NoEasing);
    EXPECT_EQ(Watch(4), (std::vector<RealFloat>{14.5f, 14.5f, 13.5f, 12.5f}));

    clip->PlayFrames(50, 60, Mode::Once, 1, false, 0, Interpolate::InQuad);
    StepFrames(5);
    // Halfway through the time, InQuad has covered a quarter of the way: 2.5 of 10 frames, so 52.5
    // of 100.
    EXPECT_FLOAT_EQ(clip->GetPlaybackPercentage(), 0.525f);
}

TEST_F(TimelineControl, markersFollowTheTimelineThatIsBound) {
    // Loop covers ten frames, from 10 to 19 with both ends included, and its duration counts all
    // of them.
    EXPECT_FLOAT_EQ(clip->GetDuration(u"loop"), 10 / kFramesPerSecond);
    EXPECT_EQ(clip->GetDuration(u"End"), 0);
    EXPECT_EQ(clip->GetDuration(u"Nothing"), 0);

    const Ref<Timeline> other = AddTimeline(nullptr, u"Other");
    other->Markers.Set({{u"Only", 3, 4}});
    // With neither a rate nor a length there is nothing to divide by. Durations and percentages
    // must then come out as zero.
    other->FramesPerSecond = 0;
    other->TimelineDuration = 0;
    CallAndWait(Rule::HostLock, [&] { clip->SetTimeline(other); });

    EXPECT_FALSE(clip->ContainsMarker(u"Loop"));
    // Start 3 and four frames give 6 as the last one.
    EXPECT_EQ(clip->GetMarker(u"only")->EndFrame(), 6);
    EXPECT_EQ(clip->GetDuration(u"Only"), 0);
    EXPECT_EQ(clip->GetPlaybackPercentage(), 0);
}

TEST_F(TimelineControl, aTimelineOutlivesItsControl) {
    const Ref<Timeline> timeline = clip->GetTimeline();
    Play(u"Intro");
    StepFrames(1);
    clip->Reparent(nullptr);
    clip = nullptr;

    // The node remains in the scene and is updated without its control, so the timeline must have
    // let go of its controller by now.
    StepFrames(1);
    EXPECT_FALSE(timeline->GetCustomController());
}

TEST_F(TimelineControl, theControlOfASceneRootEndsItsOwnRequests) {
    const auto sharing = AddControl<FxTimelineControl>(nullptr, u"Sharing");
    clip = Show(*sharing)->GetDescendant<FxTimelineControl>(u"Sharing");

    Play(u"Intro");
    // Intro needs fewer frames than these, so a request that nobody ended would have carried the
    // clip past 9.
    StepFrames(12);

    EXPECT_EQ(clip->GetFrame(), 9);
}

TEST_F(TimelineControl, resetGoesBackToTheSavedFrameAndForgetsListeners) {
    clip->SetFrame(4);
    host.Settle();
    CallAndWait(Rule::HostLock, [&] { scene->SaveStateForReset(); });
    clip->SetFrame(8);
    host.Settle();

    CallAndWait(Rule::HostLock, [&] { scene->Reset(); });

    EXPECT_EQ(clip->GetFrame(), 4);
    // The marker End has no length and would complete in this frame, but the reset has unbound the
    // listener and nothing is heard.
    Play(u"End");
    StepFrames(1);
    EXPECT_EQ(TakeMessages(), "");
}

TEST_F(TimelineControl, waitingForAFreezeThatCannotRunTimesOut) {
    const CapturedTraces traces;
    // While the test holds the host lock no frame can carry out the freeze, so the wait of one
    // millisecond has to run out.
    const AutoHostLock lock;
    clip->Freeze(1);
    EXPECT_FALSE(clip->WaitForFreeze(1));
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "Wait for freeze enqueue timeout: 1\n"));
}

TEST_F(TimelineControl, thoseWhoAskBeforeTheNextFrameShareOneSnapshot) {
    const auto picture = MakeRef<Texture>();
    // All steps run in one call under the host lock, so that no frame can take the snapshot
    // between them.
    CallAndWait(Rule::HostLock, [&] {
        const auto first = clip->GetSnapshot({0, 0, 8, 8}, 1);
        EXPECT_EQ(clip->GetSnapshot({0, 0, 4, 4}, 2), first);
        ASSERT_EQ(Timeline::GetPendingSnapshotTimelines().size(), 1u);

        Timeline::ProcessPendingSnapshots([&](const Timeline::SnapshotRequestInfo& request) {
            // The first request decides: its rectangle is used, and the 4 x 4 one of the second
            // caller is dropped.
            EXPECT_EQ(request.rectangle.right, 8);
            return picture;
        });
        EXPECT_EQ(first->Get(), picture);
        // Once the snapshot has been delivered, the next caller starts a new one.
        EXPECT_NE(clip->GetSnapshot({}, 1), first);
    });
    EXPECT_TRUE(picture->IsUniquelyReferenced());
}

TEST_F(TimelineControl, aSnapshotThatWillNeverBeTakenIsAnsweredWithNull) {
    CallAndWait(Rule::HostLock, [&] {
        int answers = 0;
        const auto future = clip->GetSnapshot({}, 1);
        clip->GetSnapshot([&](const JavaBitmap&) { ++answers; }, {}, 1);
        clip->Reparent(nullptr);
        // With its last owner gone the control leaves the pending list and answers both kinds of
        // waiters, the future and the callback, instead of letting them wait for good.
        clip = nullptr;

        EXPECT_TRUE(Timeline::GetPendingSnapshotTimelines().empty());
        EXPECT_TRUE(future->IsSet());
        EXPECT_EQ(answers, 1);
        // A control without a timeline has nothing to draw and hands out a future that is answered
        // already.
        EXPECT_TRUE(FxTimelineControl::CreateInstance(nullptr)->GetSnapshot({}, 1)->IsSet());
    });
}

TEST_F(TimelineControl, playsToItsEndByTheHostsOwnClock) {
    Event ended;
    MessageCallbackListener<FxPlaybackInfo> waiter([&](const Message<FxPlaybackInfo>&) { ended.Signal(); });
    clip->GetPlaybackCompleteSource().Bind(&waiter);
    Play(u"Intro");
    host.Settle();

    host->ResumeRendering();  // the first tick follows within the same millisecond

    // The time is just an upper limit for slow machines; the wait ends as soon as the message
    // arrives.
    EXPECT_TRUE(ended.Wait(20'000));
}

}
}
