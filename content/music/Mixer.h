#pragma once

#include "content/music/Track.h"

namespace morvik::content {

// Plays the track. The sound is exactly its bars long, starts and ends in silence, and stays below full scale.
Sound Perform(const Track& track);

}
