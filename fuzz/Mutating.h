#pragma once

// What the mutators share. A mutator teaches libFuzzer the form of a target's input.

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <random>
#include <ranges>
#include <string>
#include <string_view>

// libFuzzer's own mutation of bytes, which knows the values that the target has compared. Returns the new size.
extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace morvik::fuzz {

// The form itself has to be broken now and then.
inline constexpr size_t kRunsForEachRawMutation = 16;

class Dice {
public:
    explicit Dice(unsigned seed) : m_engine(seed) {}

    size_t Below(size_t count) { return m_engine() % count; }
    bool OneIn(size_t count) { return Below(count) == 0; }
    auto& Pick(auto& choices) { return *std::next(std::ranges::begin(choices), Below(std::ranges::size(choices))); }

private:
    std::mt19937 m_engine;
};

inline std::string_view AsText(const uint8_t* data, size_t size) {
    return {reinterpret_cast<const char*>(data), size};
}

inline void MutateBytes(std::string& bytes) {
    constexpr size_t kRoomToGrow = 16;
    const size_t size = bytes.size();
    bytes.resize(size + kRoomToGrow);
    bytes.resize(LLVMFuzzerMutate(reinterpret_cast<uint8_t*>(bytes.data()), size, bytes.size()));
}

// Returns the size; 0, which has libFuzzer ask again, when there is no room.
inline size_t Deliver(const std::string& bytes, uint8_t* out, size_t maxSize) {
    return bytes.size() <= maxSize ? bytes.copy(reinterpret_cast<char*>(out), maxSize) : 0;
}

}
