#pragma once

#include "media/ISoundPlayer.h"
#include "media/SoundClip.h"
#include "scene/Node.h"

namespace morvik::tilano {

// A sound effect in a scene. This platform's sound player takes no waveform, so such a node fails to load and its
// timeline leaves it out.
class Sound : public Node {
    MORVIK_NODE(Sound, Node)

public:
    Sound();

    RealProperty Volume{1};  // only stored
    ExtendedProperty<uint32_t> SoundClipID{0};

    // All false until the node is loaded.
    virtual bool Play() { return m_player && m_player->Play(); }
    virtual bool Pause() { return m_player && m_player->Pause(); }
    virtual bool Rewind() { return m_player && m_player->Rewind(); }
    virtual bool IsPlaying() const { return m_player && m_player->IsPlaying(); }
    virtual bool IsPaused() const { return m_player && m_player->IsPaused(); }

    virtual SoundClip* GetSoundClip() const { return m_soundClip; }
    // Null changes nothing.
    virtual void SetSoundClip(SoundClip* clip);

    bool Load(Deserializer& in) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const Sound& other);
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;

private:
    void RegisterProperties();
    void FindSoundClip();

    Ref<SoundClip> m_soundClip;
    std::unique_ptr<ISoundPlayer> m_player;
};

}
