#pragma once

#include "controls/DynamicImageSettings.h"
#include "controls/StateMachine.h"
#include "drawables/Sprite.h"
#include "drawables/ninepatch/NinePatchSprite.h"
#include "graphics/IImage.h"
#include "image/FxImage.h"
#include "object/FxTimelineControl.h"

namespace morvik::fx::controls {

struct FxDynamicImageState {
    enum Enum : int32_t {
        Initial,   // no stub has been found
        Unloaded,  // the stub shows
        LoadingBegun,
        Loading,  // follows by itself when the marker of LoadingBegun has played
        Loaded,   // an image shows, or the stub again
        Failed,
    };
};

// Shows an image that comes at run time in the place of a stub: a sprite or a nine-patch of the scene file. Each
// state on the way there plays a marker of the control's timeline.
//
// Any thread may call it, except for the last group. The caller's thread decodes the image. What is seen changes a
// little later, in order with the requests to timelines.
class FxDynamicImage : public StateMachine<FxDynamicImageState::Enum>,
                       public FxType<FxDynamicImage, FxTimelineControl> {
public:
    using State = FxDynamicImageState;

    static constexpr TypeIdentity kIdentity{typeids::kFxDynamicImage, u"morvik::fx::FxDynamicImage"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/controls/FxDynamicImage"> s_javaWrapperClass{};

    static constexpr String UnloadedIntroMarker = u"unloaded_intro";
    static constexpr String UnloadedToLoadingMarker = u"unloaded_to_loading";
    static constexpr String LoadingLoopMarker = u"loading_loop";
    static constexpr String LoadingToLoadedMarker = u"loading_to_loaded";
    static constexpr String LoadingToFailedMarker = u"loading_to_failed";
    static constexpr String FailedToLoadingMarker = u"failed_to_loading";  // scenes may have it; no state plays it

    // The key of the preview state with the path of the image to show.
    static constexpr String kPreviewImage = u"IMAGE";

    static Ref<FxDynamicImage> CreateInstance(FxObject* parent);

    void SetLoading();
    void SetFailed();

    // Null, and what cannot be read, bring the stub back. What was set last changes nothing, except that it
    // ends a SetLoading.
    void SetLoadedImage(const Ref<FxImage>& image);
    void SetLoadedImage(const Ref<tilano::Texture>& texture);
    void SetLoadedImage(int width, int height, tilano::TextureFormat format, const void* pixels, int stride);
    void SetLoadedImage(const Ref<const tilano::IImage>& image);
    void SetLoadedImage(const String& path);
    void SetLoadedImage(const tilano::JavaBitmap& bitmap);
    void SetLoadedImage(const tilano::JavaDrawable& drawable);
    // Parts of images are not shown: this does nothing.
    void SetLoadedImage(const Ref<FxImage>& /*image*/, const RectangleI& /*range*/) {}

    // Of the node that shows the image; zeros without one. Waits.
    SizeF GetSize() const override;

    // ---- Under the host lock

    bool OnLoad(const ControlAttributes& attributes) override;
    void PostLoad() override;
    void OnUnload() override;
    // Also drops an image that is still on its way.
    void Reset() override;
    bool SetPreviewState(const ControlAttributes& state) override;
    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    explicit FxDynamicImage(FxObject* parent = nullptr) : FxType(parent) {}
    ~FxDynamicImage() override;

    State::Enum HandleStateChanged(State::Enum previous, State::Enum state) override;
    bool IsSkippedUnseen(const PlayRequest& request) const override;

private:
    void PostState(State::Enum state);
    void OnPlaybackComplete(const Message<FxPlaybackInfo>& message);

    // Returns the one before, and the turn of the new one.
    std::pair<Ref<FxImage>, uint64_t> ExchangeCurrentImage(const Ref<FxImage>& image);
    void SetLoadedImage_Inner(const Ref<FxImage>& image);
    void SetPreviewData(const String& path);

    // The nodes (FxDynamicImageNodes.cpp)
    static bool IsNinePatch(const FxImage* image);
    bool BindStub();
    template <class Stub>
    void PostLoadInitialize(Stub& stub);
    void BindShadowStub();
    void LetGoOfNodes();
    void SwapImageNode(bool toNinePatch);
    bool ShowImage(FxImage& image);
    void FitSprite();
    void CastShadow(const Ref<FxImage>& image);
    void OnLaidOut(const Vector3& growth);
    void AttachDropShadow(const Ref<tilano::Texture>& shadow);
    void RestoreShadow();
    bool RestoreDefaultTexture();

    DynamicImageSettings m_settings;

    // One of the two is the stub. The other is made when an image needs it, and from then on only one is visible.
    Ref<tilano::Sprite> m_sprite;
    Ref<tilano::NinePatchSprite> m_ninePatchSprite;
    Ref<tilano::Texture> m_defaultTexture;
    Ref<tilano::NinePatchInfo> m_defaultCuts;  // null unless the stub is the nine-patch

    Ref<tilano::Sprite> m_shadowSprite;             // does not change after loading
    tilano::MaterialProperty m_shadowStubMaterial;  // as it was loaded, with its texture
    Ref<FxImage> m_shadowCaster;                    // whose shadow shows as soon as there is room for it
    tilano::ShownPicture m_shadowedPicture;         // as that showed when its shadow was made

    Mutex m_imageMutex;
    Ref<FxImage> m_currentImage;              // the one set last, which may not show yet; guarded by m_imageMutex
    uint64_t m_lastTurn = 0;                  // its place among all that were set; likewise
    uint64_t m_shownTurn = 0;                 // that of the one which shows; under the host lock
    std::atomic<bool> m_awaitsImage = false;  // since SetLoading; what comes may well be the current one again
    MessageCallbackListener<FxPlaybackInfo> m_playbackCompleteListener{this, &FxDynamicImage::OnPlaybackComplete};
};

}
