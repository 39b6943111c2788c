#pragma once

#include "content/music/Sound.h"

namespace morvik::content {

// Adds to the mix what a hall makes of `sent`, which is as long. After `seconds` it has fallen by 60 dB.
void AddReverberation(Sound& mix, const std::vector<float>& sent, float seconds);

}
