#pragma once

#include "core/threads/ThreadId.h"

#include <cstdint>
#include <fstream>
#include <functional>
#include <future>
#include <string>
#include <thread>
#include <vector>

namespace morvik::test {

// For a wait that must succeed.
inline constexpr uint32_t kLongMs = 30'000;

// Runs `work` on `count` threads at once, each with its index, and joins them.
inline void OnThreads(int count, const std::function<void(int)>& work) {
    std::vector<std::jthread> threads;
    for (int index = 0; index < count; ++index) {
        threads.emplace_back(work, index);
    }
}

// Starts `wait` on a thread of its own, and returns when the kernel has put that thread to sleep.
template <class Wait>
auto StartWaiting(Wait wait) {
    std::atomic<int> tid = 0;
    auto result = std::async(std::launch::async, [wait, &tid] {
        tid = GetTid();
        return wait();
    });
    while (tid == 0) {
        std::this_thread::yield();
    }
    const std::string statPath = "/proc/self/task/" + std::to_string(tid) + "/stat";
    for (std::string stat; stat.find(") S ") == std::string::npos; std::this_thread::yield()) {
        if (std::ifstream file(statPath); !std::getline(file, stat)) {
            break;  // it did not wait at all
        }
    }
    return result;
}

}
