#pragma once

#include "core/text/StringEncoded.h"

namespace morvik::tilano {

class LocaleDetector {
public:
    // The user's choice, else the product's, else "en" and "US". A user may have chosen no country.
    static void Detect(String& language, String& country);
};

}
