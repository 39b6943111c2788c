/*
 * Makes small clips by recipe, opens them with a ClipReader and checks what its video and audio
 * tracks give. The colour of a frame tells its number, so a test can name the very pictures that
 * came out; sound carries clicks, whose places are compared in seconds. Mostly a test starts the
 * reader, reads a track until it gives nothing more and then looks at the status, since a track
 * that failed ends its reads just like one that is done. Unless a recipe says otherwise, the tests
 * count on 30 frames at 30 a second, of 64 by 48 pixels.
 */
#include "platform/codecs/ClipReader.h"

#include "platform/codecs/Still.h"
#include "testing/LogCapture.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Clips.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <future>
#include <numeric>

namespace morvik::platform {
namespace {

using test::ClipRecipe;
using testing::DoubleNear;
using testing::ElementsAre;

// Red lands in the top byte and alpha in the lowest. Red is cast first, because as a plain int it
// would be shifted into the sign bit.
uint32_t ColorAt(const Pixels& pixels, int x, int y) {
    const uint8_t* rgba = pixels.At(x, y);
    return static_cast<uint32_t>(rgba[0]) << 24 | rgba[1] << 16 | rgba[2] << 8 | rgba[3];
}

// Looks at the middle of the picture, far from borders and from marks near a corner.
int NumberOf(const Pixels& pixels) {
    return test::FrameNumberOf(ColorAt(pixels, pixels.Width() / 2, pixels.Height() / 2));
}

// The loop ends at the first read without a picture, be it the end or a failure, so callers check
// the status afterwards. The pixels need no check: Read gives no picture without them.
std::vector<int> NumbersToTheEnd(VideoTrack& track) {
    std::vector<int> numbers;
    while (const auto picture = track.Read()) {
        numbers.push_back(NumberOf(*picture->pixels));
    }
    return numbers;
}

// The end is not included: Range(15, 31) holds the 16 numbers from 15 to 30. It must not lie
// before the first, or the size would wrap round to a huge one.
std::vector<int> Range(int first, int end) {
    std::vector<int> numbers(end - first);
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

// Samples of the channels take turns. Counting starts from the channel anew in each block, which
// is right as long as each read begins with channel 0.
std::vector<float> ChannelToTheEnd(AudioTrack& track, int channel) {
    std::vector<float> sound;
    std::array<float, 1000> block;
    for (auto values = track.Read(block); !values.empty(); values = track.Read(block)) {
        for (size_t i = channel; i < values.size(); i += kChannelCount) {
            sound.push_back(values[i]);
        }
    }
    return sound;
}

// An MP4 file of one track, with other numbers where its matrix turns and mirrors. Each is -1, 0 or 1.
std::string WithDisplayMatrix(std::string mp4, const std::array<int, 4>& matrix) {
    // They hold for a header of version 0, whose times take four bytes each. The number at 52,
    // between the two pairs, belongs to the matrix's third column and stays as it is.
    constexpr size_t offsets[] = {44, 48, 56, 60};  // of their whole parts, from the name of the track's header
    const size_t header = mp4.rfind("tkhd");
    for (size_t i = 0; i < matrix.size(); ++i) {
        // High byte first: 1 becomes 00 01, and -1 becomes ff ff. Two bytes replace two, so
        // whatever the file says of places further on still holds.
        mp4.replace(header + offsets[i], 2, {static_cast<char>(matrix[i] >> 8), static_cast<char>(matrix[i])});
    }
    return mp4;
}

// Each test gets a folder and a log of its own. Rounds of a loop within one test share them, and
// often write over the same file.
struct ClipReading : testing::Test {
    test::TemporaryFolder folder;
    test::LogCapture log;
};

TEST_F(ClipReading, everyKindOfClipGivesItsFramesFromAnyStart) {
    struct Case {
        const char* name;
        const char* options;
        int width = 64, height = 48;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"h264.mp4", "-bf 3"},
             {"open-gop.mp4", "-bf 3 -x264-params open-gop=1:scenecut=0:b-adapt=0"},
             {"hevc.mov", "-c:v libx265 -x265-params log-level=none"},
             {"ten-bits.mp4", "-c:v libx265 -x265-params log-level=none -pix_fmt yuv420p10le"},
             {"odd-size.webm", "-c:v libvpx-vp9 -crf 10", 51, 37},
             {"full-chroma.mp4", "-pix_fmt yuv444p", 51, 37},
             {"program-stream.mpg", "-c:v mpeg2video -q 2"},
             {"transport-stream.ts", "-c:v libx264"},
             {"h264.avi", "-bf 3"},
         }) {
        // Quality is left to each case, but it has to be good enough for the colour in the middle
        // to give the right number.
        const auto path =
            ClipRecipe{.width = each.width, .height = each.height, .options = each.options}.Make(folder / each.name);
        for (const int first : {0, 8, 10, 19, 29}) {
            SCOPED_TRACE(testing::Message() << each.name << " from " << first);
            const auto reader = ClipReader::Open({path}, {});
            ASSERT_TRUE(reader);
            EXPECT_FALSE(reader->Audio());
            EXPECT_EQ(reader->Video()->Width(), each.width);
            // The time asked for is the middle of a picture, and the answer is where that picture
            // begins. For 8, that is 8.5 / 30 = 0.283 in and 0.267 out: it has stood for 0.017
            // seconds, less than the 0.1 from which a start keeps its own time.
            EXPECT_THAT(reader->Start((first + 0.5) / 30), testing::Optional(DoubleNear(first / 30.0, 0.001)));
            EXPECT_EQ(NumbersToTheEnd(*reader->Video()), Range(first, 30));
            // The pictures alone can't show this: a track that failed just behind the last one
            // would give the same numbers.
            EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Done);
        }
    }
}

TEST_F(ClipReading, aPictureLastsUntilTheNextAndALongOneIsEnteredInItsMiddle) {
    // Frames 0 to 4, and then from 20 on.
    const auto path =
        ClipRecipe{.options = "-vf select=not(between(n\\,5\\,19)) -fps_mode vfr"}.Make(folder / "variable.mp4");
    const auto reader = ClipReader::Open({path}, {});

    // Picture 4 begins at 4 / 30 = 0.133 and stands until picture 20 at 0.667. At 0.5 it has stood
    // for 0.367 seconds, more than the 0.1 that a start steps back, so the start stays where it
    // was asked for.
    EXPECT_EQ(reader->Start(0.5), 0.5);
    const auto picture = reader->Video()->Read();

    EXPECT_EQ(NumberOf(*picture->pixels), 4);
    EXPECT_EQ(picture->time, 0.5);
    // What is left of the picture, 0.667 - 0.5 = 0.167 seconds, and not the 0.533 that it has in
    // the file.
    EXPECT_NEAR(picture->duration, 20 / 30.0 - 0.5, 0.001);
}

TEST_F(ClipReading, aStartPastTheEndGivesTheLastPictureAndNoSound) {
    const auto reader = ClipReader::Open({ClipRecipe{.sound = test::Tone(440, 1)}.Make(folder / "clip.mp4")}, {});
    EXPECT_NEAR(reader->Duration(), 1, 0.001);

    // The search goes by the told duration of 1 second, not by 100, and finds picture 29. That
    // began long before, so the time asked for is given back unchanged.
    EXPECT_EQ(reader->Start(100), 100);

    EXPECT_THAT(NumbersToTheEnd(*reader->Video()), ElementsAre(29));
    EXPECT_THAT(ChannelToTheEnd(*reader->Audio(), 0), testing::IsEmpty());
}

TEST_F(ClipReading, aTrackThatIsGivenAnEndDecodesLittleBeyondIt) {
    // Pictures are stored in the order of decoding, not of showing, so a few from beyond the end
    // may come along with those before it.
    constexpr int mostReordered = 4;
    const auto reader = ClipReader::Open({ClipRecipe{.frames = 100}.Make(folder / "clip.mp4")}, {});
    // Set before the start, which already decodes two pictures.
    reader->Video()->EndAt(1);
    ASSERT_EQ(reader->Start(0.5), 0.5);

    const auto numbers = NumbersToTheEnd(*reader->Video());

    // Picture 30 begins at 1 second sharp and still belongs, which makes 16 from 15 to 30. This
    // has to be an ASSERT, since the next check steps 16 numbers into the list.
    ASSERT_THAT(numbers.size(), testing::AllOf(testing::Ge(16), testing::Le(16 + mostReordered)));
    EXPECT_EQ(std::vector(numbers.begin(), numbers.begin() + 16), Range(15, 31));
    EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Done);
}

TEST_F(ClipReading, aTrackSkipsWhatIsOverButNotAllWhereItNeverCatchesUp) {
    // At 25 frames a second a picture lasts 0.04 seconds, so one skip of at most 0.1 seconds
    // passes over two pictures.
    const ClipRecipe recipe{.frames = 40, .fps = 25, .options = "-vf setsar=2"};
    const auto reader = ClipReader::Open({recipe.Make(folder / "a.mp4")}, {});
    VideoTrack& track = *reader->Video();
    ASSERT_EQ(reader->Start(0), 0);
    // Before each read the next picture in turn already waits. The first 0.17 finds 2 waiting and
    // goes on to 4, which begins at 0.16; the second finds 5 and must not go back. For 100, the
    // limit counts from the waiting picture: from 6 at 0.24 it reaches 0.34 and so picture 8, and
    // from 9 at 0.36 it reaches 0.46 and so picture 11.
    for (const auto& [skipTo, number] : {std::pair(0.0, 0), {0.01, 1}, {0.17, 4}, {0.17, 5}, {100.0, 8}, {100.0, 11}}) {
        track.SkipTo(skipTo);
        const auto picture = track.Read();
        EXPECT_EQ(NumberOf(*picture->pixels), number);
        EXPECT_NEAR(picture->time, number / 25.0, 0.001);
        // Pixels twice as wide as high turn 64 columns into 128.
        EXPECT_EQ(picture->pixels->Width(), 128);
    }
    // A new start puts the skip back to its own time. If the 100 from above stayed in force,
    // pictures would be missing here.
    EXPECT_EQ(reader->Start(0), 0);
    EXPECT_EQ(NumbersToTheEnd(track), Range(0, 40));
}

TEST_F(ClipReading, aStillIsTheRightOneWhereNotEveryPacketHasATime) {
    constexpr int wanted = 15;  // a seek goes beyond it
    // With -bf 2 the pictures also lie in another order than they are shown in, so a picture's
    // place in the file does not tell its number either.
    const auto path = ClipRecipe{.frames = 60, .options = "-c:v mpeg2video -q 2 -bf 2"}.Make(folder / "clip.mpg");

    const auto pixels = CaptureStill(path, (wanted + 0.5) / 30);

    ASSERT_TRUE(pixels);
    EXPECT_EQ(NumberOf(*pixels), wanted);
}

TEST_F(ClipReading, coloursFollowTheMatrixAndRangeOfTheClip) {
    // A number is made of three digits to the base of 6, with red as the lowest, then green, then
    // blue. This one is 77, with the digits 5, 0 and 2; the blue below is 180, with 0, 0 and 5.
    constexpr int vivid = 5 + 2 * 36;  // much red, no green, some blue
    constexpr int blue = 5 * 36;
    for (const char* options : {
             "-vf scale=out_color_matrix=bt709 -colorspace bt709",
             "-vf scale=out_color_matrix=bt601 -colorspace smpte170m",
             "-vf scale=out_color_matrix=bt2020 -colorspace bt2020nc",
             "-vf scale=out_color_matrix=bt2020 -colorspace bt2020nc -pix_fmt yuv420p10le",
             "-vf scale=out_color_matrix=bt709:out_range=pc -colorspace bt709 -color_range pc",
             "-vf scale=out_color_matrix=bt709 -colorspace bt709 -pix_fmt yuv422p",
         }) {
        SCOPED_TRACE(options);
        // One frame more than the highest number that is looked at, so that picture 180 exists.
        // The low -qp keeps losses from hiding a wrong matrix.
        const auto path =
            ClipRecipe{.frames = blue + 1, .options = options + std::string(" -qp 1")}.Make(folder / "a.mp4");
        for (const int frame : {vivid, blue}) {
            const auto pixels = CaptureStill(path, frame / 30.0);
            ASSERT_TRUE(pixels);
            const uint8_t* rgba = pixels->At(32, 24);
            // Wraps the four bytes of one pixel as a picture of its own, to compare it with the
            // frame's colour within a small tolerance.
            EXPECT_TRUE(test::Picture(1, 1, {rgba, rgba + 4}).Shows(0, 0, test::FrameColor(frame), 4));
        }
    }
}

// HDR by that transfer function, with the colours of an SDR clip and a white of that many cd/m².
ClipRecipe HdrRecipe(int frames, const std::string& transfer, int white, const std::string& range = "tv") {
    return {.frames = frames,
            .options = "-vf zscale=pin=bt709:tin=bt709:min=gbr:p=bt2020:m=bt2020nc:t=" + transfer + ":r=" + range +
                       ":npl=" + std::to_string(white) + ":agamma=0 -color_range " + range + " -color_trc " + transfer +
                       " -pix_fmt yuv420p10le -qp 1 "};
}

TEST_F(ClipReading, anHdrClipLooksLikeItsSdrTwin) {
    constexpr int pageWhite = 203;
    // Three digits to the base of 6 make 216 numbers, so a clip of that many frames shows each
    // colour once.
    constexpr int allColours = 216;
    struct Case {
        const char* what;
        ClipRecipe recipe;
        const char* moreOptions = "";
    };
    for (auto [what, recipe, moreOptions] : std::initializer_list<Case>{
             {"HLG", HdrRecipe(allColours, "arib-std-b67", pageWhite)},
             {"PQ", HdrRecipe(allColours, "smpte2084", pageWhite)},
             {"the full range", HdrRecipe(allColours, "arib-std-b67", pageWhite, "pc")},
             {"a rare format", HdrRecipe(allColours, "arib-std-b67", pageWhite), "-pix_fmt yuv422p"},
             {"told by the container alone", HdrRecipe(allColours, "arib-std-b67", pageWhite),
              "-bsf:v h264_metadata=transfer_characteristics=2"},
         }) {
        SCOPED_TRACE(what);
        // Of an option that is given twice, the last one counts: the rare format replaces the
        // 4:2:0 of 10 bits from the recipe, which is what ToneMap reads.
        recipe.options += moreOptions;
        const auto reader = ClipReader::Open({recipe.Make(folder / "clip.mp4")}, {});
        ASSERT_TRUE(reader && reader->Start(0));
        // A colour that comes out too far from its SDR twin is read as another number, so this
        // compares all the colours at once.
        EXPECT_EQ(NumbersToTheEnd(*reader->Video()), Range(0, allColours));
    }
}

TEST_F(ClipReading, whatIsBrighterThanAPageStaysDistinctInAnHdrClip) {
    constexpr int mark = 2;  // a place within it
    for (const char* transfer : {"arib-std-b67", "smpte2084"}) {
        // The floor for the white of a page. By the roll-off in ToneMapping.cpp, whites of 203,
        // 350, 600 and 1000 cd/m² in PQ come to about 234, 244, 249 and 252, so the steps shrink
        // towards the top but remain.
        int darker = 230;
        for (const int white : {203, 350, 600, 1000}) {
            SCOPED_TRACE(testing::Message() << transfer << ", " << white);
            const auto pixels = CaptureStill(HdrRecipe(1, transfer, white).Make(folder / "clip.mp4"), 0);
            ASSERT_TRUE(pixels);
            const int level = pixels->At(mark, mark)[0];
            // Asks for at least two levels more, since a single one might be mere rounding.
            EXPECT_GT(level, darker + 1);
            darker = level;
        }
    }
}

// By its shrunken size alone, the picture would pass for one of standard definition, for which
// another matrix than BT.709 is the usual guess.
TEST_F(ClipReading, coloursThatNoMatrixIsNamedForAreGuessedFromTheSizeBeforeShrinking) {
    constexpr int red = 5;
    const auto path =
        ClipRecipe{.frames = red + 1, .width = 1280, .height = 720, .options = "-vf scale=out_color_matrix=bt709 -qp 1"}
            .Make(folder / "clip.mp4");
    const auto reader = ClipReader::Open({path}, {});
    // Comes before the start, because that already brings the two waiting pictures to their size.
    reader->Video()->ShrinkTo(64, 36);
    // Asks for the very beginning of picture 5. Should the file's rounded time lie a little later,
    // the margin of 0.002 seconds still finds it.
    ASSERT_TRUE(reader->Start(red / 30.0));

    const auto picture = reader->Video()->Read();

    ASSERT_EQ(picture->pixels->Width(), 64);
    const uint8_t* rgba = picture->pixels->At(32, 18);
    EXPECT_TRUE(test::Picture(1, 1, {rgba, rgba + 4}).Shows(0, 0, test::FrameColor(red), 4));
}

TEST_F(ClipReading, soundOfEveryKindStartsAtTheVerySampleAndMonoKeepsItsLevel) {
    // Without frames the file has no video track, so there is no picture whose beginning could
    // move the start.
    const ClipRecipe song{.frames = 0, .sound = test::Clicks({0.25, 1.5, 2.25}, 3)};
    for (const auto& [name, options] :
         std::initializer_list<std::pair<const char*, const char*>>{{"a.wav", ""},
                                                                    {"48k.wav", "-ar 48000"},
                                                                    {"a.mp3", "-q:a 2"},
                                                                    {"a.m4a", "-b:a 128k"},
                                                                    {"a.ogg", "-q:a 6"}}) {
        ClipRecipe recipe = song;
        recipe.options = options;
        const auto path = recipe.Make(folder / name);
        for (const double start : {0.0, 1.2345}) {
            SCOPED_TRACE(testing::Message() << name << " from " << start);
            const auto reader = ClipReader::Open({path}, {});
            ASSERT_EQ(reader->Start(start), start);
            // The right channel, which would be silent if a mono sound went to the left alone.
            const auto right = ChannelToTheEnd(*reader->Audio(), 1);
            const auto clicks = test::FindClicks(right);
            // From 1.2345 on, the click at 0.25 is over, and those at 1.5 and 2.25 remain. The
            // last is then expected at 2.25 - 1.2345 = 1.0155 seconds.
            ASSERT_EQ(clicks.size(), start == 0 ? 3 : 2);
            EXPECT_NEAR(clicks.back(), 2.25 - start, 0.001);
            // The bounds are 0.68 and 0.92. Mono that lost 3 dB on its way to two channels would
            // peak near 0.57 and fall outside.
            EXPECT_NEAR(test::PeakOf(right, 0, 3), 0.8, 0.12);
            EXPECT_EQ(reader->Audio()->GetStatus(), Track::Status::Done);
        }
    }
}

TEST_F(ClipReading, aStretchOfSoundThatRepeatsBeginsAgainAtTheVerySample) {
    const auto path = ClipRecipe{.frames = 0, .sound = test::Clicks({0.25}, 1)}.Make(folder / "a.mp3");
    struct Case {
        const char* what;
        double from, duration, start;
        std::vector<double> clicks;  // within 1.5 seconds
    };
    // The click at 0.25 lies 0.05 into a stretch that begins at 0.2. A start at 1.3 is 1.1 seconds
    // after that: two rounds of 0.5 are over and 0.1 of the third, so its click has passed and the
    // next comes after 0.45. In the last case the clip of 1 second is followed by silence up to
    // 1.2, which puts the second click at 1.45.
    for (const auto& [what, from, duration, start, clicks] :
         std::initializer_list<Case>{{"part of the clip", 0.2, 0.5, 0.2, {0.05, 0.55, 1.05}},
                                     {"from its third round", 0.2, 0.5, 1.3, {0.45, 0.95, 1.45}},
                                     {"longer than the clip", 0, 1.2, 0, {0.25, 1.45}}}) {
        SCOPED_TRACE(what);
        const auto reader = ClipReader::Open({path}, {});
        reader->Audio()->Repeat(from, duration);
        ASSERT_EQ(reader->Start(start), start);
        std::vector<float> values(kSampleRate * kChannelCount * 3 / 2);
        // A stretch that repeats has no end, so the whole 1.5 seconds must be filled; fewer values
        // would mean that the track had stopped.
        ASSERT_EQ(reader->Audio()->Read(values).size(), values.size());
        std::vector<float> left;
        for (size_t i = 0; i < values.size(); i += kChannelCount) {
            left.push_back(values[i]);
        }
        EXPECT_THAT(test::FindClicks(left), testing::Pointwise(testing::DoubleNear(0.001), clicks));
        // The position keeps counting through the rounds and does not jump back with the sound.
        EXPECT_NEAR(reader->Audio()->Position(), start + 1.5, 1e-6);
    }
}

// Music is repeated by its duration, so any excess is heard as a gap.
TEST_F(ClipReading, aSongLastsAsLongAsItsSound) {
    for (const auto& [name, options] :
         std::initializer_list<std::pair<const char*, const char*>>{{"padded.mp3", ""},
                                                                    {"48k.mp3", "-ar 48000"},
                                                                    {"untold.mp3", "-q:a 2 -write_xing 0"},
                                                                    {"untold.aac", ""},
                                                                    {"untold.webm", "-live 1"},
                                                                    {"untold.flac", ""},
                                                                    {"second-part.webm", "-output_ts_offset 20"},
                                                                    {"second-part.mka", "-output_ts_offset 20"}}) {
        SCOPED_TRACE(name);
        const ClipRecipe song{.frames = 0, .sound = test::Clicks({0.25}, 3), .options = options};
        std::filesystem::path path = song.Make(folder / name);
        if (path.extension() == ".flac") {  // as into a pipe: without the count of samples
            std::string bytes = folder.Read(name);
            // The count takes 36 bits: the lower half of this byte and the four bytes after it.
            // The upper half belongs to the sample format and must stay. Zero stands for a count
            // that is not known.
            bytes[21] &= '\xf0';
            path = folder.Write(name, bytes.replace(22, 4, 4, '\0'));
        }
        const auto reader = ClipReader::Open({path}, {});
        // Asked for before the start, since measuring may read the whole file; the start must find
        // its way back to the beginning after that.
        const double duration = reader->Duration();
        reader->Start(0);
        // The yardstick is what the track really gives: the samples of one channel, divided by the
        // rate.
        EXPECT_NEAR(duration, 1.0 * ChannelToTheEnd(*reader->Audio(), 0).size() / kSampleRate, 0.001);
    }
}

TEST_F(ClipReading, aFragmentedClipLastsAsLongAsItsPicturesWhateverItsHeaderSays) {
    ClipRecipe{.options = "-movflags cmaf+frag_discont -output_ts_offset 600"}.Make(folder / "late.mp4");
    std::string bytes = folder.Read("late.mp4");
    // From the name on, the version, two dates and the time scale take 20 bytes, and then comes
    // the duration. All bits set mean that it isn't known.
    bytes.replace(bytes.find("mdhd") + 20, 4, 4, '\xff');  // the duration is not known
    // The first file's times begin at 600 seconds, and the second is the same with its duration
    // wiped out. Both have to come to 1 second, not to 601.
    for (const auto& path : {folder / "late.mp4", folder.Write("open.mp4", bytes)}) {
        SCOPED_TRACE(path);
        EXPECT_NEAR(ClipReader::Open({path}, {})->Duration(), 1, 0.001);
    }
}

TEST_F(ClipReading, aClipThatItsRecorderSplitOrLeftOpenLastsAsLongAsItsPictures) {
    for (const auto& [name, options] : std::initializer_list<std::pair<const char*, const char*>>{
             {"second-part.mkv", "-output_ts_offset 20"},
             {"second-part.webm", "-output_ts_offset 20"},
             {"open.webm", "-live 1"},
             {"open-jpegs.mkv", "-live 1 -c:v mjpeg -pix_fmt yuvj420p -q:v 2 -c:a pcm_s16le"},
             {"streamed.avi", "-seekable 0 -bf 0 -c:a pcm_s16le"},
             {"open-second-part.mkv", "-live 1 -output_ts_offset 20"}}) {
        SCOPED_TRACE(name);
        const ClipRecipe clip{.sound = test::Clicks({0.75}, 1), .options = options};
        const auto reader = ClipReader::Open({clip.Make(folder / name)}, {});
        // Where the times in a file begin at 20 seconds, its duration is still 1 and not 21, and
        // starts count from the first picture, so 0.5 finds picture 15.
        EXPECT_NEAR(reader->Duration(), 1, 0.02);
        EXPECT_THAT(reader->Start(0.5), testing::Optional(DoubleNear(0.5, 0.01)));
        EXPECT_EQ(NumbersToTheEnd(*reader->Video()), Range(15, 30));
        EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Done);
        // The click at 0.75 comes 0.25 seconds after the start. Clips without such an offset must
        // give the same.
        EXPECT_THAT(test::FindClicks(ChannelToTheEnd(*reader->Audio(), 0)), ElementsAre(DoubleNear(0.25, 0.03)));
    }
}

TEST_F(ClipReading, theSoundOfASplitClipLastsAsLongAsItselfWhenItEndsFirst) {
    const ClipRecipe clip{.sound = test::Tone(440, 0.5), .options = "-output_ts_offset 20"};
    // Without the video, the duration is that of the sound, 0.5 seconds, although the pictures in
    // the same file go on for a whole one.
    const auto reader = ClipReader::Open({clip.Make(folder / "second-part.mkv")}, {.video = false});
    EXPECT_NEAR(reader->Duration(), 0.5, 0.05);
}

TEST_F(ClipReading, aClipStartsAnewFromAnywhereUntilItIsClosed) {
    const ClipRecipe clip{.sound = test::Clicks({0.25, 0.75}, 1)};
    const auto reader = ClipReader::Open({clip.Make(folder / "clip.mp4")}, {});
    // Goes forwards and backwards with one reader. After a run to the end the codec is closed, so
    // the next start also has to open it again.
    for (const int first : {15, 0, 29, 3}) {
        SCOPED_TRACE(first);
        const std::optional<double> start = reader->Start(first / 30.0);
        ASSERT_THAT(start, testing::Optional(DoubleNear(first / 30.0, 0.001)));
        if (first != 0) {  // that one is left midway
            EXPECT_EQ(NumbersToTheEnd(*reader->Video()), Range(first, 30));
            const auto clicks = test::FindClicks(ChannelToTheEnd(*reader->Audio(), 0));
            // The clicks lie at 0.25 and 0.75: picture 3 begins at 0.1, before both, picture 15 at
            // 0.5, between them, and picture 29 at 0.967, after both.
            EXPECT_EQ(clicks.size(), first == 3 ? 2 : first == 15 ? 1 : 0);
        } else {
            // With two channels, as many values as there are samples in a second last for half of
            // one.
            std::vector<float> halfASecond(kSampleRate);
            EXPECT_EQ(reader->Audio()->Peek(halfASecond).size(), halfASecond.size());
        }
        // The video of the start at 0 was not read at all, so it must still be active when the
        // next start takes it over.
        EXPECT_EQ(reader->Video()->GetStatus(), first == 0 ? Track::Status::Active : Track::Status::Done);
    }
    reader->Close();
    EXPECT_FALSE(reader->Start(0));
}

TEST_F(ClipReading, aClipThatWasCutAnewLastsAsLongAsItsParts) {
    // Pictures that begin late make two parts, of which the first is empty.
    const std::string options = "-g 90 -vf setpts=PTS+1/TB -fps_mode passthrough";
    ClipRecipe{.frames = 90, .sound = test::Tone(440, 3), .options = options}.Make(folder / "clip.mp4");
    std::string bytes = folder.Read("clip.mp4");
    // The length is given because the text is full of zero bytes, at the first of which it would
    // otherwise end.
    constexpr std::string_view part{"\0\0\x03\xe8\0\0\x1e\0\0\x01\0\0", 12};  // a second, from 0.5 seconds on
    // Twelve bytes on from the name: the name itself, the version and the count of the parts take
    // four each.
    const size_t first = bytes.find("elst") + 12;
    // The changes add up. First the second part is replaced, which leaves an empty second and then
    // one of pictures; then the first is replaced too, and the same second is shown twice. Both
    // ways the clip lasts 2 seconds.
    for (const size_t replaced : {first + part.size(), first}) {
        SCOPED_TRACE(replaced - first);
        bytes.replace(replaced, part.size(), part);

        const auto reader = ClipReader::Open({folder.Write("clip.mp4", bytes)}, {});

        EXPECT_NEAR(reader->Duration(), 2, 0.001);
        ASSERT_TRUE(reader->Start(0));
        // The second that is kept runs from 0.5 to 1.5, and picture 30, at 1.0, lies in its middle
        // in both rounds.
        EXPECT_THAT(NumbersToTheEnd(*reader->Video()), testing::Contains(30));
        EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Done);
    }
}

TEST_F(ClipReading, soundStartsWithThePictureAlsoWhenItsTrackBeginsLate) {
    const auto path =
        ClipRecipe{.sound = test::Clicks({0.25}, 0.5), .options = "-af asetpts=PTS+0.5/TB"}.Make(folder / "late.mp4");
    const auto reader = ClipReader::Open({path}, {});

    const double start = reader->Start(0.11).value();

    // The track begins at 0.5, so its click at 0.25 belongs at 0.75 of the clip. It is measured
    // from the start that was given back, near 0.1 where picture 3 begins, and not from the 0.11
    // that was asked for.
    EXPECT_THAT(test::FindClicks(ChannelToTheEnd(*reader->Audio(), 0)), ElementsAre(DoubleNear(0.75 - start, 0.002)));
}

TEST_F(ClipReading, soundStaysInStepAcrossAHoleInItsTrack) {
    const auto path =
        ClipRecipe{.sound = test::Clicks({0.1, 0.8}, 1), .options = "-af aselect=not(between(t\\,0.3\\,0.6))"}.Make(
            folder / "hole.mkv");
    const auto reader = ClipReader::Open({path}, {});
    ASSERT_TRUE(reader->Start(0));

    // The 0.3 seconds that were cut out must be heard as silence. Were the rest simply joined, the
    // second click would come at about 0.5.
    EXPECT_THAT(test::FindClicks(ChannelToTheEnd(*reader->Audio(), 0)),
                ElementsAre(DoubleNear(0.1, 0.03), DoubleNear(0.8, 0.03)));
}

TEST_F(ClipReading, aClipMayLieInsideAnotherFile) {
    ClipRecipe{.frames = 3}.Make(folder / "clip.mp4");
    const std::string clip = folder.Read("clip.mp4");
    const auto path = folder.Write("content", "before" + clip + "after");

    // Six is the length of the text before the clip.
    const auto reader = ClipReader::Open({path, 6, std::ssize(clip)}, {});
    ASSERT_TRUE(reader && reader->Start(0));
    EXPECT_EQ(NumbersToTheEnd(*reader->Video()), Range(0, 3));
    // The text behind the clip has five letters, so a length with six more reaches one byte past
    // the end of the file.
    EXPECT_FALSE(ClipReader::Open({path, 6, std::ssize(clip) + 6}, {}));
    EXPECT_FALSE(ClipReader::Open({path, -1, std::ssize(clip)}, {}));
}

TEST_F(ClipReading, whatIsNoClipIsRefusedAndNothingElseIsOpenedForIt) {
    // Both are whole clips, so the names and lists below that lead to them would work if they were
    // followed. That they are refused shows that a path is taken literally and that no list is
    // played.
    const std::string clip = ClipRecipe{}.Make(folder / "clip.mp4");
    const std::string stream = ClipRecipe{}.Make(folder / "clip.ts");
    // Nobody writes to this pipe, so an ordinary open for reading would wait for ever and hang the
    // test.
    mkfifo((folder / "pipe").c_str(), S_IRWXU);
    for (const std::string& path : std::initializer_list<std::string>{
             folder / "missing",
             folder.Path(),
             folder / "pipe",
             folder.Write("empty.mp4", ""),
             folder.Write("text.mp4", "This is no clip."),
             folder.Write("without-index.mp4", folder.Read("clip.mp4").substr(0, 900)),
             "file:" + clip,
             "concat:" + stream,
             folder.Write("list.m3u8",
                          "#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\n" + stream + "\n#EXT-X-ENDLIST\n"),
             folder.Write("list.mp4", "ffconcat version 1.0\nfile clip.mp4\n"),
             ClipRecipe{.frames = 1, .width = 8208, .height = 4352}.Make(folder / "huge.mp4"),
         }) {
        SCOPED_TRACE(path);
        EXPECT_FALSE(ClipReader::Open({path}, {}));
        // The log must name the path, so that a refused clip can be told from others.
        EXPECT_TRUE(log.Contains(path));
    }
}

TEST_F(ClipReading, aClipWhoseEndIsLostGivesWhatItHasAndThenFails) {
    struct Case {
        const char* name;
        const char* options;
        size_t zeros;  // in the place of what is lost
    };
    // Small enough to leave most of the 100 pictures whole. With faststart the index lies at the
    // front of an MP4 file, so the cut takes pictures and not the index.
    constexpr size_t lost = 1500;
    for (const auto& [name, options, zeros] : std::initializer_list<Case>{{"cut.mp4", "-movflags faststart -bf 0", 0},
                                                                          {"zeros.mp4", "-movflags faststart", lost},
                                                                          {"cut.webm", "-c:v libvpx-vp9 -crf 10", 0},
                                                                          {"zeros.mkv", "", lost}}) {
        SCOPED_TRACE(name);
        ClipRecipe{.frames = 100, .options = options}.Make(folder / name);
        const std::string whole = folder.Read(name);
        // With zeros the file keeps its size, so the loss can't be noticed from the length alone.
        const auto path = folder.Write(name, whole.substr(0, whole.size() - lost) + std::string(zeros, '\0'));
        const auto reader = ClipReader::Open({path}, {});
        ASSERT_TRUE(reader && reader->Start(0));

        const auto numbers = NumbersToTheEnd(*reader->Video());

        // Guards the look at the tenth number below, and makes sure that something is in fact
        // missing.
        ASSERT_THAT(numbers.size(), testing::AllOf(testing::Gt(10), testing::Lt(100)));
        EXPECT_EQ(numbers[9], 9);
        EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Failed);
        EXPECT_TRUE(log.Contains(path.native()));
    }
}

TEST_F(ClipReading, aWholeClipMayHaveSoundBeforeAndAfterItsPictures) {
    // In the second case the pictures begin only at 1 second. A start at 0 then takes the first
    // one early, and neither gap may pass for a loss.
    for (const char* options : {"", "-vf setpts=PTS+1/TB -fps_mode passthrough"}) {
        SCOPED_TRACE(options);
        const ClipRecipe recipe{.sound = test::Tone(440, 3), .options = options};
        const auto reader = ClipReader::Open({recipe.Make(folder / "clip.mkv")}, {});
        ASSERT_TRUE(reader && reader->Start(0));

        EXPECT_EQ(NumbersToTheEnd(*reader->Video()), Range(0, 30));
        EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Done);
    }
}

TEST_F(ClipReading, aClipThatIsCutWhileItIsReadFailsToo) {
    // Uncompressed, the clip is large for its few pictures, so that a good part of it is still
    // unread when the file is emptied.
    const auto clip = ClipRecipe{.frames = 100, .options = "-c:v rawvideo"}.Make(folder / "clip.avi");
    const auto reader = ClipReader::Open({clip}, {});
    ASSERT_TRUE(reader && reader->Start(0));
    // By now the start has decoded two pictures, which still come out; the rest can no longer be
    // read.
    std::filesystem::resize_file(clip, 0);

    EXPECT_LT(NumbersToTheEnd(*reader->Video()).size(), 100u);
    EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Failed);
}

TEST_F(ClipReading, aTransportStreamGoesOnBehindABlankStretch) {
    constexpr size_t kPacketSize = 188;
    ClipRecipe{.frames = 100}.Make(folder / "whole.ts");
    std::string bytes = folder.Read("whole.ts");
    // Dividing by the packet size first puts the gap on a border between packets near the middle.
    // No packet is torn, so not one of the 100 pictures may be missing.
    bytes.insert(bytes.size() / kPacketSize / 2 * kPacketSize, 1000 * kPacketSize, '\0');
    const auto reader = ClipReader::Open({folder.Write("clip.ts", bytes)}, {});
    ASSERT_TRUE(reader && reader->Start(0));

    EXPECT_EQ(NumbersToTheEnd(*reader->Video()).size(), 100u);
    EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Done);
}

TEST_F(ClipReading, closingEndsATrackThatAnotherThreadIsReading) {
    const auto reader = ClipReader::Open({ClipRecipe{.frames = 200}.Make(folder / "clip.mp4")}, {});
    ASSERT_TRUE(reader->Start(0));
    std::promise<void> isReading;
    // The policy matters: a task that was put off until get() would never fulfil the promise, and
    // the wait below would not end.
    auto rest = std::async(std::launch::async, [&] {
        reader->Video()->Read();
        // Tells that picture 0 has been taken, so the numbers that the task gives back begin with
        // 1.
        isReading.set_value();
        return NumbersToTheEnd(*reader->Video());
    });

    isReading.get_future().wait();
    reader->Close();

    const auto numbers = rest.get();
    // How many pictures come before the closing takes effect is left open, but they must follow
    // each other without a hole.
    EXPECT_EQ(numbers, Range(1, 1 + static_cast<int>(numbers.size())));
    // To be closed is no failure, though decoding ended early; nor may the log call the clip
    // broken off.
    EXPECT_EQ(reader->Video()->GetStatus(), Track::Status::Done);
    EXPECT_FALSE(log.Contains("breaks off"));
}

// Its pictures are gone, and the decoder, which has no threads of its own, complains of the first as the clip starts.
TEST_F(ClipReading, aClipWithoutAPictureIsAnErrorUnlessItIsClosedWhileItStarts) {
    ClipRecipe{.options = "-c:v flv1"}.Make(folder / "clip.mov");
    std::string bytes = folder.Read("clip.mov");
    const size_t pictures = bytes.find("mdat") + 4;
    // The size of the next box lies in the four bytes before its name and has to survive. Zeros
    // then fill just the pictures, and the length stays.
    const size_t size = bytes.find("moov") - 4 - pictures;
    const auto path = folder.Write("clip.mov", bytes.replace(pictures, size, size, '\0'));
    for (const bool closes : {false, true}) {
        SCOPED_TRACE(closes);
        const auto reader = ClipReader::Open({path}, {});
        int complaints = 0;
        int errors = 0;
        const LogSink capture = SetLogSink([&](int priority, std::string_view, std::string_view) {
            // Messages below an error are taken for the decoder's complaints; the errors are
            // counted by themselves.
            ++(priority < ANDROID_LOG_ERROR ? complaints : errors);
            if (closes) {
                // This runs in the midst of Start, which holds the track's lock. It can't block
                // there, because closing a track takes no lock.
                reader->Close();
            }
        });
        EXPECT_FALSE(reader->Start(0));
        // Puts the earlier sink back before the counters that the other one refers to are gone.
        SetLogSink(capture);
        // Without a complaint the reader would not have been closed during the start, and the next
        // check would prove nothing.
        EXPECT_GT(complaints, 0);
        EXPECT_EQ(errors, closes ? 0 : 1);
    }
}

TEST_F(ClipReading, stillsAreUprightAsOtherPlayersShowThem) {
    for (const int rotation : {0, 90, 180, 270}) {
        SCOPED_TRACE(rotation);
        const auto clip = ClipRecipe{.rotation = rotation}.Make(folder / "clip.mp4");
        EXPECT_EQ(ClipReader::Open({clip}, {})->Video()->Rotation(), rotation);

        ASSERT_TRUE(SaveStill(clip, 0.5, folder / "still.jpg"));

        // A quarter turn, one way or the other, swaps 64 by 48 for 48 by 64; a half turn keeps it.
        EXPECT_EQ(test::Probe(folder / "still.jpg", "stream=width,height"), rotation % 180 ? "48,64\n" : "64,48\n");
        // The time of 0.5 seconds is that of picture 15. Both are shrunk to 4 by 4 before they are
        // compared, which leaves room for the losses of JPEG but still shows a wrong turn.
        EXPECT_TRUE(
            test::ReadFrames(folder / "still.jpg", 4, 4).at(0).Matches(test::ReadFrames(clip, 4, 4).at(15), 12));
    }
}

TEST_F(ClipReading, mirroredClipsLookAsOtherPlayersShowThem) {
    struct Case {
        const char* what;
        std::array<int, 4> matrix;
        const char* options = "";
    };
    for (const auto& [what, matrix, options] : std::initializer_list<Case>{
             {"left and right", {-1, 0, 0, 1}},
             {"top and bottom, in a rare format", {1, 0, 0, -1}, "-pix_fmt yuv444p"},
             {"about one diagonal", {0, 1, 1, 0}},
             {"about the other", {0, -1, -1, 0}},
         }) {
        SCOPED_TRACE(what);
        ClipRecipe{.frames = 1, .options = options}.Make(folder / "plain.mp4");
        // The matrix is changed in the finished file, so the pictures themselves are the same in
        // each case of one format.
        const auto clip = folder.Write("clip.mp4", WithDisplayMatrix(folder.Read("plain.mp4"), matrix));

        ASSERT_TRUE(SaveStill(clip, 0, folder / "still.jpg"));

        EXPECT_TRUE(test::ReadFrames(folder / "still.jpg", 4, 4).at(0).Matches(test::ReadFrames(clip, 4, 4).at(0), 12));
    }
}

TEST_F(ClipReading, pixelsComeOutSquare) {
    struct Case {
        const char* name;
        const char* options;
        int width;
    };
    // The width follows the shape of the pixels: 64 * 3/2 = 96 and 64 * 3/4 = 48. A shape of 1000
    // to 1 is not believed, and the width stays 64.
    for (const auto& [name, options, width] : std::initializer_list<Case>{
             {"wide.mp4", "-vf setsar=3/2", 96},
             {"narrow.webm", "-c:v libvpx-vp9 -vf setsar=3/4", 48},
             {"absurd.mp4", "-vf setsar=1000/1:max=1000", 64},
         }) {
        SCOPED_TRACE(name);
        const auto clip = ClipRecipe{.frames = 5, .options = options}.Make(folder / name);
        EXPECT_EQ(ClipReader::Open({clip}, {})->Video()->Width(), width);

        const auto pixels = CaptureStill(clip, 0.1);

        ASSERT_TRUE(pixels);
        EXPECT_EQ(pixels->Width(), width);
        // At 30 frames a second, 0.1 seconds is where picture 3 begins.
        EXPECT_EQ(NumberOf(*pixels), 3);
    }
}

TEST_F(ClipReading, aStillThatFailsLeavesTheOlderFile) {
    const auto song = ClipRecipe{.frames = 0, .sound = test::Tone(440, 0.1)}.Make(folder / "song.wav");
    const auto still = folder.Write("still.jpg", "older");

    // There is no picture in a song, so this fails before there is anything to write.
    EXPECT_FALSE(SaveStill(song, 0, still));
    // This clip does have a picture; here it is the folder that is missing.
    EXPECT_FALSE(SaveStill(ClipRecipe{.frames = 1}.Make(folder / "clip.mp4"), 0, folder / "missing" / "still.jpg"));

    EXPECT_EQ(folder.Read("still.jpg"), "older");
}

}
}
