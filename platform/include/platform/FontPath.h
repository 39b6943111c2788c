#pragma once

#include "platform/Export.h"

#include <string>
#include <string_view>

namespace morvik::platform {

// The path to open for a font file. A file of "/system/fonts/" that the device root lacks is looked for among the
// desktop's installed fonts: by its name, by that of the font that stands in for it there, or by its family and style,
// as in "URWBookman-Bold.otf". For any other path, and when nothing is found, this is DevicePath. Fonts that are
// installed after the first call are not seen.
MORVIK_PLATFORM_API std::string FontPath(std::string_view path);

}
