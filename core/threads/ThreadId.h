#pragma once

#include <pthread.h>

namespace morvik {

// Names a thread while it lives. One word, so that it can be read atomically; by default it names none.
class ThreadId {
public:
    constexpr ThreadId() = default;
    constexpr explicit ThreadId(pthread_t handle) : m_handle(handle) {}

    static ThreadId Current() { return ThreadId(pthread_self()); }

    bool IsValid() const { return m_handle != pthread_t{}; }
    bool IsCurrent() const { return *this == Current(); }
    pthread_t Handle() const { return m_handle; }

    bool operator==(const ThreadId&) const = default;

private:
    pthread_t m_handle{};
};

// The kernel's id of the calling thread: what traces show and priorities address.
int GetTid();

}
