/*
 * Averages frame rate and frame-to-frame time over the stored frames that began at most two
 * seconds before the newest one ended.
 */
#include "view/perf/WindowStatsCalculator.h"

#include "core/math/SaturatingCast.h"
#include "core/threads/Timer.h"

namespace morvik::fx {

namespace {

using Clock = Timer::HighPerformanceClock;

double ToSeconds(double ticks) {
    return Clock::ToSeconds(SaturatingCast<int64_t>(ticks));
}

int FramesPerSecond(const TimeLog::Durations& frameToFrame) {
    const double seconds = ToSeconds(frameToFrame.GetMean());
    // A mean of 0.25 s gives 4. Without durations, as in the very first frame, the rate counts as
    // 0.
    return seconds > 0 ? SaturatingCast<int>(1 / seconds) : 0;
}

}

WindowStatsCalculator::WindowStatistics WindowStatsCalculator::GetWindowStatistics() const {
    constexpr int64_t kWindowUs = 2'000'000;

    Aggregate<int64_t> fps;
    TimeLog::Durations frameToFrame;
    // Goes back from the newest and stops at the first frame that is too old: if the newest ended
    // at 5,000,000, one begun at 3,000,000 still counts. Above about 100 fps the 200 slots hold
    // less than two seconds.
    for (int i = m_frames.size() - 1; i >= 0 && m_frames[i].begin >= m_frames.back().end - kWindowUs; --i) {
        fps.Add(FramesPerSecond(m_frames[i].frameToFrame));
        frameToFrame.Merge(m_frames[i].frameToFrame);
    }
    return {.meanFps = fps.GetMean(),
            .fpsDeviation = fps.GetStandardDeviation(),
            .meanFrameToFrame = ToSeconds(frameToFrame.GetMean()),
            .frameToFrameDeviation = ToSeconds(frameToFrame.GetStandardDeviation())};
}

}
