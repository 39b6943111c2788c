#pragma once

#include <charconv>
#include <clocale>
#include <cstdint>
#include <string>
#include <string_view>

// Numbers from and to text. The JVM sets the process's locale; nothing here depends on it.

namespace morvik {

// These read the number at the front of the text as strtol and strtod do: white space first is skipped, and the
// result is 0 when there is no number. `used` receives how many bytes were read, 0 for no number.
// Integers saturate. Base 0 follows C's prefixes: "0x" is hexadecimal and "0" octal.
int ParseInteger(std::string_view text, int base = 10, size_t* used = nullptr);
int64_t ParseInteger64(std::string_view text, int base = 10, size_t* used = nullptr);
double ParseReal(std::string_view text, size_t* used = nullptr);

// Correctly rounded, as printf's "%.*f", "%.*e" or "%.*g" prints it.
std::string PrintReal(double value, std::chars_format format, int precision);

// "C", for a library that prints by the locale of its thread.
locale_t PlainLocale();

}
