#pragma once

#include "core/threads/dispatch/QueueDispatcher.h"

namespace morvik {

// A dispatcher without a thread: whoever enqueues drains it, unless another thread is doing so.
class InlineDispatcher : public QueueDispatcher {
public:
    void EnqueueOperation(const Ref<OperationBase>& operation) override {
        QueueDispatcher::EnqueueOperation(operation);
        if (m_draining.TryLock()) {
            ExecuteEnqueuedOperations();
            m_draining.Unlock();
        }
    }

private:
    Mutex m_draining;
};

}
