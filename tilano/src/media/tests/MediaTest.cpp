/*
 * Tests how a Media node turns timeline frames into orders for its player. The node's factory
 * method is overridden to return a player that writes each order as a word into a log on the node,
 * such as "load@1 play 1 1.1". Each test updates the node at chosen frames and compares the words
 * that were added since the last look.
 */
#include "media/Media.h"

#include "testing/CapturedTraces.h"
#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

// What the node's players were told.
struct Calls {
    std::string words;
    IMediaPlayer::Clip clip;
    RealFloat volume = -1;
    bool canLoad = true;

    bool Note(const std::string& word) {
        // Returns true, so the player's methods can return the call itself as their success.
        words += (words.empty() ? "" : " ") + word;
        return true;
    }
};

struct NotingPlayer : IMediaPlayer {
    explicit NotingPlayer(Calls& calls) : calls(calls) {}

    bool Load(const Clip& clip) override {
        calls.clip = clip;
        // The attempt is noted before canLoad is looked at, so a failed load is in the log too.
        return calls.Note(Format("load@%g", clip.startTime).ToStdString()) && calls.canLoad;
    }
    void Update(RealFloat time) override { calls.Note(Format("%g", time).ToStdString()); }
    bool Play() override { return calls.Note("play"); }
    bool Pause() override { return calls.Note("pause"); }
    bool Stop() override { return calls.Note("stop"); }
    bool BindToTexture(const Ref<TextureLocation>&) override { return true; }
    bool SetVolume(RealFloat volume) override {
        calls.volume = volume;
        return true;
    }

    Calls& calls;
};

struct NotingMedia : Media {
    Ref<IMediaPlayer> CreatePlayer() const override { return MakeRef<NotingPlayer>(calls); }

    // Mutable because CreatePlayer is const. The players keep a reference, so the log carries on
    // when the node makes a new one.
    mutable Calls calls;
};

// From the timeline's frame 100 on it shows seconds 1 to 5 of a clip that has ten frames a second.
struct MediaTest : testing::Test {
    MediaTest() {
        // Frame 110 is ten frames into the node, so clip frame 10 + 10 = 20, which is second 2 at
        // ten a second.
        media->InFrame = 100;
        media->Duration = 40;
        media->MediaInFrame = 10;
        media->MediaDuration = 40;
        media->FramesPerSecond = 10;
    }

    std::string UpdateAt(std::initializer_list<RealFloat> frames) {
        for (const RealFloat frame : frames) {
            media->Update(stage.device, 0, frame, true);
        }
        // Empties the log as it returns it, so each call reports just what happened since the one
        // before.
        return std::exchange(media->calls.words, {});
    }

    test::Stage stage;
    const Ref<NotingMedia> media = test::Add<NotingMedia>(*stage.root);
};

TEST_F(MediaTest, loadsWhenItIsDueAndAgainAfterAJump) {
    EXPECT_EQ(UpdateAt({99}), "");
    EXPECT_EQ(UpdateAt({100, 101, 110}), "load@1 play 1 1.1 2");
    // One step back counts as a jump and loads anew, and so does 109 to 120, while 101 to 110
    // above simply plays on.
    EXPECT_EQ(UpdateAt({109}), "stop load@1.9 play 1.9");
    EXPECT_EQ(UpdateAt({120}), "stop load@3 play 3");
    EXPECT_EQ(UpdateAt({140}), "stop");
}

TEST_F(MediaTest, isSilentBeforeItsTurnWhereOneThatIsLoadedAheadWaits) {
    media->Load();
    media->Pause();
    media->Resume();
    // The first three words come from the calls above. The update at 0 adds none, and at 100 the
    // node goes on with the player it already has.
    EXPECT_EQ(UpdateAt({0, 100, 110}), "load@1 pause play 1 2");
    EXPECT_EQ(UpdateAt({0, 50}), "stop");
    EXPECT_EQ(UpdateAt({100}), "load@1 play 1");
}

TEST_F(MediaTest, playsItsLastFrameOnceHoweverOftenItIsUpdatedThere) {
    UpdateAt({138});

    // Frame 139 is the last, at (10 + 39) / 10 = 4.9 s. It is shown and stopped in one update, and
    // further updates there must not load it again.
    EXPECT_EQ(UpdateAt({139, 139, 139.5f}), "4.9 stop");
    EXPECT_EQ(UpdateAt({100}), "load@1 play 1");
}

TEST_F(MediaTest, stoppedByItsOwnerItGoesOnWhereTheTimelineIs) {
    UpdateAt({100, 105, 110});
    media->Stop();
    EXPECT_EQ(UpdateAt({111, 112}), "stop load@2.1 play 2.1 2.2");
}

TEST_F(MediaTest, aClipAtAnotherSpeedLastsAsLongAsTheNode) {
    media->MediaDuration = 80;
    UpdateAt({130});
    // 80 clip frames in 40 node frames is double speed: frame 135 is 10 + 35 * 2 = 80, or 8 s.
    // With 20 clip frames, frame 139 is 10 + 39 * 0.5 = 29.5, or 2.95 s.
    EXPECT_EQ(UpdateAt({135, 139}), "8 8.8 stop");

    media->MediaDuration = 20;
    UpdateAt({135});
    EXPECT_EQ(UpdateAt({139, 140}), "2.95 stop");
}

TEST_F(MediaTest, aPauseOutlastsAJump) {
    std::vector<Media::State> states;
    UpdateAt({110});
    media->OnStateChange.connect([&](Media::State state) { states.push_back(state); });

    media->Pause();
    // The jump needs a fresh load, but no "play" follows it, only the update that fetches the
    // picture for 1.5 s.
    EXPECT_EQ(UpdateAt({105}), "pause stop load@1.5 1.5");
    media->Resume();
    EXPECT_EQ(UpdateAt({106}), "play 1.6");

    using enum Media::State;
    EXPECT_EQ(states, (std::vector{Paused, Stopped, Loaded, Playing}));
}

TEST_F(MediaTest, underAHiddenParentItIsLeftAloneUntilItsEnd) {
    stage.root->SetVisible(false);
    EXPECT_EQ(UpdateAt({100}), "");

    stage.root->SetVisible(true);
    UpdateAt({101});
    stage.root->SetVisible(false);
    // While hidden it gets no updates and is not stopped either. Its last frame, 139, still ends
    // it and frees the player.
    EXPECT_EQ(UpdateAt({102, 138}), "");
    EXPECT_EQ(UpdateAt({139}), "stop");
}

TEST_F(MediaTest, aFailedLoadIsTriedAgain) {
    const test::CapturedTraces traces;
    media->calls.canLoad = false;
    EXPECT_EQ(UpdateAt({100}), "load@1");
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "IMediaPlayer::Load failed\n"));

    media->calls.canLoad = true;
    // A failure does not mark the node as done, so the very next update tries again.
    EXPECT_EQ(UpdateAt({101}), "load@1 play 1.1");
}

TEST_F(MediaTest, decodesOnlyTheTracksItNeeds) {
    media->SetPath(u"song.MP3");
    media->Load();
    // The ending decides, whatever its case: a song has no pictures to decode. Below, a volume of
    // 0 drops the sound.
    EXPECT_TRUE(media->calls.clip.audio && !media->calls.clip.video);

    media->SetPath(u"clip.mp4");
    media->Volume = 0;
    media->Load();
    EXPECT_TRUE(!media->calls.clip.audio && media->calls.clip.video);
}

TEST_F(MediaTest, fadesOutLogarithmically) {
    media->Volume = 0.5f;
    media->OutroVolumeRampStartTime = 2;
    media->OutroVolumeRampDuration = 2;
    // The ramp runs in clip time from second 2 to 4, which is frame 110 to 130. Halfway, at frame
    // 120, the factor is 1 - log10(1 + 9 * 0.5) = 0.2596, and it multiplies the node's own volume
    // of 0.5.
    for (const auto& [frame, factor] : {std::pair(105.0f, 1.0), {110, 1}, {120, 0.2596}, {130, 0}, {135, 0}}) {
        UpdateAt({frame});
        EXPECT_NEAR(media->calls.volume, 0.5 * factor, 0.0001) << frame;
    }
}

}
}
