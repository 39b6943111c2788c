#pragma once

// The codec libraries, with owners for their objects.

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
}

#include <memory>
#include <string_view>

namespace morvik::platform {

// For the many objects that are freed through the address of their pointer.
template <class T, void (*Free)(T**)>
struct AvDeleter {
    void operator()(T* object) const { Free(&object); }
};
template <class T, void (*Free)(T**)>
using AvOwner = std::unique_ptr<T, AvDeleter<T, Free>>;

using CodecPtr = AvOwner<AVCodecContext, avcodec_free_context>;
using FramePtr = AvOwner<AVFrame, av_frame_free>;
using PacketPtr = AvOwner<AVPacket, av_packet_free>;

// Never null: a process that cannot get these few bytes ends.
CodecPtr NewCodec(const AVCodec* codec);
FramePtr NewFrame();
PacketPtr NewPacket();

// Of a video's pictures. It is what H.264 allows at its highest level: a small file can claim some that take gigabytes.
inline constexpr int64_t kMostVideoPixels = 8192 * 4352;

// Sends the libraries' own messages to our log, as debug messages: we report failures ourselves.
void CaptureLibavLog();

// Logs "<what>: <subject>" as an error. Returns false.
bool LogFailure(std::string_view what, std::string_view subject);

// Whether a library's result is a success. If not, logs "<what>: <the reason>".
bool Succeeded(int result, std::string_view what);

}
