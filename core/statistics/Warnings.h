#pragma once

#include "core/statistics/TimeLog.h"
#include "core/threads/Mutex.h"

namespace morvik {

using WarningId = int;

// Advice on performance, traced with its id and a pointer to the documentation.
class StatlessWarning {
public:
    StatlessWarning(WarningId id, String text) : m_id(id), m_text(std::move(text)) {}
    virtual ~StatlessWarning() = default;

    void Emit(const String& detail) const;

    // Takes the warning's text as a format.
    template <class... Arguments>
    void Trigger(const Arguments&... arguments) const {
        Report(m_text.Format(arguments...).Sub(0, kLongestTriggeredText));
    }

private:
    static constexpr int kLongestTriggeredText = 260;

    void Report(const String& text) const;

    WarningId m_id;
    String m_text;
};

// A warning that is checked whenever a frame ends, on the thread that ends it, while the WarningRegistry has it. Only a
// finished object can be checked, so each final class registers itself in its constructor and leaves in its destructor.
class Warning : public StatlessWarning {
public:
    using StatlessWarning::StatlessWarning;

    virtual void Check() = 0;
};

// Speaks up at the end of every frame in which a time is above its maximum.
class MaxTimeWarning : public Warning {
public:
    MaxTimeWarning(const TimeLog& log, WarningId id, String text, double maximumSeconds)
        : Warning(id, std::move(text)), m_log(log), m_maximum(maximumSeconds) {}

    void Check() override;
    // In seconds.
    virtual double GetValue() const = 0;

protected:
    const TimeLog& m_log;

private:
    double m_maximum;
};

// Watches the sum of a log's durations, for as long as it lives.
class MaxTotalTimeWarning final : public MaxTimeWarning {
public:
    MaxTotalTimeWarning(const TimeLog& log, WarningId id, String text, double maximumSeconds);
    ~MaxTotalTimeWarning() override;

    double GetValue() const override { return m_log.GetReportSeconds(); }
};

// The warnings to check. Any thread may call it.
class WarningRegistry {
public:
    static WarningRegistry& Instance();

    void Register(Warning* warning);
    void Unregister(Warning* warning);

private:
    WarningRegistry();
    void SnapFrame(int frame);

    Mutex m_mutex;
    List<Warning*> m_warnings;
};

}
