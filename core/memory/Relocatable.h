#pragma once

#include <type_traits>

namespace morvik {

// True for types whose objects survive being moved as raw bytes, because nothing points into them.
// Containers move all others one by one.
template <class T>
inline constexpr bool isRelocatable = std::is_trivially_copyable_v<T>;

}
