#pragma once

#include "highlight/generator/ScriptTimeline.h"

#include <span>

namespace morvik::zarvo {

// Shares out the time by which the timeline is longer than its items, and uses that slack to move cuts onto beats. No
// item gets shorter than it was, and no window longer than its video. A last video that ends too early is followed by
// its frozen frame. The timeline must have an item.
//
// Without spare time no cut moves, and the usual layout has none: its cuts are on the beat when the track's beat
// divides the items' durations.
void distributeAndBeatAlignTimeline(ScriptTimeline& timeline, std::span<const uint32_t> beatsMs);

}
