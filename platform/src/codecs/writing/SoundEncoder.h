#pragma once

#include "codecs/writing/Mp4File.h"

#include <span>
#include <vector>

namespace morvik::platform {

// The AAC stream of a film, from sound in the format of AudioTrack.h. One thread at a time. A failure is final.
class SoundEncoder {
public:
    // Null, with a message in the log, on failure. The file must outlive the encoder.
    static std::unique_ptr<SoundEncoder> Open(Mp4File& file, int bitrate);

    // Any number of samples; those that don't fill a block wait for the next.
    bool Write(std::span<const float> values);
    // All that have been written.
    int64_t SampleCount() const { return m_sampleCount; }

    bool Finish();

private:
    SoundEncoder(Mp4File& file, int bitrate);

    void EncodeBlock(int sampleCount);

    Mp4File& m_file;
    const CodecPtr m_codec;
    const AVStream* m_stream = nullptr;
    std::vector<float> m_waiting;
    int64_t m_sampleCount = 0;
    bool m_hasFailed = false;
};

}
