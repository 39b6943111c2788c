#pragma once

#include "core/text/StringEncoded.h"

#include <cstdint>

namespace morvik::tilano {

// Of a player, a reader or a track. The Java classes use the same numbers.
enum class MediaStatus : int32_t { Invalid, Ready, Active, Done, Error = 0x7FFFFFFF };

enum class MediaTrackType : int32_t { Audio, Video };

// Both give "Error" for a value without a name.
String MediaStatusToString(MediaStatus status);
String MediaTrackTypeToString(MediaTrackType type);

}
