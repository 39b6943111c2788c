#include "highlight/player/tests/PlayerTest.h"

#include "host/FxHost.h"
#include "testing/fx/Speakers.h"

namespace morvik::zarvo {
namespace {

using test::Speakers;

// A preview of two videos with music, on a machine that takes 1.3 seconds to open a clip while the film waits for it.
class SoundInStep : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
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
    EXPECT_LE(player->getCurrentPlaybackPositionMs(), 330) << "what the opening costs is no part of the film";
    EXPECT_EQ(Speakers::CountOpenings(), 1) << "only the music is not opened ahead";

    for (const int timeMs : {9000, 2000, 2500}) {
        player->seekToTimeMs(timeMs);
        EXPECT_EQ(Speakers::PlayFrames(5), 2);
        EXPECT_LE(player->getCurrentPlaybackPositionMs(), timeMs + 165);
    }
    EXPECT_EQ(Speakers::CountOpenings(), 5) << "the music's, and a video that was sought within";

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

    Speakers::PlayFrames(static_cast<int>(player->getPlaybackTimeMs() - 1000 - player->getCurrentPlaybackPositionMs()) /
                         33);
    EXPECT_EQ(Speakers::CountOpenings(), 5);
    EXPECT_EQ(Speakers::PlayFrames(1), 2);
}

}
}
