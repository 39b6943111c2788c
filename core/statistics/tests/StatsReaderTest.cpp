#include "core/statistics/StatsReader.h"

#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace morvik {
namespace {

class StatsReaderTest : public testing::Test {
protected:
    bool Open(const char* name, std::string_view text) { return reader.OpenFile(folder.Write(name, text).string()); }

    test::TemporaryFolder folder;
    test::CapturedTraces traces;
    StatsReader reader;
};

TEST_F(StatsReaderTest, sumsUpTheFramesThatPassItsFilters) {
    ASSERT_TRUE(Open("log.txt",
                     "Frame #\tTime\tCalls\t\n1\t0.1\t7\t\n2\t0.2\t5\t\nbroken\n3\t0.3\t11\t\n4\t0.4\t10\t\n"
                     "5\t0.5\t7\t\n"));
    reader.IncludeOnlyFrames(2, 4);
    ASSERT_TRUE(reader.IncludeFramesWithBoundaries(u"Calls", 5, 10));
    ASSERT_TRUE(reader.AddColumnToProcess(u"Calls"));
    reader.Process();

    EXPECT_EQ(reader.GetAverage(u"Calls"), 7.5);
    EXPECT_EQ(reader.GetAverage(u"Time"), 0);
    EXPECT_EQ(reader.GetAverage(u"calls"), -1);
    EXPECT_EQ(traces.Count("Invalide frame data"), 1u);
    ASSERT_TRUE(reader.WriteSummaryFile());
    EXPECT_THAT(folder.Read("log_summary.txt"),
                testing::EndsWith("log.txt\r\nData from frames 2 to 4\r\n"
                                  "Data from frames where statistic \"Calls\" is at least 5.000000 and less than "
                                  "10.000000\r\n\r\nStatistic Name  \t\tAverage \t\tStandard Deviation\r\n\r\n"
                                  "Calls\t\t7.500000\t\t3.535534\r\n"));
}

TEST_F(StatsReaderTest, rangesOfFractionsIncludeBothEnds) {
    ASSERT_TRUE(Open("log.txt", "Frame #\tTime\tms\t\n1\t0.3\t0.7\t\n2\t0.4\t16.7\t\n3\t0.7\t8.4\t\n"));
    reader.IncludeOnlyTime(0.3, 0.7);
    ASSERT_TRUE(reader.IncludeFramesWithBoundaries(u"ms", 0.7, 16.7));
    ASSERT_TRUE(reader.AddColumnToProcess(u"Frame #"));
    reader.Process();
    EXPECT_EQ(reader.GetAverage(u"Frame #"), 2);
    EXPECT_EQ(reader.GetStandardDeviation(u"Frame #"), 1);
}

TEST_F(StatsReaderTest, passesOverColumnsThatOnlyTheFileBeforeHad) {
    ASSERT_TRUE(Open("wide.txt", "Frame #\tTime\tA\tB\n1\t0.1\t2\t3\n"));
    reader.IncludeFramesWithBoundaries(u"B", 0, 9);
    reader.ProcessAllColumns();
    ASSERT_TRUE(Open("narrow.txt", "Frame #\tTime\n8\t0.5\n"));
    reader.Process();
    EXPECT_EQ(reader.GetAverage(u"Frame #"), 8);
    EXPECT_TRUE(reader.WriteSummaryFile());
}

TEST_F(StatsReaderTest, refusesWhatItCannotRead) {
    EXPECT_FALSE(reader.OpenFile((folder / "none.txt").string()));
    EXPECT_FALSE(Open("empty.txt", ""));
    EXPECT_FALSE(Open("log.xml", "<perfRun/>"));
    ASSERT_TRUE(Open("header.txt", "Frame #\tTime\n"));
    reader.Process();
    EXPECT_TRUE(traces.Contains("No data in file"));
}

TEST(Aggregate, ofEqualSamplesHasNoDeviation) {
    for (const double sample : {16.7, 0.1, 33.3}) {
        Aggregate<double> frames;
        for (int i = 0; i < 5; ++i) {
            frames.Add(sample);
        }
        EXPECT_NEAR(frames.GetStandardDeviation(), 0, 1e-6);
    }
}

}
}
