/*
 * Reads a colour from hexadecimal text by first gathering its digits and then turning each pair
 * into a component from 0 to 1.
 */
#include "core/math/Color.h"

#include "core/diagnostics/Trace.h"
#include "core/text/Numbers.h"

#include <string>

namespace morvik {

template <class T>
ColorT<T> ColorT<T>::FromHtmlString(TextView text) {
    constexpr std::string_view hexDigits = "0123456789abcdefABCDEF";
    const std::string whole = text.ToStdString();
    std::string digits;
    for (const char c : std::string_view(whole).substr(whole.starts_with('#') ? 1 : 0)) {
        if (hexDigits.find(c) != std::string_view::npos) {
            // Digits after a skipped character move up, so "12x3456" reads like "123456".
            digits += c;
        } else {
            Debug::Trace(TraceLevel::Error, "Unrecognized character in string %s\n", whole);
        }
    }

    // A component needs both of its digits: "#FF8000" gives 1, 128/255 and 0, and an alpha of 1. A
    // single digit at the end is ignored.
    const auto component = [&](size_t index) -> T {
        const size_t start = 2 * index;
        return start + 2 <= digits.size() ? static_cast<T>(ParseInteger(digits.substr(start, 2), 16)) / 255 : 1;
    };
    return {component(0), component(1), component(2), component(3)};
}

template struct ColorT<RealFloat>;

}
