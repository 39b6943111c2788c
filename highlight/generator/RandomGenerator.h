#pragma once

#include <cstdint>
#include <random>
#include <string>

namespace morvik::zarvo {

// The one source of chance in a generation run. A copy, or one read from its text, goes on with the same sequence.
// Every draw takes exactly one word of it: stored states rely on that, so the bias of the remainder stays.
class RandomGenerator {
public:
    // With a fresh seed from the system. Throws std::runtime_error when that has none to give.
    RandomGenerator() { reseed(); }
    explicit RandomGenerator(uint32_t seed) { reseed(seed); }
    // From the text of `serialize`. Throws std::invalid_argument for any other.
    explicit RandomGenerator(const std::string& state);

    uint32_t next() { return m_engine(); }
    // From `lo` up to, but without, `hi`; `lo` when they are equal.
    uint32_t next(uint32_t lo, uint32_t hi);
    uint32_t next(uint32_t count) { return next(0, count); }

    void reseed();
    void reseed(uint32_t seed);

    // The 624 words of the state and the position among them, with single spaces between.
    std::string serialize() const;

private:
    // MT19937, with words of 32 bits where std::mt19937 has 64.
    using Engine = std::mersenne_twister_engine<uint32_t, 32, 624, 397, 31, 0x9908b0df, 11, 0xffffffff, 7, 0x9d2c5680,
                                                15, 0xefc60000, 18, 1812433253>;

    Engine m_engine;
};

}
