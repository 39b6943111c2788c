/*
 * Keeps system properties in a table of this process, behind one mutex. The first use makes the
 * table and takes the language and country from the environment; later changes of the environment
 * don't reach it. Values set here last as long as the process.
 */
#include "sys/system_properties.h"

#include "system/Environment.h"

#include <cstring>
#include <map>
#include <mutex>
#include <string>

namespace morvik::platform {
namespace {

// "de_AT" of "de_AT.UTF-8@euro"; empty for the locales that name no language.
std::string_view LocaleName() {
    // The first variable that is not empty decides, even if it names no language: LC_ALL=C hides
    // any LANG.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const auto locale = Environment(variable);
        if (!locale.empty()) {
            const auto name = locale.substr(0, locale.find_first_of(".@"));
            return name == "C" || name == "POSIX" ? "" : name;
        }
    }
    return "";
}

struct Properties {
    std::mutex mutex;
    std::map<std::string, std::string> values;

    Properties() {
        // Cut here, as these values don't pass the length check of __system_property_set.
        const auto locale = LocaleName().substr(0, PROP_VALUE_MAX - 1);
        const size_t separator = locale.find('_');
        values["persist.sys.language"] = locale.substr(0, separator);
        values["persist.sys.country"] = separator == locale.npos ? "" : locale.substr(separator + 1);
        values["ro.product.locale.language"] = "en";
        values["ro.product.locale.region"] = "US";
    }

    static Properties& Instance() {
        static Properties& properties = *new Properties;
        return properties;
    }
};

}
}

using morvik::platform::Properties;

// The buffer needs room for PROP_VALUE_MAX characters, the closing zero included. An unknown name
// gives an empty text and 0.
int __system_property_get(const char* name, char* value) {
    Properties& properties = Properties::Instance();
    std::lock_guard lock(properties.mutex);
    const auto found = properties.values.find(name);
    std::strcpy(value, found == properties.values.end() ? "" : found->second.c_str());
    return static_cast<int>(std::strlen(value));
}

int __system_property_set(const char* name, const char* value) {
    if (std::strlen(value) >= PROP_VALUE_MAX) {
        return -1;
    }
    Properties& properties = Properties::Instance();
    std::lock_guard lock(properties.mutex);
    properties.values[name] = value;
    return 0;
}
