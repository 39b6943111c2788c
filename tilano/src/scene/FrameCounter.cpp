/*
 * Tells callbacks when the frame they were registered in has had time to reach the screen.
 * CheckFrames counts frames only while callbacks wait, and the destructor answers the remaining
 * ones with false.
 */
#include "scene/FrameCounter.h"

#include "scene/Dirty.h"

namespace morvik::tilano {

FrameCounter::~FrameCounter() {
    SignalAllFrames(false);
}

void FrameCounter::AddFrameCompleteSignal(const CallbackHolder& callback) {
    AutoLock lock(m_mutex);
    m_pending.push_back({m_frame, callback});
    Dirty::SetDirty();
}

void FrameCounter::CheckFrames() {
    List<Signal> due;
    {
        AutoLock lock(m_mutex);
        if (m_pending.empty()) {
            return;
        }
        for (Signal& signal : m_pending) {
            if (IsNeedSignal(signal)) {
                due.push_back(std::move(signal));
            }
        }
        // Signals are appended with a frame number that never falls behind the one before, so the
        // due ones are at the front.
        m_pending.erase(0, due.size());
        ++m_frame;
        if (!m_pending.empty()) {
            Dirty::SetDirty();  // a scene at rest would not bring the frames that they wait for
        }
    }
    // Called outside the lock, so that a callback may register another signal.
    SignalFrames(due, true);
}

void FrameCounter::SignalAllFrames(bool shown) {
    List<Signal> all;
    {
        AutoLock lock(m_mutex);
        all.swap(m_pending);
    }
    SignalFrames(all, shown);
}

bool FrameCounter::IsNeedSignal(const Signal& signal) const {
    constexpr uint32_t kFramesInFlight = 2;  // rendered, but still queued on their way to the screen
    // A signal added at frame 5 is due when m_frame is 7, in the third CheckFrames after it.
    return m_frame - signal.frame >= kFramesInFlight;
}

void FrameCounter::SignalFrames(const List<Signal>& signals, bool shown) {
    for (const Signal& signal : signals) {
        signal.callback(shown);
    }
}

}
