#include "core/registry/ClassFactory.h"
#include "media/MediaEffect.h"
#include "testing/engine/Clips.h"
#include "testing/fx/ControlScenes.h"
#include "testing/fx/Speakers.h"

#include "host/FxHost.h"

namespace morvik::fx {
namespace {

using test::Speakers;

// A scene that plays a clip of three seconds, on a machine that takes 1.3 seconds to open it.
struct ClipSound : test::DrawingJvmTest {
    ClipSound() {
        Speakers::SlowDown(1300);
        host->SetTargetFPS(500);
        const Ref<tilano::Timeline> root = test::AddTimeline(nullptr, u"Root");
        root->Dimensions = {64, 48};
        scene = files.Load(*root);
        CallAndWait(Rule::HostLock, [this] {
            clip = ClassFactory::Instance().Create<tilano::Media>(tilano::Media::s_ClassNameHash);
            clip->SetPath(test::ClipRecipe{.frames = 90, .sound = test::Tone(440, 3)}.Make(folder / "a.mp4").native());
            clip->InFrame = 0;
            clip->Duration = clip->MediaDuration = 96;
            clip->FramesPerSecond = test::kFramesPerSecond;
            scene->GetTimeline()->Attach(clip);
        });
        view->AddScene(*scene);
        Play(0);
        host->ResumeRendering();
    }

    void Play(RealFloat start) {
        scene->PlayFrames(start, 99, tilano::PlaybackMode::Once, 1, false, 0, tilano::Interpolate::NoEasing);
    }

    const Speakers speakers;
    test::TemporaryFolder folder;
    test::SceneFolder files;
    Ref<FxView> view = host.AddView();
    Ref<FxScene> scene;
    Ref<tilano::Media> clip;
};

TEST_F(ClipSound, waitsWhereverThePictureDoesAndGoesOnWithIt) {
    struct Case {
        const char* what;
        std::function<void()> stop;
        std::function<void()> goOn;
    };
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    for (const auto& [what, stop, goOn] : std::initializer_list<Case>{
             {"the view", [&] { view->PauseRendering(); }, [&] { view->ResumeRendering(); }},
             {"the timeline", [&] { scene->Stop(); }, [&] { scene->Continue(); }},
             {"out of the view", [&] { view->RemoveScene(*scene); }, [&] { view->AddScene(*scene); }},
             {"the host", [&] { host->PauseRendering(); }, [&] { host->ResumeRendering(); }}}) {
        SCOPED_TRACE(what);
        stop();
        test::RunningHost::Settle();
        EXPECT_EQ(Speakers::ListenInStep(), 0);
        Speakers::Pass(700);
        goOn();
        EXPECT_EQ(Speakers::PlayFrames(4), 1);
    }
    EXPECT_EQ(Speakers::CountOpenings(), 1);
}

TEST_F(ClipSound, goesOnWhileThePictureIsOnlyHidden) {
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    scene->SetVisibility(false);
    Speakers::Pass(300);
    EXPECT_EQ(Speakers::Listen(), 1);
    scene->SetVisibility(true);
    EXPECT_EQ(Speakers::PlayFrames(4), 1);
}

TEST_F(ClipSound, isSilentInEachRoundUntilTheNodeComesThatItPlaysOn) {
    constexpr RealFloat turn = 30;
    CallAndWait(Rule::HostLock, [this] {
        const auto screen = test::AddNode<tilano::TransformNode>(scene->GetTimeline(), u"Screen");
        screen->InFrame = turn;
        screen->Duration = 70;
        screen->AddEffect(MakeRef<tilano::MediaEffect>());
        static_cast<tilano::MediaEffect&>(*screen->GetEffects()[0]).MediaNode = clip;
        scene->GetTimeline()->Detach(clip);
        clip->SetParent(screen);
    });
    Play(turn);
    EXPECT_EQ(Speakers::PlayFrames(10), 1);
    Play(0);
    EXPECT_EQ(Speakers::PlayFrames(10), 0);
    EXPECT_EQ(Speakers::PlayFrames(30), 1);
}

TEST_F(ClipSound, catchesUpOnceABusyMomentIsOver) {
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    Speakers::PlayFramesLate(40, 10);
    EXPECT_EQ(Speakers::CountSkips(), 0) << "it would stutter even more";
    Speakers::PlayFramesLate(35, 0);
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    EXPECT_EQ(Speakers::CountSkips(), 1);
}

TEST_F(ClipSound, isNotWaitedForWhereTheClipRunsBackwards) {
    scene->PlayFrames(95, 0, tilano::PlaybackMode::Once, -1, false, 0, tilano::Interpolate::NoEasing);
    Speakers::PlayFrames(8);
    EXPECT_EQ(scene->GetFrame(), 0) << "each frame opens it anew";
}

}
}
