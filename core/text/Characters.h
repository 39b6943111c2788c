#pragma once

#include <cstdint>

namespace morvik {

// Signed, because decoders report broken input as kInvalidCodePoint.
using CodePoint = int32_t;

inline constexpr CodePoint kInvalidCodePoint = -1;
inline constexpr CodePoint kReplacementCharacter = 0xFFFD;

constexpr bool IsSurrogate(CodePoint c) {
    return c >= 0xD800 && c <= 0xDFFF;
}

// Surrogates and noncharacters are not valid.
constexpr bool IsValidCodePoint(CodePoint c) {
    const bool noncharacter = (c >= 0xFDD0 && c <= 0xFDEF) || (c & 0xFFFE) == 0xFFFE;
    return c >= 0 && c <= 0x10FFFF && !IsSurrogate(c) && !noncharacter;
}

// Unicode's one-to-one mappings; no locale has a say.
CodePoint LowerCase(CodePoint c);
CodePoint UpperCase(CodePoint c);
CodePoint TitleCase(CodePoint c);
CodePoint FoldCase(CodePoint c);

bool IsWhitespace(CodePoint c);

constexpr bool IsLineBreak(CodePoint c) {
    return c == '\r' || c == '\n';
}

}
