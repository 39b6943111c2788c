/*
 * Keeps a flag, the stack flags of the waiting threads and the watching groups under one mutex.
 * Signal, Reset and Pulse change the state and tell the groups while they hold it. Wait sleeps
 * until either its own stack flag or the event's flag is set.
 */
#include "core/threads/Event.h"

#include "core/threads/EventGroup.h"

#include <algorithm>

namespace morvik {

Event::~Event() {
    std::unique_lock lock(m_mutex);  // whoever woke our owner may not have left Signal yet
    const auto groups = std::move(m_groups);
    lock.unlock();
    for (EventGroup* group : groups) {
        group->OnEventDestroyed(*this);
    }
}

void Event::Signal() {
    std::lock_guard lock(m_mutex);
    // An auto-reset event hands its signal straight to a waiter and stays clear; with nobody
    // waiting it stays signalled for the next Wait.
    if (!m_manualReset && !m_waiters.empty()) {
        Pulse_Locked();
    } else {
        SetState_Locked(true);
        ReleaseWaiters_Locked(m_waiters.size());
    }
}

void Event::Reset() {
    std::lock_guard lock(m_mutex);
    SetState_Locked(false);
}

void Event::Pulse() {
    std::lock_guard lock(m_mutex);
    Pulse_Locked();
}

bool Event::Wait(uint32_t timeoutMs) const {
    std::unique_lock lock(m_mutex);
    bool released = false;
    m_waiters.push_back(&released);
    const bool passed = WaitUntilReady(m_changed, lock, timeoutMs, [&] { return released || m_signalled; });
    // Without this, a wait that was not released would leave a pointer to a dead stack variable in
    // the list.
    std::erase(m_waiters, &released);
    // A released waiter has had its signal already; only one that passed on the event's own flag
    // uses that up.
    if (passed && !released && !m_manualReset) {
        SetState_Locked(false);
    }
    return passed;
}

void Event::AddGroup(EventGroup& group) {
    std::lock_guard lock(m_mutex);
    if (std::ranges::find(m_groups, &group) == m_groups.end()) {
        m_groups.push_back(&group);
    }
}

void Event::RemoveGroup(EventGroup& group) {
    std::lock_guard lock(m_mutex);
    std::erase(m_groups, &group);
}

void Event::SetState_Locked(bool signalled) const {
    m_signalled = signalled;
    for (EventGroup* group : m_groups) {
        group->OnEventSignaled(*this, signalled);
    }
}

void Event::Pulse_Locked() {
    ReleaseWaiters_Locked(m_manualReset ? m_waiters.size() : 1);
    for (EventGroup* group : m_groups) {
        group->OnEventPulsed(*this);
    }
    if (!m_manualReset) {
        SetState_Locked(false);
    }
}

// They pass, even if a Reset or the next Signal comes before they wake.
void Event::ReleaseWaiters_Locked(size_t count) {
    // With three waiting and a count of 1, the oldest is marked. All wake, since they share one
    // condition variable, and the other two sleep again.
    const auto end = m_waiters.begin() + static_cast<ptrdiff_t>(std::min(count, m_waiters.size()));
    std::for_each(m_waiters.begin(), end, [](bool* released) { *released = true; });
    m_waiters.erase(m_waiters.begin(), end);
    m_changed.notify_all();
}

}
