/*
 * Converts decoded frames to interleaved float stereo at kSampleRate. Convert has Configure
 * rebuild the context whenever the frame's format differs from the last, then Run fills m_values,
 * which Flush uses too. The format is noted before Configure, so after a failure, frames of that
 * format give nothing without another try.
 */
#include "codecs/reading/Resampler.h"

#include "platform/codecs/AudioTrack.h"

namespace morvik::platform {

std::span<const float> Resampler::Convert(const AVFrame& frame) {
    const Format format{frame.format, frame.sample_rate, frame.ch_layout.nb_channels};
    if (format != m_format) {
        m_format = format;
        Configure(frame);
    }
    return Run(const_cast<const uint8_t**>(frame.extended_data), frame.nb_samples);
}

void Resampler::Configure(const AVFrame& frame) {
    AVChannelLayout stereo;
    av_channel_layout_default(&stereo, kChannelCount);
    AVChannelLayout layout = frame.ch_layout;
    // Without a native order the channel count alone decides: six become 5.1.
    if (layout.order != AV_CHANNEL_ORDER_NATIVE) {
        av_channel_layout_default(&layout, m_format.channelCount);
    }
    SwrContext* context = nullptr;
    int result = swr_alloc_set_opts2(&context, &stereo, AV_SAMPLE_FMT_FLT, kSampleRate, &layout,
                                     static_cast<AVSampleFormat>(frame.format), frame.sample_rate, 0, nullptr);
    m_context.reset(context);
    if (result >= 0 && m_format.channelCount == 1) {
        constexpr double bothAtFullLevel[kChannelCount] = {1, 1};  // the library would lower mono by 3 dB
        // The matrix must be set before swr_init.
        result = swr_set_matrix(context, bothAtFullLevel, 1);
    }
    if (!Succeeded(result >= 0 ? swr_init(context) : result, "Cannot convert the sound")) {
        m_context.reset();
    }
}

std::span<const float> Resampler::Run(const uint8_t** planes, int sampleCount) {
    // An upper bound, so the result is trimmed: with room for 1024 but 1000 converted, 2000 floats
    // are returned.
    const int room = m_context ? swr_get_out_samples(m_context.get(), sampleCount) : 0;
    if (room <= 0) {
        return {};
    }
    m_values.resize(static_cast<size_t>(room) * kChannelCount);
    auto* output = reinterpret_cast<uint8_t*>(m_values.data());
    const int converted = swr_convert(m_context.get(), &output, room, planes, sampleCount);
    return std::span(m_values).first(static_cast<size_t>(std::max(converted, 0)) * kChannelCount);
}

}
