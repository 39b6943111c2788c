#pragma once

#include "platform/codecs/Track.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace morvik::platform {

class Resampler;

// All sound is handled in one format: floats, left and right in turns. A "sample" is one such pair.
inline constexpr int kSampleRate = 44100;
inline constexpr int kChannelCount = 2;

// A clip's sound, read front to back in that format.
class MORVIK_PLATFORM_API AudioTrack : public Track {
public:
    explicit AudioTrack(std::unique_ptr<StreamDecoder> decoder);
    ~AudioTrack() override;

    // Goes to the very sample at `time`.
    bool Start(double time);
    // From the next start on, the sound never gets beyond that stretch, but begins it again. Times go on.
    void Repeat(double start, double duration);

    // The time of the sample that is read next; 0 for silence before the first.
    double Position() const { return std::max(m_startTime + static_cast<double>(m_samplesRead) / kSampleRate, 0.0); }

    // Fills `values` with the next samples, and returns the part that it filled: less only at the end.
    std::span<float> Read(std::span<float> values);
    // The same samples come again with the next read.
    std::span<float> Peek(std::span<float> values);

private:
    void Enter(double time);
    std::span<float> Read_Locked(std::span<float> values);
    size_t TakeNext(std::span<float> destination);
    bool Refill();
    void Align(std::optional<double> frameTime);

    const std::unique_ptr<Resampler> m_resampler;
    std::atomic<double> m_startTime = 0;
    std::atomic<int64_t> m_samplesRead = 0;
    double m_entryTime = 0;               // where the decoder was last sent to
    std::optional<double> m_decodedUpTo;  // where the next frame is expected; nothing before the first

    std::optional<double> m_repeatFrom;
    int64_t m_valuesInRound = 0;
    int64_t m_valuesLeft = 0;  // of the present round, behind what was peeked

    // What comes next, in this order.
    std::vector<float> m_peeked;
    int64_t m_silentValues = 0;
    int64_t m_valuesToSkip = 0;
    std::span<const float> m_decoded;  // in the resampler
};

}
