#pragma once

#include "core/threads/Timeout.h"

#include <vector>

namespace morvik {

class EventGroup;

// A flag that threads wait for. A manual-reset event stays signalled until Reset; an auto-reset event lets one
// waiter pass for each Signal and is then clear again. It must outlive the groups that watch it.
class Event {
public:
    // Auto-reset and clear.
    Event() = default;
    // The name is for the reader only.
    Event(const char16_t* /*name*/, bool manualReset, bool initiallySignalled)
        : m_manualReset(manualReset), m_signalled(initiallySignalled) {}
    virtual ~Event();

    void Signal();
    void Reset();
    // Releases those who wait now (one of them, if auto-reset) without leaving the event signalled.
    void Pulse();

    // False when the time ran out.
    bool Wait(uint32_t timeoutMs = kWaitForever) const;

private:
    friend class EventGroup;

    void AddGroup(EventGroup& group);
    void RemoveGroup(EventGroup& group);

    void SetState_Locked(bool signalled) const;
    void Pulse_Locked();
    void ReleaseWaiters_Locked(size_t count);

    const bool m_manualReset = false;
    mutable std::mutex m_mutex;  // taken before the mutex of any group
    mutable std::condition_variable m_changed;
    mutable bool m_signalled = false;
    mutable std::vector<bool*> m_waiters;  // the "released" flag of each, oldest first
    std::vector<EventGroup*> m_groups;
};

// Starts clear.
class ManualResetEvent : public Event {
public:
    ManualResetEvent() : ManualResetEvent(u"") {}
    explicit ManualResetEvent(const char16_t* name) : Event(name, true, false) {}
};

}
