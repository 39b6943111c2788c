#pragma once

#include <cmath>
#include <numbers>
#include <vector>

namespace morvik::content {

inline constexpr int kSampleRate = 48000;
inline constexpr double kTurn = 2 * std::numbers::pi;

// A photo lasts 1800 ms. At 133 1/3 beats a minute that is one bar, so every cut between photos lies on a first beat.
inline constexpr int kBeatMs = 450;
inline constexpr int kBeatsPerBar = 4;
inline constexpr size_t kBeatSamples = kSampleRate / 1000 * kBeatMs;
inline constexpr size_t kBarSamples = kBeatsPerBar * kBeatSamples;

// One instant of both channels. Full scale is 1.
struct Sample {
    float left = 0;
    float right = 0;

    float Power() const { return (left * left + right * right) / 2; }
    Sample operator*(float gain) const { return {left * gain, right * gain}; }
    Sample operator*(const Sample& gains) const { return {left * gains.left, right * gains.right}; }
    void operator+=(const Sample& other) { *this = {left + other.left, right + other.right}; }
};

using Sound = std::vector<Sample>;

constexpr size_t SamplesIn(double seconds) {
    return static_cast<size_t>(seconds * kSampleRate);
}

inline float Gain(float decibels) {
    return std::pow(10.0f, decibels / 20);
}

// Lets through what lies below its frequency, and 6 dB less of each octave above.
class LowPass {
public:
    explicit LowPass(double hertz) : m_share(static_cast<float>(1 - std::exp(-kTurn * hertz / kSampleRate))) {}

    float operator()(float input) { return m_level += m_share * (input - m_level); }

private:
    float m_share;
    float m_level = 0;
};

// Both have the sound meet silence without a click.
void FadeIn(Sound& sound, size_t samples);
void FadeOut(Sound& sound, size_t samples);

}
