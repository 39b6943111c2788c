#pragma once

#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"
#include "core/threads/Timeout.h"

#include <type_traits>
#include <utility>

namespace morvik {

// A result that one thread sets and any number of threads wait for.
template <class T>
class Future : public Referenced {
public:
    // With `holdValue`, a value that points to a counted object keeps it alive as long as the future lives.
    explicit Future(bool holdValue = false) : m_holdValue(holdValue) {}

    static Ref<Future> Resolved(T value) {
        Ref<Future> future(new Future);
        future->Set(std::move(value));
        return future;
    }

    void Set(T value) {
        Ref<const Referenced> held = m_holdValue ? CountedObjectOf(value) : nullptr;
        std::lock_guard lock(m_mutex);
        std::swap(m_value, value);  // what they held before dies outside the lock
        std::swap(m_held, held);
        m_isSet = true;
        m_becameSet.notify_all();
    }

    bool IsSet() const { return Wait(0); }

    // False when the time ran out first.
    bool Wait(uint32_t timeoutMs = kWaitForever) const {
        std::unique_lock lock(m_mutex);
        return WaitUntilReady(m_becameSet, lock, timeoutMs, [this] { return m_isSet; });
    }

    // When the time runs out first, `isSet` is false and the value is T's default.
    T Get(bool& isSet, uint32_t timeoutMs = kWaitForever) const {
        isSet = Wait(timeoutMs);
        std::lock_guard lock(m_mutex);
        return isSet ? m_value : T();
    }

    T Get() const {
        bool isSet = false;
        return Get(isSet);
    }

private:
    // A Ref holds its object by itself; only plain pointers need help.
    static const Referenced* CountedObjectOf(const T& value) {
        if constexpr (std::is_pointer_v<T> && std::is_convertible_v<T, const Referenced*>) {
            return value;
        } else {
            return nullptr;
        }
    }

    const bool m_holdValue;
    mutable std::mutex m_mutex;
    mutable std::condition_variable m_becameSet;
    bool m_isSet = false;
    T m_value{};
    Ref<const Referenced> m_held;
};

}
