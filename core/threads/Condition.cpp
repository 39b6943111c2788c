/*
 * Lends the inner std::mutex to a standard condition variable for the wait, then restores owner
 * and depth.
 */
#include "core/threads/Condition.h"

#include "core/diagnostics/Assert.h"

namespace morvik {

bool Condition::Wait(Mutex& mutex, uint32_t timeoutMs) {
    MORVIK_ASSERT(mutex.IsHeldByCurrentThread());
    const int depth = mutex.Disown();
    std::unique_lock lock(mutex.m_mutex, std::adopt_lock);
    bool woken = true;
    if (timeoutMs == kWaitForever) {
        m_condition.wait(lock);
    } else {
        woken = m_condition.wait_for(lock, std::chrono::milliseconds(timeoutMs)) == std::cv_status::no_timeout;
    }
    // The caller still holds the mutex, so the guard must not unlock it.
    lock.release();
    mutex.Own(depth);
    return woken;
}

}
