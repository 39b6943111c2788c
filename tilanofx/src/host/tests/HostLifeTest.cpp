/*
 * Starts and stops the host, often while something still uses it, and checks what is left:
 * threads, descriptors, callers who wait, views, texture memory, modes and settings. A RunningHost
 * covers one life, and several tests end it early with FxHost::Shutdown; GetHost then starts a new
 * one. A SettingsFile has to exist before the host that is to read it.
 */
#include "content/LibraryManager.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/TextureLibrary.h"
#include "host/tests/ProbeView.h"
#include "scene/Dirty.h"
#include "testing/CapturedTraces.h"
#include "testing/ProcessCounts.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "testing/fx/RunningHost.h"

#include <gmock/gmock.h>
#include <malloc.h>

namespace morvik::fx {
namespace {

using namespace tilano;
using test::RunningHost;

TEST(HostLife, leavesNoThreadOrDescriptorBehind) {
    const test::SettingsFile watched(test::SettingsFile::kMonitored);
    const auto live = [] {
        RunningHost host;
        // Still referenced when Shutdown runs, so a view that outlives its host is part of each
        // life.
        const auto outlivesTheHost = host.AddView();
        FxHost::Shutdown();
    };
    // One life goes uncounted, so that what is set up once per process is already in the numbers.
    // After fifty more, even a leak of one per life stands out.
    live();
    const auto threads = test::CountThreads();
    const auto descriptors = test::CountDescriptors();

    for (int life = 0; life < 50; ++life) {
        live();
    }

    EXPECT_FALSE(FxHost::Instance().IsInitialized());
    // An ended thread may take a moment to vanish from the count, so this waits; descriptors are
    // compared at once.
    EXPECT_TRUE(test::ThreadsComeDownTo(threads));
    EXPECT_EQ(test::CountDescriptors(), descriptors);
}

TEST(HostLife, aGoodRunWarnsOnlyThatAViewHasNoContextYet) {
    test::CapturedTraces traces;
    {
        // The host ends inside this scope, so warnings from its shutdown count too.
        RunningHost host;
        const auto view = host.AddView();
        host.Step(0.04f, 3);
    }
    EXPECT_THAT(traces.Texts(TraceLevel::Warning), testing::ElementsAre(testing::HasSubstr("InitGestureThresholds")));
}

TEST(HostLife, shutdownReleasesEverybodyWhoWaits) {
    RunningHost host;
    ManualResetEvent asking;
    auto stepper = std::async(std::launch::async, [&] {
        // Signalled just before the call, so the shutdown may come before or after the step is
        // queued. It must return false either way, since no view is there to answer it.
        asking.Signal();
        return host->StepRendering(1);
    });
    const auto afterAFrame = host->GetRenderDispatcher()->Enqueue([] { return 7; });
    asking.Wait();

    FxHost::Shutdown();

    EXPECT_FALSE(stepper.get());
    EXPECT_TRUE(afterAFrame->IsDone());
    // The work was never run: this is the empty value, not 7.
    EXPECT_EQ(afterAFrame->GetValue(), 0);
}

TEST(HostLife, shutdownAnswersWhoeverStillWaitsForASnapshot) {
    RunningHost host;
    test::SceneFolder files;
    const Ref<FxScene> scene = files.Load(*test::AddTimeline(nullptr, u"Root"));
    const auto snapshot = scene->GetSnapshot({}, 1);
    EXPECT_FALSE(snapshot->IsSet()) << "no view has had a surface";

    FxHost::Shutdown();

    // Says only that the waiting is over, not that there is a picture.
    EXPECT_TRUE(snapshot->IsSet());
}

TEST(HostLife, aThreadThatShutdownWaitsForStillGetsTheHost) {
    RunningHost host;
    const auto view = ProbeView::Create();
    view->Show();
    // The temporary jthread is joined at the end of its statement, so the handler does not return
    // until the other thread has its answer. If GetHost waited for the shutdown to finish, the two
    // would wait for each other forever.
    const auto askFromAnotherThread = [](const Ref<FxView>&) { std::jthread([] { EXPECT_TRUE(FxHost::GetHost()); }); };
    host->m_onViewRemoved.connect(askFromAnotherThread);

    FxHost::Shutdown();

    host->m_onViewRemoved.clear();
    // Asking for the host in the middle of the shutdown has not started it again.
    EXPECT_FALSE(host->IsInitialized());
}

TEST(HostLife, aSceneIsReadAheadWhileAnotherThreadStopsTheHost) {
    RunningHost host;
    test::SceneFolder files;
    const Ref<Timeline> root = test::AddTimeline(nullptr, u"Root");
    for (int child = 0; child < 50; ++child) {
        test::AddTimeline(root, u"Child");
    }
    const String path = files.Save(*root);

    for (int round = 0; round < 20; ++round) {
        // Starts the host again, as the round before has stopped it. The stopper is joined at the
        // end of each round.
        FxHost::GetHost();
        const std::jthread stopper(&FxHost::Shutdown);
        ASSERT_TRUE(SceneLoader::CreateInstance(path)->PreLoad());
    }
}

TEST(HostLife, viewsComeAndGoFromManyThreadsWhileFramesAreDrawn) {
    constexpr int kThreads = 4;
    constexpr int kRounds = 150;
    // With the rate unlocked and rendering not on demand, frames follow one another without a
    // pause while the views come and go.
    const test::SettingsFile racing("<UnlockFPS>true</UnlockFPS><RenderOnDemand>false</RenderOnDemand>");
    RunningHost host;
    host->ResumeRendering();

    const auto churn = [&] {
        for (int round = 0; round < kRounds; ++round) {
            const auto view = ProbeView::Create();
            view->Show();
            // Captures a bare pointer, because a reference would keep the view alive. The call is
            // dropped if the view has gone by then.
            PostWhileHeld(Rule::Timeline, view.get(), [view = view.get()] { view->PauseRendering(); });
            switch (round % 4) {
                case 0:
                    host->StepRendering(0);
                    break;
                case 1:
                    view->Dispose();
                    break;
                case 2:
                    Post(Rule::Timeline, view, [] {});  // the render thread drops the last reference
                    break;
                default:
                    view->ReleaseSurface();
            }
        }
    };
    std::vector<std::jthread> threads;
    std::generate_n(std::back_inserter(threads), kThreads, [&] { return std::jthread(churn); });
    // Destroying a jthread joins it, so every round is over before the host settles.
    threads.clear();

    host.Settle();
    EXPECT_TRUE(host->GetViews().empty());
}

TEST(HostLife, aTrimGivesBackTheMemoryOfTexturesAndKeepsThePicture) {
    constexpr int kTextures = 16;
    constexpr int kSide = 1024;
    // A sanitiser brings its own allocator, which leaves glibc's statistics at zero.
    if (mallinfo2().uordblks == 0) {
        GTEST_SKIP() << "a sanitiser's heap keeps what is freed";
    }
    const RunningHost host(RunningHost::Graphics::Real);
    const Ref<FxView> view = host.AddView();
    test::SceneFolder files;
    // Builds the scene in a function of its own, so that its references to the textures are gone
    // before memory is measured. Clearing the library then makes the view load them from the file.
    const auto saveScene = [&] {
        const Ref<Timeline> root = test::MakeScene(64, 48);
        for (int i = 0; i < kTextures; ++i) {
            test::AddSprite(*root, {0, 0, 64, 48}, test::MakePlainTexture(kSide, kSide, test::colors::kRed));
        }
        return files.Save(*root);
    };
    const String file = saveScene();
    LibraryManager::Instance().GetCurrentTextureLibrary().Clear();
    view->AddChild(FxScene::Create(file, /*visible=*/true));
    host.Step(0);
    const auto before = test::CountResidentBytes();

    host->TrimMemory();

    // 16 * 1024 * 1024 * 3 bytes are 48 MiB, three quarters of what the textures take at four
    // bytes per pixel.
    EXPECT_TRUE(test::ResidentBytesComeDownTo(before - kTextures * kSide * kSide * 3));
    EXPECT_EQ(*host->CaptureBackBuffer()->Pixels.Value().Pointer(), 255);
}

TEST(HostLife, linksStayUnresolvedOnlyInPreview) {
    RunningHost host;
    // Unresolved links are refused until preview is on, and preview cannot be taken away while
    // they depend on it. Neither mode outlives the host.
    EXPECT_FALSE(host->AddHostMode(HOST_MODE_UNRESOLVED_LINKS));
    EXPECT_TRUE(host->AddHostMode(HOST_MODE_PREVIEW));
    EXPECT_TRUE(host->AddHostMode(HOST_MODE_UNRESOLVED_LINKS));
    EXPECT_FALSE(host->RemoveHostMode(HOST_MODE_PREVIEW));
    EXPECT_TRUE(host->InHostMode(HOST_MODE_PREVIEW));

    FxHost::Shutdown();
    EXPECT_FALSE(FxHost::GetHost()->InHostMode(HOST_MODE_PREVIEW));
}

TEST(HostSettings, theRateIsAWholeNumberAboveZero) {
    // A fraction is cut off, not rounded, so 59.9 gives 59. Zero and text that is no number fall
    // back to 30.
    for (const auto& [text, rate] : {std::pair{"59.9", 59}, {"0", 30}, {"45", 45}, {"fast", 30}}) {
        const test::SettingsFile file(std::string("<MaxFPS>") + text + "</MaxFPS>");
        RunningHost host;
        EXPECT_EQ(host->GetTargetFPS(), rate) << text;
    }
}

TEST(HostSettings, aChangedFileReachesTheRunningDevice) {
    const std::string monitored = test::SettingsFile::kMonitored + "<EnableDepthBuffer>false</EnableDepthBuffer>";
    const test::SettingsFile file(monitored);
    RunningHost host;
    const auto view = host.AddView();
    ASSERT_FALSE(GraphicsDevice::GetUseDepthBuffer());
    test::CapturedTraces traces;

    // The file still says false for the depth buffer, but drawing front to back turns it on all
    // the same. The unlocked rate is there for its trace, which tells that the change has arrived.
    file.Write(monitored + "<EnableFrontToBack>true</EnableFrontToBack><UnlockFPS>true</UnlockFPS>");
    ASSERT_TRUE(traces.WaitFor("Setting Unlock Framerate to: Enabled"));

    AutoHostLock lock;
    EXPECT_TRUE(GraphicsDevice::GetUseDepthBuffer());
    EXPECT_EQ(host->GetGraphicsDevice()->GetDrawMode(), DeviceDrawMode::FrontToBack);
}

}
}
