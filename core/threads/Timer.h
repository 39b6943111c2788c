#pragma once

#include "core/threads/Platform.h"

namespace morvik {

// A stopwatch that counts whole milliseconds. It starts stopped, and belongs to one thread.
class Timer {
public:
    // Milliseconds that wrap in 32 bits.
    struct PerformanceClock {
        static int GetTime() { return Platform::GetPerformanceTimer(); }
        static float ToSeconds(int64_t ms) { return static_cast<float>(ms) / 1000.0f; }
    };

    struct HighPerformanceClock {
        static int64_t GetTime() { return Platform::GetHighPerformanceTimer(); }
        static constexpr int64_t GetTicksPerSecond() { return Platform::GetHighPerformanceTicksPerSecond(); }
        static double ToSeconds(int64_t ticks) { return static_cast<double>(ticks) / GetTicksPerSecond(); }
    };

    // Processor time of the calling thread.
    struct ThreadClock {
        static int64_t GetTime() { return Platform::GetThreadTimer(); }
        static constexpr int64_t GetTicksPerSecond() { return Platform::GetThreadTicksPerSecond(); }
        static double ToSeconds(int64_t ticks) { return static_cast<double>(ticks) / GetTicksPerSecond(); }
    };

    // Goes on from where it was stopped.
    void Start();
    void Stop();
    // Starts again from 0.
    void Reset();
    bool IsStopped() const { return m_stopped; }

    // Seconds it has run, pauses aside.
    float GetTime() const;
    // Seconds since this was last asked, or since the start. 0 while stopped.
    float GetElapsedTime();

private:
    bool m_stopped = true;
    int64_t m_startMs = 0;
    int64_t m_stopMs = 0;
    int64_t m_lapMs = 0;
};

}
