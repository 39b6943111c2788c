/*
 * Signals a set of events at a steady rate from a thread of its own. Each round of the loop waits
 * on the pacing group, signals the events and then sleeps until the next tick is due. The setters
 * may be called while it runs, because the rate and the unlock flag are read anew on each tick.
 * The destructor signals quitting and waits for the thread to end.
 */
#include "host/FxPaceMaker.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace morvik::fx {

FxPaceMaker::FxPaceMaker(bool notifyOnDemand, bool unlockFramerate, int framesPerSecond)
    : m_unlockFramerate(unlockFramerate) {
    // Rate and mode are set before the thread starts, so its first round already finds them.
    SetTargetFramerate(framesPerSecond);
    SetNotifyOnDemand(notifyOnDemand);
    m_pacingThread = new Thread(this, &FxPaceMaker::PaceMakerThread, u"PaceMakerThread");
    if (!m_pacingThread->GetId().IsValid()) {
        Debug::Trace(TraceLevel::Error, "FxPaceMaker::FxPaceMaker(): Failed creating FxPaceMakerThread.\n");
        return;
    }
    m_pacingThread->Start();
}

FxPaceMaker::~FxPaceMaker() {
    WaitForFinish();
}

void FxPaceMaker::SetNotifyOnDemand(bool onDemand) {
    if (onDemand) {
        m_continuousEvent.Reset();
    } else {
        m_continuousEvent.Signal();
    }
}

void FxPaceMaker::SetTargetFramerate(int framesPerSecond) {
    // At least 1, because the loop divides by this value to get the period.
    m_targetFramerate = std::max(framesPerSecond, 1);
}

void FxPaceMaker::SetPriority(int priority) {
    m_pacingThread->SetPriority(priority);
}

bool FxPaceMaker::SetNotifyEvents(const List<Event*>& events) {
    AutoLock lock(m_notifyMutex);
    if (!m_notifyEvents.empty()) {
        Debug::Trace(TraceLevel::Warning,
                     "[FxPaceMaker]Set notifyEvents to another event group, the original group will not get "
                     "notification anymore\n");
    }
    // Replaces the former list. Only pointers are kept, so the events must live as long as they
    // are listed.
    m_notifyEvents = events;
    return m_notifyEvents.size() == events.size();
}

void FxPaceMaker::NotifyEvents() {
    AutoLock lock(m_notifyMutex);
    for (Event* event : m_notifyEvents) {
        event->Signal();
    }
}

void FxPaceMaker::WaitForFinish() {
    // Signalled first, as the loop ends only on quitting.
    m_quitPacing.Signal();
    m_pacingThread->WaitForFinish();
}

// Ticks are due at even distances, so that the rate does not drift and a pause is never cut to whole milliseconds.
// One that comes late, as the first after a rest does, starts the beat anew.
int FxPaceMaker::PaceMakerThread() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    constexpr uint32_t kQuitBit = 1;
    constexpr std::chrono::milliseconds kUnlockedPause(1);
    constexpr Seconds kThreshold(s_surrenderThreshold);

    Clock::time_point due;
    while (!(m_pacingGroup.Wait() & kQuitBit)) {
        NotifyEvents();
        const auto now = Clock::now();
        const auto period = std::chrono::duration_cast<Clock::duration>(Seconds(1.0 / m_targetFramerate));
        // At 50 ticks per second, one due at 100 ms that wakes at 101 is followed by one at 120,
        // not 121, if the delay is within the threshold.
        due = (now - due > kThreshold ? now : due) + period;
        if (m_unlockFramerate) {
            due = now + kUnlockedPause;
        }
        // All but the last of the pause is spent where quitting can end it.
        if (const auto early = due - now - kThreshold; early > Seconds::zero()) {
            m_quitPacing.Wait(std::chrono::duration_cast<std::chrono::duration<uint32_t, std::milli>>(early).count());
        }
        if (!m_quitPacing.Wait(0)) {
            std::this_thread::sleep_until(due);
        }
    }
    return 0;
}

}
