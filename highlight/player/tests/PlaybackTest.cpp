/*
 * Plays scripts on a host that is stepped by hand and compares what comes out: pictures in the
 * window, volumes at the encoder, messages to the listener and error traces. A test loads media in
 * a theme, starts the player and steps it at 30 frames a second, so 15 frames are 500 ms. The
 * seeking tests hold what a jump shows against what playing up to the same time showed, or against
 * the frame number that the time gives.
 */
#include "highlight/player/tests/PlayerTest.h"

#include "highlight/theme/BuiltInThemes.h"
#include "host/FxHost.h"
#include "scene/properties/Keyframes.h"
#include "testing/engine/Sprites.h"

#include <gmock/gmock.h>

namespace morvik::zarvo {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using namespace test::colors;

// Photos are stored as JPEG, which does not keep colours exactly. Comparisons with a plain colour
// therefore allow this deviation.
constexpr int kJpegTolerance = 8;

using Playback = PlayerTest;

TEST_F(Playback, showsThePhotoAndTellsTheTimeUntilItIsComplete) {
    Load("zero", {Photo("a.jpg")});
    Start();
    const test::Picture first = window.Newest();
    EXPECT_TRUE(first.Shows(20, 20, kRed, kJpegTolerance));
    EXPECT_TRUE(first.Shows(170, 90, kWhite, kJpegTolerance));

    StepFrames(1);
    EXPECT_EQ(listener->times.back(), 33);
    // One frame has been played, so this ends one frame short of the film's length: at 3000 ms, 1
    // + 88 = 89 of 90 frames. The three frames after it cross the end, with room for the rounding
    // down.
    StepFrames(player->getPlaybackTimeMs() * 30 / 1000 - 2);
    EXPECT_EQ(listener->heard, "started");
    StepFrames(3);
    EXPECT_EQ(listener->heard, "started complete");
    EXPECT_EQ(player->getCurrentPlaybackPositionMs(), 0);

    Start();
    // After completion the position is 0 again, and a new start has to give the very first
    // picture, without leftovers of the end.
    EXPECT_TRUE(window.Newest().Matches(first));
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
}

// The frame is checked before each step, from 0 on. Frame 60 must be the second video's frame 0,
// so a frame lost or shown twice at the cut fails here.
TEST_F(Playback, showsEveryFrameOfVideosThatAreCutTogether) {
    Load("zero", {Video("a.mp4", 60), Video("b.mp4", 60), Photo("c.jpg")});
    Start();
    for (int frame = 0; frame < 120; ++frame) {
        ASSERT_EQ(FrameOfVideo(), frame % 60);
        StepFrames(1);
    }
}

TEST_F(Playback, standsStillWhilePausedAndGoesOnFromThere) {
    Load("zero", {Video("a.mp4", 120)});
    Start();
    StepFrames(15);
    player->pausePlayback();
    StepFrames(10);
    EXPECT_EQ(player->getCurrentPlaybackPositionMs(), 500);
    EXPECT_EQ(FrameOfVideo(), 15);
    // A pause takes the sound away altogether. A muted sound would still be listed, with volume 0.
    EXPECT_THAT(encoder->Volumes(), IsEmpty());

    player->startPlayback();
    StepFrames(3);
    EXPECT_EQ(FrameOfVideo(), 18);
    EXPECT_THAT(encoder->Volumes(), ElementsAre(1));
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
}

// The host's first frame brings the graphics device, so until then there is nothing to load a picture for.
TEST_F(Playback, showsWhereItStandsAlsoWhenItIsPausedBeforeTheFirstFrame) {
    Load("drift", {Video("a.mp4", 180)});
    // Under the host lock the three calls are over before the host can draw, so the first frame
    // finds a player that is already paused at 1000 ms, which is frame 30.
    CallAndWait(fx::Rule::HostLock, [this] {
        ASSERT_FALSE(host->GetGraphicsDevice());
        player->seekToTimeMs(1000);
        player->startPlayback();
        player->pausePlayback();
    });
    StepFrames(3);
    EXPECT_EQ(FrameOfVideo(), 30);
    EXPECT_THAT(encoder->Volumes(), IsEmpty());

    player->startPlayback();
    StepFrames(3);
    EXPECT_EQ(FrameOfVideo(), 33);
    EXPECT_THAT(encoder->Volumes(), ::testing::SizeIs(2)) << "the video's sound and the music";
}

TEST_F(Playback, fadesAPhotoIntoItself) {
    for (const auto& photo : {Photo("lying.jpg"), Photo("upright.jpg", 180, 320)}) {
        SCOPED_TRACE(photo->filename);
        Load("zero", {photo, photo, photo});
        Start();
        const test::Picture first = window.Newest();
        // Two layers of opacity 0.5, one over the other, cover only 0.75 of what is behind them. A
        // fade mixed that way would darken or lighten in the middle, and a frame there would no
        // longer match the first.
        for (int frame = 0; frame < 150; ++frame) {
            StepFrames(1);
            ASSERT_TRUE(window.Newest().Matches(first)) << frame;
        }
    }
}

TEST_F(Playback, fadesOutThePhotoBehindATransparentOne) {
    // A PNG, as it has to keep its alpha channel.
    test::RunFfmpeg({"-f", "lavfi", "-i", "color=white@0:size=32x18,format=rgba"}, "-frames:v 1", folder / "clear.png");
    Load("zero", {Photo("a.jpg"), test::Photo(folder / "clear.png")});
    Start();
    StepFrames(54);  // half way
    // The photo behind must fade by itself. Were it to stay opaque until the new one covers it, it
    // would show at full strength here, but alpha 0x80, or 128 of 255, is about half.
    EXPECT_TRUE(window.Newest().Shows(20, 20, 0x800000FF, kJpegTolerance));
}

// The fade is bound to the end, so both lengths must give the same result 12, 2 and 0 frames
// before it. With 60 frames the checks fall on frames 48, 58 and 60.
TEST_F(Playback, isDarkAndSilentBeforeTheLastVideoStandsStill) {
    for (const int frames : {60, 150}) {
        SCOPED_TRACE(frames);
        Load("zero", {Video("a.mp4", frames)});
        Start();
        EXPECT_TRUE(window.Newest().Shows(20, 20, kWhite, kJpegTolerance));
        StepFrames(frames - 12);
        EXPECT_THAT(encoder->Volumes(), ElementsAre(::testing::Gt(0.25f)));
        StepFrames(10);
        EXPECT_THAT(encoder->Volumes(), ElementsAre(::testing::Lt(0.12f)));
        StepFrames(2);
        EXPECT_TRUE(window.Newest().Shows(20, 20, kBlack, kJpegTolerance));
    }
}

TEST_F(Playback, endsATransitionOnTimeAlthoughItsLengthIsRoundedUp) {
    Load("pulse", {Video("a.mp4", 144), Photo("b.jpg")});  // with time to spare for the flash of eight frames only
    // Event 2 is the photo's segment. The test depends on its start being rounded up to just after
    // a frame, so another theme timing has to fail here and not further down.
    ASSERT_EQ(script->getContentEvents()[2].startTimeMs, 4634);
    Start();
    StepFrames(138);
    EXPECT_FALSE(window.Newest().Shows(20, 20, kRed, kJpegTolerance));
    // Frame 139 falls at 4633.3 ms, before the segment begins at 4634. The transition is still in
    // force then, but must already show the photo alone.
    StepFrames(1);  // to 4633 ms
    EXPECT_TRUE(window.Newest().Shows(20, 20, kRed, kJpegTolerance));
}

TEST_F(Playback, decodesAPhotoOnceForItselfAndItsBlurredCopy) {
    Load("drift", {Photo("a.jpg", 120, 160)});
    Start();
    // Two sizes are made from one decoded bitmap. Both counts go by the wording of the traces, so
    // a change to those texts breaks the test.
    EXPECT_EQ(traces.Count("Rescale from (120, 160)"), 2);
    EXPECT_EQ(traces.Count("Loaded bitmap"), 1);
}

TEST_F(Playback, isAsSharpOnASurfaceThatHasGrownAsIfItHadStartedThere) {
    const test::TestWindow large(5 * kWidth, 5 * kHeight);
    Load("drift", {Photo("a.jpg", 1280, 720)});
    Start();
    // Paused at its beginning, the film shows the same moment on the large window as the later
    // start does, and only sharpness can differ.
    player->pausePlayback();
    Show(*player, large);
    host.Settle();
    // Photos are loaded on the thread pool, so the larger one may arrive after the host has
    // settled. Step(0) then draws it without moving the film.
    context->GetThreadPoolDispatcher().EnqueueNoOp()->Wait();
    host.Step(0);
    const test::Picture grown = large.Newest();

    player->stopPlayback();
    Start();
    EXPECT_TRUE(grown.Matches(large.Newest()));
}

TEST_F(Playback, findsItsPlaceAfterFramesThatPassOverWholeEvents) {
    Load("zero", {Photo("a.jpg"), Photo("b.jpg"), Photo("c.jpg"), Photo("d.jpg"), Video("e.mp4", 180)});
    // The last content event is the end, so the one before it is the video's segment.
    const ScriptSegment& video = script->getContentEvents().end()[-2].segment;
    Start();
    for (const float seconds : {1.7f, 1.8f, 1.8f}) {  // from one transition into the next
        host.Step(seconds);
        EXPECT_TRUE(window.Newest().Shows(20, 20, kRed, kJpegTolerance));
    }
    host.Step(2.7f);
    // The steps add up to 1.7 + 1.8 + 1.8 + 2.7 = 8 seconds. A segment that began at 6500 with no
    // offset into its media would have to stand at 1500 * 30 / 1000 = frame 45.
    EXPECT_EQ(FrameOfVideo(), (8000 - video.globalStartTimeMs + video.mediaStartOffsetMs) * 30 / 1000);
    EXPECT_FALSE(traces.Contains(TraceLevel::Error, "ZarvoPlayManager"));
}

TEST_F(Playback, isHeardWhenUnmutedAlsoIfItStartedMuted) {
    const auto generator = MakeGenerator("drift", {Video("a.mp4", 180)});
    // Taken as a fraction: 0.25 comes out as the video's volume, while the music stays at 1.
    generator->setMediaVolumePercentage(0.25f);
    Load(generator->renderToScript());
    player->mutePlayback();
    Start();
    // Muted sounds are present and run along at volume 0. That lets them be heard at the right
    // place after unmuting.
    EXPECT_THAT(encoder->Volumes(), ElementsAre(0, 0));

    player->unmutePlayback();
    StepFrames(1);
    EXPECT_THAT(encoder->Volumes(), ElementsAre(0.25f, 1));

    player->stopPlayback();
    StepFrames(1);
    EXPECT_THAT(encoder->Volumes(), IsEmpty());
    EXPECT_TRUE(IsBlank());
}

TEST_F(Playback, fadesFromOneSoundToTheNextAsThePicturesDo) {
    Load("zero", {Video("a.mp4", 180), Video("b.mp4", 180)});
    std::vector<ContentEvent> stretched = script->getContentEvents();
    for (ContentEvent& event : stretched) {
        // A transition carries segments of its own in from and to. They need the same change, or
        // the speed would jump where the fade begins and ends.
        for (ScriptSegment* segment : {&event.segment, &event.from, &event.to}) {
            segment->videoMode = VideoPlaybackMode::FULL;
            // Of 1000 ms in the film the media fills 920, so the video has to run at 0.92 of its
            // speed.
            segment->mediaDurationMs = segment->segmentDurationMs * 92 / 100;
        }
    }
    const ContentEvent transition = script->getContentEvents()[1];
    ASSERT_EQ(transition.eventType, ContentEvent::TRANSITION);
    const int firstFrame = transition.startTimeMs * 30 / 1000;
    const int frames = transition.lengthMs * 30 / 1000;
    for (const auto& [speed, events] :
         {std::pair("natural", script->getContentEvents()), {"a little slow", stretched}}) {
        SCOPED_TRACE(speed);
        // Without audio events there is no music, and the volumes listed are those of the videos
        // alone.
        Load(Script::CreateScript(script->getHighlightInfo(), {}, {}, {}, events, script->getMediaItems(), {}));
        Start();
        StepFrames(firstFrame - 1);
        EXPECT_THAT(encoder->Volumes(), ElementsAre(1));
        // The extra frame reaches the transition's start. The checks then lie at about 1/4, 3/4
        // and 5/4 of its length: with 30 frames, at 7, 22 and 37. The tolerance covers the
        // whole-number divisions.
        StepFrames(1 + frames / 4);
        EXPECT_THAT(encoder->Volumes(),
                    ElementsAre(::testing::FloatNear(0.75f, 0.1f), ::testing::FloatNear(0.25f, 0.1f)));
        StepFrames(frames / 2);
        EXPECT_THAT(encoder->Volumes(),
                    ElementsAre(::testing::FloatNear(0.25f, 0.1f), ::testing::FloatNear(0.75f, 0.1f)));
        StepFrames(frames / 2);
        EXPECT_THAT(encoder->Volumes(), ElementsAre(1));
    }
}

TEST_F(Playback, repeatsTheMusicWithoutAGapAndFadesItOut) {
    const auto music = std::make_shared<test::MusicItem>(3000);
    music->filename = test::ClipRecipe{.frames = 0, .sound = test::Tone(440, 3)}.Make(folder / "music.wav");
    const auto generator = MakeGenerator("drift", {Photo("a.jpg"), Photo("b.jpg")});
    generator->setMusic(music);
    Load(generator->renderToScript());
    Start();
    // Frame 90 is at 3000 ms, where the music's three seconds are used up. Exactly one sound at
    // full volume is expected up to and including that frame, so neither a gap nor an overlap
    // passes.
    for (int frame = 0; frame <= 90; ++frame) {
        ASSERT_THAT(encoder->Volumes(), ElementsAre(1)) << frame;
        StepFrames(1);
    }
    // The loop has made 91 steps, so this is frame 176, at about 5867 ms.
    StepFrames(85);
    EXPECT_THAT(encoder->Volumes(), ElementsAre(::testing::Lt(0.05f)));
}

// ---- Seeking

class EveryTheme : public PlayerTest, public ::testing::WithParamInterface<const char*> {};

TEST_P(EveryTheme, showsAfterASeekWhatPlayingShowsAndStaysAsItEnds) {
    // 9 frames are exactly 300 ms. With 10 frames, 333.3 ms, the times noted would drift away from
    // the frames drawn, and the seeks would not hit the same moments.
    constexpr int kStride = 9;  // frames; a whole number of milliseconds
    Load(GetParam(), {Photo("a.jpg"), Video("b.mp4", 180), Photo("c.jpg", 120, 160), Photo("d.jpg")});
    std::optional<test::Picture> last;
    // Keeps the picture that is in the window at the moment of completion. The listener has no
    // other way to mark it, as the loop below runs in strides of nine frames.
    listener->react = [&](const std::string& what) { what == "complete" ? void(last = window.Newest()) : void(); };
    Start();
    std::vector<std::pair<uint32_t, test::Picture>> played;
    for (uint32_t timeMs = 0; timeMs < script->getPlaybackTimeMs(); timeMs += kStride * 1000 / 30) {
        played.emplace_back(timeMs, window.Newest());
        StepFrames(kStride);
    }
    StepFrames(1);
    ASSERT_TRUE(last);
    EXPECT_TRUE(window.Newest().Matches(*last));

    // The generator has its default seed, so the order mixes jumps forward and back but is the
    // same in each run, and a failure can be repeated.
    std::ranges::shuffle(played, std::mt19937());
    for (const auto& [timeMs, picture] : played) {
        Seek(timeMs);
        EXPECT_TRUE(window.Newest().Matches(picture)) << timeMs;
    }
    player->stopPlayback();
    StepFrames(1);
    EXPECT_TRUE(window.Newest().Matches(*last)) << "black";
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
}

// The theme's folder name becomes part of the test's name, so it may hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(, EveryTheme, ::testing::ValuesIn(kBuiltInThemeFolders),
                         [](const auto& info) { return info.param; });

using Seeking = PlayerTest;

TEST_F(Seeking, movesAVideoHoweverShortTheWayAndKeepsTheState) {
    Load("zero", {Video("a.mp4", 120)});
    Start();
    player->pausePlayback();
    // Short and long ways, forward and back: frames 3, 6, 60, 57 and 0. The two steps after each
    // seek must change nothing, as the player is still paused.
    for (const uint32_t timeMs : {100, 200, 2000, 1900, 0}) {
        Seek(timeMs);
        StepFrames(2);
        EXPECT_EQ(FrameOfVideo(), timeMs * 30 / 1000);
        EXPECT_EQ(player->getCurrentPlaybackPositionMs(), timeMs);
        EXPECT_THAT(encoder->Volumes(), IsEmpty());
    }
    player->startPlayback();
    // While playing, a seek must not pause: 1000 ms is frame 30, and two more steps give 32.
    Seek(1000);
    StepFrames(2);
    EXPECT_EQ(FrameOfVideo(), 32);
    EXPECT_THAT(encoder->Volumes(), ElementsAre(1));
}

TEST_F(Seeking, intoATransitionPlaysOnAsIfItHadNeverLeft) {
    Load("zero", {Photo("a.jpg"), Video("b.mp4", 180), Video("c.mp4", 180)});
    // Event 3 is the transition between the two videos, after photo, transition and video.
    const uint32_t insideMs = script->getContentEvents()[3].startTimeMs + 100;
    Start();
    StepFrames(insideMs * 30 / 1000);
    std::vector<test::Picture> played;
    for (int frame = 0; frame < 15; ++frame) {
        StepFrames(1);
        played.push_back(window.Newest());
    }

    Seek(insideMs);
    // 100 ms into the fade the new sound has 0.25 and the old one 0.75. The list follows the order
    // in which the sounds were started, which the seek has turned round.
    EXPECT_THAT(encoder->Volumes(),  // of which the new one is now the first to start
                ElementsAre(::testing::FloatNear(0.25f, 0.01f), ::testing::FloatNear(0.75f, 0.01f)));
    for (const test::Picture& picture : played) {
        StepFrames(1);
        EXPECT_TRUE(window.Newest().Matches(picture));
    }
}

TEST_F(Seeking, fasterThanThePlayerFollowsLoadsNothingOnTheWay) {
    Load("zero", {Photo("a.jpg"), Photo("b.jpg"), Photo("c.jpg"), Photo("passed.jpg")});
    Start();
    ManualResetEvent dragged;
    // Holds up whatever needs the host lock, so the seeks below pile up behind it as they do when
    // a finger drags faster than the player can follow.
    fx::PostLater(fx::Rule::HostLock, [&] { dragged.Wait(); });
    for (int timeMs = script->getPlaybackTimeMs() - 1; timeMs > 100; timeMs -= 100) {
        player->seekToTimeMs(timeMs);
    }
    player->seekToTimeMs(100);
    dragged.Signal();
    // Returns once the work posted before it is done, so the checks see the outcome of the last
    // seek.
    fx::CallAndWait(fx::Rule::HostLock, [] {});

    EXPECT_EQ(player->getCurrentPlaybackPositionMs(), 100);
    EXPECT_EQ(traces.Count("passed.jpg"), 0u);
}

TEST_F(Seeking, isNotLeftOutWhenAStartOrASnapshotCountsOnIt) {
    Load("zero", {Video("a.mp4", 120)});
    Start();
    for (const auto& request : std::initializer_list<std::function<void()>>{
             [&] { player->startPlayback(); }, [&] { player->getSnapshotAsync([](auto) {}); }}) {
        // Each request finds a stopped player, so it cannot profit from the playback before it.
        player->stopPlayback();
        ManualResetEvent allAsked;
        long positionMs = 0;
        fx::PostLater(fx::Rule::HostLock, [&] { allAsked.Wait(); });
        player->seekToTimeMs(1000);
        request();
        // Posted between the two seeks, it reads the position after the request and before the
        // move to 2000. Had the first seek been dropped in favour of the second, it would not read
        // 1000.
        fx::PostLater(fx::Rule::HostLock, [&] { positionMs = player->getCurrentPlaybackPositionMs(); });
        player->seekToTimeMs(2000);
        allAsked.Signal();
        host.Settle();

        EXPECT_EQ(positionMs, 1000);
    }
}

TEST_F(Seeking, toTheEndCompletesTheFilmWhichCanBePlayedOrSoughtAgain) {
    Load("zero", {Photo("a.jpg")});
    Start();
    const uint32_t lastMs = player->getPlaybackTimeMs() - 1;
    // A time beyond the end is cut to the last millisecond. From either position a start goes back
    // to the beginning: three frames later the player is at 100.
    for (const uint32_t timeMs : {UINT32_MAX, lastMs}) {
        player->pausePlayback();
        Seek(timeMs);
        EXPECT_EQ(player->getCurrentPlaybackPositionMs(), lastMs);
        Start();
        StepFrames(3);
        EXPECT_EQ(player->getCurrentPlaybackPositionMs(), 100);
    }
    // One "complete" for two rounds: it comes from the seek beyond the end, while the seek to the
    // last millisecond in a paused film reports nothing.
    EXPECT_EQ(listener->heard, "started complete started started");

    // A seek away from the end takes the completion back, so the start goes on from 1000 and not
    // from 0.
    Seek(UINT32_MAX);
    Seek(1000);
    player->startPlayback();
    StepFrames(3);
    EXPECT_EQ(player->getCurrentPlaybackPositionMs(), 1100);
    EXPECT_TRUE(window.Newest().Shows(20, 20, kRed, kJpegTolerance));
}

TEST_F(Seeking, toTheEndShowsWhatPlayingToTheEndDoes) {
    Load("zero", {Photo("a.jpg")});
    CallAndWait(fx::Rule::HostLock, [this] {
        const auto sign = test::AddSprite(*script->getEndPlateScene()->GetTimeline(), {0, 0, 1920, 1080}, kGreen);
        sign->SendToFront();
        // Invisible up to key 80 and opaque at 89, so green proves that the end plate stands at
        // its end and not merely that it is shown.
        Animate(sign->Opacity, {{0, 0}, {80, 0}, {89, 1}});
    });
    Start();
    host.Step(0.1f, 60);
    EXPECT_TRUE(window.Newest().Shows(20, 20, kGreen));
    Seek(1000);
    EXPECT_TRUE(window.Newest().Shows(20, 20, kRed, kJpegTolerance));
    Seek(UINT32_MAX);
    EXPECT_TRUE(window.Newest().Shows(20, 20, kGreen));
    player->pausePlayback();
    StepFrames(1);
    EXPECT_TRUE(window.Newest().Shows(20, 20, kGreen));
}

}
}
