/*
 * Creates the codec libraries' objects, ending the process when memory runs out, and brings
 * failures and the libraries' own messages to the Android log under one tag. The two functions
 * that report failures return a bool, so a caller can test or return the outcome in the same
 * expression.
 */
#include "codecs/Libav.h"

#include "android/log.h"

#include <array>
#include <cstdlib>
#include <mutex>

namespace morvik::platform {
namespace {

constexpr char kTag[] = "Codecs";

template <class T>
T* Required(T* object) {
    if (!object) {
        __android_log_print(ANDROID_LOG_FATAL, kTag, "Out of memory");
        std::abort();
    }
    return object;
}

// Lower levels are graver, so this passes warnings and everything worse. A message longer than the
// array is cut.
void ForwardMessage(void* source, int level, const char* format, va_list arguments) {
    if (level <= AV_LOG_WARNING) {
        std::array<char, 512> line;
        int withPrefix = 1;
        av_log_format_line(source, level, format, arguments, line.data(), line.size(), &withPrefix);
        // Through "%s", as a percent sign in the finished line would otherwise be read as a
        // format.
        __android_log_print(ANDROID_LOG_DEBUG, kTag, "%s", line.data());
    }
}

}

CodecPtr NewCodec(const AVCodec* codec) {
    return CodecPtr(Required(avcodec_alloc_context3(codec)));
}

FramePtr NewFrame() {
    return FramePtr(Required(av_frame_alloc()));
}

PacketPtr NewPacket() {
    return PacketPtr(Required(av_packet_alloc()));
}

// The callback is one for the whole process, so setting it once is enough.
void CaptureLibavLog() {
    static std::once_flag once;
    std::call_once(once, av_log_set_callback, ForwardMessage);
}

bool LogFailure(std::string_view what, std::string_view subject) {
    // A string_view need not end in a zero, hence the explicit lengths.
    __android_log_print(ANDROID_LOG_ERROR, kTag, "%.*s: %.*s", static_cast<int>(what.size()), what.data(),
                        static_cast<int>(subject.size()), subject.data());
    return false;
}

bool Succeeded(int result, std::string_view what) {
    // Libav's errors are negative; a positive result can be a count.
    if (result >= 0) {
        return true;
    }
    std::array<char, AV_ERROR_MAX_STRING_SIZE> reason;
    return LogFailure(what, av_make_error_string(reason.data(), reason.size(), result));
}

}
