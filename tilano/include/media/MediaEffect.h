#pragma once

#include "media/Media.h"
#include "media/NodeWrapperProperty.h"
#include "scene/Effect.h"

namespace morvik::tilano {

// Plays a media clip on its node: as a sprite's texture, or in a texture slot of any other node's material.
// It is opened as it loads from a file; a clone opens its own as it is first updated.
class MediaEffect : public Effect {
    MORVIK_EFFECT(MediaEffect, Effect)

public:
    MediaEffect();

    ExtendedProperty<uint32_t> MediaClipID{0};
    ExtendedProperty<uint32_t> MaterialTextureNameID{0};
    NodeWrapperProperty<Media> MediaNode;  // whoever pauses the scene pauses it too; without one, nothing plays

    void Update(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) override;

protected:
    void CopyFrom(const MediaEffect& other);
    bool InternalLoad() override;

private:
    void RegisterProperties();
    void InitializeTextureLocation(Media& media);
    Ref<TextureLocation> CreateTextureLocation() const;

    Ref<MediaClip> m_mediaClip;
};

}
