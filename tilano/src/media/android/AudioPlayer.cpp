/*
 * Supplies the Android sound player, which refuses every request. As its Load returns false, a
 * Sound that uses it fails to load even when its clip is found.
 */
#include "media/ISoundPlayer.h"

namespace morvik::tilano {
namespace {

// The platform has no sound effects.
class AudioPlayer final : public ISoundPlayer {
public:
    bool Play() override { return false; }
    bool Pause() override { return false; }
    bool Rewind() override { return false; }
    bool IsPlaying() const override { return false; }
    bool IsPaused() const override { return false; }
    bool Load(const void*, size_t) override { return false; }
};

}

std::unique_ptr<ISoundPlayer> CreateSoundPlayer() {
    return std::make_unique<AudioPlayer>();
}

}
