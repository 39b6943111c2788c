/*
 * Hands out a clip's sound as interleaved floats that begin exactly at the asked time, with
 * silence for holes, and repeats a stretch of it if wanted. Reading takes peeked values first,
 * then due silence, then decoded samples, and decodes another frame when all are used up. The
 * public methods here take the mutex, while the helpers rely on it being held. Amounts called
 * values count all channels, those called samples only one.
 */
#include "platform/codecs/AudioTrack.h"

#include "codecs/reading/Resampler.h"
#include "codecs/reading/StreamDecoder.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace morvik::platform {
namespace {

// Decoders need a few packets to settle, and a container may go by its key pictures: seconds to decode and drop.
constexpr double kRunUp = 0.5;
// No two times of a clip are further apart, whatever its file claims.
constexpr double kLongestClip = 1e6;
// A frame that comes this many seconds late follows a hole: the recorder stalled, or packets are damaged.
constexpr double kShortestHole = 0.1;

}

AudioTrack::AudioTrack(std::unique_ptr<StreamDecoder> decoder)
    : Track(std::move(decoder)), m_resampler(std::make_unique<Resampler>()) {}

AudioTrack::~AudioTrack() = default;

bool AudioTrack::Start(double time) {
    std::lock_guard lock(m_mutex);
    if (IsClosed()) {
        return false;
    }
    m_startTime = time;
    m_samplesRead = 0;
    m_peeked.clear();
    m_valuesLeft = std::numeric_limits<int64_t>::max();
    if (m_repeatFrom) {
        // For a round of 4 seconds from 2, a start at 11 is 9 seconds on: the remainder is 1, so 3
        // seconds are left and decoding enters at 3. A start at 1 gives -1, so 5 seconds are left
        // from there.
        const int64_t elapsed = std::llround((time - *m_repeatFrom) * kSampleRate) * kChannelCount % m_valuesInRound;
        m_valuesLeft = m_valuesInRound - elapsed;
        time = *m_repeatFrom + static_cast<double>(elapsed / kChannelCount) / kSampleRate;
    }
    Enter(time);
    m_status = Status::Active;
    return true;
}

// Takes effect with the next Start, which works out what is left of the round. A duration that
// rounds to no samples turns repeating off; the upper limit keeps the count from overflowing.
void AudioTrack::Repeat(double start, double duration) {
    std::lock_guard lock(m_mutex);
    m_valuesInRound = std::llround(std::min(duration, kLongestClip) * kSampleRate) * kChannelCount;
    m_repeatFrom = m_valuesInRound > 0 ? std::optional(start) : std::nullopt;
}

void AudioTrack::Enter(double time) {
    m_entryTime = time;
    m_silentValues = m_valuesToSkip = 0;
    m_decodedUpTo.reset();
    // Only a view of what the old resampler returned, so it is dropped before that is replaced.
    m_decoded = {};
    *m_resampler = Resampler();
    m_decoder->Seek(time - kRunUp);
}

std::span<float> AudioTrack::Read(std::span<float> values) {
    std::lock_guard lock(m_mutex);
    return Read_Locked(values);
}

// Reads and puts the values back in front of any still peeked, so the next Read returns them
// again. The position is set back, but m_valuesLeft is not, because peeked values are not counted
// off a second time.
std::span<float> AudioTrack::Peek(std::span<float> values) {
    std::lock_guard lock(m_mutex);
    const auto filled = Read_Locked(values);
    m_peeked.insert(m_peeked.begin(), filled.begin(), filled.end());
    m_samplesRead -= std::ssize(filled) / kChannelCount;
    return filled;
}

std::span<float> AudioTrack::Read_Locked(std::span<float> values) {
    std::span<float> rest = values;
    while (!rest.empty() && GetStatus() == Status::Active) {
        if (!m_peeked.empty()) {
            const auto peeked = std::span(m_peeked).first(std::min(rest.size(), m_peeked.size()));
            std::ranges::copy(peeked, rest.begin());
            rest = rest.subspan(peeked.size());
            m_peeked.erase(m_peeked.begin(), m_peeked.begin() + std::ssize(peeked));
        } else if (m_valuesLeft == 0) {
            // The round is over, so the next begins at its start.
            Enter(*m_repeatFrom);
            m_valuesLeft = m_valuesInRound;
        } else if (const size_t count = TakeNext(rest.first(std::min<size_t>(rest.size(), m_valuesLeft)))) {
            m_valuesLeft -= static_cast<int64_t>(count);
            rest = rest.subspan(count);
        } else if (!Refill()) {
            if (!m_repeatFrom) {
                break;
            }
            m_silentValues = m_valuesLeft;  // the clip ends before the round does
        }
    }
    const auto filled = values.first(values.size() - rest.size());
    // Ends only when a read finds nothing at all. After a short last Peek the track thus stays
    // Active, which the loop above needs to hand out the peeked values.
    if (filled.empty() && !values.empty() && GetStatus() == Status::Active) {
        End();
    }
    m_samplesRead += std::ssize(filled) / kChannelCount;
    return filled;
}

// Returns how many values there were at hand.
size_t AudioTrack::TakeNext(std::span<float> destination) {
    // Silence stands for the time before the decoded samples, so it goes first.
    if (m_silentValues > 0) {
        const auto silent = destination.first(std::min<size_t>(destination.size(), m_silentValues));
        std::ranges::fill(silent, 0.0f);
        m_silentValues -= std::ssize(silent);
        return silent.size();
    }
    const size_t count = std::min(destination.size(), m_decoded.size());
    std::copy_n(m_decoded.begin(), count, destination.begin());
    m_decoded = m_decoded.subspan(count);
    return count;
}

// False at the end.
bool AudioTrack::Refill() {
    const FramePtr frame = m_decoder->Decode();
    if (frame) {
        // Has to come first: it gives m_decodedUpTo its value, to which the frame's length is then
        // added.
        Align(m_decoder->TimeOf(*frame));
        *m_decodedUpTo += static_cast<double>(frame->nb_samples) / std::max(frame->sample_rate, 1);
    }
    // After the last frame the resampler may still hold a tail.
    const auto converted = frame ? m_resampler->Convert(*frame) : m_resampler->Flush();
    const int64_t skipped = std::min<int64_t>(m_valuesToSkip, std::ssize(converted));
    m_valuesToSkip -= skipped;
    m_decoded = converted.subspan(skipped);
    // A frame that was skipped whole still counts, so that the reader goes on to the next.
    return frame || !m_decoded.empty();
}

// Only the first time stamp counts, and those after a hole. Samples are counted otherwise, which is more exact than
// most files are.
void AudioTrack::Align(std::optional<double> frameTime) {
    // After a start at 10 a first frame stamped 9.5 is -0.5 late, so half a second is skipped. If
    // 12 is expected later and 12.3 comes, 0.3 seconds of silence fill the hole. A frame without a
    // stamp is taken to be on time.
    const double expected = m_decodedUpTo.value_or(m_entryTime);
    const double late = std::clamp(frameTime.value_or(expected) - expected, -kLongestClip, kLongestClip);
    if (m_decodedUpTo && late < kShortestHole) {
        return;
    }
    // A hole within the run-up shortens the skipping first: with 0.5 seconds to skip, a hole of
    // 0.2 leaves 0.3 and adds no silence.
    const int64_t values = std::llround(late * kSampleRate) * kChannelCount - m_valuesToSkip;
    m_silentValues = std::max<int64_t>(values, 0);
    m_valuesToSkip = std::max<int64_t>(-values, 0);
    m_decodedUpTo = expected + late;
}

}
