#pragma once

#include <cstddef>
#include <memory>

namespace morvik::tilano {

// Plays the waveform of a sound node. The sound of media clips goes another way: see IAudioDevice.
class ISoundPlayer {
public:
    virtual ~ISoundPlayer() = default;

    virtual bool Play() = 0;
    virtual bool Pause() = 0;
    virtual bool Rewind() = 0;
    virtual bool IsPlaying() const = 0;
    virtual bool IsPaused() const = 0;
    virtual bool Load(const void* data, size_t size) = 0;
};

// The platform's player.
std::unique_ptr<ISoundPlayer> CreateSoundPlayer();

}
