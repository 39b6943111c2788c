#pragma once

#include "graphics/Texture.h"
#include "media/IMediaReaderTrack.h"
#include "media/android/MediaClasses.h"

namespace morvik::tilano {

// A Java MediaReaderTrack.
class MediaReaderTrackAndroid final : public IMediaReaderTrack {
public:
    explicit MediaReaderTrackAndroid(const JavaMediaTrack& track) : m_track(track) {}
    ~MediaReaderTrackAndroid() override;

    // The Java object behind a track; empty for null and for a track of another kind.
    static JavaMediaTrack JavaTrackOf(const IMediaReaderTrack* track);

    // The one that its frames show in. Set before anybody reads.
    void SetTexture(const Ref<Texture>& texture) { m_texture = texture; }

    Ref<IMediaFrame> Read() override;
    bool Start(RealFloat time) override;
    void Rest() override;
    void SkipTo(RealFloat time) override;
    MediaStatus GetStatus() const override;
    MediaTrackType GetType() const override;
    uint32_t GetMaxFrameSlots() const override;

private:
    const JavaMediaTrack m_track;
    Ref<Texture> m_texture;
};

}
