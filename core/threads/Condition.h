#pragma once

#include "core/threads/Mutex.h"
#include "core/threads/Timeout.h"

#include <condition_variable>

namespace morvik {

// A condition variable for a Mutex. A wake-up may be spurious: test what you wait for in a loop.
class Condition {
public:
    // The caller holds the mutex; it is let go for the wait, however often it was locked. False on time-out.
    bool Wait(Mutex& mutex, uint32_t timeoutMs = kWaitForever);

    void Signal() { m_condition.notify_one(); }
    void Broadcast() { m_condition.notify_all(); }

private:
    std::condition_variable m_condition;
};

}
