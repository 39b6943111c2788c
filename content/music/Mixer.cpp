#include "content/music/Mixer.h"

#include "content/music/Room.h"
#include "content/music/Score.h"

#include <algorithm>
#include <span>

namespace morvik::content {

namespace {

float Loudness(std::span<const Sample> sound) {
    double energy = 0;
    for (const Sample& sample : sound) {
        energy += sample.Power();
    }
    return static_cast<float>(std::sqrt(energy / sound.size()));
}

void Amplify(Sound& sound, float gain) {
    for (Sample& sample : sound) {
        sample = sample * gain;
    }
}

// Its loudest tenth of a second is at 0 dB: about as the ear weighs a note, whether it is struck or bowed.
Sound PlayEvenly(Instrument instrument, int pitch, size_t samples) {
    constexpr size_t kWindow = SamplesIn(0.1);
    Sound sound = instrument(440 * std::exp2((pitch - 69) / 12.0), static_cast<double>(samples) / kSampleRate);
    sound.resize(std::max(sound.size(), kWindow));
    float loudest = 0;
    for (size_t start = 0; start + kWindow <= sound.size(); start += kWindow) {
        loudest = std::max(loudest, Loudness(std::span(sound).subspan(start, kWindow)));
    }
    Amplify(sound, 1 / loudest);
    return sound;
}

// Some 5 dB more of the highs, which pure tones and a soft room are short of.
void Brighten(Sound& sound) {
    constexpr double kFromHertz = 2500;
    LowPass left(kFromHertz);
    LowPass right(kFromHertz);
    for (Sample& sample : sound) {
        sample += {sample.left - left(sample.left), sample.right - right(sample.right)};
    }
}

Sample Panned(float pan, float gain) {
    return Sample{std::sqrt(1 - pan), std::sqrt(1 + pan)} * gain;
}

// The gain at each sample of a beat: quickly down, and back by its middle.
std::vector<float> Ducking(float depth) {
    std::vector<float> gains(kBeatSamples);
    for (size_t index = 0; index < gains.size(); ++index) {
        const float share = static_cast<float>(index) / kBeatSamples;
        const float dip = std::min(share / 0.02f, std::max(0.0f, 1 - share / 0.6f));
        gains[index] = 1 - depth * dip * dip * (3 - 2 * dip);
    }
    return gains;
}

// Behind its own last samples, for what must have heard the round before.
template <class T>
std::vector<T> WithRunUp(const std::vector<T>& round, size_t samples) {
    std::vector<T> result(round.end() - samples, round.end());
    result.insert(result.end(), round.begin(), round.end());
    return result;
}

class Mixer {
public:
    explicit Mixer(const Track& track) : m_track(track), m_mix(track.Bars() * kBarSamples), m_toRoom(m_mix.size()) {}

    void Add(const Part& part) {
        constexpr size_t kEchoSamples = kBeatSamples * 3 / 4;
        constexpr float kEchoPan = 0.7f;
        const Seat& seat = part.seat;
        m_ducking = Ducking(seat.pump);
        std::map<std::pair<int, size_t>, Sound> played;
        for (const Note& note : ReadNotes(m_track, part)) {
            const size_t length = std::lround(note.beats * kBeatSamples);
            Sound& sound = played[{note.pitch, length}];
            if (sound.empty()) {
                sound = PlayEvenly(part.instrument, note.pitch, length);
            }
            const size_t start = std::lround(note.start * kBeatSamples);
            const float gain = Gain(seat.level) * note.strength;
            Place(sound, start, Panned(seat.pan, gain), seat.room);
            if (seat.echo > 0) {
                Place(sound, start + kEchoSamples, Panned(-kEchoPan, gain * seat.echo), seat.room);
                Place(sound, start + 2 * kEchoSamples, Panned(kEchoPan, gain * seat.echo / 2), seat.room);
            }
        }
    }

    // All tracks are equally loud, unless their peaks forbid it.
    Sound Finish() && {
        constexpr float kLoudnessDb = -18;
        constexpr float kPeakDb = -2;
        const size_t before = std::min(SamplesIn(2 * m_track.roomSeconds), m_mix.size());
        m_mix = WithRunUp(m_mix, before);
        AddReverberation(m_mix, WithRunUp(m_toRoom, before), m_track.roomSeconds);
        Brighten(m_mix);
        m_mix.erase(m_mix.begin(), m_mix.begin() + before);
        float peak = 0;
        for (const Sample& sample : m_mix) {
            peak = std::max({peak, std::abs(sample.left), std::abs(sample.right)});
        }
        Amplify(m_mix, std::min(Gain(kLoudnessDb) / Loudness(m_mix), Gain(kPeakDb) / peak));
        return std::move(m_mix);
    }

private:
    // What rings past the end goes on in the next round.
    void Place(const Sound& sound, size_t start, Sample gains, float room) {
        for (size_t index = 0; index < sound.size(); ++index) {
            const size_t place = (start + index) % m_mix.size();
            const Sample sample = sound[index] * gains * m_ducking[place % kBeatSamples];
            m_mix[place] += sample;
            m_toRoom[place] += room * (sample.left + sample.right);
        }
    }

    const Track& m_track;
    Sound m_mix;
    std::vector<float> m_toRoom;
    std::vector<float> m_ducking;  // of the part that is being added
};

}

Sound Perform(const Track& track) {
    Mixer mixer(track);
    for (const Part& part : track.parts) {
        mixer.Add(part);
    }
    return std::move(mixer).Finish();
}

}
