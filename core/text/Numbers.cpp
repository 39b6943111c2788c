#include "core/text/Numbers.h"

#include <algorithm>
#include <climits>
#include <clocale>
#include <cstdlib>
#include <limits>

namespace morvik {

locale_t PlainLocale() {
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    return plain;
}

namespace {

// The C library wants a 0 after the text. Only what may belong to the number is copied for that, so that reading
// number after number from a long text does not copy the whole rest each time.
template <class Parser>
auto ParseFront(std::string_view text, size_t* used, Parser parse) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    const size_t start = text.find_first_not_of(blanks);
    const std::string front(text.substr(0, text.find_first_of(" \t\n\v\f\r,;", start)));
    char* end = const_cast<char*>(front.c_str());
    const auto value = parse(front.c_str(), &end);
    if (used) {
        *used = end - front.c_str();
    }
    return value;
}

}

int ParseInteger(std::string_view text, int base, size_t* used) {
    return static_cast<int>(std::clamp<int64_t>(ParseInteger64(text, base, used), INT_MIN, INT_MAX));
}

int64_t ParseInteger64(std::string_view text, int base, size_t* used) {
    return ParseFront(text, used,
                      [base](const char* front, char** end) { return strtoll_l(front, end, base, PlainLocale()); });
}

double ParseReal(std::string_view text, size_t* used) {
    return ParseFront(text, used, [](const char* front, char** end) { return strtod_l(front, end, PlainLocale()); });
}

std::string PrintReal(double value, std::chars_format format, int precision) {
    constexpr size_t besideDecimals = std::numeric_limits<double>::max_exponent10 + sizeof "-0.000000";
    std::string text(besideDecimals + std::max(precision, 0), '\0');
    text.resize(std::to_chars(text.data(), text.data() + text.size(), value, format, precision).ptr - text.data());
    return text;
}

}
