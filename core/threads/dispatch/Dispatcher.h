#pragma once

#include "core/threads/dispatch/Operation.h"

#include <concepts>

namespace morvik {

// Takes work from any thread and has it run on another:
//     dispatcher.Enqueue([this] { Start(); }, this);
//     const int frame = dispatcher.Enqueue([this] { return m_frame; }, this)->WaitForValue();
// A requester that goes away cancels its work by its key.
class Dispatcher {
public:
    Dispatcher();
    virtual ~Dispatcher() = default;

    template <class T>
    Ref<Operation<T>> Enqueue(const Ref<Functor<T>>& work, const void* key = nullptr) {
        return Submit<Operation<T>>(key, work);
    }

    template <std::invocable Work>
    Ref<Operation<std::invoke_result_t<Work&>>> Enqueue(Work work, const void* key = nullptr) {
        return Enqueue(MakeFunctor(std::move(work)), key);
    }

    // Waiting for it tells that all before it has been taken from the queue.
    Ref<OperationBase> EnqueueNoOp(const void* key = nullptr);

    // Those that have not started.
    virtual void CancelOperationsByKey(const void* key) = 0;
    // Empties the queue and wakes the waiters.
    virtual void CancelAllOperations() = 0;
    virtual void EnqueueOperation(const Ref<OperationBase>& operation) = 0;

    // Cancels what is queued, and all that is enqueued until EnableDispatcher.
    void ShutdownDispatcher();
    void EnableDispatcher();

    // No operation starts while this is held: a caller can store the operation before it runs.
    Mutex& GetMutex() { return m_mutex; }

protected:
    static void Execute(const Ref<OperationBase>& operation) { operation->Execute(); }

private:
    template <class OperationType, class... Work>
    Ref<OperationType> Submit(const void* key, const Work&... work) {
        AutoLock lock(m_mutex);
        Ref<OperationType> operation(new OperationType(m_counter, key, work...));
        if (m_shutDown) {
            operation->Cancel();
        }
        EnqueueOperation(operation);
        return operation;
    }

    const Ref<TakeANumber> m_counter;
    Mutex m_mutex;
    bool m_shutDown = false;
};

}
