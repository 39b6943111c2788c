/*
 * Plays previews in short steps through Speakers and checks how many sounds are heard in step
 * after starts, seeks, pauses, a lost surface and repeats of the music. Two are expected where a
 * video and the music sound together, one where photos have music. The count of openings runs on
 * through a test, so each check of it includes the earlier ones. The last test checks that seeking
 * does not hold up a scene in another view.
 */
#include "highlight/player/tests/PlayerTest.h"

#include "host/FxHost.h"
#include "testing/fx/ControlScenes.h"
#include "testing/fx/Speakers.h"

namespace morvik::zarvo {
namespace {

using test::Speakers;

// A preview of two videos with music, on a machine that takes 1.3 seconds to open a clip while the film waits for it.
class SoundInStep : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        // Undoes the binding of the base class: with an encoder, videos would wait for each of
        // their pictures.
        player->BindToEncoder(nullptr);
        host->SetTargetFPS(500);
        host->ResumeRendering();
        Speakers::SlowDown(1300);
        const auto generator = MakeGenerator("drift", {Video("a.mp4", 180), Photo("b.jpg"), Video("c.mp4", 180)});
        generator->setMediaVolumePercentage(0.5f);
        Load(generator->renderToScript());
    }

    const Speakers speakers;
};

TEST_F(SoundInStep, throughStartsSeeksPausesAndChangesOfSurface) {
    player->startPlayback();
    EXPECT_EQ(Speakers::PlayFrames(10), 2);
    // Ten frames of 33 ms make 330 ms. Had the 1300 ms of an opening been counted, the position
    // would lie far beyond.
    EXPECT_LE(player->getCurrentPlaybackPositionMs(), 330) << "what the opening costs is no part of the film";
    EXPECT_EQ(Speakers::CountOpenings(), 1) << "only the music is not opened ahead";

    for (const int timeMs : {9000, 2000, 2500}) {
        player->seekToTimeMs(timeMs);
        EXPECT_EQ(Speakers::PlayFrames(5), 2);
        EXPECT_LE(player->getCurrentPlaybackPositionMs(), timeMs + 165);
    }
    // One opening at the start and one for each of the three seeks. The pauses and the change of
    // surface below must add none.
    EXPECT_EQ(Speakers::CountOpenings(), 4) << "the music's";

    for (int pause = 0; pause < 5; ++pause) {
        player->pausePlayback();
        EXPECT_EQ(Speakers::PlayFrames(2), 0);
        player->startPlayback();
        EXPECT_EQ(Speakers::PlayFrames(5), 2);
    }

    player->clearSurface();
    EXPECT_EQ(Speakers::ListenInStep(), 0);
    Speakers::Pass(700);
    Show(*player, window);
    EXPECT_EQ(Speakers::PlayFrames(3), 2);

    // Plays on in whole frames to about a second before the end. With 12000 ms in all and a
    // position of 3000, that is 8000 / 33 = 242 frames.
    Speakers::PlayFrames(static_cast<int>(player->getPlaybackTimeMs() - 1000 - player->getCurrentPlaybackPositionMs()) /
                         33);
    EXPECT_EQ(Speakers::CountOpenings(), 4);
    EXPECT_EQ(Speakers::PlayFrames(1), 2);
}

TEST_F(SoundInStep, whereTheMusicRepeats) {
    const auto music = std::make_shared<test::MusicItem>(1000);
    music->filename = test::ClipRecipe{.frames = 0, .sound = test::Tone(440, 1)}.Make(folder / "music.wav");
    const auto generator = MakeGenerator("drift", {Photo("d.jpg"), Photo("e.jpg")});
    generator->setMusic(music);
    const auto rendered = generator->renderToScript();
    // The script is already rendered here, so the item changes beneath it.
    music->endMs = 700;  // the application has trimmed it since
    Load(rendered);
    player->startPlayback();
    // 80 frames of 33 ms are 2640 ms, so music of 1000 ms, or of 700, has to begin again on the
    // way without a silent frame.
    for (int frame = 0; frame < 80; ++frame) {
        ASSERT_EQ(Speakers::PlayFrames(1), 1) << frame;
    }
    EXPECT_EQ(Speakers::CountOpenings(), 1);

    // The ten frames run to about 2230 ms and so cross a repeat with either length, at 2000 or at
    // 2100.
    player->seekToTimeMs(1900);
    EXPECT_EQ(Speakers::PlayFrames(10), 1);
}

TEST_F(SoundInStep, leavesOtherViewsTheTimeBetweenItsFrames) {
    const Ref<fx::FxScene> other = test::SceneFolder().Load(*test::AddTimeline(nullptr, u"Root"));
    const Ref<fx::FxView> view = host.AddView();
    view->AddScene(*other);
    other->PlayFrames(0, 99, tilano::PlaybackMode::Once, 1, false, 0, tilano::Interpolate::NoEasing);
    for (const bool plays : {true, false}) {
        SCOPED_TRACE(plays);
        plays ? player->startPlayback() : player->pausePlayback();
        Speakers::PlayFrames(2);
        const float start = other->GetFrame();
        for (int timeMs = 2000; timeMs < 2400; timeMs += 100) {
            CallAndWait(fx::Rule::HostLock, [&] {
                player->seekToTimeMs(timeMs);
                Speakers::Pass(300);
            });
            Speakers::PlayFrames(1);
        }
        // Four seeks with 300 ms each make 1.2 seconds, and the other scene must have moved on by
        // at least as many frames.
        EXPECT_GE(other->GetFrame(), start + 4 * 0.3f * test::kFramesPerSecond);
    }
}

}
}
