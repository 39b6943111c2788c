#include "codecs/writing/Mixer.h"

#include <algorithm>
#include <cmath>

namespace morvik::platform {
namespace {

constexpr float kLargestGainStep = 1.0f / 512;  // from one sample to the next: all the way in 12 ms

// Also what a damaged file decodes to must be a number that the encoder takes.
float Limit(float value) {
    return std::isnan(value) ? 0 : std::clamp(value, -1.0f, 1.0f);
}

}

void MixerInput::AddTo(std::span<float> mix) {
    std::vector<float> buffer(mix.size());
    const auto values = m_track->Read(buffer);
    float gain = m_gain.value_or(m_volume);
    for (size_t i = 0; i < values.size(); ++i) {
        if (i % kChannelCount == 0) {
            gain = std::clamp(m_volume, gain - kLargestGainStep, gain + kLargestGainStep);
        }
        mix[i] += values[i] * gain;
    }
    m_gain = gain;
}

std::shared_ptr<MixerInput> Mixer::Attach(std::shared_ptr<AudioTrack> track, int64_t time) {
    std::lock_guard lock(m_mutex);
    MixUpTo_Locked(time);
    return m_inputs.emplace_back(std::make_shared<MixerInput>(std::move(track)));
}

void Mixer::SetVolume(MixerInput& input, float volume, int64_t time) {
    std::lock_guard lock(m_mutex);
    if (volume != input.m_volume) {
        MixUpTo_Locked(time);
        input.m_volume = std::isfinite(volume) ? volume : 0;
    }
}

void Mixer::Detach(const MixerInput& input, int64_t time) {
    std::lock_guard lock(m_mutex);
    MixUpTo_Locked(time);
    std::erase_if(m_inputs, [&](const auto& attached) { return attached.get() == &input; });
}

std::vector<float> Mixer::Take(int64_t sampleCount) {
    std::lock_guard lock(m_mutex);
    MixUpTo_Locked(m_taken + sampleCount);
    const auto end = m_mixed.begin() + sampleCount * kChannelCount;
    std::vector<float> values(m_mixed.begin(), end);
    m_mixed.erase(m_mixed.begin(), end);
    m_taken += sampleCount;
    std::ranges::transform(values, values.begin(), Limit);
    return values;
}

void Mixer::MixUpTo_Locked(int64_t time) {
    const int64_t have = std::ssize(m_mixed);
    const int64_t need = (time - m_taken) * kChannelCount;
    if (need > have) {
        m_mixed.resize(need);
        for (const auto& input : m_inputs) {
            input->AddTo(std::span(m_mixed).subspan(have));
        }
    }
}

}
