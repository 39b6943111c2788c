#pragma once

#include "core/text/StringEncoded.h"

// Names by which the engine finds the parts of a theme's scenes. The built-in content takes them from here.
namespace morvik::zarvo {

// The container of a root that shows the segments and transitions.
inline constexpr String kRootContainer = u"Root_SC";
// In the name of every layer of a root that runs round and round.
inline constexpr String kLoop = u"loop";
// The marker of an end plate where the media end.
inline constexpr String kMediaEndMarker = u"brevan_end";

}
