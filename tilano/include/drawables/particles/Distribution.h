#pragma once

#include "core/containers/List.h"
#include "scene/Blend.h"

#include <algorithm>
#include <cstdint>

namespace morvik::tilano {

// The third number that the POSIX 48-bit generator gives after this seed: 31 bits.
// It is worked out here because the C library's generator has one state for the whole process.
constexpr uint32_t RandomFromSeed(uint32_t seed) {
    constexpr uint64_t kMultiplier = 0x5DEECE66D;
    constexpr uint64_t kIncrement = 11;
    constexpr uint64_t kStateMask = (uint64_t{1} << 48) - 1;
    uint64_t state = uint64_t{seed} << 16 | 0x330E;
    for (int draw = 0; draw < 3; ++draw) {
        state = (kMultiplier * state + kIncrement) & kStateMask;
    }
    return static_cast<uint32_t>(state >> 17);
}

struct DistributionType {
    enum Enum : int { None, Constant, ConstantOverTime, MinMax, MinMaxOverTime };
};

// Gives a particle a real or a vector, from its seed and its age, which runs from 0 at birth to 1 at death.
// A new one is of the type None, and gives zero.
template <class T>
class TDistribution {
public:
    static constexpr size_t kMostKeys = 10;

    struct Key {
        RealFloat age = 0;
        T minimum{};
        T maximum{};  // counts only where there is a pick
    };

    TDistribution() = default;

    static TDistribution Constant(const T& value) { return {DistributionType::Constant, {{0, value}}}; }
    // One number picks all components of a vector, which therefore lies on the line between the two.
    static TDistribution MinMax(const T& minimum, const T& maximum) {
        return {DistributionType::MinMax, {{0, minimum, maximum}}};
    }
    // The keys are in rising order. Between them the values are interpolated, and beyond them they hold.
    static TDistribution ConstantOverTime(const List<Key>& keys) { return {DistributionType::ConstantOverTime, keys}; }
    static TDistribution MinMaxOverTime(const List<Key>& keys) { return {DistributionType::MinMaxOverTime, keys}; }

    DistributionType::Enum GetType() const { return m_type; }
    bool IsConstant() const { return m_type == DistributionType::Constant; }

    // The same for the same arguments.
    T Evaluate(RealFloat age, uint32_t seed) const {
        const Key key = KeyAt(age);
        const bool picks = m_type == DistributionType::MinMax || m_type == DistributionType::MinMaxOverTime;
        return picks ? Pick(key, seed) : key.minimum;
    }

private:
    TDistribution(DistributionType::Enum type, const List<Key>& keys) : m_type(type), m_keys(keys) {
        m_keys.resize(std::min(keys.size(), kMostKeys));
    }

    static T Pick(const Key& key, uint32_t seed) {
        return Blend(key.minimum, key.maximum, static_cast<RealFloat>(RandomFromSeed(seed)) * 0x1p-31f);
    }

    Key KeyAt(RealFloat age) const {
        if (m_keys.empty()) {
            return {};
        }
        const Key* next = std::ranges::find_if(m_keys, [age](const Key& key) { return key.age > age; });
        if (next == m_keys.begin()) {
            return *next;
        }
        const Key& last = next[-1];
        if (next == m_keys.end()) {
            return last;
        }
        const RealFloat way = (age - last.age) / (next->age - last.age);
        return {age, Blend(last.minimum, next->minimum, way), Blend(last.maximum, next->maximum, way)};
    }

    DistributionType::Enum m_type = DistributionType::None;
    List<Key> m_keys;
};

using RealDistribution = TDistribution<RealFloat>;
using Vector3Distribution = TDistribution<Vector3>;

}
