#pragma once

#include <cstddef>

namespace morvik::jni {

// A text that can be a template argument and be joined at compile time. Size counts the closing 0.
template <size_t Size>
struct FixedText {
    char text[Size]{};

    constexpr FixedText() = default;
    constexpr FixedText(const char (&literal)[Size]) { Put(0, literal); }

    template <size_t OtherSize>
    constexpr auto operator+(const FixedText<OtherSize>& other) const {
        FixedText<Size - 1 + OtherSize> joined;
        joined.Put(0, text);
        joined.Put(Size - 1, other.text);
        return joined;
    }

    constexpr void Put(size_t position, const char* part) {
        while (*part) {
            text[position++] = *part++;
        }
    }
};

}
