/*
 * Puts the player through what can go wrong around a film: damaged scripts, lost media, throwing
 * callbacks, late photos, exports that push it aside, and its own end in the middle of things. The
 * tests step the host by hand and read the listener's messages as one string, in which order and
 * number count. Several hold the host lock or block the thread pool to fix the order of events.
 * The snapshot tests at the end require an answer to each request, with a null bitmap where there
 * is no picture.
 */
#include "highlight/player/tests/PlayerTest.h"

#include "host/FxHost.h"
#include "scene/Dirty.h"
#include "testing/fx/Speakers.h"
#include "testing/java/Bitmaps.h"

#include <gmock/gmock.h>

namespace morvik::zarvo {
namespace {

using ::testing::IsEmpty;
using Bitmap = zarvoapi::IPlayer::Bitmap;

class PlayerLife : public PlayerTest {
protected:
    // A copy of the script that shares its scenes.
    std::shared_ptr<Script> Changed(const std::function<void(HighlightInfo&, std::vector<ContentEvent>&)>& change) {
        // Both are copies, so a change does not reach the script that is loaded. Audio, branding
        // and motion events are passed on as they are, and the media items are left out.
        HighlightInfo info = script->getHighlightInfo();
        std::vector<ContentEvent> content = script->getContentEvents();
        change(info, content);
        return Script::CreateScript(info, script->getAudioEvents(), script->getBrandingEvents(),
                                    script->getGlobalMotionEvents(), content, {}, {});
    }
};

// ---- Scripts that are not whole

TEST_F(PlayerLife, refusesToStartWithoutSomethingToPlay) {
    player->startPlayback();
    Load("zero", {Photo("a.jpg")});
    // A script is set now but has no theme root, so starting fails for another reason than before.
    // The seek must be borne without a message, as only the two starts are reported.
    Load(Changed([](HighlightInfo& info, auto&) { info.themeRoot.reset(); }));
    player->seekToTimeMs(100);
    player->startPlayback();
    host.Settle();
    EXPECT_EQ(listener->heard, "error(no script set on player) error(the script's theme cannot be played)");
    EXPECT_EQ(player->FramesPerSecond(), 0);
}

TEST_F(PlayerLife, playsWhatThereIsOfAScript) {
    Load("drift", {Photo("a.jpg"), Photo("b.jpg"), test::Photo(folder / "lost.jpg"), Photo("d.jpg")});
    // Each event gets a fault of its own: a gap before the first one, two names that the theme
    // does not know, and a type beyond segment, transition and end, which are 0 to 2.
    Load(Changed([](HighlightInfo& info, std::vector<ContentEvent>& content) {
        info.endPlateScene.reset();
        content[0].startTimeMs = 500;
        content[1].transitionEventName = "Unknown";
        content[2].segment.segmentName = "Unknown";
        content[3].eventType = static_cast<ContentEvent::EventType>(3);
    }));
    Start();
    EXPECT_TRUE(IsBlank());
    // 20 frames are 667 ms, past the late start at 500. The seek back to 100 has to clear the
    // window again and not leave the photo there.
    StepFrames(20);
    EXPECT_FALSE(IsBlank());
    Seek(100);
    EXPECT_TRUE(IsBlank());

    host.Step(0.1f, 65);
    EXPECT_FALSE(IsBlank());
    host.Step(0.1f, 40);
    EXPECT_THAT(listener->heard, ::testing::MatchesRegex("started error.*bad value.* complete"));
}

TEST_F(PlayerLife, forExportReportsWhatTheFilmWouldLack) {
    const std::string lost = folder / "lost";
    for (const auto& item : {test::Photo(lost), test::Video(2000, lost)}) {
        // The new player has neither listener nor window, so both are given to it again. Without
        // forExport a lost file would only be traced, and the listener would hear nothing of it.
        player = ZarvoPlayer::New(/*forExport=*/true);
        player->setPlayerListener(listener);
        Show(*player, window);
        Load("zero", {item});
        listener->heard.clear();
        Start();
        StepFrames(3);
        EXPECT_THAT(listener->heard, ::testing::HasSubstr("error(Cannot load " + lost + ")"));
    }
}

TEST_F(PlayerLife, forExportReportsWhatTheThemeLacks) {
    for (const int event : {0, 1}) {
        player = ZarvoPlayer::New(/*forExport=*/true);
        player->setPlayerListener(listener);
        Show(*player, window);
        Load("zero", {Photo("a.jpg"), Photo("b.jpg")});
        Load(Changed([event](HighlightInfo&, std::vector<ContentEvent>& content) {
            // Sets both names, as event 0 is a segment and event 1 a transition. Only the name
            // that belongs to the event's kind matters.
            content[event].segment.segmentName = content[event].transitionEventName = "Unknown";
        }));
        listener->heard.clear();
        Start();
        // 1.8 seconds lead into the transition, so the step reaches either event.
        host.Step(1.8f);
        EXPECT_THAT(listener->heard, ::testing::HasSubstr("error(Cannot load a segment or a transition")) << event;
    }
}

TEST_F(PlayerLife, givesUpOnAMissingVideoAndPlaysOn) {
    Load("zero", {test::Video(2000, folder / "lost.mp4"), Photo("b.jpg")});
    Start();
    EXPECT_TRUE(traces.Contains("IMediaPlayer::Load failed"));
    // The failure was traced at the start. From here on an error would mean that the player tries
    // the video again in later frames.
    traces.Clear();
    // 65 frames are 2167 ms, so the video's 2000 ms are over and the photo has its turn.
    StepFrames(65);
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
    EXPECT_FALSE(IsBlank());
    EXPECT_EQ(listener->heard, "started");
}

TEST_F(PlayerLife, stopsAndSaysWhyWhenAnItemThrows) {
    const auto second = Photo("b.jpg");
    Load("drift", {Photo("a.jpg"), second, Photo("c.jpg")});
    Start();
    // The script holds the same item object, so the failure takes effect in the film that is
    // already playing.
    second->failure = "card removed";
    host.Step(0.1f, 65);
    // One error in 65 steps: the player stops at the first and does not run into it with each
    // frame. The seek below makes it try once more, hence the second message.
    EXPECT_EQ(listener->heard, "started error(card removed)");
    Seek(2000);
    EXPECT_EQ(listener->heard, "started error(card removed) error(card removed)");

    second->failure.clear();
    listener->heard.clear();
    Start();
    EXPECT_FALSE(IsBlank());
    host.Step(0.1f, 100);
    EXPECT_EQ(listener->heard, "started complete");
}

TEST_F(PlayerLife, playsOnWhenItsListenerOrASnapshotsCallbackThrows) {
    Load("zero", {Photo("a.jpg")});
    listener->react = [](const std::string& what) { throw std::runtime_error("no interest in " + what); };
    Start();
    // Throws a plain string, not a std::exception. There is no what() to ask, and the trace says
    // "unknown exception".
    player->getSnapshotAsync([](const Bitmap&) { throw "no interest in pictures"; });
    host.Step(0.1f, 100);
    EXPECT_EQ(listener->heard, "started complete");
    for (const char* thrown : {"no interest in started", "unknown exception", "no interest in complete"}) {
        EXPECT_TRUE(traces.Contains(std::string("A listener threw: ") + thrown));
    }
}

// ---- Coming and going

TEST_F(PlayerLife, handsItsScriptToTheNextPlayerAndMayEndLater) {
    Load("drift", {Photo("a.jpg")});
    Start();
    const test::Picture first = window.Newest();
    StepFrames(5);

    const test::TestWindow nextWindow(kWidth, kHeight);
    const auto next = ZarvoPlayer::New();
    Show(*next, nextWindow);
    // The first player still holds the same script with the same scenes, five frames in. The next
    // one must start them from the beginning, and the end of the first must not take them away
    // from it.
    next->setScript(script);
    next->startPlayback();
    player.reset();
    host.Step(0);
    EXPECT_TRUE(nextWindow.Newest().Matches(first));
    StepFrames(3);
    EXPECT_EQ(next->getCurrentPlaybackPositionMs(), 100);
    EXPECT_EQ(host->GetViews().size(), 1);
    EXPECT_TRUE(host->IsRenderingPaused());
}

TEST_F(PlayerLife, mayBeRestartedAndReleasedByItsListener) {
    Load("zero", {Photo("a.jpg")});
    const auto second = MakeGenerator("drift", {Photo("b.jpg")})->renderToScript();
    // Runs inside the player's own notification. The whole text is compared, so each branch is
    // taken once: the first completion restarts the player with another script, the second
    // destroys it while it is still calling.
    listener->react = [&](const std::string&) {
        if (listener->heard == "started complete") {
            player->setScript(second);
            player->startPlayback();
        } else if (listener->heard == "started complete started complete") {
            player.reset();
        }
    };
    Start();
    // One step passes over the whole film, and the step of 0 then draws the second script's first
    // frame.
    host.Step(5);
    host.Step(0);
    EXPECT_FALSE(IsBlank());
    host.Step(5);
    EXPECT_FALSE(player);
    EXPECT_THAT(host->GetViews(), IsEmpty());
}

TEST_F(PlayerLife, isPartOfTheHostsMemoryReport) {
    Load("drift", {Photo("a.jpg")});
    Start();
    // The tracer walks through objects of the host, which must not change meanwhile.
    const fx::AutoHostLock lock;
    tilano::MemoryTracer tracer;
    tracer.Trace(&fx::FxHost::Instance());
    tracer.Output(/*xml=*/true, (folder / "memory.xml").string());
    const std::string report = folder.Read("memory.xml");
    // The space after an element's name keeps a longer name with the same beginning from passing
    // for it.
    for (const char* part : {"<FxHost ", "<GraphicsDevice ", "<morvik::zarvo::ZarvoView ", "<Root_SC ",
                             "\"morvik::zarvo::ZarvoContent\"", "<MaterialLibrary ", "<FontLibrary "}) {
        EXPECT_THAT(report, ::testing::HasSubstr(part));
    }
}

// ---- Delays

// A paced host ticks only for as long as each tick asks for another.
TEST_F(PlayerLife, asksForMoreAfterTheFrameWithoutTimeThatFollowsAPause) {
    Load("zero", {Photo("a.jpg")});
    Start();
    StepFrames(3);
    player->pausePlayback();
    StepFrames(3);

    // Holding the lock keeps the resumed host from ticking in between, which could set or clear
    // the flag.
    CallAndWait(fx::Rule::HostLock, [&] {
        host->ResumeRendering();
        player->startPlayback();
        // Cleared so that only the Update below can set it. That frame takes no time after the
        // pause and moves nothing, but unless it marks something dirty, no tick would follow and
        // the film would stand still.
        tilano::Dirty::ClearDirty();
        host->GetViews()[0]->Update(*host->GetGraphicsDevice(), 1.0f / 60);
        EXPECT_TRUE(tilano::Dirty::IsDirty());
    });
}

TEST_F(PlayerLife, stepsAsideForAnExportAndComesBackPaused) {
    Load("zero", {Photo("a.jpg")});
    Start();
    StepFrames(3);
    ZarvoPlayer::DelayRendering(true);
    // Asked for twice and ended once: the delay is a state, not a count.
    ZarvoPlayer::DelayRendering(true);
    const auto newcomer = ZarvoPlayer::New();
    newcomer->setScript(MakeGenerator("zero", {Photo("b.jpg")})->renderToScript());
    newcomer->startPlayback();
    // Starts during an export put no view into the host, and this one is not made up for later:
    // the position is still 100 three frames after the export.
    player->startPlayback();
    host.Settle();
    EXPECT_THAT(host->GetViews(), IsEmpty());

    ZarvoPlayer::DelayRendering(false);
    StepFrames(3);
    EXPECT_EQ(player->getCurrentPlaybackPositionMs(), 100);
    player->startPlayback();
    StepFrames(3);
    EXPECT_EQ(player->getCurrentPlaybackPositionMs(), 200);
    EXPECT_EQ(listener->heard, "started delay resolved started");
}

TEST_F(PlayerLife, hasStartedWhenTheFirstPhotoIsThereHoweverLate) {
    Load("zero", {Photo("a.jpg")});
    for (const char* playback : {"the host's first", "a later one"}) {
        SCOPED_TRACE(playback);
        ManualResetEvent delayed;
        // Occupies the thread pool before the photo is asked for. It is let go only when the
        // player reports the delay, so the photo cannot be there in time.
        context->GetThreadPoolDispatcher().Enqueue([&] { delayed.Wait(); });
        listener->react = [&](const std::string& what) { what == "delay" ? delayed.Signal() : void(); };
        Start();
        // Takes the text and empties it, so the second round is compared on its own.
        EXPECT_EQ(std::exchange(listener->heard, ""), "delay resolved started");
        player->stopPlayback();
    }
}

TEST_F(PlayerLife, hasStartedAlsoWhenItEndsBeforeTheFirstFrame) {
    Load("zero", {Photo("a.jpg")});
    // No frame can come between the start and the seek. "started" must be reported nonetheless,
    // and before "complete".
    CallAndWait(fx::Rule::HostLock, [this] {
        player->startPlayback();
        player->seekToTimeMs(UINT32_MAX);
    });
    EXPECT_EQ(listener->heard, "started complete");
}

TEST_F(PlayerLife, waitsForALatePhotoAndLosesNothingOfTheFilm) {
    const test::Speakers speakers;
    // Without the encoder the sound goes to the test's speakers.
    player->BindToEncoder(nullptr);
    Load("drift", {Photo("a.jpg"), Photo("b.jpg"), Photo("c.jpg")});
    Start();
    ManualResetEvent delayed;
    ManualResetEvent resolved;
    context->GetThreadPoolDispatcher().Enqueue([&] { delayed.Wait(); });
    // Lets time pass at the speakers in each message and expects nothing to be heard in it. Only
    // then does it release the photo, or the loop below.
    listener->react = [&](const std::string& what) {
        test::Speakers::Pass(1000);
        EXPECT_EQ(test::Speakers::ListenInStep(), 0);
        (what == "delay" ? delayed : resolved).Signal();
    };
    const long startMs = script->getContentEvents()[3].startTimeMs;
    // Stops one to two tenths of a second before event 3, the transition to the third photo. A
    // start at 4634 gives 45 steps, or 4500 ms.
    host.Step(0.1f, static_cast<int>(startMs) / 100 - 1);

    host->ResumeRendering();
    while (!resolved.Wait(0)) {
        test::Speakers::PlayFrames(1);
    }
    EXPECT_EQ(test::Speakers::PlayFrames(1), 1);
    // Had the film run on during the wait, the position would be well past the transition's start.
    EXPECT_LT(player->getCurrentPlaybackPositionMs(), startMs + 100);
    player.reset();
    EXPECT_EQ(listener->heard, "started delay resolved");
}

// ---- Snapshots

TEST_F(PlayerLife, takesASnapshotOfWhatItShows) {
    Load("drift", {Photo("a.jpg"), Photo("b.jpg", 120, 160)});
    Start();
    player->pausePlayback();
    Seek(1800);
    Bitmap bitmap;
    ASSERT_TRUE(player->getSnapshot(&bitmap));
    const test::Bytes bytes = test::BytesOf(bitmap);
    // Four bytes a pixel and no padding between the rows, of which the topmost comes first.
    ASSERT_EQ(bytes.size(), kWidth * kHeight * 4);
    EXPECT_TRUE(test::Picture::FromTopRow(kWidth, kHeight, bytes).Matches(window.Newest()));
}

// Nothing else may wake the host here: it is paused, and settling it would bring the frame.
TEST_F(PlayerLife, aSnapshotsCallbackMayAskForTheNext) {
    // Only a limit, so that a missing answer fails the test instead of hanging it.
    constexpr uint32_t kPatienceMs = 30'000;
    Load("zero", {Photo("a.jpg")});
    Start();
    ManualResetEvent answered;

    // The second request is made while the first is being answered. It must be kept, and it must
    // wake the host by itself.
    player->getSnapshotAsync([&](Bitmap) {
        player->getSnapshotAsync([&](Bitmap second) {
            EXPECT_TRUE(second);
            answered.Signal();
        });
    });

    EXPECT_TRUE(answered.Wait(kPatienceMs));
    host.Settle();
}

TEST_F(PlayerLife, answersASnapshotWhereNothingCanDraw) {
    // With a height of -1 there is no surface to draw on, so no graphics device comes into being.
    player->setOffscreenSurface(zarvoapi::WindowFormat::RGB888, kWidth, -1);
    Load("zero", {Photo("a.jpg")});
    Start();
    ASSERT_FALSE(host->GetGraphicsDevice());
    bool answered = false;

    // Becomes true only for an answer without a picture. No answer and an answer with a picture
    // both leave it false.
    player->getSnapshotAsync([&](Bitmap bitmap) { answered = !bitmap; });
    host.Settle();

    EXPECT_TRUE(answered);
    player.reset();
}

TEST_F(PlayerLife, answersEverySnapshotThatItCannotTake) {
    std::string answers;
    const auto ask = [&] {
        player->getSnapshotAsync([&](Bitmap bitmap) { answers += bitmap ? "picture " : "none "; });
    };
    struct Case {
        const char* what;
        std::function<void()> act;
        const char* answers;
    };
    const auto askThen = [&](std::function<void()> act) { return [&, act] { ask(), act(); }; };
    Load("zero", {Photo("a.jpg")});
    // The cases build on each other, so their order matters: the second starts the player for the
    // next ones, and the last destroys it. Of two requests at once the later one gets the picture
    // and the earlier one is answered with none.
    for (const auto& [what, act, expected] : std::initializer_list<Case>{
             {"never started", ask, "none "},
             {"two at once", [&] { player->startPlayback(), ask(), ask(); }, "none picture "},
             {"a new script", askThen([&] { player->setScript(script); }), "none "},
             {"before that is started", ask, "picture "},
             {"an export", askThen([] { ZarvoPlayer::DelayRendering(true), ZarvoPlayer::DelayRendering(false); }),
              "none "},
             {"the player's end", askThen([&] { player.reset(); }), "none "}}) {
        SCOPED_TRACE(what);
        answers.clear();
        // Under the host lock no frame comes between a request and what follows it. Otherwise the
        // picture could be taken before the script changes or the player ends.
        CallAndWait(fx::Rule::HostLock, act);
        host.Settle();
        EXPECT_EQ(answers, expected);
    }
}

}
}
