#pragma once

#include <concepts>
#include <type_traits>

namespace morvik {

// The smallest multiple of `step` that is not below a value of 0 or more. T must have room for value + step.
template <std::integral T>
constexpr T RoundUp(T value, std::type_identity_t<T> step) {
    return (value + step - 1) / step * step;
}

}
