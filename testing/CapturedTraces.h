#pragma once

#include "core/diagnostics/TraceLogger.h"

#include <condition_variable>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace morvik::test {

// Collects the traces of all threads while it lives, and keeps them out of the log.
class CapturedTraces final : public TraceLogger {
public:
    CapturedTraces();
    ~CapturedTraces() override;

    // The texts of that level or above, oldest first. EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty()).
    std::vector<std::string> Texts(TraceLevel::Enum minimumLevel = TraceLevel::Verbose) const;

    // The traces that have `fragment` in them.
    size_t Count(std::string_view fragment) const;
    bool Contains(std::string_view fragment) const { return Count(fragment) > 0; }
    bool Contains(TraceLevel::Enum level, std::string_view fragment) const;

    // For a trace of another thread. False when it has not come after a long time.
    bool WaitFor(std::string_view fragment) const;

    void Clear();

private:
    struct Line {
        TraceLevel::Enum level;
        std::string text;

        bool Has(std::string_view fragment) const { return text.find(fragment) != std::string::npos; }
    };

    bool LogContent(TraceLevel::Enum level, const char* text) override;
    size_t Count_Locked(std::string_view fragment) const;

    mutable std::mutex m_linesMutex;
    mutable std::condition_variable m_lineAdded;
    std::vector<Line> m_lines;
};

}
