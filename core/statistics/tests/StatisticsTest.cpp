/*
 * Drives the process-wide statistics through whole frames and checks the counts, warnings, logs
 * and reports that result. The instance, its frame number and its chosen log file carry over from
 * test to test, so a test picks its own file and counts frames from the current one. Reports
 * depend on a marker that is looked up once in a process, so they are tested in a child process.
 */
#include "core/statistics/Statistics.h"

#include "core/statistics/StatsReader.h"
#include "core/statistics/Warnings.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace morvik {
namespace {

using testing::ContainsRegex;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

// The work runs between the two calls, so what it counts belongs to that frame.
void RunFrame(const function<void()>& work = [] {}) {
    Statistics::Instance().BeginFrame();
    work();
    Statistics::Instance().EndFrame();
}

TEST(Statistics, countsStartAnewEachFrameUnlessTheyAreRunning) {
    CountLog calls(StatCategory::Unwritten, u"Calls", StatRange::PerFrame);
    CountLog nodes(StatCategory::Unwritten, u"Nodes", StatRange::Running);
    // The per-frame count keeps just the 2 of the last frame, while the running one adds up 3 and
    // 2 to 5.
    for (const int count : {3, 2}) {
        RunFrame([&] {
            calls.Increment(count);
            nodes.Increment(count);
        });
    }
    EXPECT_EQ(calls.GetFrameValue(), 2);
    EXPECT_EQ(calls.GetCurrentValue(), 0);
    EXPECT_EQ(nodes.GetFrameValue(), 5);
}

TEST(Statistics, aWarningSpeaksOnlyForFramesAboveItsMaximum) {
    PerformanceTimeLog waits(StatCategory::Unwritten, u"Waits", StatRange::PerFrame);
    MaxTotalTimeWarning warning(waits, 17, u"Too slow", 0.0005);
    test::CapturedTraces traces;
    // These ticks are nanoseconds, so the sum is 0.25 seconds against a maximum of 0.0005. The
    // second frame has no samples and must add no trace, which the list of exactly one element
    // proves.
    RunFrame([&] { waits.AddSample(250'000'000); });
    RunFrame();
    EXPECT_THAT(traces.Texts(), testing::ElementsAre(testing::StartsWith(
                                    "[0017] PerfAdvisor: Too slow - Waits is 250ms; recommended max is 500us.")));
}

TEST(Statistics, aTriggeredWarningIsCutNotLost) {
    test::CapturedTraces traces;
    // The 300 characters are cut to 260, and the pointer to the documentation must still follow
    // them.
    StatlessWarning(1, u"%s").Trigger(std::string(300, 'x'));
    EXPECT_TRUE(traces.Contains(": " + std::string(260, 'x') + ". Please see"));
}

TEST(Statistics, aTextLogCoversTheFramesAskedForWithTheFiguresOfTheFrameBefore) {
    test::TemporaryFolder folder;
    // Old content longer than the new log, so the exact match below fails if the file is not
    // emptied at the start.
    folder.Write("logs/a.txt", std::string(5000, '!'));
    CountLog shown(StatCategory::Written, u"Shown", StatRange::PerFrame);
    CountLog hidden(StatCategory::Unwritten, u"Hidden", StatRange::PerFrame);
    auto& statistics = Statistics::Instance();
    const int start = statistics.GetCurrentFrame();
    ASSERT_TRUE(statistics.SetLoggingFile((folder / "logs/a.txt").string()));
    statistics.StartLoggingAtFrame(start + 2);
    // The stop bound has to be exceeded, so frames start + 2 and start + 3 are logged. Each shows
    // the value set one frame earlier: 11 from the first pass of the loop and 22 from the second.
    statistics.StopLoggingAtFrame(start + 2);
    for (int frame = 1; frame <= 5; ++frame) {
        RunFrame([&] { shown.Set(frame * 11); });
    }
    EXPECT_THAT(folder.Read("logs/a.txt"), testing::MatchesRegex(Format("Frame #\tTime\tFramerate\t[^\n]*\tShown\t\n"
                                                                        "%d\t[^\n]*\t11\t\n%d\t[^\n]*\t22\t\n",
                                                                        start + 2, start + 3)
                                                                     .ToStdString()));
}

TEST(Statistics, anXmlLogIsClosedWhenAnotherFileIsChosen) {
    test::TemporaryFolder folder;
    auto& statistics = Statistics::Instance();
    ASSERT_TRUE(statistics.SetLoggingFile((folder / "new/a.XML").string()));
    ASSERT_TRUE(statistics.StartLogging());
    RunFrame();
    // The same name in another case must leave the log open, so the file still ends with a record
    // and has no closing tag.
    ASSERT_TRUE(statistics.SetLoggingFile((folder / "new/A.xml").string()));
    EXPECT_THAT(folder.Read("new/a.XML"), EndsWith("\t</f>\n"));

    ASSERT_TRUE(statistics.SetLoggingFile((folder / "b.txt").string()));
    // Choosing b.txt closes the XML log but starts none, so this frame must not create the new
    // file.
    RunFrame();
    EXPECT_THAT(folder.Read("new/a.XML"), ContainsRegex("^<perfRun .*name=\"Framerate\".*</f>\n</perfRun>\n$"));
    EXPECT_FALSE(exists(folder / "b.txt"));
}

TEST(Statistics, aNegativeTimeIsPast) {
    test::TemporaryFolder folder;
    auto& statistics = Statistics::Instance();
    ASSERT_TRUE(statistics.SetLoggingFile((folder / "a.txt").string()));
    // The age is never below zero, so a bound of -1 has passed at once. The first frame starts the
    // log, the second is still written before the stop takes effect, and the third leaves no line.
    statistics.StartLoggingAtTime(-1);
    RunFrame();
    statistics.StopLoggingAtTime(-1);
    RunFrame();
    RunFrame();
    EXPECT_EQ(std::ranges::count(folder.Read("a.txt"), '\n'), 3);  // the titles and two frames
}

TEST(Statistics, theDefaultLogAndItsSummaryLieOnTheDevice) {
    const auto& device = test::DeviceRoot();
    auto& statistics = Statistics::Instance();
    // Named outright because an earlier test may have chosen another file, and StartLogging falls
    // back on the default only when none is set.
    ASSERT_TRUE(statistics.SetLoggingFile(u"/data/stats.txt"));
    EXPECT_TRUE(is_directory(device / "data"));
    ASSERT_TRUE(statistics.StartLogging());
    RunFrame();
    statistics.StopLogging();

    // A reader of its own instead of the shared one, so no filters or columns are left over.
    // Nothing is processed: the test looks at where the summary lies and which log it names.
    StatsReader reader;
    ASSERT_TRUE(reader.OpenFile(statistics.GetLoggingFile()));
    ASSERT_TRUE(reader.WriteSummaryFile());
    EXPECT_THAT(device.Read("data/stats_summary.txt"), HasSubstr("Raw file: /data/stats.txt"));
}

// The marker file is looked for once in a process, so this needs a new one.
TEST(StatisticsDeathTest, reportsStayInTheirFolderAndOneIsWrittenAtExit) {
    // In this style the child runs the test program anew, so the marker is looked for again and
    // not remembered from the parent.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto runInChild = [] {
        // Not deleted, so it is still registered when the report is written at exit.
        CountLog& count = *new CountLog(StatCategory::Written, u"Things", StatRange::PerFrame);
        const bool beforeAnyFrame = Statistics::Instance().WritePerfReport(u"early.xml");
        for (const int value : {2, 5, 3}) {
            RunFrame([&] { count.Set(value); });
        }
        const bool upward = Statistics::Instance().WritePerfReport(u"../stats.txt");
        // The child exits with 0 only if the report before the first frame was refused,
        // "../stats.txt" was accepted and ".." was refused.
        std::exit(!beforeAnyFrame && upward && !Statistics::Instance().WritePerfReport(u"..") ? 0 : 1);
    };
    std::optional<test::TemporaryFolder> root;
    // The child runs this test from its top as well. The variable it inherits keeps it from making
    // a second root, so it uses the parent's folder, where the checks below look.
    if (!getenv("REPORT_TEST_CHILD")) {
        root.emplace().Write("data/enable-reports.xml", "");
        setenv("MORVIK_DEVICE_ROOT", root->Path().c_str(), 1);
        setenv("REPORT_TEST_CHILD", "1", 1);
    }
    EXPECT_EXIT(runInChild(), testing::ExitedWithCode(0), "");
    unsetenv("REPORT_TEST_CHILD");
    unsetenv("MORVIK_DEVICE_ROOT");

    EXPECT_FALSE(exists(*root / "data/stats.txt"));
    EXPECT_THAT(root->Read("data/perf_reports/stats.txt"), Not(testing::IsEmpty()));
    // The values 2, 5 and 3 add up to 10 over three frames, hence 3.333333.
    EXPECT_THAT(root->Read("data/perf_reports/summary.xml"),
                HasSubstr("avgValue=\"3.333333\" maxValue=\"5\" minValue=\"2\" />"));
}

}
}
