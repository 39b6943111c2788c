#pragma once

#include "graphics/MediaCodecWindow.h"
#include "media/IMediaEncoder.h"
#include "media/android/MediaClasses.h"

#include "core/threads/Mutex.h"
#include "core/threads/Thread.h"

#include <atomic>

namespace morvik::tilano {

// A Java MediaWriter, whose surface is the window. After every swap a thread of its own has the writer take the frame,
// lets the next swap through, and then has it encode the sound up to the same time.
class MediaEncoderAndroid final : public IMediaEncoder {
public:
    MediaEncoderAndroid();
    // Cancels.
    ~MediaEncoderAndroid() override;

    bool Create(const String& path, const EncoderSettings& settings) override;
    Ref<WindowHandle> GetWindow(int width, int height) override;
    Ref<IMediaEncoderSource> AttachAudioSource(const Ref<IMediaReaderTrack>& track) override;
    void DetachAudioSource(const Ref<IMediaEncoderSource>& source) override;
    bool HasFailed() const override { return m_hasFailed; }
    bool Finalize() override;
    void Cancel() override;

private:
    class EncoderSource;

    void WaitForFrameConsumed() const;
    bool OnFrameReady();

    int Process();
    void WaitForNewFrame();
    void EncodeVideoFrame_Locked();
    void EncodeAudio_Locked();
    double ProcessTrack(MediaTrackType track) const { return m_writer.Call<double>("processTrack", track); }

    void Close(bool cancel);

    jni::Object<mediaWriterClass> m_writer;  // empty once it is closed
    Ref<MediaCodecWindow> m_window;
    std::atomic<bool> m_isOpen = false;
    std::atomic<bool> m_hasFailed = false;
    bool m_isComplete = false;

    Mutex m_mutex;  // keeps attaching and detaching out of a frame's encoding
    Ref<Thread> m_thread;
    ManualResetEvent m_frameConsumed;
    Event m_wakeUp;
    std::atomic<bool> m_hasNewFrame = false;
    std::atomic<bool> m_stop = false;

    // The thread's, in seconds.
    double m_videoTime = 0;
    double m_audioTime = 0;
};

}
