#pragma once

#include "media/ClipSound.h"
#include "media/IMediaPlayer.h"
#include "media/IMediaReader.h"

namespace morvik::tilano {

// Plays a video or audio file: a pump decodes the pictures ahead into a queue from which Update picks, and ClipSound
// has the sound. With an encoder, that pulls the sound itself.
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
    bool Reposition(bool awaited) override;
    bool SetVolume(RealFloat volume) override;
    std::optional<RealFloat> FollowWithSound(const PictureTime& pictures) override;
    void HoldSound() override;

    // Waits, for a limited time, for the first picture, and during an export for every one. On screen a late
    // decoder leaves the old picture standing. A player that does not play shows its first picture and keeps it.
    void Update(RealFloat time) override;
    bool IsLate(RealFloat time) const override;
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
    void StartPicturesAnew(RealFloat time);

    void UpdatePicture(RealFloat time);
    bool HasPictureFor(RealFloat time);
    bool RestsElsewhere(RealFloat time) const;
    bool IsStarting() const;
    Ref<IMediaFrame> FindDueFrame(RealFloat time) const;
    bool WaitForFrames(uint32_t count) const;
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
    RealFloat m_timeOffset = 0;  // where the reader started, less where it was asked to

    Ref<IMediaReader> m_reader;
    Ref<IMediaReaderTrack> m_audioTrack;
    Ref<IMediaReaderTrack> m_videoTrack;

    Ref<TextureLocation> m_textureLocation;
    Ref<MediaFramePump> m_pump;    // of the pictures
    Ref<IMediaFrame> m_lastFrame;  // the one that the location shows
    bool m_repositions = false;
    bool m_isAwaited = false;   // the scenes wait for the next picture, if that takes long
    bool m_hasStarted = false;  // the pump's first picture has been shown

    std::optional<ClipSound> m_sound;  // on screen
    Ref<IMediaEncoder> m_encoder;
    Ref<IMediaEncoderSource> m_encoderSource;  // while playing
};

}
