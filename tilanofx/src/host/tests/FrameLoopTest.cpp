/*
 * Steps the frame loop by hand and reads from the counters and callbacks of ProbeView what each
 * frame did. ShowView gets a view past its first frame and sets its count to zero, so the tests
 * count from there. Callbacks of a view that is already shown are set and cleared under the host
 * lock, since frames run on another thread. The last test feeds FrameRateWatch alone and needs no
 * host.
 */
#include "core/statistics/Statistics.h"
#include "graphics/Texture.h"
#include "host/FrameRateWatch.h"
#include "host/tests/ProbeView.h"
#include "scene/Dirty.h"
#include "scene/timeline/Timeline.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/RunningHost.h"

#include <gmock/gmock.h>

namespace morvik::fx {
namespace {

using namespace std::chrono_literals;
using tilano::Dirty;

// An upper bound of twenty seconds, not a delay: a wait for an event ends as soon as the event is
// signalled.
constexpr uint32_t kPatienceMs = 20'000;

class FrameLoopTest : public ::testing::Test {
protected:
    // With its first frame over.
    Ref<ProbeView> ShowView() {
        const auto view = ProbeView::Create();
        view->Show();
        // A step of length zero gets the first frame done without moving the view's time.
        host.Step(0);
        view->framesProcessed = 0;
        return view;
    }

    test::RunningHost host;
};

TEST_F(FrameLoopTest, aStepIsOneFrameOfExactlyItsLength) {
    const auto view = ShowView();
    const auto pausedView = ShowView();
    pausedView->PauseRendering();
    host.Settle();
    // Showing the second view also stepped the first one, so its count has to start again here.
    view->framesProcessed = 0;

    for (int step = 1; step <= 200; ++step) {
        ASSERT_TRUE(host->StepRendering(0.25f));
        ASSERT_EQ(view->framesProcessed, step) << "a step is answered only when its views are processed";
    }
    host.Settle();

    // 200 steps of 0.25 make 50. As 0.25 has an exact binary form, the sum has no rounding error
    // and can be compared for equality.
    EXPECT_EQ(view->time, 50);
    EXPECT_EQ(pausedView->time, 0);
}

TEST_F(FrameLoopTest, aStepWaitsForAViewThatIsStillToBeHosted) {
    for (int round = 0; round < 50; ++round) {
        const auto view = ProbeView::Create();
        // Show is only queued, so the step may be asked for before the view is hosted. The rounds
        // give either order a chance.
        Post(Rule::HostLock, [view] { view->Show(); });

        ASSERT_TRUE(host->StepRendering(0.25f, kPatienceMs));
        ASSERT_GE(view->framesProcessed, 1);
        view->Dispose();
    }
}

TEST_F(FrameLoopTest, aStepThatTimedOutIsWithdrawn) {
    // With no view to process, nobody can answer within the millisecond. Had the step stayed
    // queued, the view that is shown next would process a frame for it.
    EXPECT_FALSE(host->StepRendering(0.25f, 1));

    const auto view = ProbeView::Create();
    view->Show();
    host.Settle();

    EXPECT_EQ(view->framesProcessed, 0);
}

TEST_F(FrameLoopTest, stepsOneTimelineThatIsNotPlaying) {
    const auto timeline = MakeRef<tilano::Timeline>();
    EXPECT_FALSE(host->StepTimeline(timeline, 3)) << "there is no device yet";
    const auto view = ShowView();
    timeline->TimelineInFrame = 0;
    timeline->TimelineDuration = 30;
    timeline->SetFrame(0);
    timeline->PlaybackState = tilano::PlaybackState::Stopped;

    // From frame 0, inside a range of 30, a step of 3 lands on frame 3. The timeline stays
    // stopped, and the views process just one frame.
    EXPECT_TRUE(host->StepTimeline(timeline, 3));

    EXPECT_NEAR(timeline->GetFrame(), 3, 1e-4);
    EXPECT_FALSE(timeline->IsPlaying());
    EXPECT_EQ(view->framesProcessed, 1);
}

TEST_F(FrameLoopTest, aRenderOnlyFrameDrawsButNeitherUpdatesNorProcesses) {
    const auto view = ShowView();
    ManualResetEvent drawn;
    {
        AutoHostLock lock;
        view->onUpdate = view->onProcess = [] { ADD_FAILURE(); };
        // The signal is queued for the time after drawing, so it proves that the frame got that
        // far although the callbacks above never ran.
        PostLater(Rule::RenderDispatcher, [&] { drawn.Signal(); });
    }

    host->RenderFrameOnly();

    EXPECT_TRUE(drawn.Wait(kPatienceMs));
    AutoHostLock lock;
    // Later frames do update and process, and would otherwise still report failures.
    view->onUpdate = view->onProcess = nullptr;
}

TEST_F(FrameLoopTest, drawsWhileSomethingChangesAndThenSleeps) {
    constexpr int kFrames = 5;
    const auto view = ShowView();
    ManualResetEvent lastFrame;
    {
        AutoHostLock lock;
        // Below five frames, each one marks the scene dirty and so asks for the next. The fifth
        // asks for nothing, and the loop may go to sleep.
        view->onProcess = [&] { view->framesProcessed < kFrames ? Dirty::SetDirty() : lastFrame.Signal(); };
    }

    host->ResumeRendering();
    ASSERT_TRUE(lastFrame.Wait(kPatienceMs));
    host.Settle();
    EXPECT_GT(view->time, 0);

    const int passes = Statistics::Instance().GetCurrentFrame();
    // Nobody signals this event, so it is a plain pause: 200 ms at 30 frames a second are six
    // periods. One pass is allowed for, as it may have been under way already.
    ManualResetEvent().Wait(200);  // six periods in which nothing may happen
    EXPECT_LE(Statistics::Instance().GetCurrentFrame() - passes, 1);
    view->Dispose();
}

TEST_F(FrameLoopTest, aViewWithoutASizeGetsNoDevice) {
    test::CapturedTraces traces;
    EXPECT_FALSE(host->WaitForGraphicsReady(kPatienceMs));
    const auto view = ProbeView::Create();
    // One side of zero is enough to make the size invalid. The view that follows has a proper size
    // and gets the device.
    view->Show({0, 8});
    host.Step(0);
    EXPECT_FALSE(host->WaitForGraphicsReady(0));
    EXPECT_FALSE(host->CaptureBackBuffer());
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "[FxHost] Invalid view dimensions"));

    const auto other = ShowView();
    EXPECT_TRUE(host->WaitForGraphicsReady(0));
}

TEST_F(FrameLoopTest, aViewMayRemoveAnotherInTheMiddleOfAPass) {
    const auto first = ShowView();
    Ref<ProbeView> second = ShowView();
    {
        AutoHostLock lock;
        second->onProcess = [] { ADD_FAILURE() << "it is no longer hosted"; };
        first->onUpdate = [&] {
            // The exchange leaves null behind, so a later update does not dispose of the view
            // twice, and the local reference keeps it alive during the call.
            if (const auto doomed = std::exchange(second, nullptr)) {
                doomed->Dispose();
            }
        };
    }

    host.Step(0);

    EXPECT_EQ(host->GetViews().size(), 1u);
    // Its callback refers to locals of this test, so the view has to go before they do.
    first->Dispose();
}

TEST_F(FrameLoopTest, refusesNullAndASecondHosting) {
    test::CapturedTraces traces;
    const auto view = ShowView();
    EXPECT_THAT(traces.Texts(TraceLevel::Error), testing::IsEmpty());

    EXPECT_FALSE(host->AddView(nullptr));
    EXPECT_FALSE(host->AddView(view));
    host->RemoveView(view);
    host->RemoveView(view);

    // One error each for the null view, the second hosting and the second removal.
    EXPECT_EQ(traces.Texts(TraceLevel::Error).size(), 3u);
    EXPECT_TRUE(host->GetViews().empty());
}

TEST_F(FrameLoopTest, tellsWhetherAChangeWasShown) {
    const auto view = ShowView();
    std::vector<bool> answers;
    const auto ask = [&] { CallWhenShown(view, [&](bool shown) { answers.push_back(shown); }); };

    ask();
    host.Step(0, 3);
    // The view is paused before another frame comes, so this change is never shown and the answer
    // is false.
    ask();
    view->PauseRendering();
    host.Step(0);

    EXPECT_THAT(answers, testing::ElementsAre(true, false));
}

TEST(FrameRateWatch, changesItsMindAfterTenFramesInARow) {
    FrameRateWatch watch;
    struct Case {
        int frames;
        std::chrono::milliseconds each;
        bool low;
    };
    // One watch goes through all the cases, so each builds on the one before. Nine frames of 25 ms
    // are not enough, and the one of 24 ms breaks the run; the next nine start over and the tenth
    // makes the rate low. It takes ten quick frames in a row to clear that again.
    for (const auto& [frames, each, low] : std::initializer_list<Case>{
             {9, 25ms, false}, {1, 24ms, false}, {9, 25ms, false}, {1, 25ms, true}, {9, 1ms, true}, {1, 1ms, false}}) {
        for (int frame = 0; frame < frames; ++frame) {
            watch.AddFrame(each);
        }
        EXPECT_EQ(watch.IsLow(), low) << frames << " of " << each.count() << " ms";
    }
}

}
}
