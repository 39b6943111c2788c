#pragma once

#include "core/memory/Referenced.h"
#include "core/text/StringEncoded.h"

namespace morvik::tilano {

// One place that holds settings. Used under the settings manager's lock.
class IPropertySource : public Referenced {
public:
    // Empty when this source has no value for the key.
    virtual String GetProperty(const String& key) = 0;

    // Whether this source took the value.
    virtual bool SetProperty(const String& key, const String& value) = 0;

    // Stores what was set. False when that fails; it is then still to be stored.
    virtual bool Flush() = 0;
};

}
