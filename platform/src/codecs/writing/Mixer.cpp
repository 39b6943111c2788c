/*
 * Sums the inputs into one buffer, m_mixed, which begins at the first sample not yet taken and may
 * run ahead of it. Attach, SetVolume, Detach and Take all advance it through MixUpTo_Locked under
 * one lock. A time that is already mixed mixes nothing more, so a change then starts at
 * m_mixedUpTo. Sums stay unlimited in the buffer until Take hands them out.
 */
#include "codecs/writing/Mixer.h"

#include <algorithm>
#include <cmath>

namespace morvik::platform {
namespace {

constexpr int kFadeSamples = 512;  // 12 ms
constexpr float kLargestGainStep = 1.0f / kFadeSamples;

// Also what a damaged file decodes to must be a number that the encoder takes.
float Limit(float value) {
    // NaN needs its own case, because clamp would return it unchanged.
    return std::isnan(value) ? 0 : std::clamp(value, -1.0f, 1.0f);
}

}

void MixerInput::AddTo(std::span<float> mix) {
    std::vector<float> buffer(mix.size());
    const auto values = m_track->Read(buffer);
    for (size_t i = 0; i < values.size(); ++i) {
        if (i % kChannelCount == 0) {
            // Moves once per sample, so that its channels share one gain. From 0 to 1 it takes 512
            // samples.
            m_gain = std::clamp(m_volume, m_gain - kLargestGainStep, m_gain + kLargestGainStep);
        }
        mix[i] += values[i] * m_gain;
    }
}

// The track may join again, and goes on from here then.
void MixerInput::FadeOut(std::span<float> mix) const {
    std::vector<float> buffer(mix.size());
    const auto values = m_track->Peek(buffer);
    for (size_t i = 0; i < values.size(); ++i) {
        // The factor falls from 1 towards 0 across the span, and is 0.5 halfway.
        mix[i] += values[i] * m_gain * (1 - static_cast<float>(i) / mix.size());
    }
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
    const auto leaving = std::ranges::find(m_inputs, &input, &std::shared_ptr<MixerInput>::get);
    if (leaving != m_inputs.end()) {
        // Must come before the erasure, which may free the input.
        input.FadeOut(Reserve_Locked(kFadeSamples));
        m_inputs.erase(leaving);
    }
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
    if (time > m_mixedUpTo) {
        const std::span<float> mix = Reserve_Locked(time - m_mixedUpTo);
        for (const auto& input : m_inputs) {
            input->AddTo(mix);
        }
        m_mixedUpTo = time;
    }
}

std::span<float> Mixer::Reserve_Locked(int64_t sampleCount) {
    const size_t begin = (m_mixedUpTo - m_taken) * kChannelCount;
    const size_t count = sampleCount * kChannelCount;
    // Never shrinks, as fades may reach further, and adds zeros to mix onto. With m_taken 1000 and
    // m_mixedUpTo 1200, 300 samples begin at 200 and need room for 500.
    m_mixed.resize(std::max(m_mixed.size(), begin + count));
    return std::span(m_mixed).subspan(begin, count);
}

}
