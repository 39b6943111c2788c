#pragma once

#include <cstdlib>
#include <string_view>

namespace morvik::platform {

// The value of an environment variable; empty when it is not set.
inline std::string_view Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

}
