/*
 * Holds every frame against a limit of 25 ms and turns the verdict over when ten in a row
 * contradict it.
 */
#include "host/FrameRateWatch.h"

#include "core/diagnostics/Trace.h"

namespace morvik::fx {

void FrameRateWatch::AddFrame(std::chrono::nanoseconds duration) {
    constexpr std::chrono::milliseconds kSlowFrame(25);
    constexpr int kConvincingRun = 10;

    const bool slow = duration >= kSlowFrame;
    // One agreeing frame starts the count afresh: nine slow, one fast and nine slow frames leave
    // the verdict high.
    m_contraryRun = slow == m_lowFps ? 0 : m_contraryRun + 1;
    if (m_contraryRun == kConvincingRun) {
        m_contraryRun = 0;
        m_lowFps = slow;
        Debug::Trace(TraceLevel::Debug, "%s",
                     slow ? "FxHost::RenderThread_EndFrame FPS become low\n"
                          : "FxHost::RenderThread_EndFrame FPS become high\n");
    }
}

}
