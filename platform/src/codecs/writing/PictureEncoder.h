#pragma once

#include "codecs/writing/Mp4File.h"
#include "platform/Window.h"
#include "platform/codecs/FilmWriter.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <thread>

namespace morvik::platform {

// The H.264 stream of a film. A queue leads to a thread that converts the frames and feeds the encoder, which
// has more threads of its own. Any thread may use it, and one at a time may end it.
class PictureEncoder {
public:
    // Null, with a message in the log, on failure. The file must outlive the encoder.
    static std::unique_ptr<PictureEncoder> Open(Mp4File& file, const FilmSettings& settings);
    ~PictureEncoder();

    // Waits while the queue is full. False once the encoder has been ended; after a failure frames are only dropped.
    bool Push(Frame frame);
    // Those of the film so far, the queued ones among them.
    int64_t FrameCount() const { return m_frameCount; }
    bool HasFailed() const { return m_hasFailed; }

    // Encodes all that was pushed. False when any of it is missing from the file.
    bool Finish();
    void Abandon();

private:
    struct QueuedFrame {
        std::shared_ptr<const Pixels> pixels;
        int64_t index = 0;
    };

    PictureEncoder(Mp4File& file, const FilmSettings& settings, const AVCodec* codec);

    void Run();
    QueuedFrame Pop();
    bool Take(const QueuedFrame& frame);
    bool EncodePictureUpTo(int64_t end);
    void Close();

    Mp4File& m_file;
    const FilmSettings m_settings;

    // The thread's, while it runs.
    const CodecPtr m_codec;
    const AVStream* m_stream = nullptr;
    const FramePtr m_picture = NewFrame();  // the newest; it waits for the next, which may replace it
    bool m_hasPicture = false;
    int64_t m_encodedCount = 0;

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<QueuedFrame> m_queue;
    bool m_isClosed = false;
    std::atomic<int64_t> m_frameCount = 0;
    std::atomic<bool> m_hasFailed = false;
    std::thread m_thread;
};

}
