#pragma once

#include <compare>
#include <cstdint>

namespace morvik {

// A fixed-point number with 16 fraction bits.
struct RealFixed {
    int32_t bits = 0;

    friend constexpr auto operator<=>(const RealFixed&, const RealFixed&) = default;
};

// A fixed-point number with 32 fraction bits: the exact product of two RealFixed.
struct DoubleRealFixed {
    int64_t bits = 0;

    explicit constexpr operator RealFixed() const { return {static_cast<int32_t>(bits >> 16)}; }
};

}
