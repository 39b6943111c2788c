// Films are read back by their pixels and samples. In the plain theme a photo lasts 54 frames, pictures stand still,
// and the end plate takes the last 81.

#include "graphics/SurfaceWindow.h"
#include "highlight/api/IExporter.h"
#include "highlight/api/IPlayer.h"
#include "host/FxHost.h"
#include "testing/BuildPaths.h"
#include "testing/CapturedTraces.h"
#include "testing/FullDisk.h"
#include "testing/TemporaryFolder.h"
#include "testing/TestWindow.h"
#include "testing/engine/Clips.h"
#include "testing/engine/Sprites.h"
#include "testing/highlight/Generators.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"
#include "testing/java/Bitmaps.h"
#include "view/FxView.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <future>
#include <numeric>
#include <thread>

namespace morvik::zarvo {
namespace {

using namespace test;
using namespace test::colors;
using namespace zarvoapi;
using ::testing::DoubleNear;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Path = std::filesystem::path;

// At this rate a photo lasts 54 / 30 = 1.8 seconds and the end plate 81 / 30 = 2.7, so a film of
// one photo takes about 4.5 seconds.
constexpr int kFps = 30;
constexpr int kPhotoFrames = 54;
constexpr int kEndPlateFrames = 81;

// What frames are scaled to, and how far coding and scaling may move a colour.
constexpr int kWidth = 160;
// A film of 1280 by 720 shrinks by 8 in both directions, so proportions stay what they are in the
// film.
constexpr int kHeight = 90;
constexpr int kTolerance = 20;

// One export. It writes down what it hears, and `react` may answer that, or a "frame" after each one drawn.
struct Job final : IExporterListener, std::enable_shared_from_this<Job> {
    // The listener has to be set anew each time and before initialize, because the exporter lets
    // go of it at the end of an export. startExport returns only after that end, so what was heard
    // is whole, and it is emptied for the next run.
    std::string Run(const std::shared_ptr<IScript>& script, const Path& path, ExportQuality quality = DEFAULT) {
        exporter->setExporterListener(shared_from_this());
        exporter->initialize(script, path, quality);
        exporter->startExport();
        return std::exchange(heard, "");
    }

    void onExportStarted(const std::string&) override { Hear("started"); }
    void onExportPaused() override { Hear("paused"); }
    void onExportResumed() override { Hear("resumed"); }
    void onExportComplete() override { Hear("complete"); }
    void onError(ExportError error, const std::string& message) override {
        // The expected texts below hold the bare numbers: 3 is CANCELLED and 4 is PLAYBACK_ERROR,
        // which the exporter's failures have unless they say otherwise.
        Hear("error " + std::to_string(error) + ": " + message);
    }
    void onProgressUpdate(float percentage) override {
        // Frames stay out of `heard`, which would otherwise hold a word for each of them and could
        // not be compared with a short text.
        progress.push_back(percentage);
        react("frame");
    }

    void Hear(const std::string& what) {
        heard += (heard.empty() ? "" : ", ") + what;
        // Jobs without a reaction come here too, so calling an empty `react` has to do nothing. It
        // is called after the word is written, and on the thread that brought the news.
        react(what);
    }

    const std::shared_ptr<IExporter> exporter = IExporter::New();
    std::string heard;
    std::vector<float> progress;
    function<void(const std::string&)> react;
};

class Export : public BridgeTest {
protected:
    // Stored with red and green above, blue and white below.
    std::shared_ptr<MediaItem> MakePhoto(const char* name, int orientation = 1) {
        WritePhoto(folder / name, 320, 180, orientation);
        const auto photo = Photo(folder / name);
        // With orientation 6 the stored 320 by 180 stands upright as 180 by 320, and the item has
        // to say so.
        photo->format = orientation == 1 ? MediaItemFormat::LANDSCAPE : MediaItemFormat::PORTRAIT;
        return photo;
    }

    // Two seconds long, with a click after half a second and after one and a half.
    std::shared_ptr<MediaItem> MakeVideo() {
        // 60 frames at 30 per second last the 2000 ms that the item is given below, so the film
        // needs every picture exactly once.
        const ClipRecipe clip{.frames = 2 * kFps, .width = 128, .height = 72, .sound = Clicks({0.5, 1.5}, 2)};
        return Video(2000, clip.Make(folder / "video.mp4"));
    }

    std::shared_ptr<IScript> Render(const MediaList& media, const std::string& theme = "zero") {
        return MakeGenerator(themes, theme, media)->renderToScript();
    }

    // With the part of the music between those times.
    std::shared_ptr<IScript> RenderWithMusic(const MediaList& media, const Path& path, uint32_t startMs,
                                             uint32_t endMs) {
        const auto music = std::make_shared<MusicItem>(endMs);
        music->startMs = startMs;
        music->filename = path;
        const auto generator = MakeGenerator(themes, "zero", media);
        generator->setMusic(music);
        return generator->renderToScript();
    }

    // Each of the video's pictures once, from that frame of the film on, and its clicks with them. Then comes a photo,
    // because the end of a film is dark.
    static void ExpectVideoAt(const Path& path, int firstFrame) {
        std::vector<int> expected(2 * kFps);
        std::iota(expected.begin(), expected.end(), 0);
        const std::vector<int> numbers = ReadFrameNumbers(path);
        // What follows the video is 54 frames of the photo, 81 of the end plate and one more, 136
        // in all. A video from frame 54 on thus makes a film of 54 + 60 + 136 = 250 frames.
        constexpr int kRest = kPhotoFrames + kEndPlateFrames + 1;
        // This must hold before the iterators below are formed. It leaves only this helper, and
        // the calling test goes on.
        ASSERT_EQ(numbers.size(), firstFrame + expected.size() + kRest);
        EXPECT_EQ(std::vector(numbers.begin() + firstFrame, numbers.end() - kRest), expected);

        const double start = double(firstFrame) / kFps;
        constexpr double kHalfFrame = 0.5 / kFps;
        // A click may be off by half a frame, about 17 ms. For a video from frame 54 on, which is
        // 1.8 seconds, they are due at 2.3 and 3.3.
        EXPECT_THAT(FindClicks(ReadSound(path)),
                    ElementsAre(DoubleNear(start + 0.5, kHalfFrame), DoubleNear(start + 1.5, kHalfFrame)));
    }

    static std::shared_ptr<IPlayer> MakePlayer(const TestWindow& window, const std::shared_ptr<IScript>& script) {
        const auto player = IPlayer::New();
        // Nothing here gives this reference back: it goes to the player together with the window.
        ANativeWindow_acquire(window.Window());
        player->setSurface(window.Window(), WindowFormat::RGB888, kWidth, kHeight);
        player->setScript(script);
        return player;
    }

    CapturedTraces traces;
    RunningSession host{RunningHost::Graphics::Real};
    TemporaryFolder folder;
    // Apart from the sources, so that a test can count what an export leaves behind, or remove the
    // whole folder, without touching what the film is made of.
    TemporaryFolder outputFolder;
    // The space and the sign outside ASCII put such names to the test on the way into the encoder
    // and back out of the file.
    const Path film = outputFolder / "film 🎞.mp4";
    const std::shared_ptr<IThemeManager> themes = IThemeManager::New(BuiltInContent().string());
    const std::shared_ptr<Job> job = std::make_shared<Job>();
};

TEST_F(Export, showsEveryItemInOrderUprightAndUnstretched) {
    constexpr int kTurnedClockwise = 6;
    const auto script =
        Render({MakePhoto("wide.jpg"), MakePhoto("tall.jpg", kTurnedClockwise), MakeVideo(), MakePhoto("last.jpg")});

    ASSERT_EQ(job->Run(script, film), "started, complete");
    EXPECT_TRUE(std::ranges::is_sorted(job->progress));
    EXPECT_EQ(job->progress.back(), 100);
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
    // The sound stream has neither width nor height, so its line holds just the codec and an empty
    // rate.
    EXPECT_EQ(Probe(film, "stream=codec_name,width,height,r_frame_rate"), "h264,1280,720,30/1\naac,0/0\n");
    EXPECT_NEAR(std::stod(Probe(film, "format=duration")), script->getPlaybackTimeMs() / 1000.0, 1.1 / kFps);
    // The video comes third, after two photos, and so begins at frame 108.
    ExpectVideoAt(film, 2 * kPhotoFrames);

    struct Place {
        int x, y;
        uint32_t wide, tall;  // the tall photo is 51 pixels wide
    };
    constexpr int kHalfFade = 6;
    const std::vector<Picture> frames = ReadFrames(film, kWidth, kHeight);
    // Scaled to 90 lines, the tall photo is centred and covers x from about 55 to 105. So 58 and
    // 101 lie just inside its edges, and 51 and 108 just outside, where it leaves black. Turning
    // it clockwise moves the stored blue from below left to above left, and red from there to
    // above right.
    for (const auto& [x, y, wide, tall] : std::initializer_list<Place>{{58, 5, kRed, kBlue},
                                                                       {101, 5, kGreen, kRed},
                                                                       {58, 85, kBlue, kWhite},
                                                                       {101, 85, kWhite, kGreen},
                                                                       {51, 5, kRed, kBlack},
                                                                       {108, 85, kWhite, kBlack}}) {
        // Frames 0 to 47 have to show the wide photo and 60 to 107 the tall one. The twelve
        // between them, 48 to 59, are left out because the two fade into each other there.
        for (int frame = 0; frame < kPhotoFrames - kHalfFade; ++frame) {
            ASSERT_TRUE(frames[frame].Shows(x, y, wide, kTolerance)) << "frame " << frame;
            ASSERT_TRUE(frames[kPhotoFrames + kHalfFade + frame].Shows(x, y, tall, kTolerance)) << "frame " << frame;
        }
    }
    // This point lies inside both photos. It may take on any blend during the fade but never
    // black, so the fade does not pass through darkness.
    for (int frame = 0; frame < 2 * kPhotoFrames; ++frame) {
        ASSERT_FALSE(frames[frame].Shows(kWidth / 2 - 10, 10, kBlack, kTolerance)) << "frame " << frame;
    }
}

TEST_F(Export, blendsTheFineStripesOfALargerVideoAndKeepsThoseOfItsOwnSize) {
    struct Case {
        const char* what;
        const char* size;
        int frames, least, most;
    };
    // The stripes are one pixel wide. Three columns of 3840, or one and a half of 1920, fall on
    // each column of the film and have to be averaged to an even grey, while at 1280 each column
    // stays by itself and keeps its contrast.
    for (const auto& [what, size, frames, least, most] :
         {Case{"larger", "3840x2160", 60, 0, 16},
          {"a little larger", "1920x1080", 60, 0, 24},
          {"larger, and so short that it stands still", "3840x2160", 15, 0, 16},
          {"of the film's size", "1280x720", 60, 180, 255}}) {
        SCOPED_TRACE(what);
        const Path clip = folder / "stripes.mp4";
        // Brightness alternates between 16 and 16 + 219 = 235 from column to column, with neutral
        // colour. The comma inside mod() is escaped because a plain one would end the filter. The
        // loop below repeats the one computed picture.
        RunFfmpeg({"-f", "lavfi", "-i", std::string("nullsrc=s=") + size + ",geq=lum=16+219*mod(X\\,2):cb=128:cr=128"},
                  "-vf loop=-1:1 -frames:v " + std::to_string(frames) + " -pix_fmt yuv420p -preset ultrafast -qp 4",
                  clip);
        ASSERT_EQ(job->Run(Render({Video(frames * 1000 / kFps, clip)}), film), "started, complete");

        RunFfmpeg({"-i", film}, "-frames:v 1", folder / "frame.png");
        const Picture frame = ReadFrames(folder / "frame.png", 1280, 720).at(0);
        int darkest = 255;
        int brightest = 0;
        for (int x = 600; x < 680; ++x) {
            // The stripes are grey, so a single byte of the pixel tells how bright it is.
            const int level = frame.At(x, 360) >> 24;
            darkest = std::min(darkest, level);
            brightest = std::max(brightest, level);
        }
        EXPECT_GE(brightest - darkest, least);
        EXPECT_LE(brightest - darkest, most);
    }
}

TEST_F(Export, hasMusicFromItsFirstFrameThatFadesOutAtTheEnd) {
    constexpr float kLevel = 0.5f;
    const auto music = ClipRecipe{.frames = 0, .sound = Tone(440, 20, kLevel)}.Make(folder / "music.wav");
    const auto script = RenderWithMusic({MakePhoto("a.jpg"), MakePhoto("b.jpg")}, music, 0, 20'000);

    ASSERT_EQ(job->Run(script, film), "started, complete");
    const std::vector<float> sound = ReadSound(film);
    const double end = script->getPlaybackTimeMs() / 1000.0;
    constexpr double kSlice = 0.01;
    const float full = PeakOf(sound, 1, 2);
    // Without this a silent film would pass, because the checks below only compare with `full`.
    EXPECT_GT(full, kLevel / 2);
    // Slices of 10 ms from time 0 on: music that started late or faded in would show in the first
    // of them.
    for (double time = 0; time < 3; time += kSlice) {
        ASSERT_NEAR(PeakOf(sound, time, time + kSlice), full, full / 5) << "at " << time;
    }
    EXPECT_NEAR(PeakOf(sound, end - 1.5, end - 1.4) / full, 0.26, 0.05) << "half way down the logarithmic fade";
    EXPECT_LT(PeakOf(sound, end - 0.03, end), full / 10);
}

TEST_F(Export, repeatsMusicWithoutAGapWhereverItsRoundsEnd) {
    struct Case {
        const char* what;
        double seconds;
        uint32_t startMs;
        uint32_t roundMs = 1010;  // no whole number of frames
    };
    // A round of 1010 ms is 30.3 frames, so its end falls inside a frame, while 1000 ms end on a
    // frame's edge. The last case takes 1990 to 3000 ms, which is up to the very end of its track.
    for (const auto& [what, seconds, startMs, roundMs] :
         std::initializer_list<Case>{{"a whole track", 1.01, 0},
                                     {"a whole track of thirty frames", 1, 0, 1000},
                                     {"the beginning of one", 3, 0},
                                     {"the end", 3, 1990}}) {
        SCOPED_TRACE(what);
        const auto music = ClipRecipe{.frames = 0, .sound = Tone(1000, seconds)}.Make(folder / "music.wav");
        ASSERT_EQ(job->Run(RenderWithMusic({MakePhoto("a.jpg")}, music, startMs, startMs + roundMs), film),
                  "started, complete");

        const std::vector<float> sound = ReadSound(film);
        constexpr double kSlice = 0.005;
        constexpr double kFadeIn = 0.015;
        // Taken in the middle of the first round, before anything has been repeated.
        const float level = PeakOf(sound, 0.5, 0.6);
        // At 1000 Hz each slice of 5 ms holds five full waves, so its peak is the tone's level
        // wherever it begins. A gap where a round ends, such as at 1.01 or 2.02 seconds, would
        // pull a slice down.
        for (double time = kFadeIn; time < 3; time += kSlice) {
            EXPECT_NEAR(PeakOf(sound, time, time + kSlice), level, level / 4) << "at " << time;
        }
    }
}

TEST_F(Export, beginsEachRoundOfMusicWithItsFirstBeat) {
    constexpr uint32_t kRoundMs = 1000;
    for (const double seconds : {1, 3}) {  // a whole track, and the beginning of one
        SCOPED_TRACE(seconds);
        const auto music = ClipRecipe{.frames = 0, .sound = test::Clicks({0}, seconds)}.Make(folder / "music.wav");
        ASSERT_EQ(job->Run(RenderWithMusic({MakePhoto("a.jpg")}, music, 0, kRoundMs), film), "started, complete");
        const std::vector<float> sound = ReadSound(film);
        // The only click of the track stands at its very beginning. Looking at just 2 ms after
        // each full second shows that a new round neither comes late nor loses or softens its
        // first samples.
        EXPECT_NEAR(PeakOf(sound, 1, 1.002), 0.8, 0.1);
        EXPECT_NEAR(PeakOf(sound, 2, 2.002), 0.8, 0.1);
    }
}

TEST_F(Export, isCompleteWhenItsMusicIsWholeButShorterThanClaimed) {
    const auto music = ClipRecipe{.frames = 0, .sound = Tone(440, 2)}.Make(folder / "music.wav");
    // The sound ends after 2 seconds although 6 are asked for. The file itself is whole, so this
    // is no error, unlike the files cut in half in a later test.
    EXPECT_EQ(job->Run(RenderWithMusic({MakePhoto("a.jpg")}, music, 0, 6000), film), "started, complete");

    // Offset 4 of a WAV file holds the size of what follows, and the samples stay untouched. The
    // stream is a temporary, so the change is written out before the export begins.
    std::fstream(music, std::ios::in | std::ios::out).seekp(4).write("\x24\xf0\xff\x7f", 4);  // as SoX writes to a pipe
    EXPECT_EQ(job->Run(RenderWithMusic({MakePhoto("a.jpg")}, music, 0, 6000), film), "started, complete");
}

TEST_F(Export, losesAndGainsNoFrameThroughPausesOtherViewsAndPlayersThatComeAndGo) {
    const auto script = Render({MakePhoto("a.jpg"), MakeVideo(), MakePhoto("last.jpg")});
    const TestWindow window(kWidth, kHeight);
    const Ref<fx::FxView> otherView = host.AddView();
    // An export leaves the host as it found it, so the host has to be running beforehand for the
    // check during the pauses to hold.
    host->ResumeRendering();
    std::atomic<int> pauses = 0;
    job->react = [&](const std::string& what) {
        // The film has about 250 frames, and a pause at every 17th makes 14 of them, besides the
        // one at the start.
        if (what == "started" || (what == "frame" && job->progress.size() % 17 == 0)) {
            job->exporter->pauseExport();
        } else if (what == "paused") {
            ++pauses;
            EXPECT_FALSE(host->IsRenderingPaused());
            const auto player = MakePlayer(window, script);
            const auto drawn = window.Screen().FrameCount();
            player->startPlayback();
            // The turn has been given back, so an ordinary player has to draw on its own now,
            // without anyone stepping the host.
            EXPECT_TRUE(window.Screen().WaitForFrames(drawn + 2, std::chrono::seconds(30)));
            job->exporter->resumeExport();
        } else if (what == "resumed") {
            host->ResumeRendering();  // as any part of the application may: paced frames come between the steps
        }
    };
    // The second script is rendered before the thread starts, as part of the capture. The thread
    // then makes and destroys players without a break while the export steps the host.
    std::jthread comingAndGoing([&, other = Render({MakePhoto("b.jpg")})](const std::stop_token& stop) {
        const TestWindow otherWindow(kWidth, kHeight);
        while (!stop.stop_requested()) {
            MakePlayer(otherWindow, other)->startPlayback();
        }
    });

    const std::string heard = job->Run(script, film);
    // Assigning an empty thread asks the old one to stop and joins it, so nothing draws any more
    // during the checks.
    comingAndGoing = {};
    std::string expected = "started, ";
    for (int i = 0; i < pauses; ++i) {
        expected += "paused, resumed, ";
    }
    ASSERT_EQ(heard, expected + "complete");
    EXPECT_GT(pauses, 10);
    // One photo comes first. A frame that was lost or doubled at any pause would shift or break
    // the row of numbers.
    ExpectVideoAt(film, kPhotoFrames);
}

TEST_F(Export, isTheSameFilmWhateverTheOtherWindowsDo) {
    constexpr int kTurned = 6;  // such pictures fade as one
    const auto script = Render({MakePhoto("a.jpg", kTurned), MakePhoto("b.jpg", kTurned), MakePhoto("c.jpg")});
    ASSERT_EQ(job->Run(script, film), "started, complete");
    const std::vector<Picture> alone = ReadFrames(film, kWidth, kHeight);

    const TestWindow window(200, 50);
    const Ref<fx::FxView> shown = host.AddView();
    Ref<fx::FxView> paused = host.AddView(window);
    // A view that is paused on its own account stands beside the exporting one.
    paused->PauseRendering();
    job->react = [&](const std::string& what) {
        if (what != "frame") {
            return;
        }
        // Draws the host once more from inside each frame's callback. The film must not gain a
        // frame by it.
        host->RenderFrameOnly();
        if (job->progress.size() == 10) {
            shown->SetSurface({MakeRef<tilano::SurfaceWindow>(nullptr), tilano::DeviceFormat::RGBA8888, {}, {}});
        } else if (job->progress.size() == kPhotoFrames) {
            paused = nullptr;
        }
    };
    ASSERT_EQ(job->Run(script, film), "started, complete");
    const std::vector<Picture> frames = ReadFrames(film, kWidth, kHeight);
    ASSERT_EQ(frames.size(), alone.size());
    for (size_t frame = 0; frame < frames.size(); ++frame) {
        // With no tolerance at all, both exports have to decode to the very same pixels.
        ASSERT_TRUE(frames[frame].Matches(alone[frame], /*tolerance=*/0)) << "frame " << frame;
    }
}

TEST_F(Export, takesTurnsWithAnotherExportOfHigherQuality) {
    const Path noise = folder / "noise.png";
    // Noise is hard to compress, so the bitrate decides how large the file becomes. With a plain
    // picture the two qualities might hardly differ in size.
    RunFfmpeg({"-f", "lavfi", "-i", "color=gray:size=1280x720,noise=alls=100"}, "-frames:v 1", noise);
    const auto script = Render({MakeVideo(), Photo(noise)});
    const Path otherFilm = outputFolder / "other.mp4";
    std::future<std::string> other;
    job->react = [&](const std::string& what) {
        if (what == "frame" && job->progress.size() == 20) {
            job->exporter->pauseExport();
        } else if (what == "paused") {  // it goes on as soon as the other has the host, and so has to wait
            // Runs on a thread of its own, because the callback has to return before the first
            // export can wait for its turn.
            other = std::async(std::launch::async, [&] {
                const auto second = std::make_shared<Job>();
                second->react = [&](const std::string&) { job->exporter->resumeExport(); };
                return second->Run(script, otherFilm, HIGH);
            });
        }
    };

    ASSERT_EQ(job->Run(script, film), "started, paused, resumed, complete");
    ASSERT_EQ(other.get(), "started, complete");
    ExpectVideoAt(film, 0);
    ExpectVideoAt(otherFilm, 0);
    // Both films show the same script, so only the bitrate of 10 million against 3 million can
    // make the second file larger.
    EXPECT_GT(std::filesystem::file_size(otherFilm), std::filesystem::file_size(film));
}

TEST_F(Export, showsWhatThePreviewShowsWhichGoesOnAfterwards) {
    const auto script = Render({MakePhoto("a.jpg"), MakePhoto("b.jpg", /*orientation=*/6)}, "breeze");
    const TestWindow window(kWidth, kHeight);
    const auto player = MakePlayer(window, script);
    player->startPlayback();
    // The first step takes no time and draws the beginning; thirty more bring the preview to one
    // second, where the export interrupts it.
    host.Step(0);
    host.Step(1.0f / kFps, kFps);

    ASSERT_EQ(job->Run(script, film), "started, complete");
    const std::vector<Picture> frames = ReadFrames(film, kWidth, kHeight);
    // Edges fall differently at the two sizes, so a few pixels may differ.
    const auto expectFrame = [&](int frame) {
        int different = 0;
        for (int y = 0; y < kHeight; ++y) {
            for (int x = 0; x < kWidth; ++x) {
                different += !frames[frame].Shows(x, y, window.PixelAt(x, y), 3 * kTolerance);
            }
        }
        // 160 times 90 over 25 allows fewer than 576 of the 14400 pixels to differ, which is 4
        // percent.
        EXPECT_LT(different, kWidth * kHeight / 25) << "frame " << frame;
    };

    player->startPlayback();
    // 24 more frames after the first 30 make 54, or 1800 ms. The position shows that the preview
    // went on from where it stood and did not begin anew.
    host.Step(1.0f / kFps, kPhotoFrames - kFps);
    EXPECT_NEAR(player->getCurrentPlaybackPositionMs(), kPhotoFrames * 1000 / kFps, 1);
    expectFrame(kPhotoFrames);

    player->pausePlayback();
    // Forwards and backwards in turn. Each number is a multiple of 3, so its time is a whole
    // number of milliseconds: frame 51 is at 1700.
    for (const int frame : {90, 51, 9, 57, 126}) {
        player->seekToTimeMs(frame * 1000 / kFps);
        // A step without time draws the sought frame and does not move on from it.
        host.Step(0);
        expectFrame(frame);
    }
}

TEST_F(Export, thatFailsEndsInOneErrorAndLeavesTheOlderFile) {
    struct Case {
        const char* what;
        std::shared_ptr<IScript> script;
        Path path;
        std::function<void(const std::string&)> react;
        std::string expected;
    };
    const auto photo = MakePhoto("a.jpg");
    const auto good = Render({photo});
    const std::string lost = folder / "lost.jpg";
    const std::string lostVideo = folder / "lost.mp4";
    const std::string mute = ClipRecipe{}.Make(folder / "mute.mp4");
    const std::string blind = ClipRecipe{.frames = 0, .sound = Tone(440, 6)}.Make(folder / "blind.mp4");
    // Keeps the first half of the bytes, so the beginning reads normally and the loss shows only
    // later. The three formats differ in how a reader can notice it.
    const auto cutInHalf = [&](const std::string& name) {
        const std::string song = folder.Read(ClipRecipe{.frames = 0, .sound = Tone(440, 6)}.Make(folder / name));
        return folder.Write(name, song.substr(0, song.size() / 2));
    };
    const std::string halfFlac = cutInHalf("song.flac");
    const std::string halfWav = cutInHalf("song.wav");
    const std::string halfOpus = cutInHalf("song.opus");
    const Path nowhere = outputFolder / "nowhere/film.mp4";
    IExporter& exporter = *job->exporter;
    const auto onFrame = [&](const std::string& what) { what == "frame" ? exporter.cancelExport() : void(); };
    // Pauses at whatever it hears except the pause itself, which it answers with a cancel. The
    // pause that it asks for at the final error does no harm, because the next start forgets it.
    const auto onPause = [&](const std::string& what) {
        what == "paused" ? exporter.cancelExport() : exporter.pauseExport();
    };
    outputFolder.Write(film.filename(), "older");
    host->ResumeRendering();

    // The first three rows fail while the export is prepared, so "started" is missing from their
    // texts. Missing or broken media show only once the film is being played.
    for (const Case& row : std::initializer_list<Case>{
             {"no script", nullptr, film, {}, "error 4: No script to export"},
             {"no such folder", good, nowhere, {}, "error 4: Cannot write " + nowhere.string()},
             {"no path", good, "", {}, "error 4: Cannot write "},
             {"a lost photo", Render({photo, Photo(lost)}), film, {}, "started, error 4: Cannot load " + lost},
             {"a lost video", Render({Video(2000, lostVideo)}), film, {}, "started, error 4: Cannot load " + lostVideo},
             {"a video without pictures",
              Render({Video(2000, blind)}),
              film,
              {},
              "started, error 4: Cannot load " + blind},
             {"music without sound",
              RenderWithMusic({photo}, mute, 0, 6000),
              film,
              {},
              "started, error 4: Cannot load " + mute},
             {"music that breaks off",
              RenderWithMusic({photo}, halfFlac, 0, 6000),
              film,
              {},
              "started, error 4: Cannot load " + halfFlac},
             {"music whose file ends without complaint",
              RenderWithMusic({photo}, halfWav, 0, 6000),
              film,
              {},
              "started, error 4: Cannot load " + halfWav},
             {"music whose file does not tell its length",
              RenderWithMusic({photo}, halfOpus, 0, 6000),
              film,
              {},
              "started, error 4: Cannot load " + halfOpus},
             {"cancelled", good, film, onFrame, "started, error 3: Cancelled!"},
             {"cancelled while paused", good, film, onPause, "started, paused, error 3: Cancelled!"}}) {
        SCOPED_TRACE(row.what);
        // One job serves all rows, so each also shows that the failure before it left nothing
        // behind. `row.react` is a std::function, which would throw if it were called empty.
        job->react = [&](const std::string& what) { row.react ? row.react(what) : void(); };
        EXPECT_EQ(job->Run(row.script, row.path), row.expected);
        EXPECT_EQ(outputFolder.Read(film.filename()), "older");
        // The older film has to be the only file, so nothing half written stays beside it.
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(outputFolder.Path()), {}), 1);
        // The host was resumed above, and a failed export has to hand it back running.
        EXPECT_FALSE(host->IsRenderingPaused());
        EXPECT_EQ(job.use_count(), 1) << "the listener is kept";
    }
}

TEST_F(Export, saysWhatAnItemThrewBeforeItOrOnTheWay) {
    const auto photo = MakePhoto("b.jpg");
    const auto script = Render({MakePhoto("a.jpg"), photo, MakePhoto("c.jpg")});
    // The photo begins to fail at the first frame, when the script has long been prepared, and
    // goes on failing.
    job->react = [&](const std::string& what) { photo->failure = what == "frame" ? "card removed" : photo->failure; };
    EXPECT_EQ(job->Run(script, film), "started, error 4: card removed");
    // Now the photo fails while the script is being prepared, so the same message comes without a
    // start.
    EXPECT_EQ(job->Run(script, film), "error 4: card removed");
}

TEST_F(Export, neverTakesThePlaceOfWhatItIsMadeOf) {
    const auto photo = MakePhoto("a.jpg");
    const auto music = ClipRecipe{.frames = 0, .sound = Tone(440, 1)}.Make(folder / "music.wav");
    const auto script = RenderWithMusic({photo}, music, 0, 1000);
    // The film's own path becomes a link to the photo: the names differ, but writing there would
    // destroy a source.
    std::filesystem::create_symlink(photo->filename, film);
    for (const Path& path : {Path(photo->filename), film, music}) {
        const std::string before = folder.Read(path);
        EXPECT_EQ(job->Run(script, path), "error 4: Cannot write " + path.string() + ": the film is made of it");
        EXPECT_EQ(folder.Read(path), before);
    }
}

// The video plays on beneath the end plate, for less than five seconds in all.
TEST_F(Export, failsWhenAVideoBreaksOffBeforeTheFilmIsDoneWithIt) {
    // With faststart the index stands at the beginning of the file, so a clip that is cut short
    // can still be opened and played up to the cut.
    const std::string clip = ClipRecipe{.frames = 7 * kFps, .options = "-movflags faststart"}.Make(folder / "clip.mp4");
    const auto size = std::filesystem::file_size(clip);
    const auto script = Render({Video(2000, clip)});

    // Nine tenths of 7 seconds are about 6.3, more than the 141 frames, or 4.7 seconds, of the
    // video and the end plate together. Six tenths are about 4.2 and run out beneath the end
    // plate.
    std::filesystem::resize_file(clip, size * 9 / 10);
    EXPECT_EQ(job->Run(script, film), "started, complete");
    std::filesystem::resize_file(clip, size * 6 / 10);
    EXPECT_EQ(job->Run(script, film), "started, error 4: Cannot load " + clip);
}

TEST_F(Export, holdsTheLastPictureOfAVideoThatLacksOnlyItsTail) {
    const std::string clip = ClipRecipe{.frames = 2 * kFps, .options = "-movflags faststart"}.Make(folder / "clip.mp4");
    // A single missing byte spoils the end of the clip at most, and that must not fail the export
    // as a real break does.
    std::filesystem::resize_file(clip, std::filesystem::file_size(clip) - 1);
    EXPECT_EQ(job->Run(Render({Video(2000, clip)}), film), "started, complete");
}

TEST_F(Export, endsSoonAfterTheDiskIsFull) {
    const auto script = Render(MediaList(20, MakePhoto("a.jpg")), "drift");
    // The temporary lives until the end of the full expression, so the disk is full during the
    // export and no longer during the checks.
    const std::string heard = (FullDisk(10'000), job->Run(script, film));

    EXPECT_EQ(heard, "started, error 4: Cannot write " + film.string());
    // Stopping before half of the twenty photos shows that the failure is noticed on the way and
    // not only when the file is finalized.
    EXPECT_LT(job->progress.back(), 50);
}

TEST_F(Export, isNotCompleteUnlessTheFileIsThere) {
    // The folder vanishes at the first news, while the encoder is already writing. Frames may
    // still go through, but the end must not be called complete.
    job->react = [&](const std::string&) { std::filesystem::remove_all(outputFolder.Path()); };
    EXPECT_EQ(job->Run(Render({MakePhoto("a.jpg")}), film), "started, error 4: Cannot write " + film.string());
}

TEST_F(Export, refusesToStartWhereItWouldWaitForEver) {
    job->exporter->setExporterListener(job);
    job->exporter->startExport();
    EXPECT_EQ(std::exchange(job->heard, ""), "error 4: No export is prepared");

    const auto script = Render({MakePhoto("a.jpg")});
    job->react = [&](const std::string& what) {
        // The two moments cover both refusals: "started" is heard on the exporting thread, which
        // holds the turn, and "frame" on the render thread under the host lock.
        if (what == "started" || what == "frame") {
            EXPECT_THAT(std::make_shared<Job>()->Run(script, outputFolder / "inner.mp4"),
                        ::testing::StartsWith("error 4: Cannot export from inside"));
        }
        // One frame is enough, and the cancel shows that the refused inner exports did not disturb
        // the outer one.
        if (what == "frame") {
            job->exporter->cancelExport();
        }
    };
    EXPECT_EQ(job->Run(script, film), "started, error 3: Cancelled!");
}

}
}
