#include "core/text/Encodings.h"

#include <unicode/utf16.h>

namespace morvik {
namespace {

constexpr CodePoint lastAscii = 0x7F;
constexpr CodePoint firstSupplementary = 0x10000;

// A UTF-8 sequence is a lead byte, whose high bits count the bytes, and continuation bytes of six bits each.
constexpr int continuationBits = 6;
constexpr int continuationMask = 0x3F;
constexpr int continuationMark = 0x80;
constexpr int leadMarks[] = {0, 0x00, 0xC0, 0xE0, 0xF0, 0xF8};  // by length; the last one leads nothing
constexpr int longestSequence = 4;

constexpr int javaZeroLength = 2;
constexpr int javaPairLength = 6;

CodePoint Sanitized(CodePoint c) {
    return IsValidCodePoint(c) ? c : kReplacementCharacter;
}

CodePoint Checked(CodePoint c) {
    return IsValidCodePoint(c) ? c : kInvalidCodePoint;
}

int SequenceLength(CodePoint c) {
    return c <= lastAscii ? 1 : c < 0x800 ? 2 : c < firstSupplementary ? 3 : 4;
}

void WriteSequence(char* units, int& position, CodePoint c, int length) {
    int shift = (length - 1) * continuationBits;
    units[position++] = static_cast<char>(leadMarks[length] | c >> shift);
    while (shift > 0) {
        shift -= continuationBits;
        units[position++] = static_cast<char>(continuationMark | (c >> shift & continuationMask));
    }
}

// The value of a complete sequence in its shortest form, be it a valid code point or not.
// Without one the result is kInvalidCodePoint and the position stays.
CodePoint ReadSequence(const char* units, int& position, int length) {
    const auto lead = static_cast<uint8_t>(units[position]);
    int count = 1;
    while (count <= longestSequence && lead >= leadMarks[count + 1]) {
        ++count;
    }
    if (count > longestSequence || count > length - position) {
        return kInvalidCodePoint;
    }
    CodePoint c = lead - leadMarks[count];
    for (int index = 1; index < count; ++index) {
        const auto unit = static_cast<uint8_t>(units[position + index]);
        if ((unit & ~continuationMask) != continuationMark) {
            return kInvalidCodePoint;
        }
        c = c << continuationBits | (unit & continuationMask);
    }
    if (SequenceLength(c) != count) {
        return kInvalidCodePoint;
    }
    position += count;
    return c;
}

// A character is stepped over; of anything else only one byte is, so that decoding finds the next good sequence.
CodePoint Accept(CodePoint c, int& position, int end) {
    position = IsValidCodePoint(c) ? end : position + 1;
    return Checked(c);
}

}

int UTF16Encoding::GetElementCount(CodePoint c) {
    return U16_LENGTH(Sanitized(c));
}

CodePoint UTF16Encoding::GetNextChar(const char16_t* units, int& position, int length) {
    CodePoint c = 0;
    U16_NEXT(units, position, length, c);
    return Checked(c);
}

void UTF16Encoding::PutNextChar(char16_t* units, int& position, int capacity, CodePoint c) {
    c = Sanitized(c);
    if (U16_LENGTH(c) <= capacity - position) {
        U16_APPEND_UNSAFE(units, position, c);
    }
}

int UTF8Encoding::GetElementCount(CodePoint c) {
    return SequenceLength(Sanitized(c));
}

CodePoint UTF8Encoding::GetNextChar(const char* units, int& position, int length) {
    int end = position;
    const CodePoint c = ReadSequence(units, end, length);
    return Accept(c, position, end);
}

void UTF8Encoding::PutNextChar(char* units, int& position, int capacity, CodePoint c) {
    if (const int count = GetElementCount(c); count <= capacity - position) {
        WriteSequence(units, position, Sanitized(c), count);
    }
}

CodePoint ASCIIEncoding::GetNextChar(const char* units, int& position, int) {
    const auto byte = static_cast<uint8_t>(units[position++]);
    return byte <= lastAscii ? byte : kInvalidCodePoint;
}

void ASCIIEncoding::PutNextChar(char* units, int& position, int capacity, CodePoint c) {
    if (position < capacity) {
        units[position++] = c >= 0 && c <= lastAscii ? static_cast<char>(c) : '?';
    }
}

int JavaEncoding::GetElementCount(CodePoint c) {
    if (c == 0) {
        return javaZeroLength;
    }
    return Sanitized(c) >= firstSupplementary ? javaPairLength : UTF8Encoding::GetElementCount(c);
}

CodePoint JavaEncoding::GetNextChar(const char* units, int& position, int length) {
    if (length - position >= javaZeroLength && units[position] == '\xC0' && units[position + 1] == '\x80') {
        position += javaZeroLength;
        return 0;
    }
    int end = position;
    CodePoint c = ReadSequence(units, end, length);
    if (U16_IS_LEAD(c) && end < length) {
        const CodePoint trail = ReadSequence(units, end, length);
        c = U16_IS_TRAIL(trail) ? U16_GET_SUPPLEMENTARY(c, trail) : kInvalidCodePoint;
    }
    return Accept(c, position, end);
}

void JavaEncoding::PutNextChar(char* units, int& position, int capacity, CodePoint c) {
    c = Sanitized(c);
    const int count = GetElementCount(c);
    if (count > capacity - position) {
        return;
    }
    if (c >= firstSupplementary) {
        WriteSequence(units, position, U16_LEAD(c), count / 2);
        WriteSequence(units, position, U16_TRAIL(c), count / 2);
    } else {
        WriteSequence(units, position, c, count);
    }
}

CodePoint UTF32Encoding::GetNextChar(const char32_t* units, int& position, int) {
    return Checked(static_cast<CodePoint>(units[position++]));
}

void UTF32Encoding::PutNextChar(char32_t* units, int& position, int capacity, CodePoint c) {
    if (position < capacity) {
        units[position++] = static_cast<char32_t>(Sanitized(c));
    }
}

}
