/*
 * Plays a timeline whose clip carries a tone and checks what is heard when the picture stops,
 * hides, jumps, falls behind or runs backwards. The fixture's constructor makes the movie,
 * attaches a media node to the loaded scene and starts playback from frame 0, so each test begins
 * with a running clip that is slow to open. Tests then draw frames through Speakers and compare
 * the number of sounds heard, and its counters tell whether a clip was opened again, kept its line
 * or skipped ahead.
 */
#include "content/LibraryManager.h"
#include "core/registry/ClassFactory.h"
#include "drawables/Sprite.h"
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
        test::ClipRecipe{.frames = 90, .sound = test::Tone(440, 3)}.Make(folder / "a.mp4");
        clip = MakeClip();
        // The clip goes into the loaded timeline, not into root, so tests hold the very node that
        // plays.
        CallAndWait(Rule::HostLock, [this] { scene->GetTimeline()->Attach(clip); });
        view->AddScene(*scene);
        Play(0);
        host->ResumeRendering();
    }

    Ref<tilano::Media> MakeClip() const {
        const auto made = ClassFactory::Instance().Create<tilano::Media>(tilano::Media::s_ClassNameHash);
        made->SetPath((folder / "a.mp4").native());
        made->InFrame = 0;
        // Six frames more than the 90 of the movie; Play runs further still, to frame 99.
        made->Duration = made->MediaDuration = 96;
        made->FramesPerSecond = test::kFramesPerSecond;
        return made;
    }

    void Play(RealFloat start) {
        scene->PlayFrames(start, 99, tilano::PlaybackMode::Once, 1, false, 0, tilano::Interpolate::NoEasing);
    }

    // Has the scene open its clip there, where it stands.
    void OpenAt(RealFloat frame) {
        scene->StopAtFrame(frame);
        CallAndWait(Rule::HostLock, [this] { clip->Stop(); });
        Speakers::DrawFrame();
    }

    // First of the members and so the last to be destroyed: the view, the scene and the clip are
    // released while it still exists.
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
    // Four ways to stop the picture, tried in turn on one running clip. Each must silence it and
    // let it be heard again afterwards, and the single opening counted at the end shows that none
    // of them made it open its file anew.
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
    for (int frame = 0; frame < 10; ++frame) {
        Speakers::PlayFramesLate(1, 0);
        EXPECT_EQ(Speakers::Listen(), 1) << frame;
    }
    scene->SetVisibility(true);
    EXPECT_EQ(Speakers::PlayFrames(4), 1);
    EXPECT_EQ(Speakers::CountOpenings(), 1);
}

TEST_F(ClipSound, isSilentInEachRoundUntilTheNodeComesThatItPlaysOn) {
    constexpr RealFloat turn = 30;
    // The clip becomes the source of an effect on a node that lasts from frame 30 to 30 + 70 =
    // 100. Started at 30 it is heard at once. Started at 0, the first ten drawn frames end well
    // before the node and are silent, and the next thirty pass its start.
    CallAndWait(Rule::HostLock, [this] {
        const auto screen = test::AddNode<tilano::TransformNode>(scene->GetTimeline(), u"Screen");
        screen->InFrame = turn;
        screen->Duration = 70;
        screen->AddEffect(MakeRef<tilano::MediaEffect>());
        static_cast<tilano::MediaEffect&>(*screen->GetEffects()[0]).MediaNode = clip;
        scene->GetTimeline()->Detach(clip);
        clip->SetParent(screen);
        clip->Reposition();
    });
    Play(turn);
    EXPECT_EQ(Speakers::PlayFrames(10), 1);
    Play(0);
    EXPECT_EQ(Speakers::PlayFrames(10), 0);
    EXPECT_EQ(Speakers::PlayFrames(30), 1);
}

TEST_F(ClipSound, joinsThePictureAlsoWhereThatHasGoneElsewhereSinceTheClipWasOpened) {
    // Opened for frame 60, the clip must then join at that frame, 1 and 22 frames after it, and 1
    // and 22 frames before it, so it has to correct its position in both directions.
    for (const RealFloat frame : {60, 61, 82, 59, 38}) {
        SCOPED_TRACE(frame);
        OpenAt(60);
        EXPECT_EQ(Speakers::Listen(), 0);
        Play(frame);
        EXPECT_EQ(Speakers::PlayFrames(4), 1);
    }
}

TEST_F(ClipSound, givesItsLineBackWhileItIsSilentButNotBeforeItsTurn) {
    const Ref<tilano::Media> next = MakeClip();
    // Loaded but never attached to a scene, this clip keeps a line of its own; it is the one left
    // when the count comes down to 1.
    ASSERT_TRUE(next->Load());
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    EXPECT_EQ(Speakers::CountLines(), 2);

    scene->Stop();
    EXPECT_TRUE(Speakers::LinesComeDownTo(1)) << "it was heard";
    OpenAt(60);
    EXPECT_EQ(Speakers::CountLines(), 2);
    EXPECT_TRUE(Speakers::LinesComeDownTo(1)) << "it was only opened";
    EXPECT_EQ(Speakers::CountLines(), 1) << "the next clip's";

    scene->Continue();
    EXPECT_EQ(Speakers::PlayFrames(4), 1);
}

TEST_F(ClipSound, catchesUpOnceABusyMomentIsOver) {
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    // The forty late frames must cause no skip, and the punctual ones after them exactly one: the
    // lag is made up in a single jump.
    Speakers::PlayFramesLate(40, 10);
    EXPECT_EQ(Speakers::CountSkips(), 0) << "it would stutter even more";
    Speakers::PlayFramesLate(35, 0);
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    EXPECT_EQ(Speakers::CountSkips(), 1);
}

// Each card is a scene that clicks while it turns, from frame 10 to 20.
TEST_F(ClipSound, ofCardsBesideMusicInterruptsNothingAndTakesALineOnlyWhileOneClicks) {
    const auto click = MakeRef<tilano::MediaClip>();
    test::ClipRecipe{.frames = 0, .sound = test::Tone(880, 1)}.Make(folder / "click.mp3");
    const std::string bytes = folder.Read("click.mp3");
    click->ID = 7;
    click->Data = Binary(bytes.data(), bytes.size());
    auto& library = tilano::LibraryManager::Instance().GetCurrentMediaClipLibrary();
    library.Add(click, false);
    const auto media = MakeRef<tilano::Media>();
    media->InFrame = 0;
    media->Duration = media->MediaDuration = 10;
    media->FramesPerSecond = test::kFramesPerSecond;
    const auto effect = MakeRef<tilano::MediaEffect>();
    effect->MediaClipID = 7;
    effect->MediaNode = media;
    const Ref<tilano::Timeline> table = test::AddTimeline(nullptr, u"Card");
    const auto face = test::AddNode<tilano::Sprite>(table, u"Face");
    face->InFrame = 10;
    face->Duration = 10;
    face->AddEffect(effect);
    const String card = files.Save(*table);
    // The card is saved while clip 7 is in the library, which is emptied before any card loads, so
    // the cards depend on what their file carries.
    library.Clear();
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    Speakers::SlowDown(0);

    std::vector<Ref<FxScene>> cards;
    for (int i = 0; i < 5; ++i) {
        cards.push_back(FxScene::Create(card, /*visible=*/true));
        view->AddScene(*cards.back());
    }
    EXPECT_EQ(Speakers::PlayFrames(5), 1);
    EXPECT_EQ(Speakers::CountLines(), 1);
    for (int click = 0; click < 3; ++click) {
        // Cards 0, 1 and 0 again play from frame 10. After 3 frames the face still clicks beside
        // the music; after 13 the card is past the face's end at 10 + 10 = 20 and only the music
        // is left. The second turn of card 0 must add no opening.
        cards[click % 2]->PlayFrames(10, 30, tilano::PlaybackMode::Once, 1, false, 0, tilano::Interpolate::NoEasing);
        EXPECT_EQ(Speakers::PlayFrames(3), 2) << click;
        EXPECT_EQ(Speakers::PlayFrames(10), 1) << click;
    }
    EXPECT_EQ(Speakers::CountOpenings(), 1 + 5) << "the music's, and each card's as it is loaded";
    EXPECT_EQ(Speakers::ListenToEach()[clip].breaks, 0);
}

TEST_F(ClipSound, isSilentWhereTheClipRunsBackwardsAndHoldsUpNobody) {
    EXPECT_EQ(Speakers::PlayFrames(2), 1);
    constexpr RealFloat start = 90;
    scene->PlayFrames(start, 0, tilano::PlaybackMode::Once, -1, false, 0, tilano::Interpolate::NoEasing);
    EXPECT_EQ(Speakers::PlayFrames(60), 0);
    // Silence must not slow the picture: at 30 frames a second, 60 steps of 0.033 seconds cover
    // 59.4 frames, so the scene would stand near 90 - 59.4 = 30.6.
    EXPECT_NEAR(scene->GetFrame(), start - 60 * 0.033f * test::kFramesPerSecond, 1.5f);
    EXPECT_EQ(Speakers::CountOpenings(), 1);
}

}
}
