#pragma once

#include "core/text/FormatArgument.h"

#include <cstdarg>

// printf-style printing into a caller's buffer; most code wants Format of StringEncoded.h instead.
//
// It knows the flags "-+ #0", width and precision (also as "*"), positions ("%2$s", "*1$") and the conversions
// d i D o O u U x X p c s e E f g G. Any other character after "%" prints as itself, "n" included. Infinity and NaN
// print as "Inf" and "NaN", a null text as "(null)".
//
// Output goes in piece by piece, each followed by a 0 unit. The result is the number of units before that 0,
// or -1 when a piece did not fit: the buffer then holds the pieces before it.

namespace morvik {

// For char, char16_t and char32_t. Text in another encoding than `encoding` is transcoded.
template <class Unit>
int Print(std::span<Unit> buffer, std::basic_string_view<Unit> format, FormatArguments arguments, EncodingId encoding);

// The arguments must match the format, and "%s" takes units of the format's own width.
int mprintf8(char* buffer, size_t capacity, const char* format, va_list arguments);
int mprintf16(char16_t* buffer, size_t capacity, const char16_t* format, va_list arguments);
int mprintf32(char32_t* buffer, size_t capacity, const char32_t* format, va_list arguments);

inline int fxvsprintf(char* buffer, size_t capacity, const char* format, va_list arguments) {
    return mprintf8(buffer, capacity, format, arguments);
}

inline int fxvsprintf(char16_t* buffer, size_t capacity, const char16_t* format, va_list arguments) {
    return mprintf16(buffer, capacity, format, arguments);
}

inline int fxvsprintf(char32_t* buffer, size_t capacity, const char32_t* format, va_list arguments) {
    return mprintf32(buffer, capacity, format, arguments);
}

}
