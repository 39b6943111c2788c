#pragma once

#include "core/text/Characters.h"

// An encoding is a class of three static functions:
//   GetElementCount  how many units a code point takes.
//   GetNextChar      decodes at `position`, which is below `length`, and moves on by at least one unit.
//                    Broken input gives kInvalidCodePoint.
//   PutNextChar      encodes at `position` and moves on; writes nothing when the character does not fit `capacity`.
//                    An invalid code point is written as kReplacementCharacter.

namespace morvik {

enum class EncodingId : uint8_t { UTF16, UTF8, ASCII, Java, UTF32 };
enum class CaseMapping : uint8_t { None, Lower, Fold };

template <class UnitType, EncodingId Id>
struct EncodingTraits {
    using Unit = UnitType;
    static constexpr EncodingId id = Id;
    static constexpr CaseMapping caseMapping = CaseMapping::None;
};

struct UTF16Encoding : EncodingTraits<char16_t, EncodingId::UTF16> {
    static int GetElementCount(CodePoint c);
    static CodePoint GetNextChar(const char16_t* units, int& position, int length);
    static void PutNextChar(char16_t* units, int& position, int capacity, CodePoint c);
};

struct UTF8Encoding : EncodingTraits<char, EncodingId::UTF8> {
    static int GetElementCount(CodePoint c);
    static CodePoint GetNextChar(const char* units, int& position, int length);
    static void PutNextChar(char* units, int& position, int capacity, CodePoint c);
};

// Whatever is not 7-bit ASCII is written as "?".
struct ASCIIEncoding : EncodingTraits<char, EncodingId::ASCII> {
    static int GetElementCount(CodePoint) { return 1; }
    static CodePoint GetNextChar(const char* units, int& position, int length);
    static void PutNextChar(char* units, int& position, int capacity, CodePoint c);
};

// The modified UTF-8 of JNI: no zero byte, and each half of a surrogate pair encoded by itself.
struct JavaEncoding : EncodingTraits<char, EncodingId::Java> {
    static int GetElementCount(CodePoint c);
    static CodePoint GetNextChar(const char* units, int& position, int length);
    static void PutNextChar(char* units, int& position, int capacity, CodePoint c);
};

// No string has this encoding; the 32-bit form of printing does.
struct UTF32Encoding : EncodingTraits<char32_t, EncodingId::UTF32> {
    static int GetElementCount(CodePoint) { return 1; }
    static CodePoint GetNextChar(const char32_t* units, int& position, int length);
    static void PutNextChar(char32_t* units, int& position, int capacity, CodePoint c);
};

// Reads the units of another encoding as if the text were in lower case.
template <class Base>
struct LowerCaseEncoding : Base {
    static constexpr CaseMapping caseMapping = CaseMapping::Lower;

    static CodePoint GetNextChar(const typename Base::Unit* units, int& position, int length) {
        return LowerCase(Base::GetNextChar(units, position, length));
    }
};

// Reads the units of another encoding with their case folded, for caseless comparison.
template <class Base>
struct FoldCaseEncoding : Base {
    static constexpr CaseMapping caseMapping = CaseMapping::Fold;

    static CodePoint GetNextChar(const typename Base::Unit* units, int& position, int length) {
        return FoldCase(Base::GetNextChar(units, position, length));
    }
};

}
