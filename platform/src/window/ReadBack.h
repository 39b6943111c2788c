#pragma once

#include "platform/Pixels.h"

namespace morvik::platform {

// Copies the picture of the current surface, which has their size, into RGBA 8888 pixels. GL's state stays as it is.
void ReadBack(Pixels& pixels);

}
