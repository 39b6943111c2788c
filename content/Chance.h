#pragma once

#include <random>

namespace morvik::content {

// Scatter that is the same in every build, which the standard distributions do not promise.
class Chance {
public:
    explicit Chance(unsigned seed = 1) : m_engine(seed) {}

    float Between(float low, float high) {
        return low + (high - low) * static_cast<float>(m_engine()) / static_cast<float>(std::mt19937::max());
    }

private:
    std::mt19937 m_engine;
};

}
