/*
 * Encodes pictures drawn into a window, and sound from attached tracks, through a Java writer.
 * Hooks on the window's swaps tie the renderer to an encoder thread: before a swap the renderer
 * waits until the last picture is consumed, and after it the thread is woken. Create has to
 * succeed before swaps are encoded, and Finalize or Cancel ends the work.
 */
#include "media/android/MediaEncoderAndroid.h"

#include "media/MediaStatistics.h"
#include "media/android/MediaReaderTrackAndroid.h"

#include "core/diagnostics/Trace.h"

#include <android/native_window.h>

namespace morvik::tilano {
namespace {

using JavaAudioMixer = jni::Object<audioMixerClass>;

// The fields are found by their Java names and types, so a change on one side needs the same
// change on the other.
jni::Object<encoderSettingsClass> ToJava(const IMediaEncoder::EncoderSettings& settings) {
    const jni::Object<encoderSettingsClass> java(encoderSettingsClass->AllocInstance());
    java.GetField<int>("width").Set(settings.width);
    java.GetField<int>("height").Set(settings.height);
    java.GetField<int>("videoBitrate").Set(settings.videoBitrate);
    java.GetField<int>("audioBitrate").Set(settings.audioBitrate);
    java.GetField<int>("fps").Set(settings.fps);
    java.GetField<int>("keyFrameInterval").Set(settings.keyFrameInterval);
    java.GetField<int>("bitmapStart").Set(settings.bitmapStart);
    java.GetField<int>("bitmapCount").Set(settings.bitmapCount);
    return java;
}

}

class MediaEncoderAndroid::EncoderSource final : public IMediaEncoderSource {
public:
    explicit EncoderSource(const JavaAudioMixer& javaMixer) : mixer(javaMixer) {}

    void SetVolume(RealFloat volume) override { mixer.Call("setVolume", volume); }

    const JavaAudioMixer mixer;  // empty when the writer refused the track
};

Ref<IMediaEncoder> IMediaEncoder::New() {
    return MakeRef<MediaEncoderAndroid>();
}

MediaEncoderAndroid::MediaEncoderAndroid() : m_writer(mediaWriterClass.NewInstance()) {}

MediaEncoderAndroid::~MediaEncoderAndroid() {
    Cancel();
}

bool MediaEncoderAndroid::Create(const String& path, const EncoderSettings& settings) {
    if (!m_writer.Call<bool>("open", path, ToJava(settings))) {
        return false;
    }
    m_frameConsumed.Signal();  // the first frame has none to wait for
    m_isOpen = true;
    return true;
}

Ref<WindowHandle> MediaEncoderAndroid::GetWindow(int, int) {
    // The window is made once and then handed out again. The size asked for is ignored, since the
    // surface is the writer's.
    if (!m_window) {
        const auto surface = m_writer.Call<jni::Object<jni::android::view::Surface>>("getSurface");
        m_window = MakeRef<MediaCodecWindow>(ANativeWindow_fromSurface(jni::VM::GetEnv(), surface.Get()));
        if (m_writer.IsSet()) {
            m_window->SetPreSwapHook([this] { WaitForFrameConsumed(); });
            m_window->SetPostSwapHook([this] { return OnFrameReady(); });
        }
    }
    return m_window;
}

Ref<IMediaEncoderSource> MediaEncoderAndroid::AttachAudioSource(const Ref<IMediaReaderTrack>& track) {
    AutoLock lock(m_mutex);
    const JavaMediaTrack javaTrack = MediaReaderTrackAndroid::JavaTrackOf(track);
    return MakeRef<EncoderSource>(m_writer.Call<JavaAudioMixer>("attachAudioSource", javaTrack));
}

void MediaEncoderAndroid::DetachAudioSource(const Ref<IMediaEncoderSource>& source) {
    AutoLock lock(m_mutex);
    // A source of another class, or null, has no mixer here and is ignored.
    if (const auto* ours = dynamic_cast<const EncoderSource*>(source.get())) {
        m_writer.Call("detachAudioSource", ours->mixer);
    }
}

// Without a writer that is open, nobody would ever consume a frame.
void MediaEncoderAndroid::WaitForFrameConsumed() const {
    if (m_isOpen) {
        m_frameConsumed.Wait();
    }
}

bool MediaEncoderAndroid::OnFrameReady() {
    if (!m_isOpen) {
        return false;
    }
    // The first swap starts the thread, so an encoder that never got a picture has none to stop.
    if (!m_thread) {
        m_thread = new Thread(this, &MediaEncoderAndroid::Process, u"MediaEncoderAndroid::Process");
        m_thread->Start();
    }
    // The reset has to come before the frame is announced. The other way round, the thread could
    // consume the frame and signal first, and the late reset would wipe that out and leave the
    // next swap waiting.
    m_frameConsumed.Reset();
    m_hasNewFrame = true;
    m_wakeUp.Signal();
    return true;
}

int MediaEncoderAndroid::Process() {
    Debug::Trace(TraceLevel::Debug, "Encoder video thread started\n");
    for (bool stop = false; !stop;) {
        WaitForNewFrame();
        stop = m_stop;  // asked first, so that a frame which was swapped before the stop is not missed
        // If a swap and Close both come before the thread wakes, one pass serves both: stop is
        // already true, the frame is still encoded, and then the loop ends.
        if (m_hasNewFrame.exchange(false)) {
            AutoLock lock(m_mutex);
            EncodeVideoFrame_Locked();
            // Signalled even when the picture failed, or the renderer would hang at its next swap.
            m_frameConsumed.Signal();
            EncodeAudio_Locked();
        }
    }
    Debug::Trace(TraceLevel::Debug, "Encoder video thread exiting\n");
    return 0;
}

void MediaEncoderAndroid::WaitForNewFrame() {
    const TimeLog::Scope timed(stats::ZarvoExporter_WaitForNewVideoFrame);
    m_wakeUp.Wait();
}

void MediaEncoderAndroid::EncodeVideoFrame_Locked() {
    const TimeLog::Scope timed(stats::ZarvoExporter_EncodeVideoFrame);
    const double time = ProcessTrack(MediaTrackType::Video);
    // A negative time means failure. The old m_videoTime is kept, so the sound is not driven past
    // the last good picture.
    if (time < 0) {
        Debug::Trace(TraceLevel::Error, "Failed to encode a video frame\n");
        m_hasFailed = true;
        return;
    }
    m_videoTime = time;
}

void MediaEncoderAndroid::EncodeAudio_Locked() {
    // The sound may end up slightly ahead. With a picture at 0.04 and sound steps of 0.023
    // seconds, it goes to 0.023 and 0.046 and stops; a picture at 0.08 then takes it to 0.069 and
    // 0.092.
    while (m_audioTime < m_videoTime) {
        const TimeLog::Scope timed(stats::ZarvoExporter_EncodeAudio);
        const double time = ProcessTrack(MediaTrackType::Audio);
        if (time <= m_audioTime) {  // a writer that stands still has failed too
            Debug::Trace(TraceLevel::Error, "Failed to encode an audio frame\n");
            m_hasFailed = true;
            return;
        }
        m_audioTime = time;
    }
}

bool MediaEncoderAndroid::Finalize() {
    Close(false);
    // True only if the writer was released without a Java exception. Frames that failed to encode
    // are reported by HasFailed instead.
    return m_isComplete;
}

void MediaEncoderAndroid::Cancel() {
    Close(true);
}

void MediaEncoderAndroid::Close(bool cancel) {
    // Cleared first, so that swaps from now on neither wait nor announce a frame.
    m_isOpen = false;
    if (m_thread) {
        // Set before the signal: a thread that woke up too early would see no stop and go back to
        // waiting.
        m_stop = true;
        m_wakeUp.Signal();
        // The thread takes m_mutex for each frame, so it has to be waited for before the lock
        // below, and it uses the writer, so it has to end before the release.
        m_thread->WaitForFinish();
        m_thread.reset();
    }
    if (m_window) {
        // The hooks hold a bare this, and others may still hold the window, so they are emptied
        // before it is let go.
        m_window->SetPreSwapHook({});
        m_window->SetPostSwapHook({});
        m_window.reset();
    }
    AutoLock lock(m_mutex);
    if (m_writer.IsSet()) {
        jni::FlagExceptionHandler handler;
        m_writer.Call("release", cancel);
        m_isComplete = !cancel && !handler.ExceptionOccurred();
        // With the writer empty, a second Close leaves the result alone, as when the destructor
        // cancels after Finalize.
        m_writer = {};
    }
}

}
