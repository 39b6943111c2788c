#pragma once

#include "media/IAudioDevice.h"
#include "media/android/MediaClasses.h"

#include <atomic>

namespace morvik::tilano {

// A Java AudioDevice. Frames go straight through to it, so the list stays empty; it counts as full while it is paused
// or has a second of sound still to play.
class AudioDeviceAndroid final : public IAudioDevice {
public:
    AudioDeviceAndroid() : IAudioDevice(kUnbounded, 0, 0) {}
    ~AudioDeviceAndroid() override;

    bool Open(const Ref<IMediaReaderTrack>& track) override;
    bool Push(const Ref<IMediaFrame>& frame) override;
    // Ends the device, and with it its use of the sound system.
    void Clear() override;
    bool IsFull() const override;

    bool Play() override;
    bool Pause() override;
    void SetVolume(RealFloat volume) override;
    RealFloat GetCurrentPosition() const override;
    MediaStatus GetStatus() const override { return MediaStatus::Active; }
    void Skip(RealFloat seconds) override;

private:
    jni::Object<audioDeviceClass> m_device;
    double m_pushedSeconds = 0;  // the pump's
    std::atomic<bool> m_playing = false;
};

}
