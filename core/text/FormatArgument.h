#pragma once

#include "core/text/TextView.h"

#include <span>
#include <type_traits>

namespace morvik {

// One argument of a printf-style format, with its type: no conversion can read it as something it is not, and none
// needs a length modifier. It borrows text for the length of the call.
struct FormatArgument {
    enum class Kind : uint8_t { Missing, Signed, Unsigned, Real, Pointer, Text, TerminatedText };

    FormatArgument() = default;

    // Takes numbers, enumerators, text of every kind, pointers and Refs.
    template <class T>
    FormatArgument(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            *this = FormatArgument(static_cast<std::underlying_type_t<T>>(value));
        } else if constexpr (std::is_integral_v<T>) {
            kind = std::is_signed_v<decltype(+value)> ? Kind::Signed : Kind::Unsigned;
            size = sizeof(+value);
            bits = static_cast<uint64_t>(value);
        } else if constexpr (std::is_convertible_v<const T&, const char*>) {
            kind = Kind::TerminatedText;
            text = TextView(static_cast<const char*>(value), 0, EncodingId::UTF8);
        } else if constexpr (std::is_convertible_v<const T&, const char16_t*>) {
            kind = Kind::TerminatedText;
            text = TextView(static_cast<const char16_t*>(value), 0, EncodingId::UTF16);
        } else if constexpr (std::is_convertible_v<const T&, TextView>) {
            kind = Kind::Text;
            text = value;
        } else if constexpr (std::is_convertible_v<const T&, const void*>) {
            kind = Kind::Pointer;
            bits = reinterpret_cast<uintptr_t>(static_cast<const void*>(value));
        } else {
            kind = Kind::Real;
            real = static_cast<double>(value);
        }
    }

    Kind kind = Kind::Missing;
    uint8_t size = sizeof(uint64_t);  // of an integer, in bytes
    uint64_t bits = 0;                // an integer, its sign extended, or an address
    double real = 0;
    TextView text;  // TerminatedText is not measured beforehand: with a precision it need not end in a 0 unit
};

using FormatArguments = std::span<const FormatArgument>;

}
