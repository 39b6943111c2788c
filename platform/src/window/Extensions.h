#pragma once

#include <string>

namespace morvik::platform {

// Whether an extension string of GL or EGL, which may be null, has that name.
inline bool ListsExtension(const char* list, const std::string& name) {
    return list && (" " + std::string(list) + " ").find(" " + name + " ") != std::string::npos;
}

}
