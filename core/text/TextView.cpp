/*
 * Treats borrowed text as a run of code points, and builds comparing, searching and hashing on
 * that. Next decodes, applies the case mapping and advances a position counted in units. The other
 * loops run on it, so views that differ in encoding or mapping can be matched without converting
 * either. Skip is the matching step shared by BeginsWith, EndsWith and the pattern search. Next
 * needs a position below the length, so callers test that first.
 */
#include "core/text/TextView.h"

#include "core/text/NameHash.h"
#include "core/text/Transcode.h"

#include <algorithm>
#include <cstring>

namespace morvik {

CodePoint TextView::Next(int& position) const {
    const CodePoint c = VisitEncoding(m_encoding, [&]<class Encoding>(Encoding) {
        return Encoding::GetNextChar(static_cast<const Encoding::Unit*>(m_units), position, m_length);
    });
    if (m_mapping == CaseMapping::None) {
        return c;
    }
    return m_mapping == CaseMapping::Lower ? LowerCase(c) : FoldCase(c);
}

CodePoint TextView::Previous(int& position) const {
    constexpr int longestCharacter = 6;  // a surrogate pair in Java's encoding
    if (position <= 0 || position > m_length) {
        return kInvalidCodePoint;
    }
    // Nearer starts are tried first, and one counts if decoding from it ends exactly at the
    // position. For a UTF-8 € that ends at 3, starts 2 and 1 are stray continuation bytes, and
    // start 0 decodes up to 3.
    for (int start = position - 1; start >= std::max(position - longestCharacter, 0); --start) {
        int end = start;
        const CodePoint c = Next(end);
        if (c == kInvalidCodePoint || end > position) {
            continue;
        }
        // A whole character ends short of the position, so the units in between belong to none.
        if (end < position) {
            break;
        }
        position = start;
        return c;
    }
    return kInvalidCodePoint;
}

int TextView::CharacterCount() const {
    int count = 0;
    for (int position = 0; position < m_length; Next(position)) {
        ++count;
    }
    return count;
}

uint32_t TextView::Hash() const {
    if (m_length == 0) {
        return 0;
    }
    if (m_encoding == EncodingId::ASCII) {
        return NameHash(std::string_view(static_cast<const char*>(m_units), m_length));
    }
    NameHasher hasher;
    int position = 0;
    if (m_encoding == EncodingId::UTF16 && m_mapping == CaseMapping::None) {
        // Names are hashed for every look-up, and below the surrogates a unit needs no decoding.
        constexpr char16_t firstSurrogate = 0xD800;
        const auto* units = static_cast<const char16_t*>(m_units);
        // The loop below resumes at this position: of u"a😀", the letter is added here and the
        // emoji there.
        for (; position < m_length && units[position] < firstSurrogate; ++position) {
            hasher.Add(units[position]);
        }
    }
    while (position < m_length) {
        hasher.Add(Next(position));
    }
    return hasher.Value();
}

int TextView::Compare(TextView other) const {
    if (IsNull() || other.IsNull()) {
        // Null sorts before empty text, and two nulls are equal.
        return other.IsNull() - IsNull();
    }
    int mine = 0;
    int theirs = 0;
    while (mine < m_length && theirs < other.m_length) {
        const CodePoint a = Next(mine);
        const CodePoint b = other.Next(theirs);
        if (a != b) {
            return a < b ? -1 : 1;
        }
    }
    // The longer text comes first. The layout of generated shaders depends on it.
    return (theirs < other.m_length) - (mine < m_length);
}

bool TextView::Equals(TextView other) const {
    const bool mapped = m_mapping != CaseMapping::None || other.m_mapping != CaseMapping::None;
    // Units can stand for characters only when both sides share an encoding and neither is mapped.
    // Null goes to Compare as well, which keeps it apart from empty text.
    if (mapped || m_encoding != other.m_encoding || IsNull() || other.IsNull()) {
        return Compare(other) == 0;
    }
    if (m_length != other.m_length) {
        return false;
    }
    const size_t unitSize =
        VisitEncoding(m_encoding, []<class Encoding>(Encoding) { return sizeof(typename Encoding::Unit); });
    return m_units == other.m_units || std::memcmp(m_units, other.m_units, m_length * unitSize) == 0;
}

bool TextView::Skip(TextView pattern, int& position) const {
    for (int theirs = 0; theirs < pattern.m_length;) {
        // The position moves even when the match fails, so a caller that searches on passes a
        // copy.
        if (position >= m_length || Next(position) != pattern.Next(theirs)) {
            return false;
        }
    }
    return true;
}

bool TextView::BeginsWith(TextView prefix) const {
    int position = 0;
    // An empty pattern matches at once, so null has to be ruled out first.
    return !IsNull() && !prefix.IsNull() && Skip(prefix, position);
}

bool TextView::EndsWith(TextView suffix) const {
    if (IsNull() || suffix.IsNull()) {
        return false;
    }
    int position = 0;
    // Characters are counted because the encodings may differ: "a€" against a UTF-16 "€" passes
    // over 2 - 1 = 1 character. A longer suffix gives a negative count, and Skip then runs out of
    // text.
    for (int before = CharacterCount() - suffix.CharacterCount(); before > 0; --before) {
        Next(position);
    }
    return Skip(suffix, position);
}

StringRange TextView::Find(TextView pattern, int from) const {
    if (pattern.IsNull()) {
        return {};
    }
    for (int start = std::max(from, 0); start < m_length; Next(start)) {
        if (int end = start; Skip(pattern, end)) {
            return {start, end - start};
        }
    }
    return {};
}

StringRange TextView::Find(CodePoint c, int from) const {
    for (int position = std::max(from, 0); position < m_length;) {
        if (const int start = position; Next(position) == c) {
            return {start, position - start};
        }
    }
    return {};
}

StringRange TextView::FindReverse(CodePoint c, int from) const {
    for (int position = std::min(from, m_length); position > 0;) {
        const int end = position;
        const CodePoint previous = Previous(position);
        if (previous == kInvalidCodePoint) {
            // Previous has not moved here, so one unit is given up; without that the loop would
            // not end.
            --position;
        } else if (previous == c) {
            return {position, end - position};
        }
    }
    return {};
}

std::string TextView::ToStdString() const {
    return Transcoded<char>(*this, EncodingId::UTF8);
}

}
