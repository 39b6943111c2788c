#pragma once

#include "media/IMediaReader.h"
#include "media/android/MediaReaderTrackAndroid.h"

namespace morvik::tilano {

// A Java MediaReader. Its pictures never pass through the engine: it decodes into the surface texture of a texture
// that Seek makes.
class MediaReaderAndroid final : public IMediaReader {
public:
    ~MediaReaderAndroid() override;

    bool Open(const IMediaPlayer::Clip& clip) override;
    bool Seek(RealFloat time, RealFloat* actual) override;
    Ref<IMediaReaderTrack> GetTrack(MediaTrackType type) const override;
    MediaStatus GetStatus() const override { return m_status; }
    RealFloat GetDuration() const override;

private:
    bool OpenEmbedded(const IMediaPlayer::Clip& clip);
    Ref<MediaReaderTrackAndroid> FindTrack(MediaTrackType type) const;
    Ref<Texture> CreateTexture() const;
    void SetPictureSize(const JavaSurfaceTexture& surface, int rotation) const;
    bool Fail(const char* message);

    jni::Object<mediaReaderClass> m_reader;
    Ref<MediaReaderTrackAndroid> m_audioTrack;
    Ref<MediaReaderTrackAndroid> m_videoTrack;
    Ref<Texture> m_texture;
    IMediaPlayer::ShownSize m_shownSize;
    MediaStatus m_status = MediaStatus::Invalid;
};

}
