/*
 * Plays a track's sound through a Java audio device. Open makes the device for the track's sample
 * rate and channel count, Push writes frames to it and adds up their durations, and IsFull weighs
 * that sum against the playing position.
 */
#include "media/android/AudioDeviceAndroid.h"

#include "media/android/MediaFrameAndroid.h"
#include "media/android/MediaReaderTrackAndroid.h"

namespace morvik::tilano {
namespace {

constexpr double kSecondsAhead = 1;

}

Ref<IAudioDevice> IAudioDevice::New() {
    return MakeRef<AudioDeviceAndroid>();
}

AudioDeviceAndroid::~AudioDeviceAndroid() {
    m_device.Call("release");
}

bool AudioDeviceAndroid::Open(const Ref<IMediaReaderTrack>& track) {
    const JavaMediaTrack javaTrack = MediaReaderTrackAndroid::JavaTrackOf(track);
    if (javaTrack.IsSet()) {
        m_device =
            audioDeviceClass.NewInstance(javaTrack.Call<int>("getSampleRate"), javaTrack.Call<int>("getChannelCount"));
    }
    return m_device.IsSet();
}

bool AudioDeviceAndroid::Push(const Ref<IMediaFrame>& frame) {
    // A frame of another class has no Java frame to write: it is refused and not counted.
    const auto* ours = dynamic_cast<const MediaFrameAndroid*>(frame.get());
    if (ours) {
        m_pushedSeconds += ours->GetDuration();
        m_device.Call("write", ours->GetJavaFrame());
    }
    return ours != nullptr;
}

void AudioDeviceAndroid::Clear() {
    m_device.Call("release");
}

bool AudioDeviceAndroid::IsFull() const {
    // With 5.5 seconds pushed and the position at 4.2, 5.5 > 5.2 and the device is full; at 4.6
    // the limit is 5.6 and there is room again.
    return !m_playing || m_pushedSeconds > GetCurrentPosition() + kSecondsAhead;
}

bool AudioDeviceAndroid::Play() {
    m_device.Call("play");
    m_playing = true;
    return true;
}

bool AudioDeviceAndroid::Pause() {
    m_device.Call("pause");
    m_playing = false;
    return true;
}

void AudioDeviceAndroid::SetVolume(RealFloat volume) {
    m_device.Call("setVolume", volume);
}

RealFloat AudioDeviceAndroid::GetCurrentPosition() const {
    return m_device.Call<float>("getCurrentPosition");
}

void AudioDeviceAndroid::Skip(RealFloat seconds) {
    m_device.Call("skip", seconds);
}

}
