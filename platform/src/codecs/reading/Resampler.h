#pragma once

#include "codecs/Libav.h"

extern "C" {
#include <libswresample/swresample.h>
}

#include <span>
#include <vector>

namespace morvik::platform {

// Turns decoded sound into the one format of AudioTrack.h, also where a clip changes its own on the way.
// Its results are valid until its next call. One thread at a time.
class Resampler {
public:
    // Empty for a frame that can't be converted.
    std::span<const float> Convert(const AVFrame& frame);
    // At the end: what the filter still holds.
    std::span<const float> Flush() { return Run(nullptr, 0); }

private:
    struct Format {
        int sampleFormat = AV_SAMPLE_FMT_NONE;
        int sampleRate = 0;
        int channelCount = 0;

        bool operator==(const Format&) const = default;
    };

    void Configure(const AVFrame& frame);
    std::span<const float> Run(const uint8_t** planes, int sampleCount);

    Format m_format;
    AvOwner<SwrContext, swr_free> m_context;
    std::vector<float> m_values;
};

}
