#pragma once

#include "assets/RegularFile.h"
#include "codecs/Libav.h"
#include "platform/codecs/ClipSource.h"

#include <atomic>

namespace morvik::platform {

// A clip's container. The libraries get its bytes from here and can open nothing themselves, whatever its name or its
// content says. One thread at a time, but for Interrupt.
class Demuxer {
public:
    // Null, with a message in the log, unless the source holds a container of a known kind.
    static std::unique_ptr<Demuxer> Open(const ClipSource& source);

    AVFormatContext& Format() const { return *m_format; }
    const ClipSource& Source() const { return m_source; }
    const std::string& Path() const { return m_source.path; }

    // Null when there is none. A cover picture is no video.
    AVStream* FindStream(AVMediaType type) const;
    // The time stamp, in seconds, of the first picture, or else of the first sample.
    double Origin() const;
    // Whether the stream's index, a WAV file's header or an Ogg file's last page tells of bytes beyond the clip's end.
    bool IsCutShort(AVStream& stream) const;

    // Makes every further read fail.
    void Interrupt() { m_isInterrupted = true; }
    bool IsInterrupted() const { return m_isInterrupted; }

private:
    static void FreeIo(AVIOContext** io);
    static int ReadBytes(void* demuxer, uint8_t* destination, int count);
    static int64_t SeekBytes(void* demuxer, int64_t position, int whence);

    bool OpenFile(const ClipSource& source);
    bool OpenContainer();
    // 0 in other files, and where it is left open. The libraries silently go by what is there.
    int64_t LengthInWavHeader() const;
    // 0 in other files.
    int64_t EndOfLastOggPage() const;

    ClipSource m_source;
    std::unique_ptr<RegularFile> m_file;
    int64_t m_offset = 0;  // of the clip in the file
    int64_t m_length = 0;
    int64_t m_position = 0;  // in the clip
    std::atomic<bool> m_isInterrupted = false;
    AvOwner<AVIOContext, FreeIo> m_io;
    AvOwner<AVFormatContext, avformat_close_input> m_format;
};

}
