/*
 * Drives a real MediaPlayer with a fake reader, track, encoder and texture slot, and checks which
 * frame is on show at which time. The test offers numbered frames to the track, the player's own
 * thread reads them into its queue, and Update moves the due one into the slot, whose texture ID
 * tells the number. Updates that have to wait run on a second thread while the test supplies the
 * frame or changes the track's status. Bindings are made before Load, and Play or Pause follows
 * it.
 */
#include "media/MediaPlayer.h"

#include "media/tests/Fakes.h"
#include "scene/Dirty.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/TestHost.h"

#include <gtest/gtest.h>

#include <future>
#include <thread>

namespace morvik::tilano {
namespace {

using namespace std::chrono_literals;

struct FakeReader : IMediaReader {
    bool Open(const IMediaPlayer::Clip&) override { return true; }
    // Lands on the whole second at or before the request, as a seek to 2.5 reports 2. The player
    // has to count from the reported time and not from the one it asked for.
    bool Seek(RealFloat time, RealFloat* actual) override {
        *actual = std::floor(time);
        return canSeek;
    }
    Ref<IMediaReaderTrack> GetTrack(MediaTrackType type) const override {
        return type == MediaTrackType::Audio ? audio : video;
    }
    MediaStatus GetStatus() const override { return MediaStatus::Ready; }

    bool canSeek = true;
    // Null unless a test sets it, so a player has no sound by default.
    Ref<FakeTrack> audio;
    Ref<FakeTrack> video = MakeRef<FakeTrack>(MediaTrackType::Video);
};

// On a machine without an audio device.
struct PlayerOfFakes : MediaPlayer {
    Ref<IMediaReader> CreateReader() const override { return reader; }
    Ref<IAudioDevice> CreateAudioDevice() const override { return nullptr; }

    const Ref<FakeReader> reader = MakeRef<FakeReader>();
};

struct MediaPlayerTest : testing::Test {
    MediaPlayerTest() {
        // Updates then show the newest due frame that is there. A test that needs exact pictures
        // sets this to true or binds an encoder, which makes updates wait as well.
        host.isFrameExact = false;
        SetHostInterface(&host);
        player->BindToTexture(slot);
    }
    ~MediaPlayerTest() override { SetHostInterface(nullptr); }

    int ShownAt(RealFloat time) {
        player->Update(time);
        return slot->Shown();
    }

    // The update must be waiting when this returns.
    std::future<int> BeginUpdate(RealFloat time) {
        // Update runs on another thread, so the test can go on to offer the frame for which it
        // waits. No result within 30 ms counts as waiting.
        auto update = std::async(std::launch::async, [=, this] { return ShownAt(time); });
        EXPECT_EQ(update.wait_for(30ms), std::future_status::timeout);
        return update;
    }

    test::TestHost host;
    test::CapturedTraces traces;
    const Ref<Slot> slot = MakeRef<Slot>();
    const Ref<PlayerOfFakes> player = MakeRef<PlayerOfFakes>();
    // Bound to the reader's first video track. It has to be declared after the player, and a test
    // that gives the reader another track must not use it for that one.
    FakeTrack& video = *player->reader->video;
};

TEST_F(MediaPlayerTest, showsEachDueFrameOnceCountingFromWhereTheReaderStarted) {
    video.Offer({0, 1, 2, 3, 4});
    // The seek lands on 2, so time 2.5 stands for the clip's second 2 and frame 3 is due at 3.5.
    // That is why 3.4 still shows frame 2.
    ASSERT_TRUE(player->Load({.startTime = 2.5f}) && player->Play());
    ASSERT_TRUE(video.WaitUntilDrained());

    EXPECT_EQ(ShownAt(2.5f), 2);
    EXPECT_EQ(ShownAt(3.4f), 2);
    EXPECT_EQ(ShownAt(3.4999f), 3) << "a rounding error short of the frame";
    EXPECT_EQ(ShownAt(100), 4) << "on screen the newest frame stays while the decoder is late";
    // Frames 0 and 1 lie before the start and never reach the slot, which changes for 2, 3 and 4.
    EXPECT_EQ(slot->changes, 3);
}

TEST_F(MediaPlayerTest, catchesUpWithAClipThatPlaysFasterThanItsQueueIsEmptied) {
    video.Offer({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11});
    ASSERT_TRUE(player->Load({}) && player->Play());
    EXPECT_EQ(ShownAt(0), 0);

    // What this shows depends on how far the reading thread has come, so the result is ignored.
    // The exact check comes after the track has been drained.
    ShownAt(10);
    ASSERT_TRUE(video.WaitUntilDrained());

    EXPECT_EQ(ShownAt(11), 11);
}

TEST_F(MediaPlayerTest, asksForFramesUntilTheDuePictureIsShown) {
    struct Case {
        const char* what;
        RealFloat time;
        MediaStatus status;
        bool asks;
    };
    video.Offer({0, 1});
    ASSERT_TRUE(player->Load({}) && player->Play() && video.WaitUntilDrained());
    // The newest frame is 1, so at time 1 nothing is missing. At time 5 another frame is worth
    // asking for only while the track may still deliver one.
    for (const auto& [what, time, status, asks] :
         std::initializer_list<Case>{{"it is shown", 1, MediaStatus::Active, false},
                                     {"it is still to come", 5, MediaStatus::Active, true},
                                     {"it will never come", 5, MediaStatus::Done, false}}) {
        SCOPED_TRACE(what);
        video.status = status;
        // The flag is shared by all, so whatever the last case left in it has to go before the
        // update that is judged.
        Dirty::ClearDirty();
        EXPECT_EQ(ShownAt(time), 1);
        EXPECT_EQ(Dirty::IsDirty(), asks);
    }
}

TEST_F(MediaPlayerTest, aPictureIsExactAlsoIfThePumpComesToRestMeanwhile) {
    struct Track : FakeTrack {
        using FakeTrack::FakeTrack;
        // Puts in the frame of the start time and the one after it, so a restart at 7 makes 7 and
        // 8 available.
        bool Start(RealFloat time) override {
            Offer({static_cast<int>(time), static_cast<int>(time) + 1});
            status = MediaStatus::Active;
            return true;
        }
        // Changes the status before it signals, so whoever sees the event also finds the track no
        // longer active.
        void Rest() override {
            status = MediaStatus::Ready;
            rested.Signal();
        }
        // The update has begun: now others come to stand until this one rests.
        void SkipTo(RealFloat) override {
            // Each further pump that comes to stand may push an older one into resting. The limit
            // of 200 ends the loop if this track's pump is never chosen, and the test then goes on
            // to its expectation.
            while (!rested.Wait(50) && others.size() < 200) {
                const auto other = MakeRef<FakeTrack>(MediaTrackType::Video);
                other->Offer({0});
                others.push_back(MakeRef<MediaFramePump>(other, MakeRef<MediaFrameList>(1, 0, 0)));
                others.back()->RestAfter(0);
                others.back()->Start(0);
            }
        }
        ManualResetEvent rested;
        std::vector<Ref<MediaFramePump>> others;
    };
    const auto track = MakeRef<Track>(MediaTrackType::Video);
    track->Offer({0, 1, 2, 3});
    player->reader->video = track;
    host.isFrameExact = true;
    ASSERT_TRUE(player->Load({}) && player->Play());

    EXPECT_EQ(ShownAt(7), 7);
}

TEST_F(MediaPlayerTest, restsWhileItsQueueIsFull) {
    video.Offer({0, 1, 2, 3, 4});
    ASSERT_TRUE(player->Load({}) && player->Play());
    // The track counts how often its status is asked. An unchanged count over 50 ms means that no
    // thread is polling it.
    const auto rests = [this] {
        const int before = video.questions;
        std::this_thread::sleep_for(50ms);
        return video.questions == before;
    };
    EXPECT_TRUE(rests() || rests()) << "the first may have seen it being filled";
}

TEST_F(MediaPlayerTest, anExportWaitsForALateDecoderButNotPastTheEnd) {
    player->BindToEncoder(MakeRef<FakeEncoder>());
    video.Offer({0});
    ASSERT_TRUE(player->Load({}) && player->Play());

    // Only frame 0 is there, so the update at 2 has to wait until 1 and 2 arrive. The next wait,
    // for frame 3, ends because the track is done, and the last picture stays.
    auto update = BeginUpdate(2);
    video.Offer({1, 2});
    EXPECT_EQ(update.get(), 2);

    update = BeginUpdate(3);
    video.status = MediaStatus::Done;
    EXPECT_EQ(update.get(), 2);
    EXPECT_FALSE(traces.Contains(TraceLevel::Warning, "No video frame"));
}

TEST_F(MediaPlayerTest, aTrackThatFailsBeforeItsFirstFrameEndsTheWait) {
    ASSERT_TRUE(player->Load({}) && player->Play());

    auto update = BeginUpdate(0);
    // An error ends the wait at once: the slot stays empty, and there is no warning about a
    // missing frame as there is when a track stays active without delivering.
    video.status = MediaStatus::Error;

    EXPECT_EQ(update.get(), -1);
    EXPECT_FALSE(traces.Contains(TraceLevel::Warning, "No video frame"));
}

TEST_F(MediaPlayerTest, aTrackThatNeverDeliversIsGivenUpOn) {
    ASSERT_TRUE(player->Load({}) && player->Play());

    // The track stays active but empty. The update comes back by itself after a while, with a
    // warning and no picture.
    EXPECT_EQ(ShownAt(0), -1);
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "No video frame"));
}

TEST_F(MediaPlayerTest, pausedBeforeItsFirstFrameItShowsThatOneAndKeepsIt) {
    ASSERT_TRUE(player->Load({}) && player->Pause());

    auto update = BeginUpdate(0);
    video.Offer({0, 1, 2});

    // Even a paused player fetches one picture, so that there is something to see. Later updates
    // keep it, although frame 2 is in the queue.
    EXPECT_EQ(update.get(), 0);
    EXPECT_EQ(ShownAt(2), 0);
}

TEST_F(MediaPlayerTest, soundReachesAnEncoderOnlyWhileItPlaysAndNeedsNoDevice) {
    const auto encoder = MakeRef<FakeEncoder>();
    player->reader->audio = MakeRef<FakeTrack>(MediaTrackType::Audio);
    player->BindToEncoder(encoder);
    player->SetVolume(0.5f);
    ASSERT_TRUE(player->Load({}));
    // Loading alone attaches nothing. The source appears with Play, stays the same one through a
    // second Play, and goes with Stop.
    EXPECT_FALSE(encoder->source);

    ASSERT_TRUE(player->Play());
    const auto source = encoder->source;
    EXPECT_EQ(source->volume, 0.5f);
    // A negative volume is raised to 0 before it gets to the source.
    player->SetVolume(-1);
    EXPECT_EQ(source->volume, 0);
    ASSERT_TRUE(player->Play());
    EXPECT_EQ(encoder->source, source);

    player->Stop();
    EXPECT_FALSE(encoder->source);
}

TEST_F(MediaPlayerTest, aFailedSeekOrAMissingAudioDeviceIsAnError) {
    player->reader->canSeek = false;
    EXPECT_FALSE(player->Load({}));
    player->reader->canSeek = true;
    player->reader->audio = MakeRef<FakeTrack>(MediaTrackType::Audio);
    // This time the seek works, but the track needs an audio device and CreateAudioDevice gives
    // none. The failed load leaves the player in the Error status, which makes Play refuse.
    EXPECT_FALSE(player->Load({.path = u"a.mp4"}));

    EXPECT_FALSE(player->Play());
    EXPECT_TRUE(traces.Contains(
        TraceLevel::Error, "[MediaPlayer::CheckStatus(a.mp4)] Invalid player state. Expected Active, actual Error."));
}

TEST_F(MediaPlayerTest, anotherLoadLeavesNothingOfTheLast) {
    const auto encoder = MakeRef<FakeEncoder>();
    player->BindToEncoder(encoder);
    player->reader->audio = MakeRef<FakeTrack>(MediaTrackType::Audio);
    video.Offer({0, 1});
    ASSERT_TRUE(player->Load({}) && player->Play());
    EXPECT_EQ(ShownAt(1), 1);

    player->reader->audio = nullptr;
    ASSERT_TRUE(player->Load({.startTime = 5}));
    // The second load itself must detach the old sound, before any Stop or Play.
    EXPECT_FALSE(encoder->source);

    video.Offer({5, 6});
    ASSERT_TRUE(player->Play());
    EXPECT_EQ(ShownAt(6), 6);
}

TEST_F(MediaPlayerTest, bindingsAreMadeOnceBeforeLoadingAndEndWithStop) {
    // The fixture has already bound a slot, so another is refused, while binding the same slot
    // again is accepted even after loading.
    EXPECT_FALSE(player->BindToTexture(MakeRef<Slot>()));
    ASSERT_TRUE(player->Load({}));
    EXPECT_TRUE(player->BindToTexture(slot));
    EXPECT_FALSE(player->BindToEncoder(MakeRef<FakeEncoder>()));

    player->Stop();
    EXPECT_TRUE(player->BindToTexture(MakeRef<Slot>()));
}

}
}
