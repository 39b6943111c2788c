#pragma once

// Counts what the engine, the standard library and GL take from the heap alike, by standing in front of the C
// library's functions. Therefore only one source of a program may include it.

#include "benchmarks/Ratio.h"

#include <cstdlib>

namespace morvik::bench {

// Of the calling thread, so far.
inline thread_local size_t t_allocations = 0;

// Reports those of one call of `work`, which should be none once all its lists have their size.
inline void ReportAllocations(std::string_view what, const Work& work) {
    constexpr int kCalls = 100;
    const auto countAll = [&] {
        const size_t before = t_allocations;
        for (int call = 0; call < kCalls; ++call) {
            work();
        }
        return static_cast<double>(t_allocations - before);
    };
    countAll();
    Report(what, countAll() / kCalls, 0);
}

}

extern "C" void* __libc_malloc(size_t size);
extern "C" void* __libc_calloc(size_t count, size_t size);
extern "C" void* __libc_realloc(void* block, size_t size);

extern "C" [[gnu::visibility("default")]] void* malloc(size_t size) noexcept {
    ++morvik::bench::t_allocations;
    return __libc_malloc(size);
}

extern "C" [[gnu::visibility("default")]] void* calloc(size_t count, size_t size) noexcept {
    ++morvik::bench::t_allocations;
    return __libc_calloc(count, size);
}

extern "C" [[gnu::visibility("default")]] void* realloc(void* block, size_t size) noexcept {
    ++morvik::bench::t_allocations;
    return __libc_realloc(block, size);
}
