// The pitched instruments. Each is a sum of dying sine waves, so none can alias.

#include "content/music/Instruments.h"

#include "content/Chance.h"

#include <algorithm>
#include <complex>
#include <functional>
#include <span>
#include <tuple>

namespace morvik::content::instruments {

namespace {

struct Partial {
    double ratio;  // of its frequency to the note's
    double level;
    double decay;  // seconds to a third of its level
};

// One of the strings or players that sound each note together.
struct Voice {
    double cents = 0;
    Sample gains{1, 1};
};

struct Timbre {
    std::vector<Partial> partials;
    double attack = 0.004;
    double release = 0.15;
    std::vector<Voice> voices{{}};
};

constexpr double kForEver = 1000;

std::vector<Partial> Harmonics(int count, const std::function<Partial(double number)>& partialOf) {
    std::vector<Partial> partials;
    for (int number = 1; number <= count; ++number) {
        partials.push_back(partialOf(number));
    }
    return partials;
}

// The louder voice in the middle keeps the beating from ever wiping the note out.
std::vector<Voice> Ensemble(double cents) {
    return {{-cents, {0.6f, 0.1f}}, {0, {1, 1}}, {cents * 1.2, {0.1f, 0.6f}}};
}

// What an instrument's body leaves of that frequency.
double Mellowed(double hertz, double cutoff) {
    return 1 / (1 + hertz * hertz / (cutoff * cutoff));
}

// A point that turns and shrinks by the same step at every sample.
void AddSine(Sound& sound, double hertz, double phase, const Partial& partial, Sample gains) {
    constexpr double kDecaysToSilence = 9;
    const std::complex<double> step =
        std::polar(std::exp(-1 / (partial.decay * kSampleRate)), kTurn * hertz / kSampleRate);
    double real = partial.level * std::cos(phase);
    double imaginary = partial.level * std::sin(phase);
    for (Sample& sample : std::span(sound).first(std::min(sound.size(), SamplesIn(kDecaysToSilence * partial.decay)))) {
        sample += gains * static_cast<float>(imaginary);
        std::tie(real, imaginary) =
            std::pair(real * step.real() - imaginary * step.imag(), real * step.imag() + imaginary * step.real());
    }
}

Sound Play(double hertz, double seconds, const Timbre& timbre) {
    constexpr double kHighestHertz = 14000;
    Sound sound(SamplesIn(seconds + timbre.release));
    Chance chance(static_cast<unsigned>(hertz));
    for (const Partial& partial : timbre.partials) {
        // The voices start in step, as strings under one hammer do, and drift apart.
        const double phase = partial.ratio < 1.5 ? 0 : chance.Between(0, kTurn);
        for (const Voice& voice : timbre.voices) {
            const double frequency = hertz * partial.ratio * std::exp2(voice.cents / 1200);
            if (frequency < kHighestHertz) {
                AddSine(sound, frequency, phase, partial, voice.gains);
            }
        }
    }
    FadeIn(sound, SamplesIn(timbre.attack));
    FadeOut(sound, SamplesIn(timbre.release));
    return sound;
}

// Moves the sound to and fro between the sides.
Sound WithTremolo(Sound sound, double hertz, float depth) {
    for (size_t index = 0; index < sound.size(); ++index) {
        const float swing = depth * static_cast<float>(std::sin(kTurn * hertz * index / kSampleRate));
        sound[index] = sound[index] * Sample{1 + swing, 1 - swing};
    }
    return sound;
}

std::vector<Partial> Sawtooth(double hertz, double cutoff, double decay) {
    return Harmonics(14, [=](double n) { return Partial{n, Mellowed(n * hertz, cutoff) / n, decay}; });
}

}

// Stiff strings, whose overtones lie a little sharp. Each dies fast at first and then slowly.
Sound Piano(double hertz, double seconds) {
    const double sustain = 2.4 * std::sqrt(220 / hertz);
    std::vector<Partial> partials = Harmonics(11, [=](double n) {
        const double struck = std::abs(std::sin(n * kTurn / 17));
        return Partial{n * std::sqrt(1 + 0.0003 * (n * n - 1)), struck * Mellowed(n * hertz, 1900) / std::pow(n, 1.55),
                       sustain / std::pow(n, 0.7)};
    });
    partials.push_back({1, partials[0].level, sustain / 8});
    partials.push_back({2, partials[1].level, sustain / 12});
    return Play(hertz, seconds, {.partials = partials, .release = 0.3, .voices = Ensemble(1.2)});
}

Sound ElectricPiano(double hertz, double seconds) {
    const Timbre tines{{{1, 1, 1.6}, {2, 0.35, 0.8}, {3, 0.16, 0.4}, {4, 0.07, 0.25}, {5, 0.03, 0.2}, {7, 0.04, 0.06}}};
    return WithTremolo(Play(hertz, seconds, tines), 4.4, 0.25f);
}

Sound Guitar(double hertz, double seconds) {
    const auto partials = Harmonics(18, [=](double n) {
        const double plucked = std::abs(std::sin(n * kTurn / 11));
        return Partial{n, plucked * Mellowed(n * hertz, 3200) / std::pow(n, 1.35), 1.1 / (1 + n * hertz / 800)};
    });
    return Play(hertz, seconds, {.partials = partials, .attack = 0.003, .release = 0.12});
}

Sound Bells(double hertz, double seconds) {
    const Timbre bars{.partials = {{1, 1, 0.7}, {2, 0.16, 0.4}, {3, 0.05, 0.2}, {4.02, 0.1, 0.12}, {6.8, 0.04, 0.04}},
                      .attack = 0.002,
                      .release = 0.5};
    return Play(hertz, seconds, bars);
}

Sound Marimba(double hertz, double /*seconds*/) {
    return Play(hertz, 0.5, {.partials = {{1, 1, 0.2}, {3.98, 0.35, 0.05}, {9.9, 0.08, 0.015}}, .attack = 0.002});
}

Sound Vibraphone(double hertz, double seconds) {
    const Timbre bars{.partials = {{1, 1, 1.3}, {4, 0.2, 0.25}, {10, 0.03, 0.05}}, .release = 0.3};
    return WithTremolo(Play(hertz, seconds, bars), 5, 0.3f);
}

Sound Strings(double hertz, double seconds) {
    return Play(hertz, seconds, {Sawtooth(hertz, 1700, kForEver), 0.45, 0.6, Ensemble(8)});
}

Sound ShortStrings(double hertz, double seconds) {
    return Play(hertz, seconds, {Sawtooth(hertz, 2200, 0.16), 0.018, 0.1, Ensemble(9)});
}

Sound SynthPad(double hertz, double seconds) {
    return Play(hertz, seconds, {Sawtooth(hertz, 2600, kForEver), 0.06, 0.2, Ensemble(12)});
}

// Overtones that die the sooner the higher they are sound like a closing filter.
Sound SynthPluck(double hertz, double seconds) {
    const auto partials = Harmonics(14, [](double n) { return Partial{n, 1 / std::pow(n, 1.15), 0.55 / n}; });
    return Play(hertz, seconds, {.partials = partials, .attack = 0.003, .voices = Ensemble(7)});
}

// With enough overtones to be heard from a small loudspeaker.
Sound Bass(double hertz, double seconds) {
    const auto partials = Harmonics(7, [](double n) { return Partial{n, 1 / std::pow(n, 1.3), 1.5 / n}; });
    return Play(hertz, seconds, {.partials = partials, .attack = 0.008, .release = 0.06});
}

Sound SynthBass(double hertz, double seconds) {
    const auto partials = Harmonics(16, [](double n) { return Partial{n, 1 / n, 0.8 / n}; });
    return Play(hertz, seconds, {.partials = partials, .attack = 0.005, .release = 0.03});
}

}
