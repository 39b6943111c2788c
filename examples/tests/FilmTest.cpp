// scripts/film as a person runs it, on this build.

#include "testing/BuildPaths.h"
#include "testing/DeviceRoot.h"
#include "testing/Program.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Clips.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <csignal>
#include <filesystem>

namespace morvik::test {
namespace {

using ::testing::HasSubstr;
using ::testing::MatchesRegex;
using ::testing::UnorderedElementsAre;
using Words = std::vector<std::string>;

// Runs the script as a separate process in a fresh folder for each test, so that Files() shows
// exactly what the test and its runs have left there.
class Film : public ::testing::Test {
protected:
    // In the test's folder, in a locale that knows only ASCII. `before` may name variables, and a program to run it.
    ProgramEnding Run(const Words& arguments, const Words& before = {}) const {
        // The JVM uses SIGSEGV for its own purposes, so the address sanitizer must not handle that
        // signal.
        Words words{"env",
                    "--chdir=" + folder.Path().string(),
                    "--unset=MORVIK_LOG",
                    "--unset=DISPLAY",
                    "LC_ALL=C",
                    "MORVIK_BUILD=" + BuildFolder().string(),
                    "MORVIK_DEVICE_ROOT=" + DeviceRoot().Path().string(),
                    "LD_PRELOAD=" + JvmPreload().string(),
                    "ASAN_OPTIONS=handle_segv=0:detect_leaks=0"};
        // env reads assignments up to the first word without "=", and a later one wins. So
        // {"LC_ALL=tr_TR.UTF-8"} overrides the LC_ALL=C above, and {"bash", "-c", ...} becomes the
        // program that gets the script and its arguments as parameters.
        words.insert(words.end(), before.begin(), before.end());
        words.push_back(FILM_SCRIPT);
        words.insert(words.end(), arguments.begin(), arguments.end());
        return RunProgram(words, std::chrono::seconds(110));
    }

    // Filled with FrameColor(number).
    void WritePhoto(const std::string& name, int number) const {
        const std::string color = (::testing::Message() << std::hex << FrameColor(number)).GetString();
        RunFfmpeg({"-f", "lavfi", "-i", "color=size=160x90:color=0x" + color}, "-frames:v 1", folder / name);
    }

    // In no fixed order, and without the contents of subfolders: compare it unordered.
    Words Files() const {
        Words names;
        for (const auto& entry : std::filesystem::directory_iterator(folder.Path())) {
            names.push_back(entry.path().filename());
        }
        return names;
    }

    const TemporaryFolder folder;
};

TEST_F(Film, isMadeOfAFolderInTheOrderOfItsNames) {
    WritePhoto("a2.webp", 100);
    ClipRecipe{.frames = 60, .width = 128, .height = 72}.Make(folder / "A10.mkv");
    std::string clip = folder.Read("A10.mkv");
    // Inserted before the segment, so the bytes after it move but do not change.
    clip.insert(clip.find("\x18\x53\x80\x67"), {'\xec', '\x84', 0, 0, 0, 0});  // as editors pad the header
    folder.Write("A10.mkv", clip);
    WritePhoto("c für 🎞.JPG", 200);
    std::filesystem::rename(folder / "c für 🎞.JPG", folder / "c für 🎞.JFIF");  // as browsers save it
    folder.Write("Thumbs.db", "no media");
    folder.Write("film.mp4", "");  // as mktemp reserves a name
    // Makes a real film over the empty film.mp4. Its copy, 0.mp4, is then an earlier film under
    // another name, which the next run has to report, while film.mp4 itself is about to be
    // replaced and is passed over silently, like Thumbs.db.
    ASSERT_EQ(Run({"a2.webp"}).exitCode, 0);
    std::filesystem::copy(folder / "film.mp4", folder / "0.mp4");

    const ProgramEnding ending = Run({"."});  // without the film that it replaces, too
    EXPECT_EQ(ending.exitCode, 0);
    EXPECT_EQ(ending.output, "Leaving out ./0.mp4: an earlier film is only taken if you name it\n" +
                                 std::string(40, '#') + "\nWrote film.mp4, 8.1 seconds\n");
    // Each of the first two items lasts 54 frames, and 2 sorts before 10 whatever the case of the
    // letters. So a2.webp has frames 0 to 53, A10.mkv 54 to 107, and the last photo begins at 108.
    // Film frame 84 shows frame 84 - 54 = 30 of the clip, which is cut after its frame 53 although
    // it has 60.
    const std::vector<int> numbers = ReadFrameNumbers(folder / "film.mp4");
    ASSERT_EQ(numbers.size(), 244u);
    EXPECT_EQ(numbers[0], 100);
    EXPECT_EQ(numbers[54 + 30], 30);
    EXPECT_EQ(numbers[107], 53);
    EXPECT_EQ(numbers[108], 200);  // on the beat, although the clip goes on
    EXPECT_GT(PeakOf(ReadSound(folder / "film.mp4"), 1, 3), 0.05f);
    EXPECT_THAT(Run({".", "0.mp4", "-o", "again.mp4"}).output, HasSubstr("Wrote again.mp4, 12.6 seconds"));

    // Without -o the film is named film.mp4, so that file can be neither an item nor the music.
    for (const Words& madeOfIt : {Words{"film.mp4"}, Words{"a2.webp", "--music", "film.mp4"}}) {
        EXPECT_EQ(Run(madeOfIt).output, "The film would replace film.mp4: choose another name with -o\n");
    }
}

// Movies begin with boxes that tell their lengths, AVI files with one length, and Matroska files with that of a
// segment.
TEST_F(Film, saysWhichFilesItLeavesOutAndWhy) {
    constexpr char kMissingEnd[] = ": its end is missing, as after an interrupted copy";
    folder.Write("1.jpg", "no photo");
    folder.Write("2.HEIC", "a phone's photo");
    // Opening a pipe for reading blocks until a writer comes, so a script that simply opened it
    // would hang here.
    ASSERT_EQ(mkfifo((folder / "6.png").c_str(), 0600), 0);  // nobody writes to it
    for (const char* name : {"3.mp4", "4.avi", "5.webm"}) {
        // With faststart the index of a movie stands at its front and survives the cut below.
        // Otherwise the half file would be unreadable, and not recognisable as incomplete.
        const auto codec = std::string_view(name) == "5.webm" ? "-c:v libvpx" : "-movflags faststart";
        RunFfmpeg({"-f", "lavfi", "-i", "testsrc2=size=160x90:duration=2"}, codec, folder / name);
        std::filesystem::resize_file(folder / name, std::filesystem::file_size(folder / name) / 2);
    }

    const ProgramEnding ending = Run({"."});
    EXPECT_EQ(ending.exitCode, 1);
    EXPECT_EQ(ending.output,
              "Leaving out ./1.jpg: it cannot be read as a photo or a video\n"
              "Leaving out ./2.HEIC: HEIC files cannot be read\n"
              "Leaving out ./3.mp4" +
                  std::string(kMissingEnd) +
                  "\n"
                  "Leaving out ./4.avi" +
                  kMissingEnd +
                  "\n"
                  "Leaving out ./5.webm" +
                  kMissingEnd +
                  "\n"
                  "Leaving out ./6.png: it cannot be read as a photo or a video\n"
                  "There is no photo or video to make a film of\n");
}

TEST_F(Film, takesThePersonsOwnMusicAndTheThemeTheyName) {
    WritePhoto("a.jpg", 100);
    ClipRecipe{.frames = 0, .sound = Clicks({1}, 20)}.Make(folder / "song.wav");

    const ProgramEnding ending = Run({"a.jpg", "-o", "mine.mp4", "--theme", "zero", "--music", "song.wav", "--high"});
    EXPECT_EQ(ending.exitCode, 0) << ending.output;
    // The one click of the song must come out at the same time, so the music is neither shifted
    // nor mixed with other clicks.
    EXPECT_THAT(FindClicks(ReadSound(folder / "mine.mp4")), ::testing::ElementsAre(::testing::DoubleNear(1, 0.02)));
    EXPECT_THAT(Run({"--help"}).output, HasSubstr("Themes: zero, drift, "));
}

TEST_F(Film, fillsItsFrameOnlyWithPhotosThatLoseLittle) {
    // To fill a 16:9 frame (1.78), a photo of 1.25 would lose 30% of its height and one of 3.0
    // would lose 41% of its width, but 4:3 loses just 25%. The names sort in the order of this
    // array, which the loop over the frames relies on.
    const std::pair<const char*, bool> photos[] = {{"125x100", false}, {"300x100", false}, {"400x300", true}};
    for (const auto& [size, fills] : photos) {
        RunFfmpeg({"-f", "lavfi", "-i", std::string("color=white:size=") + size}, "-frames:v 1",
                  folder / (std::string(size) + ".png"));
    }
    const ProgramEnding ending = Run({".", "--theme", "zero"});
    ASSERT_EQ(ending.exitCode, 0) << ending.output;
    const std::vector<Picture> frames = ReadFrames(folder / "film.mp4", 16, 9);
    // Each photo has 54 frames, so 27, 81 and 135 are in the middle of theirs. The corner is white
    // if the photo fills the frame, and black if there are bars, be they at the sides or above and
    // below.
    for (size_t frame = 27; const auto& [size, fills] : photos) {
        EXPECT_TRUE(frames.at(frame).Shows(0, 0, fills ? 0xffffffff : 0x000000ff, /*tolerance=*/8)) << size;
        frame += 54;
    }
}

// Its numbers have commas, and its letters an order in which A to Z lack the I.
TEST_F(Film, isMadeInTurkishToo) {
    // Compiles the locale into the test's folder, where LOCPATH makes the C library look for it,
    // so nothing needs to be installed system-wide but the sources.
    if (RunProgram({"localedef", "-f", "UTF-8", "-i", "tr_TR", folder / "tr_TR.UTF-8"}).exitCode != 0) {
        GTEST_SKIP() << "The package \"locales\" is not installed";
    }
    WritePhoto("a.jpg", 100);
    const ProgramEnding ending = Run({"a.jpg"}, {"LOCPATH=" + folder.Path().string(), "LC_ALL=tr_TR.UTF-8"});
    EXPECT_EQ(ending.exitCode, 0) << ending.output;
}

TEST_F(Film, saysInOneLineWhyItCannotBeMade) {
    struct Case {
        // The line is a regular expression that must match the whole output, so any further line
        // fails the case.
        Words arguments;
        const char* line;
    };
    WritePhoto("a.jpg", 100);
    std::filesystem::create_directories(folder / "card" / "100CAMERA");
    std::filesystem::copy(folder / "a.jpg", folder / "card" / "100CAMERA");
    std::filesystem::create_symlink(ClipRecipe{.frames = 0, .sound = Tone(440, 1)}.Make(folder / "song.m4a"),
                                    folder / "link.m4a");
    // Neither an input nor a film of the script, so it must not be overwritten, whereas an earlier
    // film may be.
    ClipRecipe{}.Make(folder / "own.mp4");

    for (const auto& [arguments, line] : std::initializer_list<Case>{
             {{"card"}, "There is no photo or video to make a film of. Folders within a folder are not searched"},
             {{"a.jpg", "b.jpg"}, "There is no file or folder named b.jpg"},
             {{"a.jpg", "--theme", "polka"}, "There is no theme \"polka\". Choose one of: zero, drift, [a-z, ]*"},
             {{"a.jpg", "-o", "nowhere/film.mp4"}, "Cannot write nowhere/film.mp4"},
             {{"a.jpg", "-o", "a.jpg"}, "The film would replace a.jpg: choose another name with -o"},
             {{".", "-o", "a.jpg"}, "The film would replace a.jpg: [^\n]*"},
             {{"a.jpg", "-o", "own.mp4"}, "The film would replace own.mp4: [^\n]*"},
             {{"a.jpg", "-o", "link.m4a"}, "The film would replace link.m4a: [^\n]*"},
             {{"a.jpg", "--music", "a.jpg"}, "E/Codecs: [^\n]*\nCannot read a.jpg as music"},  // after the reason
             {{"a.jpg", "--preview"}, "There is no display to show a preview on"}}) {
        const ProgramEnding ending = Run(arguments);
        EXPECT_EQ(ending.exitCode, 1) << line;
        EXPECT_THAT(ending.output, MatchesRegex(line + std::string("\n")));
    }
    // The refused runs have left nothing behind, not even a partial film.
    EXPECT_THAT(Files(), UnorderedElementsAre("a.jpg", "card", "song.m4a", "link.m4a", "own.mp4"));
}

TEST_F(Film, saysInOneLineThatTheLibraryIsMissing) {
    std::filesystem::create_directory(folder / "lib");
    // A build folder with all that the script needs to start Java, but without the native library.
    for (const char* needed : {"CMakeCache.txt", "lib/film.jar", "lib/morvik.jar"}) {
        std::filesystem::create_symlink(BuildFolder() / needed, folder / needed);
    }

    const ProgramEnding ending = Run({}, {"MORVIK_BUILD=" + folder.Path().string()});
    EXPECT_EQ(ending.exitCode, 1);
    EXPECT_THAT(ending.output, MatchesRegex("Cannot start the engine: [^\n]*zarvojni[^\n]*\n"));
}

TEST_F(Film, keepsItsProgressInOneLineOfANarrowTerminal) {
    // script provides the terminal and passes on the exit code. The last "bash" in the call below
    // becomes $0, so that $* holds just the script and its arguments.
    constexpr char kInATerminal[] = R"(exec script --quiet --return --command "stty cols 30; $*" /dev/null)";
    WritePhoto("a.jpg", 100);

    const ProgramEnding ending = Run({"a.jpg"}, {"bash", "-c", kInATerminal, "bash"});
    EXPECT_EQ(ending.exitCode, 0) << ending.output;
    // The bracket, 23 marks and "] 100%" make 1 + 23 + 6 = 30 characters, the full width. The
    // terminal turns the newline into "\r\n".
    EXPECT_THAT(ending.output, HasSubstr("\r[" + std::string(23, '#') + "] 100%\r\n"));
}

TEST_F(Film, endsWithAnErrorWhereNothingCanDraw) {
    WritePhoto("a.jpg", 100);

    // Names a vendor file that does not exist, so EGL finds no driver.
    const ProgramEnding ending = Run({"a.jpg"}, {"__EGL_VENDOR_LIBRARY_FILENAMES=none"});
    EXPECT_EQ(ending.exitCode, 1);
    EXPECT_THAT(ending.output, HasSubstr("Cannot draw the film\n"));
    EXPECT_THAT(Files(), UnorderedElementsAre("a.jpg"));
}

TEST_F(Film, ofTooManyPhotosTakesAHundredAndCtrlCLeavesNoFile) {
    // Only standard output goes into the pipe, so messages on standard error still reach the test.
    // The read returns after eight characters, when the work is under way. Each exec replaces its
    // shell, so $! is the program itself and wait returns its status. A shell without job control
    // starts background commands with SIGINT ignored, which env undoes.
    constexpr char kInterruptWhileItIsWritten[] = R"(
        exec 3< <(exec env --default-signal=INT "$@")
        read -r -N 8 <&3
        kill -INT $!
        wait $!)";
    WritePhoto("a.jpg", 100);

    const ProgramEnding ending = Run(Words(101, "a.jpg"), {"bash", "-c", kInterruptWhileItIsWritten, "bash"});
    EXPECT_EQ(ending.exitCode, 128 + SIGINT);
    EXPECT_THAT(ending.output,
                MatchesRegex("Leaving out 1 of 101 files, spread evenly: a film holds 100 items\n(Cancelled!\n)?"));
    // The unfinished film must be gone too.
    EXPECT_THAT(Files(), UnorderedElementsAre("a.jpg"));
}

}
}
