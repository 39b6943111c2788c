#pragma once

#include "media/IMediaPlayer.h"

#include <optional>

namespace morvik::tilano {

// Shows the texture of a media clip's sequence that belongs to the time. It has no lock, no thread and no sound.
class ImageSequencePlayer : public IMediaPlayer {
public:
    bool BindToTexture(const Ref<TextureLocation>& location) override;
    // False without a media clip.
    bool Load(const Clip& clip) override;
    void ReleasePlayer();

    bool Play() override;
    bool Pause() override;
    bool IsPlaying() const { return m_state == State::Playing; }
    bool IsPaused() const { return m_state == State::Paused; }
    bool SetVolume(RealFloat /*volume*/) override { return true; }
    // Whether a sequence loops is for its clip to say.
    bool SetLooping(bool /*looping*/) { return true; }

    // Past the end of a sequence that does not loop, the picture stays.
    void Update(RealFloat time) override;
    bool Reposition(bool awaited) override;
    bool Seek(RealFloat time);

private:
    enum class State { Unloaded, Loaded, Paused, Playing };

    Ref<MediaClip> m_mediaClip;
    Ref<TextureLocation> m_textureLocation;
    State m_state = State::Unloaded;
    std::optional<size_t> m_shownIndex;  // in this clip, at this location
};

Ref<IMediaPlayer> CreateImageSequencePlayer();

}
