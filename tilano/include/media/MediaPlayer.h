#pragma once

#include "media/IAudioDevice.h"
#include "media/IMediaPlayer.h"
#include "media/IMediaReader.h"
#include "media/MediaFramePump.h"

#include <array>

namespace morvik::tilano {

// Plays a video or audio file: each track is decoded ahead by a pump, the pictures into a queue from which Update
// picks, the sound into an audio device. With an encoder, that pulls the sound itself.
// Any thread may call it; the pumps never take its lock.
class MediaPlayer : public IMediaPlayer {
public:
    ~MediaPlayer() override;

    // Before Load, and only once each; Stop undoes them.
    bool BindToTexture(const Ref<TextureLocation>& location) override;
    bool BindToEncoder(const Ref<IMediaEncoder>& encoder) override;

    bool Load(const Clip& clip) override;
    bool Play() override;
    bool Pause() override;
    bool Stop() override;
    bool SetVolume(RealFloat volume) override;
    void HoldSound(bool hold) override;
    std::optional<RealFloat> GetSoundLead(RealFloat time) override;
    void SkipSound(RealFloat seconds) override;

    // Waits, for a limited time, for the first picture, and during an export for every one. On screen a late
    // decoder leaves the old picture standing. A player that does not play shows its first picture and keeps it.
    void Update(RealFloat time) override;
    bool HasBrokenOff() const override;
    RealFloat GetDuration() const override;

    MediaStatus GetStatus() const;

protected:
    virtual Ref<IMediaReader> CreateReader() const { return IMediaReader::New(); }
    virtual Ref<IAudioDevice> CreateAudioDevice() const { return IAudioDevice::New(); }

private:
    template <class T>
    bool Bind(Ref<T>& binding, const Ref<T>& target);

    void Unload();
    bool Seek(RealFloat time);
    bool OpenAudioDevice();
    void StartPump(const Ref<IMediaReaderTrack>& track, const Ref<MediaFrameList>& sink, RealFloat startTime);
    Ref<MediaFramePump>& PumpOf(MediaTrackType type) { return m_pumps[static_cast<size_t>(type)]; }

    void UpdatePicture(const MediaFramePump& pump, RealFloat time);
    Ref<IMediaFrame> FindDueFrame(MediaFrameList& queue, RealFloat time) const;
    bool WaitForFrames(MediaFrameList& queue, uint32_t count) const;
    bool LacksPicture(RealFloat time) const;
    bool LacksSound(RealFloat time);
    void Show(const Ref<IMediaFrame>& frame);

    bool CheckStatus(MediaStatus expected) const;
    void SetStatus(MediaStatus status);

    mutable Mutex m_mutex;
    Clip m_clip;
    MediaStatus m_status = MediaStatus::Invalid;
    bool m_playing = false;
    bool m_hasBrokenOff = false;
    RealFloat m_heardUpTo = 0;  // seconds; the sound had not broken off by then
    RealFloat m_volume = 0;
    bool m_soundIsHeld = false;
    std::optional<RealFloat> m_soundStart;  // the clip's time at which the sound was first heard
    RealFloat m_timeOffset = 0;             // where the reader started, less where it was asked to

    Ref<IMediaReader> m_reader;
    Ref<IMediaReaderTrack> m_audioTrack;
    Ref<IMediaReaderTrack> m_videoTrack;
    std::array<Ref<MediaFramePump>, 2> m_pumps;  // by MediaTrackType

    Ref<TextureLocation> m_textureLocation;
    Ref<IMediaFrame> m_lastFrame;  // the one that the location shows
    Ref<IAudioDevice> m_audioDevice;
    Ref<IMediaEncoder> m_encoder;
    Ref<IMediaEncoderSource> m_encoderSource;  // while playing
};

}
