/*
 * Loads a tab-separated text log into memory and reduces chosen columns to a mean and a standard
 * deviation. Opening the log takes the column titles from its first line, and these turn names
 * into the indices under which bounds, chosen columns and results are kept, so a log has to be
 * open before a column can be named. Processing then walks the remaining lines, adds the values of
 * frames that pass the filters to running aggregates, and copies the finished figures to the
 * results. The getters and the summary read those results and compute nothing themselves.
 */
#include "core/statistics/StatsReader.h"

#include "core/diagnostics/Trace.h"
#include "core/io/FileStream.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "core/io/ReplaceFile.h"
#include "core/text/Numbers.h"

#include <limits>

namespace morvik {
namespace {

// As precise as the bounds it is compared with: 0.3 lies within a range that ends at 0.3.
double NumberIn(const StringUTF8& field) {
    return ParseReal(field.View());
}

}

StatsReader& StatsReader::Instance() {
    // Allocated once and not deleted, so code that runs during static destruction can still use
    // it.
    static StatsReader& instance = *new StatsReader;
    return instance;
}

bool StatsReader::OpenFile(const String& path) {
    // Cleared before the file is looked for, so after a missing file Process finds no text instead
    // of that of the earlier log.
    m_text.Clear();
    m_frames.reset();
    m_seconds.reset();

    const String file = RelativeToAbsolute(path);
    if (!FileExists(file)) {
        Debug::Trace(TraceLevel::Error, "StatsReader::StatsReader() Invalid file name %s\n", path);
        return false;
    }
    if (!ReadIntoBuffer(file)) {
        Debug::Trace(TraceLevel::Error, "StatsReader::StatsReader() Failure reading file %s into buffer\n", file);
        return false;
    }
    if (!ReadHeaders(file)) {
        Debug::Trace(TraceLevel::Error, "StatsReader::StatsReader() Failure reading headers for file %s\n", file);
        return false;
    }
    // Set once the titles have been read. While it is empty, the summary that derives its own name
    // is refused.
    m_path = file;
    return true;
}

bool StatsReader::ReadIntoBuffer(const String& path) {
    FileStream file;  // not mapped: a log that is started again loses its bytes
    if (!file.Open(path, FileMode::Read)) {
        Debug::Trace(TraceLevel::Error, "StatsReader::ReadIntoBuffer() Failure opening %s\n", path);
        return false;
    }
    const auto length = static_cast<int>(file.GetLength());
    if (length == 0) {
        Debug::Trace(TraceLevel::Error, "StatsReader::ReadIntoBuffer() %s is an empty file\n", path);
        return false;
    }
    if (!m_text.SetLength(length)) {
        Debug::Trace(TraceLevel::Error, "StatsReader::ReadIntoBuffer() %s alloc buffer size %d faliure\n", path,
                     length);
        return false;
    }
    // Read may deliver fewer bytes than asked for, so the second SetLength trims the text to what
    // arrived. If nothing arrived the text is empty, which counts as a failure.
    m_text.SetLength(static_cast<int>(file.Read(m_text.WritablePointer(), length)));
    if (m_text.empty()) {
        Debug::Trace(TraceLevel::Error, "StatsReader::ReadIntoBuffer() %s read failure\n", path);
        return false;
    }
    return true;
}

bool StatsReader::ReadHeaders(const String& path) {
    if (!GetFileExtension(path).EqualsCaseless(u".txt")) {
        return false;
    }
    // The iterator yields the title line without splitting the rest of the text, which Process
    // does later.
    const StringUTF8::TokenIterator firstLine(m_text, 0, [](CodePoint c) { return c == '\n'; });
    m_columns = firstLine->Tokenize("\t");
    return !firstLine->empty();
}

// Searches from the last column to the first, so of two columns with the same title the later one
// is found. When none matches, the index runs down to -1, which the callers test for.
int StatsReader::FindIndexOfColumn(const String& name) const {
    int index = static_cast<int>(m_columns.size()) - 1;
    while (index >= 0 && m_columns[index] != name) {
        --index;
    }
    return index;
}

bool StatsReader::IncludeFramesWithBoundaries(const String& column, double minimum, double maximum) {
    const int index = FindIndexOfColumn(column);
    // Kept under the index, not the title, so after another log is opened the bounds apply to
    // whichever column stands in that place.
    return index >= 0 && m_bounds.SetAt(index, {minimum, maximum}) >= 0;
}

bool StatsReader::AddColumnToProcess(const String& column) {
    const int index = FindIndexOfColumn(column);
    return index >= 0 && m_chosen.Add(index, {}) >= 0;
}

// Chooses the frame number and the time in columns 0 and 1 as well, so these get averages too.
void StatsReader::ProcessAllColumns() {
    for (int index = static_cast<int>(m_columns.size()) - 1; index >= 0; --index) {
        m_chosen.Add(index, {});
    }
}

void StatsReader::Process() {
    if (m_text.empty()) {
        Debug::Trace(TraceLevel::Error, "StatsReader::Process() No buffer data\n");
        return;
    }
    const auto lines = m_text.Tokenize("\n");
    if (lines.size() <= 1) {
        Debug::Trace(TraceLevel::Error, "StatsReader::Process() No data in file\n");
        return;
    }
    ProcessLines(std::span(lines).subspan(1));
    // Computed afresh from the aggregates, which keep their values between calls. Processing the
    // same log twice therefore counts its frames twice.
    for (const auto& [index, values] : m_chosen) {
        m_results.SetAt(index, {values.GetMean(), values.GetStandardDeviation()});
    }
}

void StatsReader::ProcessLines(std::span<const StringUTF8> lines) {
    for (const auto& line : lines) {
        const Fields fields = line.Tokenize("\t");
        // A line must have as many fields as there are titles, or its values could not be matched
        // to columns. At least two are needed because fields 0 and 1 are read next.
        if (fields.size() != m_columns.size() || fields.size() <= 1) {
            Debug::Trace(TraceLevel::Error, "StatsReader::Process() Invalide frame data\n");
            continue;
        }
        const int frame = fields[0].ToInteger(0);
        const double seconds = NumberIn(fields[1]);
        if ((m_frames && frame < m_frames->minimum) || (m_seconds && seconds < m_seconds->minimum)) {
            continue;
        }
        if ((m_frames && frame > m_frames->maximum) || (m_seconds && seconds > m_seconds->maximum)) {
            return;
        }
        if (!IsWithinBounds(fields)) {
            continue;
        }
        for (auto& [index, values] : m_chosen) {
            // A column chosen for an earlier log may lie beyond this one. The field count equals
            // the title count here, so this test also keeps fields[index] in range.
            if (HasColumn(index)) {
                values.Add(NumberIn(fields[index]));
            }
        }
    }
}

bool StatsReader::IsWithinBounds(const Fields& fields) const {
    // A frame passes when it breaks none of the bounds, so without bounds they all pass. A bound
    // on a column that this log lacks is ignored. With bounds 10 to 20, the values 10 and 20 pass
    // and 20.5 does not.
    return std::ranges::none_of(m_bounds, [&](const auto& entry) {
        const auto& [index, bounds] = entry;
        if (!HasColumn(index)) {
            return false;
        }
        const double value = NumberIn(fields[index]);
        return value < bounds.minimum || value > bounds.maximum;
    });
}

double StatsReader::GetAverage(const String& column) const {
    const int index = FindIndexOfColumn(column);
    return index < 0 ? -1 : m_results[index].average;
}

double StatsReader::GetStandardDeviation(const String& column) const {
    const int index = FindIndexOfColumn(column);
    return index < 0 ? -1 : m_results[index].standardDeviation;
}

bool StatsReader::WriteSummaryFile(const String& path) const {
    std::string text;
    const auto addLine = [&](const String& line) { text += line.ToStdString() + "\r\n"; };

    addLine(Format(u"Raw file: %s", m_path));
    if (m_frames) {
        addLine(Format(u"Data from frames %d to %d", m_frames->minimum, m_frames->maximum));
    }
    if (m_seconds) {
        addLine(Format(u"Data from run time %lf to %lf", m_seconds->minimum, m_seconds->maximum));
    }
    for (const auto& [index, bounds] : m_bounds) {
        if (!HasColumn(index)) {
            continue;
        }
        String line =
            Format(u"Data from frames where statistic \"%s\" is at least %lf", m_columns[index], bounds.minimum);
        // The largest double stands for no upper limit, so the second half of the sentence is left
        // out.
        if (bounds.maximum < std::numeric_limits<double>::max()) {
            line += Format(u" and less than %lf", bounds.maximum);
        }
        addLine(line);
    }

    addLine({});
    addLine(u"Statistic Name  \t\tAverage \t\tStandard Deviation");
    addLine({});
    for (const auto& [index, result] : m_results) {
        if (HasColumn(index)) {
            addLine(Format(u"%s\t\t%lf\t\t%lf", m_columns[index], result.average, result.standardDeviation));
        }
    }
    return ReplaceFile(path, text);
}

bool StatsReader::WriteSummaryFile() const {
    // Needs a log that was opened: "/data/stats.txt" gives "/data/stats_summary.txt".
    return !m_path.empty() && WriteSummaryFile(GetFilePathLessExtension(m_path) + u"_summary.txt");
}

}
