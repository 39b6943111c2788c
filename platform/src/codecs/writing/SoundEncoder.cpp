/*
 * Cuts interleaved sound into blocks of the codec's size and encodes them as planar floats. Write
 * appends to m_waiting and encodes every full block; Finish encodes the rest and drains the
 * encoder. Timestamps follow from the samples written and those still waiting, so no separate
 * clock is kept.
 */
#include "codecs/writing/SoundEncoder.h"

#include "platform/codecs/AudioTrack.h"

namespace morvik::platform {

SoundEncoder::SoundEncoder(Mp4File& file, int bitrate)
    : m_file(file), m_codec(NewCodec(avcodec_find_encoder(AV_CODEC_ID_AAC))) {
    m_codec->sample_fmt = AV_SAMPLE_FMT_FLTP;
    m_codec->sample_rate = kSampleRate;
    av_channel_layout_default(&m_codec->ch_layout, kChannelCount);
    m_codec->time_base = {1, kSampleRate};
    m_codec->bit_rate = bitrate;
}

std::unique_ptr<SoundEncoder> SoundEncoder::Open(Mp4File& file, int bitrate) {
    std::unique_ptr<SoundEncoder> encoder(new SoundEncoder(file, bitrate));
    encoder->m_stream = file.AddStream(*encoder->m_codec);
    if (!encoder->m_stream) {
        return nullptr;
    }
    // The codec garbles the first block that it gets. This one is silent, and lies before the film's beginning.
    encoder->m_waiting.resize(encoder->m_codec->frame_size * kChannelCount);
    return encoder;
}

bool SoundEncoder::Write(std::span<const float> values) {
    m_waiting.insert(m_waiting.end(), values.begin(), values.end());
    m_sampleCount += std::ssize(values) / kChannelCount;
    while (std::ssize(m_waiting) / kChannelCount >= m_codec->frame_size) {
        EncodeBlock(m_codec->frame_size);
    }
    return !m_hasFailed;
}

bool SoundEncoder::Finish() {
    if (!m_waiting.empty()) {
        EncodeBlock(static_cast<int>(m_waiting.size()) / kChannelCount);
    }
    return !m_hasFailed && m_file.Encode(*m_codec, *m_stream, nullptr);
}

// Takes the samples from the front of those that wait.
void SoundEncoder::EncodeBlock(int sampleCount) {
    // A new frame for each block, as the encoder may keep a reference to the last.
    const FramePtr frame = NewFrame();
    frame->format = m_codec->sample_fmt;
    frame->ch_layout = m_codec->ch_layout;
    frame->nb_samples = sampleCount;
    // The silent block isn't counted, so it gets a negative time. With blocks of 1024, writing
    // 1500 samples leaves 2524 waiting: the blocks start at -1024 and 0, and the last 476 samples
    // at 1024.
    frame->pts = m_sampleCount - std::ssize(m_waiting) / kChannelCount;
    m_hasFailed = m_hasFailed || !Succeeded(av_frame_get_buffer(frame.get(), 0), "Cannot encode the sound");
    if (!m_hasFailed) {
        for (int channel = 0; channel < kChannelCount; ++channel) {
            auto* plane = reinterpret_cast<float*>(frame->data[channel]);
            for (int i = 0; i < sampleCount; ++i) {
                plane[i] = m_waiting[i * kChannelCount + channel];
            }
        }
        m_hasFailed = !m_file.Encode(*m_codec, *m_stream, frame.get());
    }
    // Also after a failure, or the loop in Write would never end.
    m_waiting.erase(m_waiting.begin(), m_waiting.begin() + sampleCount * kChannelCount);
}

}
