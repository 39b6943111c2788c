/*
 * Makes the ticket counter that the operations share, and switches between taking work and
 * cancelling it.
 */
#include "core/threads/dispatch/Dispatcher.h"

namespace morvik {

Dispatcher::Dispatcher() : m_counter(new TakeANumber) {}

Ref<OperationBase> Dispatcher::EnqueueNoOp(const void* key) {
    return Submit<OperationBase>(key);
}

void Dispatcher::ShutdownDispatcher() {
    {
        AutoLock lock(m_mutex);
        // Set first, so that Submit cancels what is enqueued while the queue is being emptied.
        m_shutDown = true;
    }
    CancelAllOperations();
}

void Dispatcher::EnableDispatcher() {
    AutoLock lock(m_mutex);
    m_shutDown = false;
}

}
