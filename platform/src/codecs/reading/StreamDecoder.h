#pragma once

#include "codecs/reading/Demuxer.h"

#include <limits>
#include <mutex>
#include <optional>

namespace morvik::platform {

// Decodes one stream of a clip. Times are in seconds from the clip's origin.
// One thread at a time, but for Interrupt and Duration.
class StreamDecoder {
public:
    // Null, with a message in the log, when the stream can't be decoded. It must be one of the demuxer's.
    // Each thread beyond the first delays the first frame by one.
    static std::unique_ptr<StreamDecoder> Open(std::unique_ptr<Demuxer> demuxer, AVStream& stream, int threadCount);

    ~StreamDecoder();

    const AVStream& Stream() const { return m_stream; }
    // The first call measures it where the file does not tell, which may take reading the whole file.
    double Duration() const;
    // What the file says of it; 0 for nothing.
    double ToldDuration() const { return m_duration; }

    // Goes to a key frame near the time: mostly before it, but not every container can promise that. Opens the codec
    // again if it was closed.
    void Seek(double time);

    // Nothing is decoded that shows only after that time.
    void EndAt(double time) { m_end = time; }

    // The next frame; null at the end. Damaged packets are passed over.
    FramePtr Decode();
    // At the end, whether that came early: the file is cut short, can't be read, or lacks frames.
    bool HasFailed() const;

    // Gives the codec's memory and threads back. Nothing can be decoded until the next seek.
    void CloseCodec();

    // Nothing for a frame without a time stamp.
    std::optional<double> TimeOf(const AVFrame& frame) const;
    double ToSeconds(int64_t ticks) const { return static_cast<double>(ticks) * av_q2d(m_stream.time_base); }

    // Makes Decode come to its end at once.
    void Interrupt() { m_demuxer->Interrupt(); }

private:
    StreamDecoder(std::unique_ptr<Demuxer> demuxer, AVStream& stream, int threadCount);

    bool OpenCodec();
    void SendPacket();
    void Drain();
    bool IsBeyondEnd() const;
    bool LacksFrames() const;
    int HeldBackByCodec() const;  // 0 in files that tell when a frame is shown

    const std::unique_ptr<Demuxer> m_demuxer;
    AVStream& m_stream;
    const double m_origin;
    const double m_duration;
    const bool m_tellsDuration;
    const int m_threadCount;
    mutable std::once_flag m_isMeasured;
    mutable double m_trueDuration = 0;
    CodecPtr m_codec;
    const PacketPtr m_packet = NewPacket();
    double m_end = std::numeric_limits<double>::infinity();
    double m_lastTime = 0;  // of the packets that gave frames since the last seek, or where that went
    bool m_isTimed = true;  // every packet since the last seek
    bool m_isAtBeginning = true;
    bool m_isDraining = false;
    bool m_hasFailed = false;
};

}
