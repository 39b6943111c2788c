#pragma once

#include "controls/AntiAliasSettings.h"
#include "controls/PictureFit.h"
#include "highlight/controls/ContentData.h"
#include "media/IMediaEncoder.h"
#include "object/FxTimelineControl.h"

namespace morvik::fx {
class FxView;
}

namespace morvik::zarvo {

class ZarvoSegment;

// A content slot: the sprite in a segment that shows the user's photo or video. A load starts on a worker while the
// film plays, and is finished when the segment is due.
//
// Under the host lock, except where a comment says otherwise.
class ZarvoContent : public fx::FxType<ZarvoContent, fx::FxTimelineControl> {
public:
    using ContentInfo = zarvo::ContentInfo;
    using ContentData = zarvo::ContentData;
    using SpriteGroupTextureLocation = zarvo::SpriteGroupTextureLocation;

    // Hears from FinishAssetLoading. Every delay is resolved, also one that ends with the load given up.
    class LoadingDelayHandler {
    public:
        virtual ~LoadingDelayHandler() = default;

        virtual void onAssetLoadingDelay() = 0;
        virtual void onAssetLoadingDelayResolved() = 0;
        // The slot stays empty.
        virtual void onAssetLoadingFailed(const String& path) = 0;
    };

    static constexpr fx::TypeIdentity kIdentity{fx::typeids::kZarvoContent, u"morvik::zarvo::ZarvoContent"};

    // A video that plays at a speed outside these is silent.
    static constexpr RealFloat ThresholdToMuteSlowPlayback = 0.9f;
    static constexpr RealFloat ThresholdToMuteFastPlayback = 1.1f;

    // The attributes with the name of the sprite's node, its ScaleType, and its VerticalAlignment.
    static constexpr String kImageName = u"Image Name";
    static constexpr const String& kScaleType = fx::controls::kScaleType;
    static constexpr const String& kVertical = fx::controls::kVertical;

    static Ref<ZarvoContent> CreateInstance(fx::FxObject* parent);

    // ---- Loading (ZarvoContentLoading.cpp). A start forgets the load before it, without cancelling that.

    // Pictures are scaled down to the pixels that the sprite covers in the view, which may be null.
    Ref<Operation<bool>> StartLoadingImageAsset(const ContentInfo& info, Dispatcher& worker, const fx::FxView* view);
    Ref<Operation<bool>> StartLoadingVideoAsset(const ContentInfo& info, Dispatcher& worker, const fx::FxView* view);
    // When the view's surface has grown: the photo that it shows or is to show is loaded anew for that, and takes the
    // place of the coarser one when it is there.
    void SharpenPhoto(const Ref<SharedPhoto>& photo, Dispatcher& worker, const fx::FxView* view);
    // Shows the video that another slot of the segment is loading, in place of a load of its own.
    void JoinCurrentZarvoContentAsset(ZarvoContent* first);
    // On the render thread, which it holds up for at most six seconds, or a minute with an encoder.
    // False when no load was pending or it came to nothing.
    bool FinishAssetLoading(LoadingDelayHandler& handler);

    // ---- Showing a picture at once. Any thread; they do not wait. Null empties the slot.

    virtual void SetLoadedImage(const Ref<tilano::Texture>& texture) { SetLoadedImage_Inner(texture); }
    virtual void SetLoadedImage(int width, int height, tilano::TextureFormat format, const void* pixels, int length);
    virtual void SetLoadedImage(const Ref<const tilano::IImage>& image);
    virtual void SetLoadedImage_Inner(const Ref<tilano::Texture>& texture);

    // ---- The video. The settings also hold for those that follow.

    // Where the sound of later loads goes; null for the speaker.
    void SetMediaEncoder(const Ref<tilano::IMediaEncoder>& encoder) { m_encoder = encoder; }
    void SetMediaVolume(RealFloat volume);
    // The start is counted from the video's first picture.
    void SetOutroVolumeRamp(uint32_t startMs, uint32_t durationMs);
    // In seconds in which the video is shown, from its first picture on, whatever its speed.
    void SetSoundFade(const tilano::Media::SoundFade& fade);
    // True also without a video.
    bool IsMediaPaused() const;
    // Takes the videos of all slots off the segment.
    void NukeAnyAttachedMedia();

    // Any thread; it waits.
    tilano::ScaleType::Enum GetScaleType() const;
    // The sprite's, while that is visible.
    SizeF GetSize() const override;

    bool OnLoad(const fx::ControlAttributes& attributes) override;
    void PostLoad() override;
    // Cancels the load and empties the slot.
    void Reset() override;
    void Emit(tilano::MemoryTracer* tracer) override;

    // Raised when the video that it shows has been paused.
    event<void()> m_onMediaPaused;

protected:
    explicit ZarvoContent(fx::FxObject* parent) : FxType(parent) {}
    ~ZarvoContent() override;

private:
    // False when the slot can show no video, or nothing at all.
    bool PostLoadInitialize(const Ref<tilano::Sprite>& sprite);
    void ApplyFit(bool updateGeometry);
    void RestoreDefaultTexture();
    bool IsSpriteVisible() const { return m_sprite && m_sprite->Visible.Value(); }

    Ref<tilano::Timeline> GetSegmentTimeline() const;
    ContentData::Size GetSizeInPixels(const fx::FxView* view) const;
    Ref<ContentData> CreatePhotoLoad(const ContentInfo& info, const fx::FxView* view) const;
    void TakeSharperPhoto();
    void GiveUpSharperPhoto();
    void ForgetPhoto();
    Ref<tilano::Media> CreateMedia(const ContentData& load) const;
    tilano::IMediaPlayer::ShownSize GetShownSize(const fx::FxView* view) const;
    void ApplySound(tilano::Media& media) const;
    bool WaitForLoad(Operation<bool>& operation, LoadingDelayHandler& handler) const;
    void Show(ContentData& load);
    void SetMedia(const Ref<tilano::Media>& media);
    void OnMediaSetState(tilano::Media::State state);

    String m_imageName = u"";
    tilano::ScaleType::Enum m_scaleType = tilano::ScaleType::Stretch;
    RealFloat m_horizontalAlignment = tilano::HorizontalAlignment::Center;
    RealFloat m_verticalAlignment = tilano::VerticalAlignment::Center;
    fx::controls::AntiAliasSettings m_antiAliasing;
    Ref<tilano::Sprite> m_sprite;

    Ref<ContentData> m_pendingLoad;
    Ref<ContentData> m_photo;         // that it shows
    Ref<ContentData> m_sharperPhoto;  // that is to take its place
    Ref<tilano::Media> m_media;       // the video that it shows
    Ref<tilano::IMediaEncoder> m_encoder;
    RealFloat m_volume = 1;
    uint32_t m_outroStartMs = 0;
    uint32_t m_outroDurationMs = 0;
    tilano::Media::SoundFade m_soundFade;
};

}
