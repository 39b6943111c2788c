#pragma once

#include "core/text/StringEncoded.h"

#include <string>

namespace morvik {

// What a system call or a library is given for a path: UTF-8, with the device's own places moved below the device
// root. Empty, and so refused by every call, for a path with a 0 in it.
std::string ToSystemPath(const String& path);

// The same for a file that is about to be created. A device has its own folders from the start: here they are
// made when first needed.
std::string ToSystemPathForCreating(const String& path);

}
