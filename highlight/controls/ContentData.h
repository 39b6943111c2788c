#pragma once

#include "core/threads/dispatch/Dispatcher.h"
#include "drawables/Sprite.h"
#include "graphics/IImage.h"
#include "graphics/TextureLocation.h"
#include "media/Media.h"

namespace morvik::zarvo {

// A photo that several slots show. The first load that wants it decodes it. On the worker.
struct SharedPhoto : Referenced {
    Ref<const tilano::IImage> image;
};

// The photo or the piece of video that a content slot is to show. Times are in frames of the theme.
struct ContentInfo {
    String path;
    uint32_t startFrame = 0;
    RealFloat mediaDuration = 0;                      // how much of the video is played
    RealFloat duration = 0;                           // in how much time
    RealFloat skipped = 0;                            // of that, at its beginning, by a seek
    bool still = false;                               // the video's first picture is shown as a photo
    Ref<SharedPhoto> photo = MakeRef<SharedPhoto>();  // copies share it
};

// The sprites that show one video. It does not keep them alive. Under the host lock.
class SpriteGroupTextureLocation final : public tilano::TextureLocation {
public:
    // Null is left out.
    void Add(tilano::Sprite* sprite);

    Ref<tilano::Texture> GetCurrentTexture() override { return nullptr; }
    bool SetTexture(const Ref<tilano::Texture>& texture) override;

private:
    List<tilano::Sprite*> m_sprites;
};

// One load of a content slot. The slot fills in what is wanted and starts it; from then until the operation is done,
// all but the sprite group and `onLoaded` belongs to the worker.
struct ContentData : Referenced {
    using Size = tilano::IImage::Size;

    // The size at which a photo is worth keeping for a sprite of `target` pixels: never larger than it is.
    static Size ShrinkToTarget(const Size& photo, const Size& target, tilano::ScaleType::Enum scaleType);

    // The operation's result tells whether there is something to show.
    void StartLoadingImage(Dispatcher& worker, const void* key);
    void StartLoadingVideo(Dispatcher& worker, const void* key);

    ContentInfo info;
    Ref<Operation<bool>> operation;
    Ref<tilano::Texture> texture;  // the photo or the still, once it is loaded

    // For a photo.
    Size targetSize;
    tilano::ScaleType::Enum scaleType = tilano::ScaleType::Stretch;
    function<void()> onLoaded;  // for one that nobody waits for. Under the host lock

    // For a video.
    Ref<tilano::Media> media;  // null for a still
    tilano::IMediaPlayer::ShownSize shownSize;
    bool opensMedia = false;  // otherwise the node loads itself when it is due
    Ref<SpriteGroupTextureLocation> spriteGroup;

private:
    void Start(Dispatcher& worker, const void* key, bool (ContentData::*load)());

    bool LoadImageOperation();
    Ref<const tilano::IImage> Shrink(const Ref<const tilano::IImage>& image) const;
    bool LoadVideoOperation();
};

}
