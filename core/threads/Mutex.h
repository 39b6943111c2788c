#pragma once

#include "core/threads/AutoLock.h"
#include "core/threads/ThreadId.h"

#include <atomic>
#include <mutex>

namespace morvik {

// A recursive mutex that knows its owner. Each Lock needs its Unlock.
class Mutex {
public:
    constexpr Mutex() = default;
    // The name is for the reader only.
    constexpr explicit Mutex(const char16_t* /*name*/) {}

    bool Lock();
    // False when another thread holds it.
    bool TryLock();
    // Does nothing on a thread that does not hold it.
    void Unlock();

    // Invalid while unlocked. Any thread may ask.
    ThreadId GetOwner() const { return m_owner.load(std::memory_order_relaxed); }
    bool IsHeldByCurrentThread() const { return GetOwner().IsCurrent(); }

private:
    friend class Condition;

    void Own(int depth);
    // Returns the depth that was given up.
    int Disown();

    std::mutex m_mutex;
    std::atomic<ThreadId> m_owner;
    int m_depth = 0;
};

using AutoMutexBase = AutoLockBase<Mutex>;
using AutoMutex = AutoLock<Mutex>;

}
