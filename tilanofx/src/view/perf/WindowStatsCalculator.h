#pragma once

#include "core/containers/CircularBuffer.h"
#include "core/statistics/TimeLog.h"

namespace morvik::fx {

// The frame rate over the last two seconds. One thread at a time.
class WindowStatsCalculator {
public:
    struct FrameData {
        int64_t begin = 0;  // in microseconds
        int64_t end = 0;
        TimeLog::Durations frameToFrame;  // in ticks of Timer::HighPerformanceClock; empty for the very first
    };

    struct WindowStatistics {
        double meanFps = 0;
        double fpsDeviation = 0;
        double meanFrameToFrame = 0;  // in seconds
        double frameToFrameDeviation = 0;
    };

    void AddFrame(const FrameData& frame) { m_frames.push_back(frame); }
    // Zeros before the first frame.
    WindowStatistics GetWindowStatistics() const;

private:
    static constexpr int kCapacity = 200;

    CircularBuffer<FrameData, kCapacity> m_frames;
};

}
