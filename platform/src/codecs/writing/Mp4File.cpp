/*
 * Feeds frames to encoders and interleaves their packets in one MP4 file. Create ties the
 * container to a pending file, AddStream must come before Begin, and Begin before Encode. The lock
 * covers writing and closing but not encoding, so encoders can work in parallel. A null m_file
 * marks the end, after which Write refuses packets.
 */
#include "codecs/writing/Mp4File.h"

namespace morvik::platform {
namespace {

constexpr char kWriteFailure[] = "Cannot write the film";
constexpr char kEncodeFailure[] = "Cannot encode the film";

}

std::unique_ptr<Mp4File> Mp4File::Create(const std::string& path) {
    CaptureLibavLog();
    auto mp4 = std::make_unique<Mp4File>();
    mp4->m_file = PendingFile::Create(path);
    AVFormatContext* format = nullptr;
    if (!mp4->m_file || !Succeeded(avformat_alloc_output_context2(&format, nullptr, "mp4", mp4->m_file->Url().c_str()),
                                   kWriteFailure)) {
        return nullptr;
    }
    mp4->m_format.reset(format);
    format->pb = mp4->m_file->Output();
    // To move the index to the front, the muxer reads the file again by the URL given above.
    av_opt_set(format->priv_data, "movflags", "+faststart", 0);
    return mp4;
}

AVStream* Mp4File::AddStream(AVCodecContext& encoder) {
    // Must be set before the encoder is opened: MP4 keeps the codec's headers in the container,
    // not in the packets.
    encoder.flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    if (!Succeeded(avcodec_open2(&encoder, nullptr, nullptr), kEncodeFailure)) {
        return nullptr;
    }
    AVStream* stream = avformat_new_stream(m_format.get(), nullptr);
    if (!Succeeded(stream ? avcodec_parameters_from_context(stream->codecpar, &encoder) : AVERROR(ENOMEM),
                   kWriteFailure)) {
        return nullptr;
    }
    // Only a wish; writing the header may change it, which is why Encode rescales each packet.
    stream->time_base = encoder.time_base;
    return stream;
}

bool Mp4File::Begin() {
    return Succeeded(avformat_write_header(m_format.get(), nullptr), kWriteFailure);
}

bool Mp4File::Encode(AVCodecContext& encoder, const AVStream& stream, const AVFrame* frame) {
    if (!Succeeded(avcodec_send_frame(&encoder, frame), kEncodeFailure)) {
        return false;
    }
    const PacketPtr packet = NewPacket();
    int result = 0;
    while ((result = avcodec_receive_packet(&encoder, packet.get())) == 0) {
        if (encoder.codec_type == AVMEDIA_TYPE_VIDEO) {
            packet->duration = 1;  // the encoder leaves it open, and the last picture would last no time
        }
        packet->stream_index = stream.index;
        av_packet_rescale_ts(packet.get(), encoder.time_base, stream.time_base);
        if (!Write(*packet)) {
            return false;
        }
    }
    // EAGAIN means that the encoder wants another frame, and EOF that it is drained after a null
    // frame.
    return result == AVERROR(EAGAIN) || result == AVERROR_EOF || Succeeded(result, kEncodeFailure);
}

bool Mp4File::Write(AVPacket& packet) {
    std::lock_guard lock(m_mutex);
    return m_file && Succeeded(av_interleaved_write_frame(m_format.get(), &packet), kWriteFailure);
}

bool Mp4File::Finish() {
    std::lock_guard lock(m_mutex);
    // Taken out first, so that it is closed whatever follows. If the trailer fails, Commit is
    // skipped and the file is deleted on return.
    const auto file = std::move(m_file);
    return file && Succeeded(av_write_trailer(m_format.get()), kWriteFailure) && file->Commit();
}

void Mp4File::Abandon() {
    std::lock_guard lock(m_mutex);
    m_file.reset();
}

}
