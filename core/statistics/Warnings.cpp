/*
 * Traces advice on performance and checks the registered warnings at the end of each frame. The
 * registry follows FrameEnded from its first use on and runs the checks under its mutex, so a
 * warning that unregisters in its destructor waits for a running check to finish.
 */
#include "core/statistics/Warnings.h"

#include "core/diagnostics/Trace.h"
#include "core/statistics/Statistics.h"

namespace morvik {

void StatlessWarning::Emit(const String& detail) const {
    Report(detail.empty() ? m_text : m_text + u" - " + detail);
}

void StatlessWarning::Report(const String& text) const {
    constexpr char documentation[] = "docs/performance.md?PerfLink=";
    // The id is padded to four digits: 17 appears as 0017, in the tag and in the link.
    Debug::Trace(TraceLevel::Warning, "[%04d] PerfAdvisor: %s. Please see %s%04d\n", m_id, text, documentation, m_id);
}

void MaxTimeWarning::Check() {
    // A value equal to the maximum stays silent.
    if (const double value = GetValue(); value > m_maximum) {
        Emit(Format(u"%s is %s; recommended max is %s", m_log.GetTitle(), TimeLog::FormatTime(value),
                    TimeLog::FormatTime(m_maximum)));
    }
}

MaxTotalTimeWarning::MaxTotalTimeWarning(const TimeLog& log, WarningId id, String text, double maximumSeconds)
    : MaxTimeWarning(log, id, std::move(text), maximumSeconds) {
    WarningRegistry::Instance().Register(this);
}

MaxTotalTimeWarning::~MaxTotalTimeWarning() {
    WarningRegistry::Instance().Unregister(this);
}

WarningRegistry& WarningRegistry::Instance() {
    // Not deleted, so warnings destroyed at exit can still unregister.
    static WarningRegistry& instance = *new WarningRegistry;
    return instance;
}

WarningRegistry::WarningRegistry() {
    Statistics::Instance().FrameEnded.connect(this, &WarningRegistry::SnapFrame);
}

void WarningRegistry::Register(Warning* warning) {
    AutoLock lock(m_mutex);
    m_warnings.push_back(warning);
}

void WarningRegistry::Unregister(Warning* warning) {
    AutoLock lock(m_mutex);
    m_warnings.Remove(warning);
}

void WarningRegistry::SnapFrame(int) {
    AutoLock lock(m_mutex);
    std::ranges::for_each(m_warnings, &Warning::Check);
}

}
