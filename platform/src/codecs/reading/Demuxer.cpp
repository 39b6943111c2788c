/*
 * Opens a byte range of a file as a libav container and answers questions about it. OpenFile
 * settles the range before OpenContainer, which already pulls bytes through ReadBytes and
 * SeekBytes. To the libraries the clip begins at 0 and ends at m_length; m_offset is added only
 * where the file is read. The callbacks share m_position, while the checks for missing bytes read
 * at places of their own and leave it alone.
 */
#include "codecs/reading/Demuxer.h"

extern "C" {
#include <libavutil/intreadwrite.h>
}

#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <span>
#include <string_view>
#include <vector>

namespace morvik::platform {
namespace {

constexpr int kBufferSize = 64 * 1024;

// What cameras and music players write. Among the kinds left out are all the playlists.
constexpr char kContainers[] = "mov,matroska,avi,mpeg,mpegts,mpegvideo,mp3,aac,ogg,wav,flac";

// It tries the decoders, which get our limit.
int FindStreamInfo(AVFormatContext& format) {
    std::vector<AVDictionary*> options(format.nb_streams);
    for (AVDictionary*& option : options) {
        av_dict_set_int(&option, "max_pixels", kMostVideoPixels, 0);
    }
    const int result = avformat_find_stream_info(&format, options.data());
    // The library leaves in each dictionary the options that it did not use, so they are freed
    // here, whatever the result.
    std::ranges::for_each(options, [](AVDictionary*& option) { av_dict_free(&option); });
    return result;
}

int RefuseToOpen(AVFormatContext*, AVIOContext**, const char*, int, AVDictionary**) {
    return AVERROR(EPERM);
}

}

std::unique_ptr<Demuxer> Demuxer::Open(const ClipSource& source) {
    CaptureLibavLog();
    auto demuxer = std::make_unique<Demuxer>();
    return demuxer->OpenFile(source) && demuxer->OpenContainer() ? std::move(demuxer) : nullptr;
}

bool Demuxer::OpenFile(const ClipSource& source) {
    m_source = source;
    m_file = RegularFile::Open(Path());
    if (!m_file) {
        return LogFailure("No such clip", Path());
    }
    const int64_t size = m_file->Size();
    m_offset = std::clamp<int64_t>(source.offset, 0, size);
    m_length = source.length.value_or(size - m_offset);
    // The clamp has changed an offset outside the file, which shows here. Comparing with what
    // remains avoids a sum that could overflow: in 1000 bytes, offset 900 leaves 100, so a length
    // of 200 is refused.
    if (m_offset != source.offset || m_length < 0 || m_length > size - m_offset) {
        return LogFailure("The clip lies outside its file", Path());
    }
    return true;
}

bool Demuxer::OpenContainer() {
    auto* buffer = static_cast<uint8_t*>(av_malloc(kBufferSize));
    m_io.reset(buffer ? avio_alloc_context(buffer, kBufferSize, 0, this, ReadBytes, nullptr, SeekBytes) : nullptr);
    AVFormatContext* format = m_io ? avformat_alloc_context() : nullptr;
    if (!format) {
        return LogFailure("No memory for the clip", Path());
    }
    // Set before opening, this marks the I/O as ours, so closing the format leaves it to m_io,
    // which is declared earlier and so destroyed later.
    format->pb = m_io.get();
    format->io_open = RefuseToOpen;
    av_opt_set(format, "format_whitelist", kContainers, 0);

    const int result = avformat_open_input(&format, "", nullptr, nullptr);  // frees the context when it fails
    m_format.reset(format);
    const std::string failure = "Cannot read the clip " + Path();
    if (!Succeeded(result, failure)) {
        return false;
    }
    // The container's own transfer must be noted before FindStreamInfo, which can overwrite it.
    AVStream* video = FindStream(AVMEDIA_TYPE_VIDEO);
    const auto transfer = video ? video->codecpar->color_trc : AVCOL_TRC_UNSPECIFIED;
    if (!Succeeded(FindStreamInfo(*format), failure)) {
        return false;
    }
    // Probing leaves what the bitstream tells, and that may be nothing.
    if (video && video->codecpar->color_trc == AVCOL_TRC_UNSPECIFIED) {
        video->codecpar->color_trc = transfer;
    }
    return true;
}

AVStream* Demuxer::FindStream(AVMediaType type) const {
    for (AVStream* stream : std::span(m_format->streams, m_format->nb_streams)) {
        if (stream->codecpar->codec_type == type && !(stream->disposition & AV_DISPOSITION_ATTACHED_PIC)) {
            return stream;
        }
    }
    return nullptr;
}

// A video stream without a known start gives 0, and the sound is not asked instead. A start of
// 3000 in ticks of 1/90000 gives 0.033.
double Demuxer::Origin() const {
    const AVStream* video = FindStream(AVMEDIA_TYPE_VIDEO);
    const AVStream* stream = video ? video : FindStream(AVMEDIA_TYPE_AUDIO);
    const bool isKnown = stream && stream->start_time != AV_NOPTS_VALUE;
    return isKnown ? static_cast<double>(stream->start_time) * av_q2d(stream->time_base) : 0;
}

bool Demuxer::IsCutShort(AVStream& stream) const {
    // For an empty index this asks for entry -1, and the library returns null.
    const AVIndexEntry* last = avformat_index_get_entry(&stream, avformat_index_get_entries_count(&stream) - 1);
    return (last && last->pos > m_length - last->size) || LengthInWavHeader() > m_length ||
           EndOfLastOggPage() > m_length;
}

int64_t Demuxer::LengthInWavHeader() const {
    constexpr uint32_t open = 0x7ffff000;  // or more, as written by programs that cannot go back
    std::array<uint8_t, 2 * sizeof(uint32_t)> header;
    const bool isWav = std::string_view(m_format->iformat->name) == "wav" &&
                       pread(m_file->Descriptor(), header.data(), header.size(), m_offset) == std::ssize(header);
    const uint32_t length = isWav ? AV_RL32(&header[sizeof(uint32_t)]) : 0;
    return length < open ? length : 0;
}

int64_t Demuxer::EndOfLastOggPage() const {
    constexpr int64_t headerSize = 27;  // its last byte counts the sizes that follow, of a byte each
    constexpr int64_t largestPage = headerSize + UINT8_MAX + UINT8_MAX * UINT8_MAX;
    // The largest page has 27 + 255 + 65025 = 65307 bytes, so a tail of that size reaches back to
    // the start of the last page, even if that is cut.
    const int64_t tailSize = std::min(m_length, largestPage);
    // The zeros at the end keep the accesses below inside the string: a match at tailSize - 4 has
    // its count at tailSize + 22.
    std::string tail(tailSize + headerSize, '\0');  // there may be less than a header
    const int64_t start = m_length - tailSize;
    const bool isRead = std::string_view(m_format->iformat->name) == "ogg" &&
                        pread(m_file->Descriptor(), tail.data(), tailSize, m_offset + start) == tailSize;
    const size_t page = isRead ? tail.rfind("OggS") : std::string::npos;
    if (page == std::string::npos) {
        return 0;
    }
    const auto sizeCount = static_cast<uint8_t>(tail[page + headerSize - 1]);
    int64_t end = start + page + headerSize + sizeCount;
    // The cast matters where char is signed, as 255 would count as -1. If the table itself is cut,
    // substr yields fewer sizes, but sizeCount has already put the end beyond the clip.
    for (const char size : std::string_view(tail).substr(page + headerSize, sizeCount)) {
        end += static_cast<uint8_t>(size);
    }
    return end;
}

// The library may have replaced the buffer that it was given, so the current one is freed, and
// before the context that points to it.
void Demuxer::FreeIo(AVIOContext** io) {
    av_freep(&(*io)->buffer);
    avio_context_free(io);
}

int Demuxer::ReadBytes(void* demuxer, uint8_t* destination, int count) {
    auto& self = *static_cast<Demuxer*>(demuxer);
    if (self.m_isInterrupted) {
        return AVERROR_EXIT;
    }
    if (self.m_position >= self.m_length) {
        return AVERROR_EOF;
    }
    // Bytes of the file behind the clip stay hidden: at 900 of 1000, a request for 65536 gets at
    // most 100.
    const auto wanted = static_cast<size_t>(std::min<int64_t>(count, self.m_length - self.m_position));
    const ssize_t read =
        TEMP_FAILURE_RETRY(pread(self.m_file->Descriptor(), destination, wanted, self.m_offset + self.m_position));
    if (read <= 0) {
        return AVERROR(read == 0 ? ENODATA : errno);  // 0: the file has been cut since it was opened
    }
    self.m_position += read;
    return static_cast<int>(read);
}

// The libraries ask only for the size and for absolute positions.
int64_t Demuxer::SeekBytes(void* demuxer, int64_t position, int whence) {
    auto& self = *static_cast<Demuxer*>(demuxer);
    if (whence & AVSEEK_SIZE) {
        return self.m_length;
    }
    if ((whence & ~AVSEEK_FORCE) != SEEK_SET || position < 0) {
        return AVERROR(EINVAL);
    }
    // A position beyond the end is accepted; the next read there reports the end.
    self.m_position = position;
    return position;
}

}
