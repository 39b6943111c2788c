#pragma once

#include <json/value.h>

#include <string>
#include <string_view>

// JSON as manifests, scripts and states use it. A member that is missing reads as 0, false, no text or no elements;
// reading one of the wrong type throws std::exception, which is not always a std::runtime_error.
namespace morvik::zarvo {

// Comments are allowed. `errors` tells why it is false. Neither depends on the locale.
bool ParseJsonText(std::string_view text, Json::Value& value, std::string& errors);

// One line, with the members in the order of their keys.
std::string WriteJsonText(const Json::Value& value);

// The value itself, to be walked. Throws unless it is an array or missing.
const Json::Value& ElementsOf(const Json::Value& array);

}
