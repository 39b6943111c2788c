#pragma once

#include "core/math/Color.h"
#include "core/math/Matrix3.h"
#include "core/math/Matrix4.h"
#include "core/math/Vector2.h"
#include "core/math/Vector3.h"
#include "core/math/Vector4.h"

#include <array>
#include <bit>
#include <string_view>
#include <type_traits>

namespace morvik::tilano {

class Texture;

// The word for a value type in the names of block classes. Only these types flow through a material.
template <typename T>
inline constexpr std::string_view kMaterialTypeWord;
template <>
inline constexpr std::string_view kMaterialTypeWord<int> = "int";
template <>
inline constexpr std::string_view kMaterialTypeWord<RealFloat> = "Real";
template <>
inline constexpr std::string_view kMaterialTypeWord<Vector2> = "Vector2";
template <>
inline constexpr std::string_view kMaterialTypeWord<Vector3> = "Vector3";
template <>
inline constexpr std::string_view kMaterialTypeWord<Vector4> = "Vector4";
template <>
inline constexpr std::string_view kMaterialTypeWord<Color> = "Color";
template <>
inline constexpr std::string_view kMaterialTypeWord<Matrix3> = "Matrix3";
template <>
inline constexpr std::string_view kMaterialTypeWord<Matrix4> = "Matrix4";

// Colours have no ports of their own.
template <typename T>
using PortValue = std::conditional_t<std::is_same_v<T, Color>, Vector4, T>;

template <typename T>
inline constexpr size_t kComponentCount = sizeof(T) / sizeof(RealFloat);  // NOLINT: T may be RealFloat itself

// The real or vector of that many components.
template <size_t N>
using VectorOfSize = std::tuple_element_t<N - 1, std::tuple<RealFloat, Vector2, Vector3, Vector4>>;

// The reals of a value, in the order in which it stores them.
template <typename T>
std::array<RealFloat, kComponentCount<T>> Components(const T& value) {
    return std::bit_cast<std::array<RealFloat, kComponentCount<T>>>(value);
}

// What a new uniform or literal holds: zeros, the identity, or opaque white.
template <typename T>
T MaterialStartValue() {
    if constexpr (std::is_same_v<T, Color>) {
        return Color{1, 1, 1, 1};
    } else {
        return T{};
    }
}

}
