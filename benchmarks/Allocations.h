#pragma once

// Counts what the engine, the standard library and GL take from the heap alike, by standing in front of the C
// library's functions. Therefore only one source of a program may include it.

#include <cstdlib>

namespace morvik::bench {

// Of the calling thread, so far.
inline thread_local size_t t_allocations = 0;

}

extern "C" void* __libc_malloc(size_t size);
extern "C" void* __libc_realloc(void* block, size_t size);

extern "C" [[gnu::visibility("default")]] void* malloc(size_t size) noexcept {
    ++morvik::bench::t_allocations;
    return __libc_malloc(size);
}

extern "C" [[gnu::visibility("default")]] void* realloc(void* block, size_t size) noexcept {
    ++morvik::bench::t_allocations;
    return __libc_realloc(block, size);
}
