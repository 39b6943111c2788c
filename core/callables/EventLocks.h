#pragma once

#include <atomic>

namespace morvik {

class Mutex;

// The locking policy of an event that any thread may use. Most events are never used, so the mutex is made on demand.
class event_Locks {
public:
    event_Locks() = default;
    event_Locks(const event_Locks&) = delete;
    event_Locks& operator=(const event_Locks&) = delete;
    ~event_Locks();

    Mutex& getMutex() const;

    void lock() const;
    void unlock() const;

private:
    mutable std::atomic<Mutex*> m_mutex = nullptr;
};

// The locking policy of an event that stays on one thread, or under its owner's lock.
class event_NoLocks {
public:
    void lock() const {}
    void unlock() const {}
};

}
