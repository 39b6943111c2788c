/*
 * Gathers durations in clock ticks and passes them on frame by frame. Samples go into the current
 * aggregate; the end of a frame makes that the completed one and merges it into the total. Reports
 * copy an aggregate under the spin lock and format it after release, so threads that add samples
 * wait briefly.
 */
#include "core/statistics/TimeLog.h"

#include "core/math/SaturatingCast.h"
#include "core/threads/Timer.h"

namespace morvik {

TimeLog::TimeLog(StatCategory::Value category, String title, StatRange::Value range)
    : StatisticLog(category, std::move(title), StatType::Time, range) {}

void TimeLog::AddSample(int64_t ticks) {
    AutoLock lock(m_lock);
    m_current.Add(ticks);
}

TimeLog::Durations TimeLog::GetReportAggregate() const {
    AutoLock lock(m_lock);
    // Samples of the frame in progress are in neither aggregate.
    return GetRange() == StatRange::Running ? m_total : m_frame;
}

String TimeLog::FormatTime(double seconds) {
    if (seconds < 0.001) {
        // Rounds up, so a tiny time shows as 1us rather than 0us, and 0.9995 seconds gives 1000ms.
        return Format(u"%dus", SaturatingCast<int>(std::ceil(seconds * 1e6)));
    }
    if (seconds < 1) {
        return Format(u"%dms", SaturatingCast<int>(std::ceil(seconds * 1e3)));
    }
    return Format(u"%.2fs", seconds);
}

void TimeLog::Reset() {
    AutoLock lock(m_lock);
    m_total = m_frame = m_current = {};
}

void TimeLog::SnapFrame() {
    AutoLock lock(m_lock);
    // Taken and emptied under one lock, so a concurrent sample falls into exactly one frame.
    m_frame = std::exchange(m_current, {});
    m_total.Merge(m_frame);
}

String TimeLog::GetXMLLogLine() const {
    const Durations durations = GetReportAggregate();
    return Format(u"<m id=\"%d\" v=\"%lld\" cc=\"%d\"/>", GetId(), durations.sum, static_cast<int>(durations.count));
}

String TimeLog::GetTextLogLine() const {
    return Format(u"%f\t", GetReportSeconds() * 1000);
}

String TimeLog::GetPerfReportLineAttributes() const {
    AutoLock lock(m_lock);
    const Durations total = m_total;
    lock.Unlock();
    // Without samples there is no average, and the division below would be by zero.
    if (total.count == 0) {
        return String::Empty();
    }
    return Format(u"avgTime=\"%s\" callsPerFrame=\"%d\"", FormatTime(ToSeconds(total.sum / total.count)),
                  static_cast<int>(total.count));
}

PerformanceTimeLog::PerformanceTimeLog(StatCategory::Value category, String title, StatRange::Value range)
    : TimeLog(category, std::move(title), range) {
    Register();
}

PerformanceTimeLog::~PerformanceTimeLog() {
    Unregister();
}

int64_t PerformanceTimeLog::GetTime() const {
    return Timer::HighPerformanceClock::GetTime();
}

double PerformanceTimeLog::ToSeconds(int64_t ticks) const {
    return Timer::HighPerformanceClock::ToSeconds(ticks);
}

}
