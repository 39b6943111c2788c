// The instruments without pitch: skins, whose tone falls as they slacken, and bands of noise.

#include "content/Chance.h"
#include "content/music/Instruments.h"

#include <algorithm>
#include <functional>

namespace morvik::content::instruments {

namespace {

// Times are in seconds. A decay is the time to a third of the level.
using Envelope = std::function<double(double time)>;

// The first factor rises from 0, so a hit starts without a click; the second lets it die away.
Envelope Strike(double level, double decay, double attack = 0.001) {
    return [=](double time) { return level * (1 - std::exp(-time / attack)) * std::exp(-time / decay); };
}

struct Layer {
    std::function<Sample(double time)> source;  // is asked for every sample in turn
    Envelope envelope;
};

auto Skin(double struckHertz, double restingHertz, double slackening) {
    return [=](double time) {
        // The integral of a pitch that sinks from struck to resting, so the wave never jumps. For
        // the kick it starts at 150 Hz and is at about 87 Hz after 0.025 seconds.
        const double turns =
            restingHertz * time + (struckHertz - restingHertz) * slackening * (1 - std::exp(-time / slackening));
        const auto level = static_cast<float>(std::sin(kTurn * turns));
        return Sample{level, level};
    };
}

// Falls off by 12 dB an octave on both sides.
class Band {
public:
    Band(double lowHertz, double highHertz)
        : m_cuts{LowPass(lowHertz), LowPass(lowHertz)}, m_keeps{LowPass(highHertz), LowPass(highHertz)} {}

    float operator()(float level) {
        for (int stage = 0; stage < 2; ++stage) {
            // Taking away what lies below the low cut leaves the highs, which the second filter
            // then limits. The filters remember earlier samples, so each stream needs its own
            // Band, fed in order.
            level = m_keeps[stage](level - m_cuts[stage](level));
        }
        return level;
    }

private:
    LowPass m_cuts[2];
    LowPass m_keeps[2];
};

// Its sides differ a little, which gives it width.
auto Noise(double lowHertz, double highHertz) {
    // Each Noise starts from the same seed, so a drum sounds the same at every hit.
    return [chance = Chance(), middle = Band(lowHertz, highHertz), side = Band(lowHertz, highHertz)](double) mutable {
        const float both = middle(chance.Between(-1, 1));
        const float difference = side(chance.Between(-0.4f, 0.4f));
        return Sample{both + difference, both - difference};
    };
}

Sound Hit(double seconds, const std::vector<Layer>& layers, double fadeSeconds = 0.03) {
    Sound sound(SamplesIn(seconds));
    for (const auto& [source, envelope] : layers) {
        for (size_t index = 0; index < sound.size(); ++index) {
            const double time = static_cast<double>(index) / kSampleRate;
            sound[index] += source(time) * static_cast<float>(envelope(time));
        }
    }
    // Brings the end to silence, as the envelopes never quite reach zero.
    FadeOut(sound, SamplesIn(fadeSeconds));
    return sound;
}

}

// Drums ignore pitch and length but share the signature of the pitched instruments, so a part can
// hold either.
Sound Kick(double, double) {
    return Hit(0.4, {{Skin(150, 50, 0.025), Strike(1, 0.09)}, {Noise(1000, 3000), Strike(0.4, 0.005)}});
}

Sound Tom(double, double) {
    return Hit(1.2, {{Skin(115, 68, 0.05), Strike(1, 0.22, 0.002)},
                     {Skin(180, 118, 0.04), Strike(0.4, 0.1)},
                     {Noise(200, 1200), Strike(1.5, 0.035)}});
}

Sound Snare(double, double) {
    return Hit(0.4, {{Skin(240, 185, 0.015), Strike(0.4, 0.04)}, {Noise(1100, 6000), Strike(1.4, 0.065)}});
}

// Several hands, not quite together.
Sound Clap(double, double) {
    const auto hands = [](double time) {
        constexpr double kApart = 0.009;
        // Two short bursts 9 ms apart, then a longer one from 18 ms on. At 10 ms, for example, the
        // second burst is 1 ms old.
        return time < 2 * kApart ? Strike(0.7, 0.004)(std::fmod(time, kApart)) : Strike(1, 0.045)(time - 2 * kApart);
    };
    return Hit(0.35, {{Noise(900, 2600), hands}});
}

Sound Rim(double, double) {
    return Hit(0.15, {{Skin(480, 440, 0.01), Strike(0.6, 0.016)}, {Noise(1400, 3500), Strike(2, 0.01)}});
}

Sound Brush(double, double) {
    return Hit(0.5, {{Noise(1300, 5000), Strike(1, 0.085, 0.008)}});
}

Sound HiHat(double, double) {
    return Hit(0.25, {{Noise(7000, 11000), Strike(1, 0.035)}});
}

Sound Shaker(double, double) {
    return Hit(0.2, {{Noise(4500, 8000), Strike(1, 0.025, 0.012)}});
}

Sound Cymbal(double, double) {
    return Hit(2.6, {{Noise(3500, 9000), Strike(1, 0.55, 0.003)}}, 0.8);
}

Sound Swell(double, double seconds) {
    // Halfway through it has an eighth of its full level. It is loudest at the end, so the fade is
    // kept short.
    return Hit(seconds, {{Noise(2000, 6000), [=](double time) { return std::pow(time / seconds, 3); }}}, 0.06);
}

}
