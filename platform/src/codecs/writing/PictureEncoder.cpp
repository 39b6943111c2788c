/*
 * Turns time-stamped frames into a stream with a constant frame rate. Push gives each frame an
 * index and queues it, and the thread in Run pops it and converts it into m_picture. A picture is
 * encoded only when the next one or Finish shows how long it lasts, and is repeated to fill gaps.
 * Finish and Abandon both close the queue and join the thread; after that the caller's thread may
 * use the codec.
 */
#include "codecs/writing/PictureEncoder.h"

#include "codecs/writing/Bt709.h"
#include "platform/codecs/X264Settings.h"

#include <pthread.h>

#include <algorithm>
#include <cmath>

namespace morvik::platform {
namespace {

constexpr char kFailure[] = "Cannot encode the pictures";
constexpr size_t kQueueLength = 12;          // x264 takes frames in bursts, and drawing should not wait for the next
constexpr int kLongestKeyFrameInterval = 2;  // seconds
constexpr int64_t kLongestGap = 600;         // seconds; a stamp further ahead comes from another clock
constexpr double kNanosecondsPerSecond = 1e9;

}

PictureEncoder::PictureEncoder(Mp4File& file, const FilmSettings& settings, const AVCodec* codec)
    : m_file(file), m_settings(settings), m_codec(NewCodec(codec)) {
    m_picture->width = m_codec->width = settings.width;
    m_picture->height = m_codec->height = settings.height;
    m_picture->format = m_codec->pix_fmt = AV_PIX_FMT_YUV420P;
    m_codec->colorspace = AVCOL_SPC_BT709;
    m_codec->color_primaries = AVCOL_PRI_BT709;
    m_codec->color_trc = AVCOL_TRC_BT709;
    m_codec->color_range = AVCOL_RANGE_MPEG;
    // One tick is one frame, so a frame's index serves as its pts.
    m_codec->time_base = {1, settings.fps};
    m_codec->framerate = {settings.fps, 1};
    m_codec->bit_rate = settings.videoBitrate;
    const int interval = settings.keyFrameInterval > 0 ? settings.keyFrameInterval : kLongestKeyFrameInterval;
    // At 30 fps an interval of 5 is cut to 2 and gives 60 frames, while 1 gives 30. Zero or less
    // also means 2.
    m_codec->gop_size = settings.fps * std::min(interval, kLongestKeyFrameInterval);
    m_codec->thread_count = 0;  // as many as suit the machine
    av_opt_set(m_codec->priv_data, "preset", kX264Preset, 0);
    av_opt_set(m_codec->priv_data, "x264-params", kX264Params, 0);
}

std::unique_ptr<PictureEncoder> PictureEncoder::Open(Mp4File& file, const FilmSettings& settings) {
    const AVCodec* codec = avcodec_find_encoder_by_name("libx264");
    if (!codec) {
        LogFailure(kFailure, "libavcodec was built without x264");
        return nullptr;
    }
    std::unique_ptr<PictureEncoder> encoder(new PictureEncoder(file, settings, codec));
    encoder->m_stream = file.AddStream(*encoder->m_codec);
    if (!encoder->m_stream || !Succeeded(av_frame_get_buffer(encoder->m_picture.get(), 0), kFailure)) {
        return nullptr;
    }
    // Last, because the thread uses the stream and the picture's buffer without a lock.
    encoder->m_thread = std::thread(&PictureEncoder::Run, encoder.get());
    return encoder;
}

PictureEncoder::~PictureEncoder() {
    Abandon();
}

bool PictureEncoder::Push(Frame frame) {
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [&] { return m_queue.size() < kQueueLength || m_isClosed; });
    if (m_isClosed || m_hasFailed) {
        return !m_isClosed;
    }
    const int64_t stamped = std::llround(static_cast<double>(frame.timeNs) / kNanosecondsPerSecond * m_settings.fps);
    // Never before the newest index, so a late frame replaces the newest one. At 30 fps, 40 ms and
    // 45 ms give 1.2 and 1.35, both index 1, and the second picture wins.
    const int64_t index = std::max({stamped, m_frameCount - 1, int64_t{0}});
    if (frame.pixels->Width() != m_settings.width || frame.pixels->Height() != m_settings.height ||
        index - m_frameCount > kLongestGap * m_settings.fps) {
        LogFailure(kFailure, "the size or the time of a frame does not fit the film");
        m_hasFailed = true;
        return true;
    }
    m_frameCount = index + 1;
    m_queue.push_back({std::move(frame.pixels), index});
    m_changed.notify_all();
    return true;
}

// Without pixels when the queue is closed and empty.
PictureEncoder::QueuedFrame PictureEncoder::Pop() {
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [&] { return !m_queue.empty() || m_isClosed; });
    // Closing alone doesn't end the thread: what is queued still comes out first, which Finish
    // relies on.
    if (m_queue.empty()) {
        return {};
    }
    QueuedFrame frame = std::move(m_queue.front());
    m_queue.pop_front();
    m_changed.notify_all();
    return frame;
}

void PictureEncoder::Run() {
    pthread_setname_np(pthread_self(), "PictureEncoder");
    for (QueuedFrame frame = Pop(); frame.pixels; frame = Pop()) {
        // After a failure the loop goes on and drops frames, so that a Push waiting for room wakes
        // up.
        if (!m_hasFailed && !Take(frame)) {
            m_hasFailed = true;
        }
    }
}

bool PictureEncoder::Take(const QueuedFrame& frame) {
    // The first picture also fills the time before it, and so must wait whatever its index.
    if (m_hasPicture && !EncodePictureUpTo(frame.index)) {
        return false;
    }
    // The encoder may still hold the buffer of earlier frames; then this gives the picture a new
    // one.
    if (!Succeeded(av_frame_make_writable(m_picture.get()), kFailure)) {
        return false;
    }
    ConvertToBt709(*frame.pixels, *m_picture);
    m_hasPicture = true;
    return true;
}

bool PictureEncoder::EncodePictureUpTo(int64_t end) {
    for (; m_encodedCount < end; ++m_encodedCount) {
        m_picture->pts = m_encodedCount;
        // Checked for every repetition, so that Abandon needn't wait for a long gap to be filled.
        if (m_hasFailed || !m_file.Encode(*m_codec, *m_stream, m_picture.get())) {
            return false;
        }
    }
    return true;
}

bool PictureEncoder::Finish() {
    Close();
    if (m_frameCount == 0) {
        return LogFailure(kFailure, "there are none");
    }
    // The newest picture is still waiting and is encoded here, before the null frame drains the
    // encoder.
    return !m_hasFailed && EncodePictureUpTo(m_frameCount) && m_file.Encode(*m_codec, *m_stream, nullptr);
}

void PictureEncoder::Abandon() {
    // Set before closing, so that the thread drops the queue instead of encoding it.
    m_hasFailed = true;
    Close();
}

void PictureEncoder::Close() {
    {
        // The lock ends before the join, because the thread needs it in Pop. Setting the flag
        // under it keeps a waiting thread from missing the change.
        std::lock_guard lock(m_mutex);
        m_isClosed = true;
    }
    m_changed.notify_all();
    if (m_thread.joinable()) {
        m_thread.join();
    }
}

}
