#include "highlight/theme/JsonText.h"

#include <json/reader.h>
#include <json/writer.h>

#include <stdexcept>

namespace morvik::zarvo {

bool ParseJsonText(std::string_view text, Json::Value& value, std::string& errors) {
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
    return Json::FastWriter().write(value);
}

const Json::Value& ElementsOf(const Json::Value& array) {
    if (!array.isArray() && !array.isNull()) {
        throw std::runtime_error("Value is not an array.");
    }
    return array;
}

}
