/*
 * Keeps a start time that moves forward by the length of each pause, so that the running time is
 * one subtraction.
 */
#include "core/threads/Timer.h"

#include <utility>

namespace morvik {

void Timer::Start() {
    if (!m_stopped) {
        return;
    }
    m_lapMs = Platform::GetMonotonicMilliseconds();
    // Stopped at 500 and started at 800, the start moves on by 300. On a fresh timer both are 0,
    // so it becomes the present time.
    m_startMs += m_lapMs - m_stopMs;
    m_stopped = false;
}

void Timer::Stop() {
    if (m_stopped) {
        return;
    }
    m_stopMs = Platform::GetMonotonicMilliseconds();
    m_stopped = true;
}

void Timer::Reset() {
    *this = Timer();
    Start();
}

float Timer::GetTime() const {
    const int64_t end = m_stopped ? m_stopMs : Platform::GetMonotonicMilliseconds();
    return PerformanceClock::ToSeconds(end - m_startMs);
}

float Timer::GetElapsedTime() {
    if (m_stopped) {
        return 0.0f;
    }
    const int64_t now = Platform::GetMonotonicMilliseconds();
    return PerformanceClock::ToSeconds(now - std::exchange(m_lapMs, now));
}

}
