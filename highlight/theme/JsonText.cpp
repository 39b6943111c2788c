/*
 * Parses and writes JSON the same way under any locale. Before parsing, reals are rewritten
 * without a decimal point if the global locale has another one; for writing, the thread's locale
 * is switched for a moment.
 */
#include "highlight/theme/JsonText.h"

#include "core/text/Numbers.h"

#include <json/reader.h>
#include <json/writer.h>

#include <algorithm>
#include <locale>
#include <stdexcept>

namespace morvik::zarvo {

namespace {

// The text must not be empty.
bool BeginsWithDigit(std::string_view text) {
    return text.front() >= '0' && text.front() <= '9';
}

// "0.25" as "025e-2".
std::string WithoutPoint(std::string_view real) {
    const size_t point = real.find('.');
    if (point == std::string_view::npos) {
        return std::string(real);
    }
    const size_t end = std::min(real.find_first_of("eE"), real.size());
    const std::string_view decimals = real.substr(point + 1, end - point - 1);
    // "12.5e3" has one decimal and the exponent 3, so it becomes "125e2". The sum is done in 64
    // bits, so that a very low exponent cannot overflow.
    const int exponent = end < real.size() ? ParseInteger(real.substr(end + 1)) : 0;
    return std::string(real.substr(0, point)).append(decimals) + "e" +
           std::to_string(int64_t{exponent} - std::ssize(decimals));
}

// Where the string, comment, number or other character ends that begins the text.
size_t LengthOfFirstToken(std::string_view text) {
    // A minus sign is a token of its own: "-0.25" becomes "-" and then "025e-2".
    size_t end = 1;
    if (text.starts_with("//")) {
        end = text.find('\n');
    } else if (text.starts_with("/*")) {
        // An unclosed comment gives npos, which is cut to the size before 2 is added, as the sum
        // would wrap round.
        end = std::min(text.find("*/", 2), text.size()) + 2;
    } else if (text.front() == '"') {
        while (end < text.size() && text[end] != '"') {
            // Skips the character after a backslash, so an escaped quote does not end the string.
            end += text[end] == '\\' ? 2 : 1;
        }
        ++end;
    } else if (BeginsWithDigit(text)) {
        end = text.find_first_not_of("0123456789.eE+-");
    }
    // Cuts npos and steps past the end. The result is at least 1, so the caller's loop always
    // moves on.
    return std::min(end, text.size());
}

// The library reads reals by the global locale, which a C++ application may have set. What a point is differs there,
// and an exponent does not.
std::string WithoutPoints(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        const std::string_view token = text.substr(0, LengthOfFirstToken(text));
        // Strings and comments are copied as they are, so a "1.5" inside them keeps its point.
        plain += BeginsWithDigit(token) ? WithoutPoint(token) : std::string(token);
        text.remove_prefix(token.size());
    }
    return plain;
}

}

bool ParseJsonText(std::string_view text, Json::Value& value, std::string& errors) {
    std::string plain;
    if (std::use_facet<std::numpunct<char>>(std::locale()).decimal_point() != '.') {
        // The view now points into `plain`, which therefore has to outlive the parsing.
        text = plain = WithoutPoints(text);
    }
    try {
        Json::Reader reader;
        if (reader.parse(text.data(), text.data() + text.size(), value, /*collectComments=*/false)) {
            return true;
        }
        errors = reader.getFormattedErrorMessages();
    } catch (const std::exception& tooDeep) {
        errors = tooDeep.what();
    }
    return false;
}

std::string WriteJsonText(const Json::Value& value) {
    // Changes the calling thread only.
    const locale_t former = uselocale(PlainLocale());  // the library mends a comma, but there are other points
    std::string text = Json::FastWriter().write(value);
    uselocale(former);
    return text;
}

const Json::Value& ElementsOf(const Json::Value& array) {
    // A missing member is null and passes, to be walked as no elements.
    if (!array.isArray() && !array.isNull()) {
        throw std::runtime_error("Value is not an array.");
    }
    return array;
}

}
