#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace morvik::tilano {

// Sorts `count` keys in ascending order, and their values with them, a byte at a time. It is stable and allocates
// nothing: the scratch arrays must hold `count` elements each.
template <class Value>
void RadixSortF_8(uint32_t* keys, uint32_t* scratchKeys, Value* values, Value* scratchValues, size_t count) {
    constexpr size_t passes = sizeof(uint32_t);  // an even number, so the result ends where it began
    const auto digit = [](uint32_t key, size_t pass) { return static_cast<uint8_t>(key >> (8 * pass)); };

    std::array<std::array<uint32_t, 256>, passes> histograms{};
    for (size_t i = 0; i < count; ++i) {
        for (size_t pass = 0; pass < passes; ++pass) {
            ++histograms[pass][digit(keys[i], pass)];
        }
    }

    for (size_t pass = 0; pass < passes; ++pass) {
        auto& nextPlace = histograms[pass];
        uint32_t before = 0;
        for (uint32_t& entry : nextPlace) {
            before += std::exchange(entry, before);
        }
        for (size_t i = 0; i < count; ++i) {
            const uint32_t place = nextPlace[digit(keys[i], pass)]++;
            scratchKeys[place] = keys[i];
            scratchValues[place] = values[i];
        }
        std::swap(keys, scratchKeys);
        std::swap(values, scratchValues);
    }
}

}
