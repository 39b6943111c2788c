#pragma once

#include "core/memory/Referenced.h"
#include "core/threads/Timeout.h"

namespace morvik {

// Hands out tickets and lets threads wait for their turn. It only counts: the k-th Process completes the k-th ticket.
class TakeANumber : public Referenced {
public:
    uint32_t AssignNext();
    void Process(uint32_t ticket);

    // False when the time ran out first.
    bool Wait(uint32_t ticket, uint32_t timeoutMs = kWaitForever);

    // For work that may complete out of order: tests `isDone` now and after every Process.
    template <class Predicate>
    bool WaitUntil(Predicate isDone, uint32_t timeoutMs) {
        std::unique_lock lock(m_mutex);
        return WaitUntilReady(m_processed, lock, timeoutMs, isDone);
    }

private:
    static constexpr uint32_t kFirstTicket = 1337;

    std::mutex m_mutex;
    std::condition_variable m_processed;
    uint32_t m_nextTicket = kFirstTicket;
    uint32_t m_firstUnprocessed = kFirstTicket;
};

}
