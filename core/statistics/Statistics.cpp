#include "core/statistics/Statistics.h"

#include "core/math/SaturatingCast.h"
#include "core/statistics/StatsWriter.h"

#include <cstdlib>

namespace morvik {

Statistics& Statistics::Instance() {
    static Statistics& instance = *new Statistics;
    return instance;
}

Statistics::Statistics() {
    m_logs[StatCategory::BuiltIn] = {&m_framerate, &m_renderingFrameTime};
    m_frameTimer.Start();
    Platform::GetLocalTime(m_creationDate);
    m_writer.Reset(new Writer(*this));
    std::atexit([] {
        Instance().StopLogging();
        Instance().WritePerfReport({});
    });
}

void Statistics::RegisterStat(StatisticLog* log) {
    if (!log || log->GetCategory() == StatCategory::BuiltIn) {
        return;
    }
    AutoLock lock(m_mutex);
    auto& logs = m_logs[log->GetCategory()];
    if (!logs.Contains(log) && logs.push_back(log)) {
        lock.Unlock();
        StatsChanged();
    }
}

void Statistics::UnRegisterStat(StatisticLog* log) {
    AutoLock lock(m_mutex);
    if (log && m_logs[log->GetCategory()].Remove(log)) {
        lock.Unlock();
        StatsChanged();
    }
}

void Statistics::ResetAllStats() {
    AutoLock lock(m_mutex);
    for (const auto& logs : m_logs) {
        std::ranges::for_each(logs, &StatisticLog::Reset);
    }
}

void Statistics::BeginFrame() {
    ++m_frame;
    m_writer->BeginFrame();
    m_frameBegin = Platform::GetLocalTime();
}

void Statistics::EndFrame() {
    if (const float elapsed = m_frameTimer.GetElapsedTime(); elapsed > 0) {
        m_framerate.Set(SaturatingCast<int>(1 / elapsed));
    }
    m_frameEnd = Platform::GetLocalTime();
    m_writer->EndFrame();
    {
        AutoLock lock(m_mutex);
        for (const auto& logs : m_logs) {
            std::ranges::for_each(logs, &StatisticLog::SnapFrame);
        }
    }
    FrameEnded(m_frame);
}

float Statistics::GetCurrentTime() const {
    return Timer::PerformanceClock::ToSeconds(Platform::GetMonotonicMilliseconds() - m_creationMs);
}

void Statistics::ForEachWrittenLog(const function<void(const StatisticLog&)>& visit) const {
    AutoLock lock(m_mutex);
    for (const auto category : {StatCategory::BuiltIn, StatCategory::Written}) {
        for (const StatisticLog* log : m_logs[category]) {
            visit(*log);
        }
    }
}

bool Statistics::SetLoggingFile(const String& path) {
    return m_writer->SetLoggingFile(path);
}

String Statistics::GetLoggingFile() const {
    return m_writer->GetLoggingFile();
}

bool Statistics::StartLogging() {
    return m_writer->StartLogging();
}

void Statistics::StartLoggingAtTime(int ms) {
    m_writer->StartLoggingAtTime(ms);
}

void Statistics::StartLoggingAtFrame(int frame) {
    m_writer->StartLoggingAtFrame(frame);
}

void Statistics::StopLogging() {
    m_writer->StopLogging();
}

void Statistics::StopLoggingAtTime(int ms) {
    m_writer->StopLoggingAtTime(ms);
}

void Statistics::StopLoggingAtFrame(int frame) {
    m_writer->StopLoggingAtFrame(frame);
}

bool Statistics::DumpLog(const String&) {
    return false;  // logs are written as they go: there is never anything to dump
}

bool Statistics::PerfReportsEnabled() {
    return Writer::PerfReportsEnabled();
}

bool Statistics::WritePerfReport(const String& name) {
    return PerfReportsEnabled() && m_writer->WritePerfReport(name);
}

}
