/*
 * Plays a clip as part of a node: the clip is looked up by ID in the current sound clip library,
 * and its waveform goes to a platform player. Load fails when the player, the node's own data or
 * the clip is missing.
 */
#include "media/Sound.h"

#include "content/LibraryManager.h"

namespace morvik::tilano {

Sound::Sound() {
    RegisterProperties();
}

void Sound::RegisterProperties() {
    m_properties.Register("Volume", &Volume);
    m_properties.Register("SoundClipID", &SoundClipID);
}

void Sound::CopyFrom(const Sound& other) {
    Node::CopyFrom(other);
    FindSoundClip();
}

bool Sound::Load(Deserializer& in) {
    if (!m_player) {
        m_player = CreateSoundPlayer();
    }
    if (!m_player || !Node::Load(in)) {
        return false;
    }
    FindSoundClip();
    if (!m_soundClip) {
        return false;
    }
    const Binary& waveform = m_soundClip->Waveform.Value();
    return m_player->Load(waveform.data(), waveform.size());
}

void Sound::FindSoundClip() {
    // An ID of 0 skips the lookup, so a clip that was set before stays.
    if (SoundClipID.Value() != 0) {
        m_soundClip = LibraryManager::Instance().GetCurrentSoundClipLibrary().FindRef(SoundClipID.Value());
    }
}

void Sound::SetSoundClip(SoundClip* clip) {
    // Null is ignored, so this cannot clear the clip.
    if (clip) {
        m_soundClip = clip;
    }
}

void Sound::InternalUpdate(GraphicsDevice&, RealFloat, RealFloat, bool) {
    if (!IsPlaying()) {
        Play();
    }
}

void Sound::Emit(MemoryTracer* tracer) {
    Node::Emit(tracer);
    tracer->EmitTag(u"Sound");
    tracer->EmitObject(m_soundClip);
}

}
