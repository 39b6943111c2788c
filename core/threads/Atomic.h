#pragma once

#include <cstddef>
#include <cstdint>

namespace morvik {

// Atomic arithmetic on a plain integer of `Bytes` bytes, whatever the width of T on this machine.
template <class T, size_t Bytes>
struct AtomicImpl;

template <class T>
struct AtomicImpl<T, sizeof(int32_t)> {
    // Returns the new value. A full memory barrier.
    static T Increment(volatile int32_t* value) { return __atomic_add_fetch(value, 1, __ATOMIC_SEQ_CST); }
};

}
