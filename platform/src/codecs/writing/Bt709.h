#pragma once

#include "codecs/Libav.h"
#include "platform/Pixels.h"

namespace morvik::platform {

// Converts RGBA to YUV 4:2:0 of the same, even size, by BT.709 in the limited range. (libyuv has only BT.601 for this
// direction, and libswscale takes several times as long.)
void ConvertToBt709(const Pixels& rgba, AVFrame& yuv);

}
