/*
 * Counts tickets handed out and tickets completed under one mutex, and wakes all waiters after
 * each completion.
 */
#include "core/threads/TakeANumber.h"

namespace morvik {

uint32_t TakeANumber::AssignNext() {
    std::lock_guard lock(m_mutex);
    return m_nextTicket++;
}

void TakeANumber::Process(uint32_t /*ticket*/) {
    {
        std::lock_guard lock(m_mutex);
        ++m_firstUnprocessed;
    }
    m_processed.notify_all();
}

// Ticket 1337 passes once m_firstUnprocessed is 1338, a difference of -1.
bool TakeANumber::Wait(uint32_t ticket, uint32_t timeoutMs) {
    // A signed difference, because tickets wrap.
    return WaitUntil([&] { return static_cast<int32_t>(ticket - m_firstUnprocessed) < 0; }, timeoutMs);
}

}
