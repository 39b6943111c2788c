#pragma once

#include "core/statistics/Aggregate.h"
#include "core/statistics/StatisticLog.h"
#include "core/threads/SpinLock.h"

namespace morvik {

// Durations in the ticks of some clock. Any thread may add one; that allocates nothing.
class TimeLog : public StatisticLog {
public:
    using Durations = Aggregate<int64_t>;

    // Measures its own life, if it has a log.
    class [[nodiscard]] Scope {
    public:
        explicit Scope(TimeLog* log = nullptr) : m_log(log), m_start(log ? log->GetTime() : 0) {}
        explicit Scope(TimeLog& log) : Scope(&log) {}
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
        ~Scope() {
            if (m_log) {
                m_log->AddSample(m_log->GetTime() - m_start);
            }
        }

    private:
        TimeLog* m_log;
        int64_t m_start;
    };

    class [[nodiscard]] ConditionalScope : public Scope {
    public:
        ConditionalScope(bool measure, TimeLog& log) : Scope(measure ? &log : nullptr) {}
    };

    virtual int64_t GetTime() const = 0;
    virtual double ToSeconds(int64_t ticks) const = 0;

    void AddSample(int64_t ticks);

    // Those of the last completed frame or, for a running log, all since the last reset.
    Durations GetReportAggregate() const;
    double GetReportSeconds() const { return ToSeconds(GetReportAggregate().sum); }

    // "500us", "250ms" or "2.50s".
    static String FormatTime(double seconds);

    void Reset() override;
    void SnapFrame() override;
    String GetXMLLogLine() const override;
    String GetTextLogLine() const override;

protected:
    TimeLog(StatCategory::Value category, String title, StatRange::Value range);

private:
    String GetPerfReportLineAttributes() const override;

    mutable SpinLock m_lock;
    Durations m_total;
    Durations m_frame;
    Durations m_current;
};

// A time log in nanoseconds of the monotonic clock.
class PerformanceTimeLog final : public TimeLog {
public:
    PerformanceTimeLog(StatCategory::Value category, String title, StatRange::Value range);
    ~PerformanceTimeLog() override;

    // One that is written out frame by frame and lives as long as the process.
    static PerformanceTimeLog& NewPerFrame(const String& title) {
        return *new PerformanceTimeLog(StatCategory::Written, title, StatRange::PerFrame);
    }

    int64_t GetTime() const override;
    double ToSeconds(int64_t ticks) const override;
};

}
