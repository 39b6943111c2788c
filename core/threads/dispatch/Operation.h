#pragma once

#include "core/callables/Functor.h"
#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"
#include "core/threads/TakeANumber.h"

#include <atomic>
#include <type_traits>
#include <utility>
#include <variant>

namespace morvik {

// A place in a dispatcher's queue, to be waited for or cancelled from any thread. By itself it does no work.
class OperationBase : public Referenced {
public:
    // The key names the requester; it is only compared.
    OperationBase(const Ref<TakeANumber>& counter, const void* key);

    // Called once, by the dispatcher, also for a cancelled operation: it wakes the waiters.
    virtual void Execute();
    // The work is skipped when its turn comes. Work that has started runs on.
    virtual void Cancel();
    // True when it has run. False when the time ran out or it was cancelled: at once, if that was before the call.
    virtual bool Wait(uint32_t timeoutMs = kWaitForever);

    bool IsCanceled() const { return m_canceled; }
    bool IsDone() const { return m_done; }
    const void* GetKey() const { return m_key; }

protected:
    // Traces the exception being handled, and cancels.
    void OnWorkThrew();

private:
    const Ref<TakeANumber> m_counter;
    const uint32_t m_ticket;
    const void* const m_key;
    std::atomic<bool> m_canceled = false;
    std::atomic<bool> m_done = false;
};

// Work with a result of type T, which may be void. Work that throws counts as cancelled.
template <class T>
class Operation : public OperationBase {
public:
    Operation(const Ref<TakeANumber>& counter, const void* key, Ref<Functor<T>> work)
        : OperationBase(counter, key), m_work(std::move(work)) {}

    void Execute() override {
        if (const auto work = TakeWork(); work && !IsCanceled()) {
            Run(*work);
        }
        OperationBase::Execute();
    }

    void Cancel() override {
        OperationBase::Cancel();
        TakeWork();
    }

    // T's default unless the work has run.
    T GetValue() const {
        if constexpr (!std::is_void_v<T>) {
            return IsDone() ? m_result : T();
        }
    }

    T WaitForValue() {
        Wait(kWaitForever);
        return GetValue();
    }

private:
    Ref<Functor<T>> TakeWork() {
        AutoLock lock(m_mutex);
        return std::exchange(m_work, nullptr);
    }

    void Run(Functor<T>& work) {
        try {
            if constexpr (std::is_void_v<T>) {
                work.Execute();
            } else {
                m_result = work.Execute();
            }
        } catch (...) {
            OnWorkThrew();
        }
    }

    Mutex m_mutex;  // guards m_work
    Ref<Functor<T>> m_work;
    std::conditional_t<std::is_void_v<T>, std::monostate, T> m_result{};
};

}
