#pragma once

#include "core/threads/Mutex.h"

#include <unordered_map>

namespace morvik {

// One value for each thread, as a member of an object. Entries are never removed and never move.
template <class T>
class ThreadLocal {
public:
    // A default value at the thread's first call.
    T& Get() {
        AutoLock lock(m_mutex);
        return m_values[ThreadId::Current().Handle()];
    }

    void Set(const T& value) { Get() = value; }

private:
    Mutex m_mutex;
    std::unordered_map<pthread_t, T> m_values;
};

}
