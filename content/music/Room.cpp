// Eight delay lines that feed each other, behind four that smear the attacks.

#include "content/music/Room.h"

#include <array>

namespace morvik::content {

namespace {

class Delay {
public:
    explicit Delay(size_t samples) : m_samples(samples) {}

    float Oldest() const { return m_samples[m_next]; }

    void Push(float level) {
        m_samples[m_next] = level;
        m_next = m_next + 1 == m_samples.size() ? 0 : m_next + 1;
    }

    // Lets every frequency through as loud as it came, but each at a time of its own.
    float Smear(float level) {
        constexpr float kFeedback = 0.62f;
        const float delayed = Oldest();
        const float fed = level + kFeedback * delayed;
        Push(fed);
        return delayed - kFeedback * fed;
    }

private:
    std::vector<float> m_samples;
    size_t m_next = 0;
};

// The way from wall to wall.
struct Path {
    Delay delay;
    float gain;
    LowPass air{6500};
};

// In samples; primes, so that no two echoes keep meeting.
constexpr std::array kSmearLengths{229, 173, 613, 449};
constexpr std::array kPathLengths{1559, 1907, 2273, 2687, 3109, 3571, 4049, 4603};

}

void AddReverberation(Sound& mix, const std::vector<float>& sent, float seconds) {
    constexpr float kReturn = 0.3f;
    constexpr float kHum = 1e-12f;  // keeps dying levels out of the slow, subnormal numbers
    LowPass rumble(220);
    std::vector<Delay> smears(kSmearLengths.begin(), kSmearLengths.end());
    std::vector<Path> paths;
    for (const int length : kPathLengths) {
        paths.push_back({Delay(length), Gain(-60 * length / (seconds * kSampleRate))});
    }

    for (size_t index = 0; index < mix.size(); ++index) {
        float input = sent[index] - rumble(sent[index] + kHum) + 2 * kHum;
        for (Delay& smear : smears) {
            input = smear.Smear(input);
        }
        std::array<float, kPathLengths.size()> heard;
        float sum = 0;
        for (size_t path = 0; path < heard.size(); ++path) {
            heard[path] = paths[path].gain * paths[path].air(paths[path].delay.Oldest());
            sum += heard[path];
        }
        // A reflection about the mean: every path hears all others, and no energy is made or lost.
        for (size_t path = 0; path < heard.size(); ++path) {
            paths[path].delay.Push(input + heard[(path + 1) % heard.size()] - 2 * sum / heard.size());
        }
        mix[index] +=
            Sample{heard[0] - heard[2] + heard[5] - heard[7], heard[1] - heard[3] + heard[4] - heard[6]} * kReturn;
    }
}

}
