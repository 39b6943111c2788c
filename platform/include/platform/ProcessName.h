#pragma once

#include <string>

#include "platform/Export.h"

namespace morvik::platform {

// The name that the application goes by, fit to be the name of its data folder: the last component of
// MORVIK_PROCESS_NAME, or else of the command. Empty when it is unknown.
MORVIK_PLATFORM_API std::string ProcessName();

}
