/*
 * Blurs an image of one byte per pixel in place with a Gaussian, split into a pass along the rows
 * and one down the columns. The first pass writes to a scratch image, from which the second writes
 * back, so neither reads pixels it has already changed. Pixels beyond an edge count as copies of
 * the edge pixel.
 */
#include "text/ShadowBuilder.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <span>

namespace morvik::tilano {
namespace {

// Both passes add up whole weighted rows, which compilers turn into vector instructions.
void AddWeighted(std::span<float> sums, const uint8_t* pixels, float weight) {
    for (size_t x = 0; x < sums.size(); ++x) {
        sums[x] += pixels[x] * weight;
    }
}

// Stores the sums and starts them again.
void Drain(std::span<float> sums, uint8_t* pixels) {
    for (size_t x = 0; x < sums.size(); ++x) {
        // Rounding in the weights can lift a sum slightly above 255, hence the cap. Fractions are
        // cut off.
        pixels[x] = static_cast<uint8_t>(std::min(sums[x], 255.0f));
        sums[x] = 0;
    }
}

}

bool ShadowBuilder::IsAffordable(double pixels, double radius) {
    constexpr double kMostSteps = 4e9;  // a step is one weight at one pixel
    // With 4096 * 4096 pixels the limit allows a radius of about 119. Doubles keep the product
    // from overflowing before it is compared.
    return pixels * 2 * radius <= kMostSteps;
}

std::vector<float> ShadowBuilder::ComputeGaussianWeights(int radius) {
    // Radius 1 gives sigma 0.9 and raw weights 0.54, 1, 0.54, which become about 0.26, 0.48, 0.26
    // once divided by their sum.
    const double sigma = 0.6 + 0.3 * radius;
    std::vector<float> weights;
    for (double distance = -radius; distance <= radius; ++distance) {
        weights.push_back(static_cast<float>(std::exp(-distance * distance / (2 * sigma * sigma))));
    }
    const float sum = std::accumulate(weights.begin(), weights.end(), 0.0f);
    // Weights that add up to 1 keep evenly filled areas at their brightness.
    for (float& weight : weights) {
        weight /= sum;
    }
    return weights;
}

void ShadowBuilder::BlurImage(uint8_t* image, int width, int height, int radius) {
    if (width <= 0 || height <= 0 || radius <= 0) {
        return;
    }
    const size_t pitch = width;
    const std::vector<float> weights = ComputeGaussianWeights(radius);
    // Room for the row and radius extra pixels on either side: width 4 and radius 2 need 4 + 5 - 1
    // = 8.
    std::vector<uint8_t> widenedRow(pitch + weights.size() - 1);
    std::vector<uint8_t> blurredAcross(pitch * height);
    std::vector<float> sums(pitch);

    for (int y = 0; y < height; ++y) {
        const uint8_t* row = image + y * pitch;
        const auto rightMargin = std::copy_n(row, width, std::fill_n(widenedRow.begin(), radius, row[0]));
        std::fill_n(rightMargin, radius, row[width - 1]);
        // Starting at tap shifts the row, so sums[x] receives source pixel x + tap - radius and
        // the middle weight falls on x itself.
        for (size_t tap = 0; tap < weights.size(); ++tap) {
            AddWeighted(sums, &widenedRow[tap], weights[tap]);
        }
        Drain(sums, &blurredAcross[y * pitch]);
    }
    for (int y = 0; y < height; ++y) {
        for (int tap = 0; tap < std::ssize(weights); ++tap) {
            // Clamping repeats the first and last rows, as the margins do for columns in the first
            // pass.
            AddWeighted(sums, &blurredAcross[std::clamp(y + tap - radius, 0, height - 1) * pitch], weights[tap]);
        }
        Drain(sums, image + y * pitch);
    }
}

}
