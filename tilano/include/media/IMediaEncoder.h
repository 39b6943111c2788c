#pragma once

#include "graphics/WindowHandle.h"
#include "media/IMediaReaderTrack.h"
#include "media/IMediaTransform.h"

namespace morvik::tilano {

// One track's share of an encoder's sound.
class IMediaEncoderSource : public Referenced {
public:
    // A linear gain.
    virtual void SetVolume(RealFloat volume) = 0;
};

// Makes a film of the frames that are drawn into its window, and of the sound of the attached tracks.
// Once the window is being drawn to, it is used on the render thread or under the host lock.
class IMediaEncoder : public Referenced {
public:
    struct EncoderSettings {
        int32_t width = 0;
        int32_t height = 0;
        int32_t videoBitrate = 0;  // bits a second
        int32_t audioBitrate = 0;
        int32_t fps = 0;
        int32_t keyFrameInterval = 0;  // seconds; 0 leaves it to the writer
        int32_t bitmapStart = 0;
        int32_t bitmapCount = 0;
    };

    static Ref<IMediaEncoder> New();

    // Nothing appears under that name before Finalize.
    virtual bool Create(const String& path, const EncoderSettings& settings) = 0;
    // Always the same window, of the size in the settings. Unless Create succeeded, its frames go nowhere.
    virtual Ref<WindowHandle> GetWindow(int width, int height) = 0;

    // Both count from the frame that is drawn next.
    virtual Ref<IMediaEncoderSource> AttachAudioSource(const Ref<IMediaReaderTrack>& /*track*/) { return nullptr; }
    virtual void DetachAudioSource(const Ref<IMediaEncoderSource>& /*source*/) {}

    // For encoders that can do these.
    virtual bool AttachAudioTransform(const Ref<IMediaTransform>& /*transform*/) { return false; }
    virtual bool DetachAudioTransform(const Ref<IMediaTransform>& /*transform*/) { return false; }
    virtual bool AttachVideoTransform(const Ref<IMediaTransform>& /*transform*/) { return false; }
    virtual bool DetachVideoTransform(const Ref<IMediaTransform>& /*transform*/) { return false; }
    virtual void Pause() {}
    virtual void Resume() {}
    virtual void EnableWhiteNoise(bool /*enable*/) {}

    // Whether it is known by now that Finalize will fail. Any thread.
    virtual bool HasFailed() const { return false; }
    // Whether the file is complete. If not, and after Cancel, an older file of that name is as it was.
    virtual bool Finalize() = 0;
    virtual void Cancel() {}
};

}
