#pragma once

#include "core/text/StringEncoded.h"

#include <cstdint>

namespace korvi {

struct MediaItemType {
    enum Enum : int32_t { UNKNOWN, PHOTO, VIDEO };
};

}

namespace morvik::tilano {

// What a file is by the ending of its name, whatever the case.
korvi::MediaItemType::Enum getMediaItemType(const String& path);
korvi::MediaItemType::Enum getMediaItemType(const StringUTF8& path);

}
