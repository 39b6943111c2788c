#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <mutex>

namespace morvik {

// Time-outs are milliseconds on the monotonic clock. 0 only polls; this one never ends.
inline constexpr uint32_t kWaitForever = 0xFFFFFFFF;

// Waits under `lock` until `isReady()` holds. False when the time ran out first.
template <class Predicate>
bool WaitUntilReady(std::condition_variable& changed, std::unique_lock<std::mutex>& lock, uint32_t timeoutMs,
                    Predicate isReady) {
    if (timeoutMs == 0) {
        return isReady();
    }
    if (timeoutMs == kWaitForever) {
        changed.wait(lock, isReady);
        return true;
    }
    return changed.wait_for(lock, std::chrono::milliseconds(timeoutMs), isReady);
}

}
