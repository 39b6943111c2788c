/*
 * Tests the log, the properties, the process name and the paths of files and fonts. Cases that
 * depend on environment variables run in a child process, which sets them, writes its answer to
 * standard error and exits with 0; the parent matches that text against a pattern. The other cases
 * run in the test process itself, and so must hold for whatever environment it has.
 */
#include "android/log.h"
#include "platform/DevicePath.h"
#include "platform/FontPath.h"
#include "platform/ProcessName.h"
#include "sys/system_properties.h"
#include "testing/LogCapture.h"
#include "testing/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <map>
#include <string>
#include <thread>

namespace morvik::platform {
namespace {

namespace fs = std::filesystem;

// What is read from the environment once, or would change it for other tests, is tried in a new process.
class InNewProcess : public testing::Test {
protected:
    // In this style a child starts the test program anew and runs the test up to its EXPECT_EXIT.
    // It so inherits no value that the parent has already read and kept.
    InNewProcess() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }

    const testing::ExitedWithCode endsWell{0};
};

// EXPECT_EXIT matches what a child writes to standard error, not to standard output.
[[noreturn]] void PrintAndExit(const std::string& text) {
    std::fputs(text.c_str(), stderr);
    std::exit(0);
}

// Built with the length that the function returns, so that a wrong length shows in the comparison
// too.
std::string Property(const char* name) {
    char value[PROP_VALUE_MAX];
    return {value, static_cast<size_t>(__system_property_get(name, value))};
}

[[noreturn]] void LogAtLevel(const char* level) {
    setenv("MORVIK_LOG", level, true);
    // Registered before the first message, so it runs after the destructors of any static objects
    // that the message makes.
    std::atexit([] { __android_log_print(ANDROID_LOG_ERROR, "tag", "at exit"); });
    // Volatile keeps the compiler from seeing that "%s" gets a null, which it could warn of.
    const char* volatile nothing = nullptr;
    __android_log_print(ANDROID_LOG_INFO, "tag", "number %d\n", 1);
    __android_log_print(ANDROID_LOG_WARN, "tag", "text %s\n", nothing);
    std::exit(0);
}

// An empty level means errors only, and "Info" shows that case does not matter. The message that
// ends with a line break still gives one line. The second pattern has no "$", as the line from the
// exit follows.
TEST_F(InNewProcess, logWritesLinesFromItsLevelUpEvenDuringExit) {
    EXPECT_EXIT(LogAtLevel(""), endsWell, "^E/tag: at exit\n$");
    EXPECT_EXIT(LogAtLevel("Info"), endsWell, "^I/tag: number 1\nW/tag: text \\(null\\)\n");
    EXPECT_EXIT(LogAtLevel("silent"), endsWell, "^$");
}

// Verbose lies below the default level, so without a sink this message would be dropped. The
// thread is joined before the text is read.
TEST(Log, aCaptureGetsLongMessagesOfAnyThreadAndPriority) {
    const std::string text(100'000, 'x');
    test::LogCapture log;
    std::thread([&] { __android_log_print(ANDROID_LOG_VERBOSE, "tag", "%s", text.c_str()); }).join();
    EXPECT_EQ(log.Text(), text);
}

[[noreturn]] void PrintLocale(const char* locale) {
    // LC_ALL is looked at first, so the machine's other locale variables have no say.
    setenv("LC_ALL", locale, true);
    PrintAndExit(Property("persist.sys.language") + "/" + Property("persist.sys.country"));
}

// "C.UTF-8" is cut to "C" before it is compared, and so gives neither language nor country.
TEST_F(InNewProcess, propertiesStartWithTheLocale) {
    EXPECT_EXIT(PrintLocale("de_AT.UTF-8@euro"), endsWell, "^de/AT$");
    EXPECT_EXIT(PrintLocale("eo"), endsWell, "^eo/$");
    EXPECT_EXIT(PrintLocale("C.UTF-8"), endsWell, "^/$");
}

// The longest value leaves room for the closing zero in a buffer of PROP_VALUE_MAX. The refused
// one must leave it in place.
TEST(SystemProperties, refuseAValueThatWouldOverflowItsReader) {
    const std::string longest(PROP_VALUE_MAX - 1, 'a');
    EXPECT_EQ(__system_property_set("test.name", longest.c_str()), 0);
    EXPECT_EQ(__system_property_set("test.name", (longest + "a").c_str()), -1);
    EXPECT_EQ(Property("test.name"), longest);
}

[[noreturn]] void PrintProcessName(const char* setting) {
    setenv("MORVIK_PROCESS_NAME", setting, true);
    PrintAndExit(ProcessName());
}

// An empty setting counts as none, and the name then comes from the command line: it is that of
// this test program.
TEST_F(InNewProcess, processNameIsOneFolderName) {
    EXPECT_EXIT(PrintProcessName(""), endsWell, "^platform_system_tests$");
    EXPECT_EXIT(PrintProcessName("../com.example.app"), endsWell, "^com.example.app$");
    EXPECT_EXIT(PrintProcessName(".."), endsWell, "^$");
}

[[noreturn]] void PrintDefaultRoot(const char* dataHome) {
    // This variable would win over both of the others.
    unsetenv("MORVIK_DEVICE_ROOT");
    setenv("HOME", "/home/someone", true);
    setenv("XDG_DATA_HOME", dataHome, true);
    PrintAndExit(DeviceRoot());
}

// An empty XDG_DATA_HOME counts as unset, so the root then comes from HOME.
TEST_F(InNewProcess, deviceRootLiesWithTheUsersData) {
    EXPECT_EXIT(PrintDefaultRoot("/share"), endsWell, "^/share/morvik/device$");
    EXPECT_EXIT(PrintDefaultRoot(""), endsWell, "^/home/someone/.local/share/morvik/device$");
}

TEST(DevicePath, movesOnlyThePlacesOfThePhone) {
    for (const char* path :
         {"/data/data/app/files/FxProps.xml", "/data/designer/", "/system/fonts", "/data/stats.txt"}) {
        EXPECT_EQ(DevicePath(path), DeviceRoot() + path);
    }
    // Near misses: a folder beside the places, a longer name, their parent, a relative path, a
    // place deeper in a path, and nothing.
    for (const char* path :
         {"/data/photos/a.jpg", "/data/database/a", "/data", "data/data/a", "/tmp/data/data/a", ""}) {
        EXPECT_EQ(DevicePath(path), path);
    }
}

// What is found where only these fonts are installed, besides the machine's fallback. Those that are not installed here
// are copies of another.
[[noreturn]] void PrintFontPath(const std::string& name, const std::vector<std::string>& installed) {
    std::map<std::string, fs::path> here;
    for (const auto& file : fs::recursive_directory_iterator("/usr/share/fonts")) {
        here.emplace(file.path().filename(), file.path());
    }
    // Declared outside the block, because std::exit does not destroy local variables: the folder's
    // destructor has to run before the answer is printed.
    std::string path;
    {
        const test::TemporaryFolder home;
        fs::create_directory(home / "fonts");
        for (const std::string& font : installed) {
            fs::create_symlink(here.contains(font) ? here[font] : here["DejaVuSans.ttf"], home / "fonts" / font);
        }
        const std::string own = home.Path();
        const std::string machines = here["DroidSansFallbackFull.ttf"].parent_path();
        const fs::path settings =
            home.Write("fonts.conf", "<fontconfig><dir>" + own + "/fonts</dir><dir>" + machines + "</dir><cachedir>" +
                                         own + "/cache</cachedir></fontconfig>");
        // Must come before FontPath, which lists the fonts at its first search and keeps that
        // list. This is also why each case needs a process of its own.
        setenv("FONTCONFIG_FILE", settings.c_str(), true);
        path = FontPath("/system/fonts/" + name);
    }
    PrintAndExit(path);
}

// For a regular face, slant counts before width and width before weight. So Medium wins over
// Italic, ExtraLight over a condensed face of regular weight, and an italic face will do when it
// is the only one. For a bold one, BoldItalic is ruled out by its slant and Medium by its weight,
// which leaves Black.
TEST_F(InNewProcess, fontsAreFoundByFileAndByFamily) {
    struct Case {
        const char* what;
        const char* name;
        std::vector<std::string> installed;  // the first is found
    };
    for (const auto& [what, name, installed] : std::initializer_list<Case>{
             {"the user's own", "DroidSansFallbackFull.ttf", {"DroidSansFallbackFull.ttf"}},
             {"the better stand-in", "DroidSansThai.ttf", {"Loma.ttf", "NotoSansThai-Regular.ttf"}},
             {"a collection", "DroidSansJapanese.ttf", {"NotoSansCJK-Regular.ttc"}},
             {"an oblique file", "Own-BoldItalic.ttf", {"Own-BoldOblique.ttf", "Own-Oblique.ttf"}},
             {"near to regular", "Roboto-Regular.otf", {"Roboto-Medium.ttf", "Roboto-Italic.ttf", "Roboto-Thin.ttf"}},
             {"near to bold", "Roboto-Bold.otf", {"Roboto-Black.ttf", "Roboto-BoldItalic.ttf", "Roboto-Medium.ttf"}},
             {"of normal width", "DejaVuSans-Regular.otf", {"DejaVuSans-ExtraLight.ttf", "DejaVuSansCondensed.ttf"}},
             {"the only face", "Roboto-Regular.otf", {"Roboto-BlackItalic.ttf"}},
         }) {
        // The pattern wants the file directly in a folder "fonts", where this test puts its links.
        EXPECT_EXIT(PrintFontPath(name, installed), endsWell, "/fonts/" + installed.front() + "$") << what;
    }
}

}
}
