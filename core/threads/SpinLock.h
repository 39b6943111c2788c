#pragma once

#include "core/threads/AutoLock.h"

#include <atomic>

namespace morvik {

// For sections of a few instructions: no system call unless it is contended. Not recursive.
class SpinLock {
public:
    bool Lock() {
        if (!TryLock()) {
            WaitForLock();
        }
        return true;
    }
    bool TryLock() { return !m_taken.exchange(true, std::memory_order_acquire); }
    void Unlock() { m_taken.store(false, std::memory_order_release); }

private:
    void WaitForLock();

    std::atomic<bool> m_taken = false;
};

}
