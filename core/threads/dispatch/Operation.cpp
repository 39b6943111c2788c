/*
 * Completes, cancels and waits for operations through two flags and a counter shared with the
 * dispatcher's other operations.
 */
#include "core/threads/dispatch/Operation.h"

#include "core/diagnostics/Trace.h"

#include <exception>

namespace morvik {

OperationBase::OperationBase(const Ref<TakeANumber>& counter, const void* key)
    : m_counter(counter), m_ticket(counter->AssignNext()), m_key(key) {}

void OperationBase::Execute() {
    // Set before Process, so that a waiter it wakes finds its condition true.
    m_done = true;
    m_counter->Process(m_ticket);
}

void OperationBase::Cancel() {
    m_canceled = true;
}

bool OperationBase::Wait(uint32_t timeoutMs) {
    // Not by ticket: pools, nested drains and cancelling complete operations out of order.
    return !IsCanceled() && m_counter->WaitUntil([this] { return IsDone(); }, timeoutMs) && !IsCanceled();
}

void OperationBase::OnWorkThrew() {
    try {
        throw;
    } catch (const std::exception& exception) {
        Debug::Trace(TraceLevel::Error, "A queued operation threw: %s\n", exception.what());
    } catch (...) {
        Debug::Trace(TraceLevel::Error, "A queued operation threw\n");
    }
    // Execute still goes on to mark it done, but Wait then answers false.
    Cancel();
}

}
