#pragma once

#include "core/text/Encodings.h"

#include <climits>
#include <string>
#include <string_view>

namespace morvik {

// Where a search found something, in units. False when it found nothing.
struct StringRange {
    static constexpr int kNotFound = INT_MIN;

    int start = kNotFound;
    int length = kNotFound;

    explicit operator bool() const { return start != kNotFound; }
    int End() const { return start + length; }
    bool operator==(const StringRange&) const = default;
};

// Text in any encoding, borrowed for the length of a call. Strings take their arguments as this, so each of their
// operations accepts literals, standard strings and views, and our strings alike. Plain 8-bit text is UTF-8.
// Positions and lengths count the units of this view's encoding.
class TextView {
public:
    constexpr TextView() = default;
    constexpr TextView(const void* units, int length, EncodingId encoding, CaseMapping mapping = CaseMapping::None)
        : m_units(units), m_length(length), m_encoding(encoding), m_mapping(mapping) {}

    constexpr TextView(std::string_view text)
        : TextView(text.data() ? text.data() : "", Count(text), EncodingId::UTF8) {}
    constexpr TextView(std::u16string_view text)
        : TextView(text.data() ? text.data() : u"", Count(text), EncodingId::UTF16) {}
    constexpr TextView(const char* text) : TextView(text ? TextView(std::string_view(text)) : TextView()) {}
    constexpr TextView(const char16_t* text) : TextView(text ? TextView(std::u16string_view(text)) : TextView()) {}
    TextView(const std::string& text) : TextView(std::string_view(text)) {}
    TextView(const std::u16string& text) : TextView(std::u16string_view(text)) {}

    const void* Pointer() const { return m_units; }
    int Length() const { return m_length; }
    bool IsNull() const { return m_units == nullptr; }
    EncodingId Encoding() const { return m_encoding; }
    CaseMapping Mapping() const { return m_mapping; }
    TextView Folded() const { return {m_units, m_length, m_encoding, CaseMapping::Fold}; }

    // Decodes at a position that is below the length, and moves on.
    CodePoint Next(int& position) const;

    // Steps back over the character that ends at the position; kInvalidCodePoint, and no step, when none does.
    CodePoint Previous(int& position) const;

    int CharacterCount() const;
    uint32_t Hash() const;

    int Compare(TextView other) const;
    bool Equals(TextView other) const;
    bool BeginsWith(TextView prefix) const;
    bool EndsWith(TextView suffix) const;
    StringRange Find(TextView pattern, int from = 0) const;
    StringRange Find(CodePoint c, int from = 0) const;
    StringRange FindReverse(CodePoint c, int from = INT_MAX) const;

    std::string ToStdString() const;

private:
    template <class View>
    static constexpr int Count(View text) {
        return text.size() < INT_MAX ? static_cast<int>(text.size()) : INT_MAX;
    }

    // Moves the position past the pattern, if the text goes on with it there.
    bool Skip(TextView pattern, int& position) const;

    const void* m_units = nullptr;
    int m_length = 0;
    EncodingId m_encoding = EncodingId::UTF16;
    CaseMapping m_mapping = CaseMapping::None;
};

}
