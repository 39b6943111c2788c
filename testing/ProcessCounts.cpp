/*
 * Takes the counts of threads and descriptors from /proc and that of memory from Platform, and
 * polls threads and memory until they have fallen far enough.
 */
#include "testing/ProcessCounts.h"

#include "core/threads/Platform.h"

#include <chrono>
#include <filesystem>
#include <thread>

namespace morvik::test {
namespace {

ptrdiff_t CountEntries(const char* folder) {
    return std::ranges::distance(std::filesystem::directory_iterator(folder));
}

bool ComesDownTo(ptrdiff_t (*measure)(), ptrdiff_t count) {
    using Clock = std::chrono::steady_clock;

    const auto deadline = Clock::now() + std::chrono::seconds(10);
    // Measures before it looks at the clock, so a count that is already low enough gives true at
    // once.
    while (measure() > count) {
        if (Clock::now() > deadline) {
            return false;
        }
        std::this_thread::yield();
    }
    return true;
}

}

ptrdiff_t CountThreads() {
    return CountEntries("/proc/self/task");
}

// Listing the folder opens a descriptor that is counted too, so compare two results rather than
// expect an exact number.
ptrdiff_t CountDescriptors() {
    return CountEntries("/proc/self/fd");
}

ptrdiff_t CountResidentBytes() {
    Platform::MemoryStatus status;
    Platform::GetMemoryStatus(status);
    return status.nProcessRSS;
}

bool ThreadsComeDownTo(ptrdiff_t count) {
    return ComesDownTo(CountThreads, count);
}

bool ResidentBytesComeDownTo(ptrdiff_t count) {
    return ComesDownTo(CountResidentBytes, count);
}

}
