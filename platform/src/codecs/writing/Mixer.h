#pragma once

#include "platform/codecs/AudioTrack.h"

namespace morvik::platform {

// A track in a mixer. Its fields are the mixer's, under its lock.
class MixerInput {
public:
    explicit MixerInput(std::shared_ptr<AudioTrack> track) : m_track(std::move(track)) {}

private:
    friend class Mixer;

    void AddTo(std::span<float> mix);
    void FadeOut(std::span<float> mix) const;

    const std::shared_ptr<AudioTrack> m_track;
    float m_volume = 1;
    float m_gain = 0;  // follows the volume gently, because a step would click
};

// Adds up audio tracks, and gives silence where there are none. Times count samples from the beginning.
// A change at some time first mixes all that lies before it, so it begins on that very sample whichever thread comes
// first. It takes a few milliseconds, also when a track joins or leaves. Any thread.
class Mixer {
public:
    std::shared_ptr<MixerInput> Attach(std::shared_ptr<AudioTrack> track, int64_t time);
    void SetVolume(MixerInput& input, float volume, int64_t time);
    void Detach(const MixerInput& input, int64_t time);

    // The next samples.
    std::vector<float> Take(int64_t sampleCount);

private:
    void MixUpTo_Locked(int64_t time);
    // The next samples after those that are mixed.
    std::span<float> Reserve_Locked(int64_t sampleCount);

    std::mutex m_mutex;
    std::vector<std::shared_ptr<MixerInput>> m_inputs;
    std::vector<float> m_mixed;  // from m_taken on; beyond m_mixedUpTo, what fades of tracks that have left
    int64_t m_mixedUpTo = 0;
    int64_t m_taken = 0;
};

}
