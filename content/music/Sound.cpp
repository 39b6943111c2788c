/*
 * Fades a sound in or out along a smooth curve; fading out runs the same curve backwards from the
 * last sample.
 */
#include "content/music/Sound.h"

#include <algorithm>
#include <ranges>

namespace morvik::content {

namespace {

// The gain is 0 at the first sample and 0.5 halfway. A sound shorter than the length ends before
// the curve does.
void Swell(auto&& samples, size_t length) {
    size_t index = 0;
    for (Sample& sample : samples | std::views::take(length)) {
        const float share = static_cast<float>(index++) / length;
        sample = sample * (share * share * (3 - 2 * share));
    }
}

}

void FadeIn(Sound& sound, size_t samples) {
    Swell(sound, samples);
}

void FadeOut(Sound& sound, size_t samples) {
    Swell(sound | std::views::reverse, samples);
}

}
