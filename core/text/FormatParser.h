#pragma once

#include <algorithm>
#include <climits>
#include <cstdint>
#include <optional>
#include <string_view>

namespace morvik {

// One "%..." of a printf-style format. Arguments are counted from 0.
struct FormatDirective {
    enum class Length { Plain, Short, Wide, LongDouble };  // every wide integer type has 64 bits here

    static constexpr int none = -1;

    bool leftAdjusted = false;
    bool zeroPadded = false;
    bool alternate = false;
    char positiveSign = 0;
    int width = 0;
    int precision = none;
    Length length = Length::Plain;
    char32_t conversion = 0;

    int widthArgument = none;
    int precisionArgument = none;
    int argument = none;

    bool IsOneOf(std::u32string_view conversions) const { return conversions.find(conversion) != conversions.npos; }
    bool IsInteger() const { return IsOneOf(U"diouxX"); }
    bool IsReal() const { return IsOneOf(U"eEfgG"); }
};

// Takes a format apart, and works out which argument each directive means.
template <class Unit>
class FormatParser {
public:
    using View = std::basic_string_view<Unit>;

    explicit FormatParser(View format) : m_rest(format) {}

    bool AtEnd() const { return m_rest.empty(); }

    // The text up to the next "%".
    View ReadLiteral() {
        const View literal = m_rest.substr(0, m_rest.find('%'));
        m_rest.remove_prefix(literal.size());
        return literal;
    }

    // To be called after ReadLiteral. Nothing when the format ends before a conversion.
    std::optional<FormatDirective> ReadDirective() {
        FormatDirective directive;
        Accept('%');
        const std::optional<int> position = ReadPosition();
        ReadFlags(directive);
        ReadAmount(directive.width, directive.widthArgument);
        if (Accept('.')) {
            ReadAmount(directive.precision, directive.precisionArgument);
        }
        ReadLength(directive);
        if (AtEnd()) {
            return std::nullopt;
        }
        ReadConversion(directive);
        if (directive.IsInteger() || directive.IsReal() || directive.IsOneOf(U"pcs")) {
            directive.argument = TakeArgument(position);
        }
        return directive;
    }

private:
    bool Accept(char wanted) {
        const bool found = m_rest.starts_with(static_cast<Unit>(wanted));
        m_rest.remove_prefix(found ? 1 : 0);
        return found;
    }

    // Saturates; 0 without digits.
    int ReadNumber() {
        int64_t number = 0;
        for (; !AtEnd() && m_rest.front() >= '0' && m_rest.front() <= '9'; m_rest.remove_prefix(1)) {
            number = std::min<int64_t>(number * 10 + (m_rest.front() - '0'), INT_MAX);
        }
        return static_cast<int>(number);
    }

    std::optional<int> ReadPosition() {
        const View before = m_rest;
        if (const int number = ReadNumber(); number > 0 && Accept('$')) {
            return number - 1;
        }
        m_rest = before;
        return std::nullopt;
    }

    int TakeArgument(std::optional<int> position) {
        const int argument = position.value_or(m_nextArgument);
        m_nextArgument = argument < INT_MAX ? argument + 1 : argument;
        return argument;
    }

    void ReadFlags(FormatDirective& directive) {
        while (true) {
            if (Accept('-')) {
                directive.leftAdjusted = true;
            } else if (Accept('0')) {
                directive.zeroPadded = true;
            } else if (Accept('#')) {
                directive.alternate = true;
            } else if (Accept('+')) {
                directive.positiveSign = '+';
            } else if (Accept(' ')) {
                directive.positiveSign = directive.positiveSign ? directive.positiveSign : ' ';
            } else {
                return;
            }
        }
    }

    void ReadAmount(int& amount, int& argument) {
        if (Accept('*')) {
            argument = TakeArgument(ReadPosition());
        } else {
            amount = ReadNumber();
        }
    }

    void ReadLength(FormatDirective& directive) {
        while (true) {
            if (Accept('h')) {
                directive.length = FormatDirective::Length::Short;
            } else if (Accept('l') || Accept('q') || Accept('j') || Accept('t') || Accept('z')) {
                directive.length = FormatDirective::Length::Wide;
            } else if (Accept('L')) {
                directive.length = FormatDirective::Length::LongDouble;
            } else {
                return;
            }
        }
    }

    void ReadConversion(FormatDirective& directive) {
        directive.conversion = static_cast<std::make_unsigned_t<Unit>>(m_rest.front());
        m_rest.remove_prefix(1);
        if (directive.IsOneOf(U"DOU")) {  // old spellings of "ld", "lo" and "lu"
            directive.conversion += 'a' - 'A';
            directive.length = FormatDirective::Length::Wide;
        }
    }

    View m_rest;
    int m_nextArgument = 0;
};

}
