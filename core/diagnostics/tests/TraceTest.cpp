/*
 * Tests the way of a trace from Debug to subscribers, sinks and files, and then the assertion
 * handler. Sinks and handlers are shared by the whole process, so a test that replaces one puts
 * the former back. Loggers and captures are subscribed as long as they live, which is why blocks
 * bound them.
 */
#include "core/diagnostics/Trace.h"

#include "core/diagnostics/Assert.h"
#include "core/diagnostics/ConsoleLogger.h"
#include "core/diagnostics/DebugLogger.h"
#include "core/diagnostics/FileLogger.h"
#include "core/diagnostics/TraceScope.h"
#include "platform/LogSink.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"

#include <android/log.h>
#include <gmock/gmock.h>

#include <csignal>

namespace morvik::test {
namespace {

using testing::ElementsAre;
using testing::MatchesRegex;
using testing::Pair;

std::string ReadUtf16(const TemporaryFolder& folder, const char* name) {
    const std::string bytes = folder.Read(name);
    std::u16string units(bytes.size() / sizeof(char16_t), u'\0');
    // Copied rather than cast, as the bytes need not be aligned for char16_t. The division above
    // drops an odd last byte.
    std::memcpy(units.data(), bytes.data(), units.size() * sizeof(char16_t));
    return String(units).ToStdString();
}

// Sub(0, 4) keeps four UTF-16 units, "größ", which come out as UTF-8. Without arguments the plain
// overload is chosen, so "100%d" stays as it is. The scope ends before the comparison, so its exit
// trace is among the texts.
TEST(Trace, formatsEveryKindOfTextButOnlyWithArguments) {
    CapturedTraces traces;
    {
        TraceScope scope(TraceLevel::Debug, "scope");
        Debug::Trace(TraceLevel::Info, "%s %s %s %d", String(u"größer").Sub(0, 4), std::string("é"), "c", 7);
        Debug::Trace(TraceLevel::Info, "100%d");
    }
    EXPECT_THAT(traces.Texts(), ElementsAre("Entering scope", "größ é c 7", "100%d", "Exiting scope"));
}

TEST(Trace, goesToThePlatformsLogWhileNobodySubscribes) {
    std::vector<std::pair<int, std::string>> logged;
    const auto before = platform::SetLogSink([&](int priority, std::string_view tag, std::string_view text) {
        logged.emplace_back(priority, std::string(tag) + " " + std::string(text));
    });
    Debug(TraceLevel::Error, "a.cpp", 3, "f").Trace("placed");
    {
        CapturedTraces subscriber;
        Debug::Trace(TraceLevel::Error, "taken");
    }
    // The static call knows no place, hence "(null)(0)" in the log. Level 7 below is unknown and
    // gets the priority of Info.
    Debug::Trace(TraceLevel::Debug, "plain");
    Debug::Trace(TraceLevel::Enum{7}, "strange");
    platform::SetLogSink(before);

    const std::string prefix = "tilano (1.2213) <" + std::to_string(GetTid()) + "> ";
    EXPECT_THAT(logged, ElementsAre(Pair(ANDROID_LOG_ERROR, prefix + "a.cpp(3): placed"),
                                    Pair(ANDROID_LOG_DEBUG, prefix + "(null)(0): plain"),
                                    Pair(ANDROID_LOG_INFO, prefix + "(null)(0): strange")));
}

// The sink drops Debug, 2, as below Warning, 3. Then ConsoleLogger takes over with its default
// minimum Info, 1: Verbose, 0, is dropped, "logger" is printed bare, and the sink sees neither.
TEST(ConsoleLoggers, printFromTheirLevelOn) {
    IDebugLogger& before = Debug::Instance();
    ConsoleDebugLogger sink(TraceLevel::Warning);
    Debug::SetLogger(sink);
    testing::internal::CaptureStdout();
    Debug::Trace(TraceLevel::Debug, "low");
    Debug(TraceLevel::Warning, "a.cpp", 3).Trace("sink");
    {
        ConsoleLogger logger;
        Debug::Trace(TraceLevel::Verbose, "low");
        Debug::Trace(TraceLevel::Debug, "logger");
    }
    // SetLogger keeps only the address, so the former sink must be back before this one goes out
    // of scope.
    Debug::SetLogger(before);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "a.cpp(3): sink tilano\r\nlogger");
}

TEST(FileLogger, appendsFramedLinesAndCountsEvenUnwrittenErrors) {
    TemporaryFolder folder;
    const String path = (folder / "log").string();
    {
        FileLogger logger;
        // No file is open yet, so LogPrefix fails and the text is not kept for later.
        Debug::Trace(TraceLevel::Warning, "while closed");
        ASSERT_TRUE(logger.Open(path));
        Debug::Trace(TraceLevel::Verbose, "too low");
        Debug::Trace(TraceLevel::Warning, "é");
        // 5 passes the minimum Info and is shown as Info, yet it does not equal Error, so the
        // first count stays 0.
        Debug::Trace(TraceLevel::Enum{5}, "strange");
        ASSERT_TRUE(logger.Open(path));
        // Raises the minimum above Error: the next trace is counted but not written, and the Close
        // in the destructor reports 1.
        logger.Initialize(TraceLevel::Enum{5});
        Debug::Trace(TraceLevel::Error, "counted only");
    }
    const std::string time = "[0-9]{4}/(0[1-9]|1[0-2])/[0-9]{2}  [0-9:]{8}]\r\n";
    const auto framed = [&](const char* lines) {
        return "\\[Start logging " + time + lines + "\\[End logging   " + time;
    };
    EXPECT_THAT(ReadUtf16(folder, "log"),
                MatchesRegex(framed("\\[Warning]é\r\n\\[Info]strange\r\n\\[Error count = 0]\r\n") +
                             framed("\\[Error count = 1]\r\n")));
}

TEST(FileLogger, warnsOfAFileItCannotOpen) {
    CapturedTraces traces;
    FileLogger logger;
    EXPECT_FALSE(logger.Open(u""));
    // Lies below a device instead of a folder, so it cannot be opened and gives the one expected
    // text. The empty path returns before it traces.
    EXPECT_FALSE(logger.Open(u"/dev/null/log"));
    EXPECT_THAT(traces.Texts(), ElementsAre("FileLogger >> Can not open file(/dev/null/log)\n"));
}

// Loggers come, open, close and go a hundred times while another thread traces, so a torn or mixed
// line would show up in the file.
TEST(FileLogger, comesAndGoesWhileOthersTrace) {
    TemporaryFolder folder;
    std::jthread tracer([](std::stop_token stop) {
        while (!stop.stop_requested()) {
            Debug::Trace(TraceLevel::Info, "line");
            std::this_thread::yield();
        }
    });
    for (int round = 0; round < 100; ++round) {
        FileLogger logger;
        ASSERT_TRUE(logger.Open((folder / "log").string()));
        logger.Close();
    }
    std::istringstream lines(ReadUtf16(folder, "log"));
    for (std::string line; std::getline(lines, line);) {
        // getline leaves the "\r", so the first "]" of a banner is second to last. In
        // "[Info]line\r", 11 characters long, it is at 5 and not at 9, so such a line must match
        // exactly.
        const bool isBanner = line.starts_with('[') && line.find(']') == line.size() - 2;
        ASSERT_TRUE(isBanner || line == "[Info]line\r") << line;
    }
}

TEST(Assert, abortsWithAReportUnlessTheHandlerSaysOtherwise) {
    // EXPECT_EXIT runs the statement in a child process, so the abort does not end the test run.
    EXPECT_EXIT(MorvikAssert::AssertFail("a.cpp", 3, "x > 0"), testing::KilledBySignal(SIGABRT),
                "Condition = x > 0\n\tSource File = a.cpp\n\tLine = 3");

    struct Lenient : IAssertHandler {
        int AssertFail(const char*, int line, const char*) override {
            failedLine = line;
            return Continue;
        }
        int failedLine = 0;
    } lenient;
    IAssertHandler& before = MorvikAssert::Instance();
    MorvikAssert::SetAssertHandler(lenient);
    MorvikAssert::AssertFail("a.cpp", 3, "x > 0");
    // The handler lives on this stack, so the former one must be back before the test returns.
    MorvikAssert::SetAssertHandler(before);
    EXPECT_EQ(lenient.failedLine, 3);
}

// The condition alone has 2000 characters. The report keeps 1023 in all and still ends in "xxx",
// so the condition was cut and not left out.
TEST(Assert, cutsALongConditionInsteadOfDroppingIt) {
    CapturedTraces traces;
    PlatformDebug_AssertionReport("a.cpp", 3, std::string(2000, 'x').c_str());
    EXPECT_THAT(traces.Texts(TraceLevel::Error),
                ElementsAre(testing::AllOf(testing::SizeIs(1023), testing::EndsWith("xxx"))));
}

}
}
