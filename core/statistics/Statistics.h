#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/memory/ScopedPointer.h"
#include "core/statistics/CountLog.h"
#include "core/statistics/TimeLog.h"
#include "core/threads/Mutex.h"
#include "core/threads/Timer.h"

#include <array>
#include <atomic>

namespace morvik {

// The process's statistics, and the frames in which they are counted.
// One thread begins and ends frames; everything else may be called from any.
class Statistics {
public:
    class Writer;

    static Statistics& Instance();

    event<void()> StatsChanged;
    event<void(int frame)> FrameEnded;
    event<void(const String& text)> TextEvent;

    void RegisterStat(StatisticLog* log);
    void UnRegisterStat(StatisticLog* log);
    void ResetAllStats();

    void BeginFrame();
    void EndFrame();

    // The number of frames begun.
    int GetCurrentFrame() const { return m_frame; }
    // Seconds since this object was made.
    float GetCurrentTime() const;
    // Microseconds since the epoch.
    int64_t GetFrameBeginTime() const { return m_frameBegin; }
    int64_t GetFrameEndTime() const { return m_frameEnd; }

    bool IsCurrentFrameRendered() const { return m_frameRendered; }
    void SetCurrentFrameRendered(bool rendered) { m_frameRendered = rendered; }

    // Sets a mark for those who follow the statistics.
    void FireEvent(const String& text) { TextEvent(text); }

    CountLog& Framerate() { return m_framerate; }
    // The host measures into this one.
    PerformanceTimeLog& RenderingFrameTime() { return m_renderingFrameTime; }

    // ---- Logs and reports: see Writer.

    bool SetLoggingFile(const String& path);
    String GetLoggingFile() const;
    bool StartLogging();
    void StartLoggingAtTime(int ms);
    void StartLoggingAtFrame(int frame);
    void StopLogging();
    void StopLoggingAtTime(int ms);
    void StopLoggingAtFrame(int frame);
    bool DumpLog(const String& name);
    static bool PerfReportsEnabled();
    bool WritePerfReport(const String& name);

private:
    Statistics();

    // Visits, holding m_mutex, the built-in logs and the written ones, in that order.
    void ForEachWrittenLog(const function<void(const StatisticLog&)>& visit) const;

    CountLog m_framerate{StatCategory::BuiltIn, u"Framerate", StatRange::Running};
    PerformanceTimeLog m_renderingFrameTime{StatCategory::BuiltIn, u"Morvik Host Frame time (rendering)",
                                            StatRange::PerFrame};

    mutable Mutex m_mutex;                      // taken inside the writer's lock
    std::array<List<StatisticLog*>, 3> m_logs;  // by category

    Timer m_frameTimer;
    std::atomic<int> m_frame = 0;
    std::atomic<bool> m_frameRendered = false;
    std::atomic<int64_t> m_frameBegin = 0;
    std::atomic<int64_t> m_frameEnd = 0;
    const int64_t m_creationMs = Platform::GetMonotonicMilliseconds();
    Platform::SystemTime m_creationDate;
    ScopedPointer<Writer> m_writer;
};

}
