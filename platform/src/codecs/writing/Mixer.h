#pragma once

#include "platform/codecs/AudioTrack.h"

#include <optional>

namespace morvik::platform {

// A track in a mixer. Its fields are the mixer's, under its lock.
class MixerInput {
public:
    explicit MixerInput(std::shared_ptr<AudioTrack> track) : m_track(std::move(track)) {}

private:
    friend class Mixer;

    void AddTo(std::span<float> mix);

    const std::shared_ptr<AudioTrack> m_track;
    float m_volume = 1;
    std::optional<float> m_gain;  // follows the volume gently, because a step would click; none before it sounds
};

// Adds up audio tracks, and gives silence where there are none. Times count samples from the beginning.
// A change at some time first mixes all that lies before it, so it lands on that very sample whichever thread comes
// first. Any thread.
class Mixer {
public:
    std::shared_ptr<MixerInput> Attach(std::shared_ptr<AudioTrack> track, int64_t time);
    void SetVolume(MixerInput& input, float volume, int64_t time);
    void Detach(const MixerInput& input, int64_t time);

    // The next samples.
    std::vector<float> Take(int64_t sampleCount);

private:
    void MixUpTo_Locked(int64_t time);

    std::mutex m_mutex;
    std::vector<std::shared_ptr<MixerInput>> m_inputs;
    std::vector<float> m_mixed;  // from m_taken on
    int64_t m_taken = 0;
};

}
