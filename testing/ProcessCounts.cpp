#include "testing/ProcessCounts.h"

#include <chrono>
#include <filesystem>
#include <thread>

namespace morvik::test {
namespace {

ptrdiff_t CountEntries(const char* folder) {
    return std::ranges::distance(std::filesystem::directory_iterator(folder));
}

}

ptrdiff_t CountThreads() {
    return CountEntries("/proc/self/task");
}

ptrdiff_t CountDescriptors() {
    return CountEntries("/proc/self/fd");
}

bool ThreadsComeDownTo(ptrdiff_t count) {
    using Clock = std::chrono::steady_clock;

    const auto deadline = Clock::now() + std::chrono::seconds(10);
    while (CountThreads() > count) {
        if (Clock::now() > deadline) {
            return false;
        }
        std::this_thread::yield();
    }
    return true;
}

}
