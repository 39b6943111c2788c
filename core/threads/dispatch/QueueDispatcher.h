#pragma once

#include "core/threads/SynchronizedQueue.h"
#include "core/threads/dispatch/Dispatcher.h"

#include <unordered_set>

namespace morvik {

// A dispatcher whose owner drains it, in the order of arrival, whenever it sees fit.
class QueueDispatcher : public Dispatcher {
public:
    ~QueueDispatcher() override;

    void CancelOperationsByKey(const void* key) override;
    void CancelAllOperations() override;
    void EnqueueOperation(const Ref<OperationBase>& operation) override;

    // False when none came in time.
    bool ExecuteNextOperation(uint32_t timeoutMs);
    // Until the queue is empty, what is enqueued meanwhile included. False when there was nothing.
    bool ExecuteEnqueuedOperations();
    // One batch: what its operations enqueue waits for the next. The dispatcher's mutex is held throughout, so
    // other threads that enqueue or cancel wait until the batch is done.
    void ExecuteCurrentlyEnqueuedOperations();

    // Signalled while anything is queued; for the event group of the owner's loop.
    ManualResetEvent& GetNotEmptyEvent() { return m_queue.GetNotEmptyEvent(); }

private:
    bool Pop(Ref<OperationBase>& operation);
    void ForgetKeyOf(const OperationBase& operation) { m_keys.erase(m_keys.find(operation.GetKey())); }

    SynchronizedQueue<Ref<OperationBase>> m_queue{GetMutex()};
    std::deque<Ref<OperationBase>> m_batch;       // those of the running batch that have not started
    std::unordered_multiset<const void*> m_keys;  // of all that have not started: most cancelling finds nothing
};

}
