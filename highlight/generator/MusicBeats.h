#pragma once

#include "highlight/api/IMusicItem.h"

namespace morvik::zarvo {

// The times of the main beats, in the item's order. None without an item.
std::vector<uint32_t> loadMusicBeats(const zarvoapi::IMusicItem* item);

// Whether the beats are of known types and in strictly rising order. Traces the first that is not.
bool SanityCheckBeatData(const zarvoapi::IMusicItem& item, const std::vector<zarvoapi::IMusicItem::Beat>& beats);

}
