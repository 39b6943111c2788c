#pragma once

#include "platform/Export.h"

// The room that a value needs, with its closing zero.
inline constexpr int PROP_VALUE_MAX = 92;

// Named texts of this process; any thread may use them. At first they hold the locale of the environment, as
// "persist.sys.language" and "persist.sys.country", and "en" and "US" as the product's
// ("ro.product.locale.language", "ro.product.locale.region").
extern "C" {

// Copies the value, which is empty for an unknown name, and returns its length.
MORVIK_PLATFORM_API int __system_property_get(const char* name, char* value);

// 0, or -1 for a value that is too long.
MORVIK_PLATFORM_API int __system_property_set(const char* name, const char* value);
}
