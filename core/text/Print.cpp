#include "core/text/Print.h"

#include "core/math/SaturatingCast.h"
#include "core/text/FormatParser.h"
#include "core/text/Numbers.h"
#include "core/text/Transcode.h"

#include <cmath>
#include <cstring>
#include <memory_resource>
#include <vector>

namespace morvik {
namespace {

using Kind = FormatArgument::Kind;
using Length = FormatDirective::Length;

// ---- Arguments, read as whatever a conversion wants of them

bool IsText(const FormatArgument& argument) {
    return argument.kind == Kind::Text || argument.kind == Kind::TerminatedText;
}

uint64_t BitsOf(const FormatArgument& argument) {
    if (argument.kind == Kind::Real) {
        return static_cast<uint64_t>(SaturatingCast<int64_t>(argument.real));
    }
    return IsText(argument) ? reinterpret_cast<uintptr_t>(argument.text.Pointer()) : argument.bits;
}

double RealOf(const FormatArgument& argument) {
    if (argument.kind == Kind::Signed) {
        return static_cast<double>(static_cast<int64_t>(argument.bits));
    }
    return argument.kind == Kind::Unsigned ? static_cast<double>(argument.bits) : argument.real;
}

int64_t SignedOf(const FormatArgument& argument, Length length) {
    const uint64_t bits = BitsOf(argument);
    if (length == Length::Short) {
        return static_cast<int16_t>(bits);
    }
    const bool narrow = argument.size == sizeof(int32_t) && length != Length::Wide;
    return narrow ? static_cast<int32_t>(bits) : static_cast<int64_t>(bits);
}

uint64_t UnsignedOf(const FormatArgument& argument, Length length) {
    const uint64_t bits = BitsOf(argument);
    if (length == Length::Short) {
        return static_cast<uint16_t>(bits);
    }
    return argument.size == sizeof(uint32_t) ? static_cast<uint32_t>(bits) : bits;
}

// The text before its first 0 unit, of which no more than `limit` units are read.
TextView UpToTerminator(TextView text, int limit) {
    return VisitEncoding(text.Encoding(), [&]<class Encoding>(Encoding) {
        const auto* units = static_cast<const Encoding::Unit*>(text.Pointer());
        int length = 0;
        if constexpr (sizeof *units == 1) {
            length = static_cast<int>(limit > 0 ? strnlen(units, limit) : 0);
        } else {
            while (length < limit && units[length] != 0) {
                ++length;
            }
        }
        return TextView(units, length, text.Encoding(), text.Mapping());
    });
}

// ---- Digits

void ToUpperAscii(std::span<char> text) {
    for (char& c : text) {
        c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    }
}

// "%#g", which unlike "%g" keeps its trailing zeros.
std::string GeneralWithZeros(double value, int significantDigits) {
    constexpr int smallestPlainExponent = -4;
    const std::string scientific = PrintReal(value, std::chars_format::scientific, significantDigits - 1);
    const int exponent = ParseInteger(std::string_view(scientific).substr(scientific.find('e') + 1));
    if (exponent < smallestPlainExponent || exponent >= significantDigits) {
        return scientific;
    }
    return PrintReal(value, std::chars_format::fixed, significantDigits - 1 - exponent);
}

std::string RealDigits(double magnitude, const FormatDirective& directive, int precision) {
    std::string digits;
    if (!directive.IsOneOf(U"gG")) {
        const auto format = directive.conversion == 'f' ? std::chars_format::fixed : std::chars_format::scientific;
        digits = PrintReal(magnitude, format, precision);
    } else if (directive.alternate) {
        digits = GeneralWithZeros(magnitude, std::max(precision, 1));
    } else {
        digits = PrintReal(magnitude, std::chars_format::general, precision);
    }
    if (directive.alternate && digits.find('.') == digits.npos) {
        digits.insert(std::min(digits.find('e'), digits.size()), ".");
    }
    if (directive.IsOneOf(U"EG")) {
        ToUpperAscii(digits);
    }
    return digits;
}

std::string_view SignOf(bool negative, const FormatDirective& directive) {
    return negative ? "-" : std::string_view(&directive.positiveSign, directive.positiveSign ? 1 : 0);
}

// ---- The printer

template <class Unit>
class Printer {
public:
    using View = std::basic_string_view<Unit>;

    Printer(std::span<Unit> buffer, FormatArguments arguments, EncodingId encoding)
        : m_buffer(buffer.first(std::min<size_t>(buffer.size(), INT_MAX))),
          m_arguments(arguments),
          m_encoding(encoding) {}

    int Run(View format) {
        FormatParser parser(format);
        do {
            Put(parser.ReadLiteral());
            if (const auto directive = parser.ReadDirective()) {
                Convert(WithAmounts(*directive));
            }
        } while (!parser.AtEnd() && !m_overflowed);
        return m_overflowed ? -1 : static_cast<int>(m_length);
    }

private:
    FormatArgument Argument(int index) const {
        return static_cast<size_t>(index) < m_arguments.size() ? m_arguments[index] : FormatArgument();
    }

    int Amount(int index) const {
        return static_cast<int>(std::clamp<int64_t>(SignedOf(Argument(index), Length::Plain), -INT_MAX, INT_MAX));
    }

    // Fills in the width and the precision that were given as "*".
    FormatDirective WithAmounts(FormatDirective directive) const {
        if (directive.widthArgument != FormatDirective::none) {
            const int width = Amount(directive.widthArgument);
            directive.leftAdjusted |= width < 0;
            directive.width = std::abs(width);
        }
        if (directive.precisionArgument != FormatDirective::none) {
            directive.precision = std::max(Amount(directive.precisionArgument), FormatDirective::none);
        }
        return directive;
    }

    void Convert(const FormatDirective& directive) {
        const FormatArgument argument = Argument(directive.argument);
        if (directive.IsInteger() || directive.conversion == 'p') {
            PutInteger(directive, argument);
        } else if (directive.IsReal()) {
            PutReal(directive, RealOf(argument));
        } else if (directive.conversion == 's') {
            PutText(directive, argument);
        } else {
            const auto unit = static_cast<Unit>(directive.conversion == 'c' ? BitsOf(argument) : directive.conversion);
            PutField(directive, View(&unit, 1));
        }
    }

    void PutInteger(FormatDirective directive, const FormatArgument& argument) {
        uint64_t magnitude = UnsignedOf(argument, directive.length);
        std::string_view prefix;
        if (directive.IsOneOf(U"di")) {
            const int64_t value = SignedOf(argument, directive.length);
            magnitude = value < 0 ? -static_cast<uint64_t>(value) : value;
            prefix = SignOf(value < 0, directive);
        } else if (directive.conversion == 'p' || (directive.alternate && directive.IsOneOf(U"xX") && magnitude != 0)) {
            prefix = directive.conversion == 'X' ? "0X" : "0x";
        }

        char room[std::numeric_limits<uint64_t>::digits];
        const int base = directive.IsOneOf(U"xXp") ? 16 : directive.conversion == 'o' ? 8 : 10;
        const bool blank = magnitude == 0 && directive.precision == 0;
        const std::span digits(room, blank ? room : std::to_chars(room, std::end(room), magnitude, base).ptr);
        if (directive.conversion == 'X') {
            ToUpperAscii(digits);
        }

        const bool needsOctalZero = directive.alternate && directive.conversion == 'o' && (blank || magnitude != 0);
        const int zeros = std::max(directive.precision - static_cast<int>(digits.size()), needsOctalZero ? 1 : 0);
        directive.zeroPadded &= directive.precision == FormatDirective::none;
        PutField(directive, std::string_view(digits.data(), digits.size()), prefix, zeros);
    }

    void PutReal(FormatDirective directive, double value) {
        constexpr int usualPrecision = 6;
        constexpr int exactPrecision = 1074;  // every digit of a double after this many is 0

        const std::string_view sign = SignOf(std::signbit(value) && !std::isnan(value), directive);
        if (!std::isfinite(value)) {
            directive.zeroPadded = false;
            PutField(directive, std::string_view(std::isnan(value) ? "NaN" : "Inf"), sign);
            return;
        }
        int precision = directive.precision == FormatDirective::none ? usualPrecision : directive.precision;
        if (directive.IsOneOf(U"gG") && !directive.alternate) {
            precision = std::min(precision, exactPrecision);
        } else if (static_cast<size_t>(precision) >= m_buffer.size()) {
            m_overflowed = true;  // without first making all those digits
            return;
        }
        PutField(directive, std::string_view(RealDigits(std::abs(value), directive, precision)), sign);
    }

    void PutText(const FormatDirective& directive, const FormatArgument& argument) {
        const int limit = directive.precision == FormatDirective::none ? INT_MAX : directive.precision;
        TextView text = "(null)";
        if (argument.kind == Kind::Text) {
            text = UpToTerminator(argument.text, argument.text.Length());
        } else if (argument.kind == Kind::TerminatedText && !argument.text.IsNull()) {
            text = UpToTerminator(argument.text, limit);
        }

        if (text.Encoding() == m_encoding && text.Mapping() == CaseMapping::None) {
            PutField(directive, View(static_cast<const Unit*>(text.Pointer()), std::min(text.Length(), limit)));
        } else {
            PutField(directive, View(Transcoded<Unit>(text, m_encoding)).substr(0, limit));
        }
    }

    // Prefix, zeros and body, padded to the directive's width.
    template <class BodyUnit>
    void PutField(const FormatDirective& directive, std::basic_string_view<BodyUnit> body, std::string_view prefix = {},
                  int zeros = 0) {
        const int64_t padding = directive.width - static_cast<int64_t>(prefix.size() + zeros + body.size());
        const bool padsRight = directive.leftAdjusted;
        const bool padsWithZeros = !padsRight && directive.zeroPadded;
        Pad(blankRun, padsRight || padsWithZeros ? 0 : padding);
        Put(prefix);
        Pad(zeroRun, padsWithZeros ? padding : 0);
        Pad(zeroRun, zeros);
        Put(body);
        Pad(blankRun, padsRight ? padding : 0);
    }

    void Pad(std::string_view run, int64_t count) {
        for (; count > 0 && !m_overflowed; count -= std::ssize(run)) {
            Put(run.substr(0, count));
        }
    }

    template <class PieceUnit>
    void Put(std::basic_string_view<PieceUnit> piece) {
        m_overflowed |= piece.size() >= m_buffer.size() - m_length;
        if (!m_overflowed) {
            std::ranges::copy(piece, m_buffer.data() + m_length);
            m_length += piece.size();
        }
        if (!m_buffer.empty()) {
            m_buffer[m_length] = 0;
        }
    }

    static constexpr std::string_view blankRun = "                ";
    static constexpr std::string_view zeroRun = "0000000000000000";

    std::span<Unit> m_buffer;
    FormatArguments m_arguments;
    EncodingId m_encoding;
    size_t m_length = 0;
    bool m_overflowed = false;
};

// ---- C's argument lists, which can be read only once, in order, and by one who knows the types

enum class PassedAs : uint8_t { Int, WideInt, Double, LongDouble, Pointer, Text };

PassedAs HowPassed(const FormatDirective& directive) {
    if (directive.IsReal()) {
        return directive.length == Length::LongDouble ? PassedAs::LongDouble : PassedAs::Double;
    }
    if (directive.IsOneOf(U"ps")) {
        return directive.conversion == 'p' ? PassedAs::Pointer : PassedAs::Text;
    }
    return directive.IsInteger() && directive.length == Length::Wide ? PassedAs::WideInt : PassedAs::Int;
}

// False for a position so high that the format cannot say what lies before it.
template <class Unit>
bool CollectTypes(std::basic_string_view<Unit> format, std::pmr::vector<PassedAs>& types) {
    constexpr size_t usualArguments = 8;
    const auto record = [&](int argument, PassedAs type) {
        if (argument == FormatDirective::none) {
            return true;
        }
        if (static_cast<size_t>(argument) >= format.size() + usualArguments) {
            return false;
        }
        types.resize(std::max<size_t>(types.size(), argument + 1), PassedAs::Int);
        types[argument] = type;
        return true;
    };
    for (FormatParser parser(format); !parser.AtEnd();) {
        parser.ReadLiteral();
        const auto directive = parser.ReadDirective();
        if (directive &&
            !(record(directive->widthArgument, PassedAs::Int) && record(directive->precisionArgument, PassedAs::Int) &&
              record(directive->argument, HowPassed(*directive)))) {
            return false;
        }
    }
    return true;
}

FormatArgument Fetch(va_list& list, PassedAs type, EncodingId encoding) {
    switch (type) {
        case PassedAs::Int:
            return va_arg(list, int);
        case PassedAs::WideInt:
            return va_arg(list, int64_t);
        case PassedAs::Double:
            return va_arg(list, double);
        case PassedAs::LongDouble:
            return va_arg(list, long double);
        case PassedAs::Pointer:
            return va_arg(list, const void*);
        case PassedAs::Text:
            break;
    }
    FormatArgument argument;
    argument.kind = Kind::TerminatedText;
    argument.text = TextView(va_arg(list, const void*), 0, encoding);
    return argument;
}

template <class Unit>
int PrintList(Unit* buffer, size_t capacity, const Unit* format, va_list list, EncodingId encoding) {
    std::byte stack[1024];  // holds the tables of all but the longest argument lists
    std::pmr::monotonic_buffer_resource memory(stack, sizeof stack);

    std::pmr::vector<PassedAs> types(&memory);
    if (!format || !CollectTypes<Unit>(format, types)) {
        std::fill_n(buffer, std::min<size_t>(capacity, 1), Unit());
        return -1;
    }

    std::pmr::vector<FormatArgument> arguments(&memory);
    arguments.reserve(types.size());
    va_list unread;
    va_copy(unread, list);
    for (const PassedAs type : types) {
        arguments.push_back(Fetch(unread, type, encoding));
    }
    va_end(unread);
    return Print<Unit>({buffer, capacity}, format, arguments, encoding);
}

}

template <class Unit>
int Print(std::span<Unit> buffer, std::basic_string_view<Unit> format, FormatArguments arguments, EncodingId encoding) {
    return Printer(buffer, arguments, encoding).Run(format);
}

template int Print(std::span<char>, std::string_view, FormatArguments, EncodingId);
template int Print(std::span<char16_t>, std::u16string_view, FormatArguments, EncodingId);
template int Print(std::span<char32_t>, std::u32string_view, FormatArguments, EncodingId);

int mprintf8(char* buffer, size_t capacity, const char* format, va_list arguments) {
    return PrintList(buffer, capacity, format, arguments, EncodingId::UTF8);
}

int mprintf16(char16_t* buffer, size_t capacity, const char16_t* format, va_list arguments) {
    return PrintList(buffer, capacity, format, arguments, EncodingId::UTF16);
}

int mprintf32(char32_t* buffer, size_t capacity, const char32_t* format, va_list arguments) {
    return PrintList(buffer, capacity, format, arguments, EncodingId::UTF32);
}

}
