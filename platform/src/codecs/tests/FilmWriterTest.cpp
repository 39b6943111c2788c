/*
 * Writes short films with FilmWriter, then decodes the finished file and compares its pictures,
 * sound and container details with what went in. A fixture opens a writer on a path that already
 * holds a file reading "older", so a test can tell whether an unfinished or failed film touched
 * it. Frames are plain colours that stand for numbers, which lets a test read back which frame
 * landed where. Film time advances only through the posted frames, and sound is either encoded
 * alongside them or left for Finish to fill in. Finish has to succeed before a film is read back.
 */
#include "platform/codecs/FilmWriter.h"

#include "platform/codecs/ClipReader.h"
#include "testing/FullDisk.h"
#include "testing/LogCapture.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Clips.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <sstream>

namespace morvik::platform {
namespace {

using test::FrameColor;
using testing::DoubleNear;
using testing::ElementsAre;

// The width is no multiple of anything that a converter takes at once.
constexpr FilmSettings kSmall{.width = 70, .height = 48, .fps = 30, .videoBitrate = 500'000, .audioBitrate = 128'000};

// Members are initialised from top to bottom and destroyed in reverse: the folder must exist
// before the older file is written into it, and that file before the writer opens on its path. The
// writer is then gone before the folders and the log.
struct FilmWriting : testing::Test {
    void Post(int index, uint32_t color) {
        const std::shared_ptr pixels = Pixels::Create(kSmall.width, kSmall.height);
        // The swap puts the colour's highest byte first in memory on a little-endian machine,
        // where the converter looks for red.
        std::fill_n(reinterpret_cast<uint32_t*>(pixels->Data()), kSmall.width * kSmall.height,
                    __builtin_bswap32(color));
        // Whole nanoseconds, rounded down: frame 1 at 30 fps gets 33,333,333, slightly before its
        // exact place, and must still count as frame 1.
        writer->Consume({pixels, int64_t{index} * 1'000'000'000 / kSmall.fps});
    }

    // The next frames, each in the colour of its number.
    void Step(int count, bool withSound = true) {
        for (const int end = frameCount + count; frameCount < end; ++frameCount) {
            Post(frameCount, FrameColor(frameCount));
            // Encodes until the sound has caught up with the pictures. An empty audioTime ends
            // this for good, and an empty VideoTime ends it too, since no value is less than an
            // empty optional.
            while (withSound && audioTime && audioTime < writer->VideoTime()) {
                audioTime = writer->EncodeAudio();
            }
        }
    }

    // Numbers the files so that a second sound does not overwrite the first, and keeps them in a
    // folder of their own because ExpectOnlyTheOlderFile counts the entries beside the film.
    std::shared_ptr<AudioTrack> StartSound(std::vector<float> sound) {
        const auto name = std::to_string(++soundCount) + ".wav";
        const auto reader = ClipReader::Open({test::ClipRecipe{.frames = 0, .sound = sound}.Make(sounds / name)}, {});
        reader->Start(0);
        return reader->Audio();
    }

    void ExpectOnlyTheOlderFile() {
        EXPECT_EQ(folder.Read("film.mp4"), "older");
        // A count of one also rules out a temporary file left under another name.
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);
    }

    test::LogCapture log;
    test::TemporaryFolder folder;
    test::TemporaryFolder sounds;
    const std::filesystem::path film = folder.Write("film.mp4", "older");
    std::shared_ptr<FilmWriter> writer = FilmWriter::Open(film, kSmall);
    int frameCount = 0;
    int soundCount = 0;
    std::optional<double> audioTime = 0;
};

// 130 frames at 30 fps last 4.33 seconds, and the sound, though no track is attached, has to be as
// long. The path keeps its older content until Finish.
TEST_F(FilmWriting, stepsGiveAsManyFramesInAFilmThatStreams) {
    Step(130);
    EXPECT_EQ(folder.Read("film.mp4"), "older");
    ASSERT_TRUE(writer->Finish());

    const auto frames = test::ReadFrames(film, kSmall.width, kSmall.height);
    ASSERT_EQ(frames.size(), 130);
    for (int n = 0; n < 130; ++n) {
        // Opposite corners are checked because the last six of the 70 pixels in a row are
        // converted apart from the full groups of sixteen.
        EXPECT_TRUE(frames[n].Shows(0, 0, FrameColor(n), 4)) << n;
        EXPECT_TRUE(frames[n].Shows(kSmall.width - 1, kSmall.height - 1, FrameColor(n), 4)) << n;
    }
    EXPECT_THAT(test::Probe(film, "stream=codec_name,color_range,color_space,color_primaries,duration"),
                testing::MatchesRegex("h264,tv,bt709,bt709,4.33[0-9]*\naac,4.33[0-9]*\n"));
    const std::string bytes = folder.Read("film.mp4");
    // With the index ahead of the media data, a player can start before it has the whole file.
    EXPECT_LT(bytes.find("moov"), bytes.find("mdat"));
}

TEST_F(FilmWriting, evenAStillPictureHasAKeyFrameEveryTwoSeconds) {
    Post(0, FrameColor(0));
    // The gap is filled with repeats, giving frames 0 to 129, or 4.3 seconds. Key frames are
    // therefore due at frames 0, 60 and 120.
    Post(129, FrameColor(0));
    ASSERT_TRUE(writer->Finish());

    std::istringstream packets(test::Probe(film, "packet=codec_type,pts_time,flags"));
    std::vector<std::string> keyFrames;
    for (std::string line; std::getline(packets, line);) {
        if (line.starts_with("video") && line.ends_with("K_")) {
            keyFrames.push_back(line);
        }
    }
    EXPECT_THAT(keyFrames, ElementsAre("video,0.000000,K_", "video,2.000000,K_", "video,4.000000,K_"));
}

// Grass under a zooming camera, at few bits.
TEST_F(FilmWriting, fineDetailIsAsSharpInEachFrameAsInTheNext) {
    constexpr FilmSettings settings{.width = 320, .height = 180, .fps = 30, .videoBitrate = 400'000};
    writer = FilmWriter::Open(film, settings);
    for (int frame = 0; frame < 50; ++frame) {
        const std::shared_ptr pixels = Pixels::Create(settings.width, settings.height);
        const double zoom = 1 + 0.002 * frame;
        for (int i = 0; i < settings.width * settings.height; ++i) {
            const double x = (i % settings.width - 160) / zoom;
            const double y = (i / settings.width - 90) / zoom;
            const double grass =
                std::sin(1.7 * x + 3 * std::sin(0.11 * y)) * std::sin(0.6 * y + 4 * std::sin(0.07 * x));
            // One value goes to all four bytes, so the picture is grey, between 78 and 178, and
            // never clipped.
            std::fill_n(pixels->Data() + 4 * i, 4, static_cast<uint8_t>(128 + 50 * grass));
        }
        writer->Consume({pixels, int64_t{frame} * 1'000'000'000 / settings.fps});
    }
    ASSERT_TRUE(writer->Finish());

    double before = 0;
    for (const test::Picture& picture : test::ReadFrames(film, settings.width, settings.height)) {
        double detail = 0;
        for (int y = 0; y < settings.height; ++y) {
            for (int x = 1; x < settings.width; ++x) {
                // The mask keeps one colour channel, still multiplied by 256. That factor cancels
                // out when two pictures are divided below.
                detail += std::abs(double(picture.At(x, y) & 0xff00) - double(picture.At(x - 1, y) & 0xff00));
            }
        }
        // The first picture has none before it to be compared with.
        if (before > 0) {
            EXPECT_NEAR(detail / before, 1, 0.06);
        }
        before = detail;
    }
}

// Frame 0 was never posted and takes the first colour, 7. At index 2 the 9 replaces the 8, and 3
// and 4 repeat it. The late post for index 3 does not reach back: it replaces the newest frame, 5,
// so 10 gives way to 11 and the length stays at six frames.
TEST_F(FilmWriting, aFrameForTheSamePlaceReplacesAndAGapRepeats) {
    for (const auto& [index, number] : {std::pair(1, 7), {2, 8}, {2, 9}, {5, 10}, {3, 11}}) {
        Post(index, FrameColor(number));
    }
    EXPECT_EQ(writer->VideoTime(), 6 / 30.0);
    ASSERT_TRUE(writer->Finish());

    EXPECT_THAT(test::ReadFrameNumbers(film), ElementsAre(7, 7, 9, 9, 9, 11));
}

TEST_F(FilmWriting, aClickAndItsFlashStayTogetherForThreeMinutes) {
    constexpr int flash = 180 * 30;
    // The click is at 180 seconds, which is exactly where frame 5400 begins. No sound is encoded
    // before Finish, so all three minutes are mixed there.
    writer->Attach(StartSound(test::Clicks({180}, 181)));
    Post(0, FrameColor(0));
    Post(flash, FrameColor(1));
    // Ends the flash after one frame, and the next post carries the film on past the click.
    Post(flash + 1, FrameColor(0));
    Post(flash + 10, FrameColor(0));
    ASSERT_TRUE(writer->Finish());

    const auto numbers = test::ReadFrameNumbers(film);
    EXPECT_EQ(std::ranges::find(numbers, 1) - numbers.begin(), flash);
    EXPECT_THAT(test::FindClicks(test::ReadSound(film)), ElementsAre(DoubleNear(180, 0.001)));
}

// The track joins at 1.0 second and leaves at 1.5, so its click at 0.1 is heard at 1.1. It rejoins
// at 2.5 from the 0.5 seconds it had reached, which puts the click at 0.6 at 2.6. The joins and
// the first leave are requested while the sound lags by differing amounts, yet must take effect at
// the frame.
TEST_F(FilmWriting, aTrackJoinsAndLeavesAtAFrameHoweverFarTheSoundIsEncoded) {
    const auto track = StartSound(test::Clicks({0.1, 0.6}, 1));
    Step(30, false);
    const auto input = writer->Attach(track);
    Step(15, false);
    writer->Detach(*input);
    Step(30);
    writer->Attach(track);
    Step(30);
    ASSERT_TRUE(writer->Finish());

    EXPECT_THAT(test::FindClicks(test::ReadSound(film)), ElementsAre(DoubleNear(1.1, 0.001), DoubleNear(2.6, 0.001)));
}

TEST_F(FilmWriting, aTrackThatJoinsOrLeavesInTheMiddleOfAWaveDoesNotClick) {
    std::vector<float> tone = test::Tone(100, 3);
    tone.erase(tone.begin(), tone.begin() + kSampleRate / 400);  // so that every frame begins at a crest
    const auto track = StartSound(tone);
    Step(15);
    // Joining at 0.5 seconds starts the tone at a crest, so without a fade the sound would jump by
    // about 0.5, far over the limit of 0.01.
    auto input = writer->Attach(track);
    Step(15);
    writer->Detach(*input);
    // Leaves and rejoins at the same frame, 1.0 second, which must leave no dip.
    input = writer->Attach(track);
    Step(15);
    writer->Detach(*input);
    Step(15);
    ASSERT_TRUE(writer->Finish());

    const auto sound = test::ReadSound(film);
    float steepest = 0;
    for (size_t i = 1; i < sound.size(); ++i) {
        steepest = std::max(steepest, std::abs(sound[i] - sound[i - 1]));
    }
    EXPECT_LT(steepest, 0.01) << "the wave's own is 0.007";
    EXPECT_NEAR(test::PeakOf(sound, 0.98, 1.03), 0.5, 0.03) << "one that joins again at once goes on as it was";
    EXPECT_LT(test::PeakOf(sound, 1.52, 2), 0.01);
}

// The first tone gives 0.8 x 0.25 = 0.2. From 1 second the second adds 0.4, making 0.6, for 440
// whole waves have passed and the crests coincide. From 2 seconds 0.8 x 4 + 0.4 would be 3.6 and
// has to be held at full level.
TEST_F(FilmWriting, tracksAddUpAtTheirVolumesAndNeverBeyondFullLevel) {
    const auto first = writer->Attach(StartSound(test::Tone(440, 3, 0.8f)));
    writer->SetVolume(*first, 0.25f);
    Step(30, false);
    const auto second = writer->Attach(StartSound(test::Tone(440, 3, 0.4f)));
    Step(30, false);
    {
        // Encoding runs at the same time as the volume change, and whichever comes first, the
        // change must belong to 2 seconds. The thread is joined at the end of the block.
        const std::jthread encoder([&] { writer->EncodeAudio(); });
        writer->SetVolume(*first, 4);
    }
    Step(30, false);
    ASSERT_TRUE(writer->Finish());

    const auto sound = test::ReadSound(film);
    EXPECT_NEAR(test::PeakOf(sound, 0.1, 0.9), 0.2, 0.03);
    EXPECT_NEAR(test::PeakOf(sound, 1.1, 1.9), 0.6, 0.05);
    EXPECT_NEAR(test::PeakOf(sound, 2.1, 2.9), 1.0, 0.25);
}

TEST_F(FilmWriting, aLoudToneIsHeardAsItIsFromTheBeginning) {
    FilmSettings settings = kSmall;
    settings.audioBitrate = 256'000;
    writer = FilmWriter::Open(film, settings);
    writer->Attach(StartSound(test::Tone(300, 3, 0.95f)));
    Step(60);
    ASSERT_TRUE(writer->Finish());

    const auto sound = test::ReadSound(film);
    constexpr double kFadeIn = 0.012;
    constexpr double kSlice = 0.002;  // holds a crest
    // Half a wave of 300 Hz lasts 1.67 ms, so each 2 ms slice reaches a crest or a trough.
    // Stopping at 1.9 stays clear of the end of the two-second film.
    for (double time = kFadeIn; time < 1.9; time += kSlice) {
        ASSERT_NEAR(test::PeakOf(sound, time, time + kSlice), 0.95, 0.05) << "at " << time;
    }
}

TEST_F(FilmWriting, anAbandonedFilmLeavesNothingAndTakesNoMore) {
    Step(40);
    writer->Abandon();

    EXPECT_FALSE(writer->Consume({Pixels::Create(kSmall.width, kSmall.height)}));
    EXPECT_FALSE(writer->EncodeAudio());
    EXPECT_FALSE(writer->Finish());
    ExpectOnlyTheOlderFile();
}

TEST_F(FilmWriting, aFilmWithoutAFrameIsAFailure) {
    EXPECT_FALSE(writer->Finish());
    ExpectOnlyTheOlderFile();
}

TEST_F(FilmWriting, aProcessThatEndsInTheMiddleOfAFilmWouldLeaveNothing) {
    // Where unnamed files are not supported, open gives -1 and close then fails as well, which
    // skips the test.
    if (close(open(folder.Path().c_str(), O_WRONLY | O_TMPFILE, 0)) != 0) {
        GTEST_SKIP() << "This file system has no files without a name";
    }
    Step(10);
    ExpectOnlyTheOlderFile();
}

TEST_F(FilmWriting, aFullDiskIsAFailureWhereverItStrikes) {
    // Starts from zero each time, since an earlier failure leaves audioTime empty and frameCount
    // at 60.
    const auto write = [&] {
        writer = FilmWriter::Open(film, kSmall);
        frameCount = 0;
        audioTime = 0;
        Step(60);
        return writer->Finish();
    };
    ASSERT_TRUE(write());
    // The size of a film that succeeded tells where the disk must run full in the later attempts.
    const auto size = std::filesystem::file_size(film);
    // The successful film has replaced the older file, so it is put back for the checks below.
    folder.Write("film.mp4", "older");

    for (const auto room : {size / 10, size - 500}) {  // among the frames, and when the index moves to the front
        SCOPED_TRACE(room);
        // The temporary FullDisk lives until the end of the whole expression, so it covers write()
        // and is gone before the expectations run.
        const bool isWritten = (test::FullDisk(room), write());
        EXPECT_FALSE(isWritten);
        ExpectOnlyTheOlderFile();
    }
    EXPECT_TRUE(log.Contains("Cannot write"));
}

// The first two attempts fail on their path, a missing folder and a directory. The last two have a
// usable path but settings that are refused: an odd width and a frame rate of zero.
TEST_F(FilmWriting, aFilmThatCannotBeBegunLeavesNothing) {
    writer.reset();
    FilmSettings odd = kSmall;
    odd.width = 71;
    FilmSettings timeless = kSmall;
    timeless.fps = 0;

    EXPECT_FALSE(FilmWriter::Open(folder / "missing" / "film.mp4", kSmall));
    EXPECT_FALSE(FilmWriter::Open(folder.Path(), kSmall));
    EXPECT_FALSE(FilmWriter::Open("", kSmall));
    EXPECT_FALSE(FilmWriter::Open(film, odd));
    EXPECT_FALSE(FilmWriter::Open(film, timeless));
    ExpectOnlyTheOlderFile();
}

}
}
