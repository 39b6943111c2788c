#pragma once

#include "codecs/writing/PendingFile.h"

#include <mutex>

namespace morvik::platform {

// The container of a film that is being written, with its index at the front. Every failure is logged.
// Streams are added and the file is begun on one thread; from then on each encoder may have a thread of its own.
class Mp4File {
public:
    // Null on failure.
    static std::unique_ptr<Mp4File> Create(const std::string& path);

    // Opens the encoder, which must be set up, and gives it a stream. Null on failure.
    AVStream* AddStream(AVCodecContext& encoder);
    bool Begin();

    // Gives the encoder a frame, or with null the end, and writes the packets that come of it.
    bool Encode(AVCodecContext& encoder, const AVStream& stream, const AVFrame* frame);

    // Both leave it closed. Only Finish leaves a file.
    bool Finish();
    void Abandon();

private:
    static void FreeFormat(AVFormatContext** format) { avformat_free_context(*format); }

    bool Write(AVPacket& packet);

    std::mutex m_mutex;
    std::unique_ptr<PendingFile> m_file;  // null once it is closed
    AvOwner<AVFormatContext, FreeFormat> m_format;
};

}
