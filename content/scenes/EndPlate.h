#pragma once

#include "scene/timeline/Timeline.h"

namespace morvik::content {

// The scene that holds the whole film and closes it: the last picture sinks into the dark, and a star lights up.
Ref<tilano::Timeline> MakeEndPlate();

}
