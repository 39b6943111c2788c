#include "content/LocaleDetector.h"

#include "sys/system_properties.h"

#include <array>

namespace morvik::tilano {

namespace {

String SystemProperty(const char* name, const String& fallback = u"") {
    std::array<char, PROP_VALUE_MAX> value{};
    return __system_property_get(name, value.data()) > 0 ? String(std::string_view(value.data())) : fallback;
}

}

void LocaleDetector::Detect(String& language, String& country) {
    language = SystemProperty("persist.sys.language");
    country = SystemProperty("persist.sys.country");
    if (language.empty() && country.empty()) {
        language = SystemProperty("ro.product.locale.language", u"en");
        country = SystemProperty("ro.product.locale.region", u"US");
    }
}

}
