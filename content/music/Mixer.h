#pragma once

#include "content/music/Track.h"

namespace morvik::content {

// Plays the track. The sound is exactly its bars long and stays below full scale. It follows itself without a seam:
// what rings past its end is heard at its beginning.
Sound Perform(const Track& track);

}
