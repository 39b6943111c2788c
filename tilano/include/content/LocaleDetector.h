#pragma once

#include "core/text/StringEncoded.h"

namespace morvik::tilano {

// Finds the device's locale in the system properties.
class LocaleDetector {
public:
    // The user's choice, else the product's, else "en" and "US". A user may have chosen no country.
    static void Detect(String& language, String& country);
};

}
