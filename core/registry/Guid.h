#pragma once

#include "core/text/StringEncoded.h"

#include <array>

namespace morvik {

// A 128-bit identifier, written "{01234567-89ab-cdef-0123-456789abcdef}". It lies in files as it lies in memory:
// the last group of the text comes first.
struct Guid {
    constexpr Guid() = default;

    // Reads as far as the text has that form; the remaining groups are 0.
    constexpr explicit Guid(const char* text) { Parse(text ? text : ""); }
    explicit Guid(TextView text) { Parse(text.ToStdString()); }

    static const Guid& Null();
    static Guid GenerateNew();

    String ToString() const;
    uint32_t Hash() const;
    constexpr bool IsNull() const { return *this == Guid(); }

    constexpr bool operator==(const Guid&) const = default;

    std::array<uint16_t, 8> words{};

private:
    static constexpr int HexDigit(char c) {
        const size_t lower = std::string_view("0123456789abcdef").find(c);
        return static_cast<int>(lower != std::string_view::npos ? lower : std::string_view("0123456789ABCDEF").find(c));
    }

    // Reads up to four digits; false when there is none.
    static constexpr bool ReadGroup(std::string_view& text, uint16_t& word) {
        int digits = 0;
        for (; digits < 4 && !text.empty() && HexDigit(text.front()) >= 0; ++digits) {
            word = static_cast<uint16_t>(word * 16 + HexDigit(text.front()));
            text.remove_prefix(1);
        }
        return digits > 0;
    }

    constexpr void Parse(std::string_view text) {
        auto word = words.rbegin();
        for (const std::string_view lead : {"{", "", "-", "-", "-", "-", "", ""}) {
            if (!text.starts_with(lead)) {
                return;
            }
            text.remove_prefix(lead.size());
            if (!ReadGroup(text, *word++)) {
                return;
            }
        }
    }
};

static_assert(sizeof(Guid) == 16);

}
