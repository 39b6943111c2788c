/*
 * Adds recursion to a std::mutex, which is locked on the way from depth 0 to 1 and unlocked on the
 * way back.
 */
#include "core/threads/Mutex.h"

#include <utility>

namespace morvik {

bool Mutex::Lock() {
    if (!IsHeldByCurrentThread()) {
        m_mutex.lock();
    }
    Own(m_depth + 1);
    return true;
}

bool Mutex::TryLock() {
    if (!IsHeldByCurrentThread() && !m_mutex.try_lock()) {
        return false;
    }
    Own(m_depth + 1);
    return true;
}

void Mutex::Unlock() {
    if (IsHeldByCurrentThread() && --m_depth == 0) {
        // The owner is cleared before the unlock; afterwards it could wipe out the id of the next
        // holder.
        Disown();
        m_mutex.unlock();
    }
}

void Mutex::Own(int depth) {
    m_owner.store(ThreadId::Current(), std::memory_order_relaxed);
    m_depth = depth;
}

int Mutex::Disown() {
    m_owner.store(ThreadId(), std::memory_order_relaxed);
    return std::exchange(m_depth, 0);
}

}
