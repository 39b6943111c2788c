/*
 * Plays a clip made of single pictures by setting the one that is due on a texture location. Load
 * must come before Play, and Update does nothing unless the player is playing. The index shown
 * last is remembered, so that a picture is set just once; binding, loading and repositioning
 * forget it, so that the next update sets it again.
 */
#include "media/ImageSequencePlayer.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"

namespace morvik::tilano {

Ref<IMediaPlayer> CreateImageSequencePlayer() {
    return MakeRef<ImageSequencePlayer>();
}

bool ImageSequencePlayer::BindToTexture(const Ref<TextureLocation>& location) {
    m_textureLocation = location;
    m_shownIndex.reset();
    return true;
}

bool ImageSequencePlayer::Load(const Clip& clip) {
    m_mediaClip = clip.mediaClip;
    m_state = m_mediaClip ? State::Loaded : State::Unloaded;
    m_shownIndex.reset();
    return m_mediaClip != nullptr;
}

void ImageSequencePlayer::ReleasePlayer() {
    m_mediaClip.reset();
    m_state = State::Unloaded;
}

bool ImageSequencePlayer::Play() {
    if (m_state == State::Unloaded) {
        Debug::Trace(TraceLevel::Error, "Load has not been called\n");
        return false;
    }
    m_state = State::Playing;
    return true;
}

bool ImageSequencePlayer::Pause() {
    if (!IsPlaying()) {
        Debug::Trace(TraceLevel::Error, "Not playing or already paused\n");
        return false;
    }
    m_state = State::Paused;
    return true;
}

void ImageSequencePlayer::Update(RealFloat time) {
    if (!IsPlaying()) {
        return;
    }
    const size_t count = m_mediaClip->ImageSequence.GetCount();
    size_t index = SaturatingCast<uint32_t>(time * m_mediaClip->FramesPerSecond.Value());
    // At 10 pictures a second, 0.5 s gives index 5, which in a loop of 4 becomes 1. An empty
    // sequence must not reach the division.
    if (m_mediaClip->PlaybackMode.Value() == MediaClip::kLoop && count > 0) {
        index %= count;
    }
    // Past the end of a clip that does not loop, the last picture set stays.
    if (index == m_shownIndex || index >= count) {
        return;
    }
    if (m_textureLocation) {
        m_textureLocation->SetTexture(m_mediaClip->ImageSequence.GetAt(index));
    }
    m_shownIndex = index;
}

// Meanwhile its location may have shown something else.
bool ImageSequencePlayer::Reposition(bool) {
    m_shownIndex.reset();
    return true;
}

bool ImageSequencePlayer::Seek(RealFloat time) {
    Update(time);
    return true;
}

}
