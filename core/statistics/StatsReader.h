#pragma once

#include "core/containers/Map.h"
#include "core/statistics/Aggregate.h"
#include "core/text/StringEncoded.h"

#include <optional>

namespace morvik {

// Reads a text log of statistics back and sums up chosen columns over chosen frames:
// open, set filters, choose columns, process, then ask or write the summary. One thread at a time.
class StatsReader {
public:
    static StatsReader& Instance();

    // Only ".txt" logs. Switches the frame and time filters off; bounds, chosen columns and results stay.
    bool OpenFile(const String& path);

    // All ranges include both ends. Those that take a column's name are false when there is no such column.
    void IncludeOnlyFrames(int first, int last) { m_frames = {first, last}; }
    void IncludeOnlyTime(double first, double last) { m_seconds = {first, last}; }
    bool IncludeFramesWithBoundaries(const String& column, double minimum, double maximum);

    bool AddColumnToProcess(const String& column);
    void ProcessAllColumns();

    // Adds the file's frames to what earlier calls have gathered.
    void Process();

    // -1 for an unknown column, 0 for one that was not processed.
    double GetAverage(const String& column) const;
    double GetStandardDeviation(const String& column) const;

    bool WriteSummaryFile(const String& path) const;
    // Beside the log.
    bool WriteSummaryFile() const;

private:
    template <class T>
    struct Bounds {
        T minimum;
        T maximum;
    };

    struct SummaryInfo {
        double average = 0;
        double standardDeviation = 0;
    };

    using Fields = List<StringUTF8>;

    bool ReadIntoBuffer(const String& path);
    bool ReadHeaders(const String& path);
    int FindIndexOfColumn(const String& name) const;
    bool HasColumn(int index) const { return static_cast<size_t>(index) < m_columns.size(); }
    bool IsWithinBounds(const Fields& fields) const;
    void ProcessLines(std::span<const StringUTF8> lines);

    String m_path;
    StringUTF8 m_text;
    Fields m_columns;
    std::optional<Bounds<int>> m_frames;
    std::optional<Bounds<double>> m_seconds;

    // By column index. These outlive the file, so an index may lie beyond the columns of the next.
    Map<int, Bounds<double>> m_bounds;
    Map<int, Aggregate<double>> m_chosen;
    Map<int, SummaryInfo> m_results;
};

}
