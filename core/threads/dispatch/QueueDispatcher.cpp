#include "core/threads/dispatch/QueueDispatcher.h"

#include <vector>

namespace morvik {

QueueDispatcher::~QueueDispatcher() {
    QueueDispatcher::CancelAllOperations();
}

void QueueDispatcher::CancelOperationsByKey(const void* key) {
    std::vector<Ref<OperationBase>> canceled;
    const auto markMatches = [&](const auto& operations) {
        for (const auto& operation : operations) {
            if (operation->GetKey() == key) {
                operation->OperationBase::Cancel();
                canceled.push_back(operation);
            }
        }
    };
    {
        AutoLock lock(GetMutex());
        if (!m_keys.contains(key)) {
            return;
        }
        markMatches(m_batch);
        markMatches(m_queue.Items_Locked());
    }
    // Only now is their work dropped: that runs destructors, which enqueue and cancel in their turn.
    for (const auto& operation : canceled) {
        operation->Cancel();
    }
}

// Not under the mutex: to drop their work runs destructors, which may wait for a thread that enqueues.
void QueueDispatcher::CancelAllOperations() {
    for (Ref<OperationBase> operation; Pop(operation); operation = nullptr) {
        operation->Cancel();
        Execute(operation);
    }
}

void QueueDispatcher::EnqueueOperation(const Ref<OperationBase>& operation) {
    AutoLock lock(GetMutex());
    m_keys.insert(operation->GetKey());
    m_queue.Push(operation);
}

bool QueueDispatcher::Pop(Ref<OperationBase>& operation) {
    AutoLock lock(GetMutex());
    if (!m_queue.Pop(operation)) {
        return false;
    }
    ForgetKeyOf(*operation);
    return true;
}

bool QueueDispatcher::ExecuteNextOperation(uint32_t timeoutMs) {
    Ref<OperationBase> operation;
    if (!m_queue.WaitForItems(timeoutMs) || !Pop(operation)) {
        return false;
    }
    Execute(operation);
    return true;
}

bool QueueDispatcher::ExecuteEnqueuedOperations() {
    bool executedAny = false;
    while (ExecuteNextOperation(0)) {
        executedAny = true;
    }
    return executedAny;
}

void QueueDispatcher::ExecuteCurrentlyEnqueuedOperations() {
    AutoLock lock(GetMutex());
    m_queue.DequeueAll(m_batch, 0);
    while (!m_batch.empty()) {  // an operation may cancel later ones, or drain them itself
        const Ref<OperationBase> operation = std::move(m_batch.front());
        m_batch.pop_front();
        ForgetKeyOf(*operation);
        Execute(operation);
    }
}

}
