#pragma once

#include <cstdint>
#include <vector>

namespace morvik::tilano {

// The Gaussian blur of soft shadows. Any thread.
class ShadowBuilder {
public:
    // False when the blur would take longer than any shadow is worth.
    static bool IsAffordable(double pixels, double radius);

    // One for each pixel from -radius to radius; their sum is 1.
    static std::vector<float> ComputeGaussianWeights(int radius);

    // In place, for one byte a pixel and rows without padding. Beyond its edges the image goes on as it ends.
    static void BlurImage(uint8_t* image, int width, int height, int radius);
};

}
