#pragma once

#include "core/math/Color.h"
#include "scene/timeline/Timeline.h"

#include <functional>
#include <vector>

namespace morvik::content {

// Something that lies over the whole film. It adds itself to the theme's root.
using Overlay = std::function<void(tilano::Timeline& root)>;

// The colour creeps in from the edges; its alpha is reached in the corners.
Overlay Vignette(Color color);
// Glowing tubes along the edges, which swell with the bars of the music.
Overlay NeonTubes(Color upper, Color lower);

// Patches of light that wander along the sides. This is the root's one moving layer, which is held during videos.
Overlay LightLeaks(Color left, Color right);

// These run on during videos.
Overlay Snow();
Overlay Confetti(std::vector<Color> colors);
// The scratches and specks of an old print.
Overlay FilmWear();

}
