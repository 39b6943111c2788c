#include "codecs/reading/StreamDecoder.h"

#include "platform/TrimHeaps.h"

extern "C" {
#include <libavutil/intreadwrite.h>
}

#include <algorithm>
#include <cmath>
#include <span>
#include <thread>

namespace morvik::platform {
namespace {

// Some containers seek by the times of decoding, which begin before the origin. Seconds.
constexpr double kDecodingLead = 2;

// Keeps time stamps that are computed from a time far inside 64 bits.
constexpr double kMostTicks = 1e17;

// The duration of a fragmented file is the time of its end, wherever it begins, and may be left open. Its header has no
// samples, and its index all.
std::optional<double> FragmentedDurationOf(const AVFormatContext& format, AVStream& stream) {
    constexpr int64_t open = UINT32_MAX;
    const int count = avformat_index_get_entries_count(&stream);
    if (!std::string_view(format.iformat->name).starts_with("mov") || count < 2 || stream.nb_frames > 0) {
        return std::nullopt;
    }
    const int64_t first = avformat_index_get_entry(&stream, 0)->timestamp;
    const int64_t last = avformat_index_get_entry(&stream, count - 1)->timestamp;
    const int64_t end = stream.duration == open ? last + (last - first) / (count - 1) : stream.duration;
    return static_cast<double>(end - first) * av_q2d(stream.time_base);
}

double DurationOf(const AVFormatContext& format, AVStream& stream) {
    if (stream.nb_frames > avio_size(format.pb)) {  // as an AVI file claims that was written to a pipe
        return 0;
    }
    if (stream.duration > 0) {
        return FragmentedDurationOf(format, stream)
            .value_or(static_cast<double>(stream.duration) * av_q2d(stream.time_base));
    }
    return static_cast<double>(std::max<int64_t>(format.duration, 0)) / AV_TIME_BASE;
}

// A Matroska file tells how long it lasts, or when it ends: that is not the same where a recorder has split it.
bool BeginsLate(const AVFormatContext& format, const AVStream& stream) {
    constexpr double longestCodecDelay = 0.1;  // seconds
    return std::string_view(format.iformat->name).starts_with("matroska") && stream.start_time != AV_NOPTS_VALUE &&
           static_cast<double>(stream.start_time) * av_q2d(stream.time_base) > longestCodecDelay;
}

// That of an MP3 file counts the encoder's padding. Where a file tells none, the library may guess one from bit rates.
bool TellsDuration(const AVFormatContext& format, const AVStream& stream, double duration) {
    const bool isGuess = format.duration_estimation_method == AVFMT_DURATION_FROM_BITRATE;
    const bool isPadded = std::string_view(format.iformat->name) == "mp3";
    return duration > 0 && !isGuess && !isPadded && !BeginsLate(format, stream);
}

// The samples that a decoder drops from the packet's start and end.
int64_t PaddingOf(const AVPacket& packet) {
    size_t size = 0;
    const uint8_t* counts = av_packet_get_side_data(&packet, AV_PKT_DATA_SKIP_SAMPLES, &size);
    return size >= 2 * sizeof(uint32_t) ? int64_t{AV_RL32(counts)} + AV_RL32(counts + sizeof(uint32_t)) : 0;
}

// In seconds, from the start of the stream's first packet to the end of its last. It decodes none.
std::optional<double> Measure(const ClipSource& source, AVMediaType type, bool useIndex = true) {
    const auto demuxer = Demuxer::Open(source);
    const AVStream* stream = demuxer ? demuxer->FindStream(type) : nullptr;
    if (!stream) {
        return std::nullopt;
    }
    AVFormatContext& format = demuxer->Format();
    const double tick = av_q2d(stream->time_base);
    std::optional<double> start;
    double end = 0;
    double padding = 0;
    int count = 0;
    for (const PacketPtr packet = NewPacket(); av_read_frame(&format, packet.get()) >= 0;) {
        if (packet->stream_index == stream->index) {
            const int64_t stamp = packet->pts == AV_NOPTS_VALUE ? packet->dts : packet->pts;
            const double time = stamp == AV_NOPTS_VALUE ? end : static_cast<double>(stamp) * tick;
            end = std::max(end, time + static_cast<double>(packet->duration) * tick);
            padding += static_cast<double>(PaddingOf(*packet)) / std::max(stream->codecpar->sample_rate, 1);
            ++count;
            if (count == 1 && useIndex && BeginsLate(format, *stream) && format.duration > 0) {  // near to the end
                av_seek_frame(&format, -1, format.start_time + format.duration, AVSEEK_FLAG_BACKWARD);
            }
            start = start.value_or(time);
        }
        av_packet_unref(packet.get());
    }
    if (count == 1 && useIndex) {  // this stream ends before the others, or the file before its index
        return Measure(source, type, /*useIndex=*/false);
    }
    return std::max(end - start.value_or(end) - padding, 0.0);
}

}

StreamDecoder::StreamDecoder(std::unique_ptr<Demuxer> demuxer, AVStream& stream, int threadCount)
    : m_demuxer(std::move(demuxer)),
      m_stream(stream),
      m_origin(m_demuxer->Origin()),
      m_duration(DurationOf(m_demuxer->Format(), stream)),
      m_tellsDuration(TellsDuration(m_demuxer->Format(), stream, m_duration)),
      m_threadCount(std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, threadCount)) {
    const AVFormatContext& format = m_demuxer->Format();
    for (AVStream* other : std::span(format.streams, format.nb_streams)) {
        other->discard = other == &stream ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
    }
}

std::unique_ptr<StreamDecoder> StreamDecoder::Open(std::unique_ptr<Demuxer> demuxer, AVStream& stream,
                                                   int threadCount) {
    std::unique_ptr<StreamDecoder> decoder(new StreamDecoder(std::move(demuxer), stream, threadCount));
    return decoder->OpenCodec() ? std::move(decoder) : nullptr;
}

bool StreamDecoder::OpenCodec() {
    const std::string failure = "Cannot decode " + m_demuxer->Path();
    const AVCodecParameters& parameters = *m_stream.codecpar;
    const AVCodec* kind = avcodec_find_decoder(parameters.codec_id);
    if (!kind) {
        return LogFailure(failure, avcodec_get_name(parameters.codec_id));
    }
    CodecPtr codec = NewCodec(kind);
    codec->pkt_timebase = m_stream.time_base;
    codec->thread_count = m_threadCount;
    codec->max_pixels = kMostVideoPixels;
    if (!Succeeded(avcodec_parameters_to_context(codec.get(), &parameters), failure) ||
        !Succeeded(avcodec_open2(codec.get(), kind, nullptr), failure)) {
        return false;
    }
    m_codec = std::move(codec);
    return true;
}

StreamDecoder::~StreamDecoder() {
    CloseCodec();
}

void StreamDecoder::CloseCodec() {
    const bool hadPictures = m_codec && m_codec->codec_type == AVMEDIA_TYPE_VIDEO;
    m_codec.reset();
    if (hadPictures) {
        TrimHeaps();
    }
}

double StreamDecoder::Duration() const {
    std::call_once(m_isMeasured, [this] {
        const AVMediaType type = m_stream.codecpar->codec_type;
        m_trueDuration = m_tellsDuration ? m_duration : Measure(m_demuxer->Source(), type).value_or(m_duration);
    });
    return m_trueDuration;
}

void StreamDecoder::Seek(double time) {
    if ((!m_codec && !OpenCodec()) || (time <= 0 && m_isAtBeginning)) {
        return;
    }
    const double goal = time > 0 ? time : -kDecodingLead;
    const double ticks = std::clamp((m_origin + goal) / av_q2d(m_stream.time_base), -kMostTicks, kMostTicks);
    const int64_t stamp = std::llround(ticks);
    // The second try takes the first key frame after the time. If that fails too, reading goes on where it is.
    if (av_seek_frame(&m_demuxer->Format(), m_stream.index, stamp, AVSEEK_FLAG_BACKWARD) >= 0 ||
        av_seek_frame(&m_demuxer->Format(), m_stream.index, stamp, 0) >= 0) {
        avcodec_flush_buffers(m_codec.get());
        m_isAtBeginning = m_isDraining = m_hasFailed = false;
        m_isTimed = true;
        m_lastTime = std::max(time, 0.0);
    }
}

FramePtr StreamDecoder::Decode() {
    m_isAtBeginning = false;
    FramePtr frame = NewFrame();
    while (m_codec && !m_demuxer->IsInterrupted()) {
        const int result = avcodec_receive_frame(m_codec.get(), frame.get());
        if (result == 0) {
            if (frame->color_trc == AVCOL_TRC_UNSPECIFIED) {
                frame->color_trc = m_stream.codecpar->color_trc;
            }
            m_lastTime = std::max(m_lastTime, TimeOf(*frame).value_or(0) + ToSeconds(HeldBackByCodec()));
            return frame;
        }
        if (m_isDraining) {
            break;
        }
        SendPacket();
    }
    return nullptr;
}

void StreamDecoder::SendPacket() {
    AVFormatContext& format = m_demuxer->Format();
    const int64_t from = avio_tell(format.pb);
    const int result = av_read_frame(&format, m_packet.get());
    if (result == AVERROR(EAGAIN) && avio_tell(format.pb) > from) {
        return;  // a long stretch without packets, which a transport stream searches piece by piece
    }
    if (result < 0) {
        if ((result != AVERROR_EOF || m_demuxer->IsCutShort(m_stream)) && !m_demuxer->IsInterrupted()) {
            m_hasFailed = !Succeeded(result, "The clip breaks off, " + m_demuxer->Path());
        }
        Drain();
        return;
    }
    if (m_packet->stream_index == m_stream.index && m_packet->size > 0) {
        m_isTimed = m_isTimed && m_packet->pts != AV_NOPTS_VALUE;
        if (IsBeyondEnd()) {
            Drain();
        } else {
            avcodec_send_packet(m_codec.get(), m_packet.get());
        }
    }
    av_packet_unref(m_packet.get());
}

// Tells the decoder to give up the frames that it holds back.
void StreamDecoder::Drain() {
    avcodec_send_packet(m_codec.get(), nullptr);
    m_isDraining = true;
}

// Packets come in the order of decoding, and none is shown before it is decoded. Pictures whose packets have no time,
// as in AVI or after a seek in a program stream, get theirs from later packets, so these must be decoded too.
bool StreamDecoder::IsBeyondEnd() const {
    return m_isTimed && m_packet->dts != AV_NOPTS_VALUE && ToSeconds(m_packet->dts) - m_origin > m_end;
}

bool StreamDecoder::HasFailed() const {
    return m_hasFailed || (LacksFrames() && !LogFailure("The clip breaks off", m_demuxer->Path()));
}

// Where its data are gone, a container may end without complaint, or give packets that hold nothing. So the clip is
// read once more if its last frame came long before the end: is there more for this stream, or nothing for any other?
// Where pictures begin late, the duration may count from the container's zero, so that the end does so too.
bool StreamDecoder::LacksFrames() const {
    constexpr double kLongestTail = 0.5;  // seconds; many a file is whole but for that
    const bool isGuess = m_demuxer->Format().duration_estimation_method != AVFMT_DURATION_FROM_STREAM;
    const AVStream* video = m_demuxer->FindStream(AVMEDIA_TYPE_VIDEO);
    const bool isSoundOfVideo = video && video != &m_stream;  // which may be shorter
    if (isSoundOfVideo || isGuess || std::min(m_duration, m_end) - m_lastTime <= kLongestTail) {
        return false;
    }
    double end = 0;
    const auto demuxer = Demuxer::Open(m_demuxer->Source());
    const PacketPtr packet = NewPacket();
    while (demuxer && !m_demuxer->IsInterrupted() && av_read_frame(&demuxer->Format(), packet.get()) >= 0) {
        const double tick = av_q2d(demuxer->Format().streams[packet->stream_index]->time_base);
        const int64_t stamp = packet->pts == AV_NOPTS_VALUE ? packet->dts : packet->pts;
        const double time = static_cast<double>(stamp) * tick;
        const bool isShown = packet->size > 0 && !(packet->flags & AV_PKT_FLAG_DISCARD);
        const bool isWanted = time > m_origin + m_lastTime + kLongestTail && time <= m_origin + m_end;
        if (packet->stream_index == m_stream.index && isShown && isWanted) {
            return true;
        }
        end = std::max(end, time + static_cast<double>(packet->duration) * tick);
        av_packet_unref(packet.get());
    }
    return m_duration - end > kLongestTail && !m_demuxer->IsInterrupted();
}

std::optional<double> StreamDecoder::TimeOf(const AVFrame& frame) const {
    if (frame.best_effort_timestamp == AV_NOPTS_VALUE) {
        return std::nullopt;
    }
    return ToSeconds(frame.best_effort_timestamp - HeldBackByCodec()) - m_origin;
}

// An AVI file has a packet for each tick, but does not tell when its frame is shown. So a frame gets the time of the
// packet that pushes it out of the codec, which holds back that many to put them in order.
int StreamDecoder::HeldBackByCodec() const {
    const bool isAvi = std::string_view(m_demuxer->Format().iformat->name) == "avi";
    return isAvi && m_codec ? m_codec->has_b_frames : 0;
}

}
