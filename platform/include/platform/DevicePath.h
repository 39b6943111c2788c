#pragma once

#include <string>
#include <string_view>

#include "platform/Export.h"

namespace morvik::platform {

// The per-user folder that stands for a phone's "/", with no slash at its end: MORVIK_DEVICE_ROOT, or else
// "morvik/device" below XDG_DATA_HOME. It is looked up at each call, and need not exist yet.
MORVIK_PLATFORM_API std::string DeviceRoot();

// The path to give to a system call. The places that the library itself names on a phone ("/data/data/",
// "/system/fonts/" and a few more) lie below the device root; any other path comes back as it is.
MORVIK_PLATFORM_API std::string DevicePath(std::string_view path);

}
