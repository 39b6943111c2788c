#pragma once

#include "platform/Pixels.h"

namespace morvik::platform {

enum class ScaleFilter {
    Nearest,
    Area,  // a weighted mean of all the pixels that a new one stands for; bilinear when enlarging
};

// A copy in another size and the same format; null as for Pixels::Create.
std::unique_ptr<Pixels> Scale(const Pixels& source, int width, int height, ScaleFilter filter);

}
