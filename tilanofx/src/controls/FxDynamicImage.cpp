// The states of a dynamic image, and the way of an image from its caller to the render thread.

#include "controls/FxDynamicImage.h"

#include "content/IHostInterface.h"
#include "host/FxHost.h"
#include "image/FxImageManager.h"
#include "jni/JObject.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

const TypeRegistration<FxDynamicImage> registration;

// The name is a reference, so it has to bind to a string that outlives the table, as the static
// markers of the class do.
struct StateMarker {
    FxDynamicImageState::Enum state;
    const String& name;
    PlaybackMode::Enum mode;
};

// Initial has no row, so entering it plays nothing. Only Loading repeats, since it lasts until an
// image or a failure ends it.
constexpr StateMarker kStateMarkers[] = {
    {FxDynamicImageState::Unloaded, FxDynamicImage::UnloadedIntroMarker, PlaybackMode::Once},
    {FxDynamicImageState::LoadingBegun, FxDynamicImage::UnloadedToLoadingMarker, PlaybackMode::Once},
    {FxDynamicImageState::Loading, FxDynamicImage::LoadingLoopMarker, PlaybackMode::Loop},
    {FxDynamicImageState::Loaded, FxDynamicImage::LoadingToLoadedMarker, PlaybackMode::Once},
    {FxDynamicImageState::Failed, FxDynamicImage::LoadingToFailedMarker, PlaybackMode::Once},
};

template <class Source>
Ref<FxImage> ImageOf(const Source& source) {
    return FxHost::Instance().GetFxImageManager()->CreateImage(source);
}

}

Ref<FxDynamicImage> FxDynamicImage::CreateInstance(FxObject* parent) {
    return CreateControl<FxDynamicImage>(parent);
}

// ---- States

void FxDynamicImage::SetLoading() {
    // Set at once on the caller's thread and not in the posted step. A SetLoadedImage that follows
    // directly then sees it, even if LoadingBegun has not been entered yet.
    m_awaitsImage = true;
    PostState(State::LoadingBegun);
}

// Leaves m_awaitsImage alone. After SetLoading and SetFailed, setting the current image once more
// therefore still gets through and leads out of Failed.
void FxDynamicImage::SetFailed() {
    PostState(State::Failed);
}

// Every transition runs under the host lock, so none overtakes an image that is queued.
void FxDynamicImage::PostState(State::Enum state) {
    PostWhileHeld(Rule::Timeline, this, [this, state] { SetState(state); });
}

FxDynamicImageState::Enum FxDynamicImage::HandleStateChanged(State::Enum /*previous*/, State::Enum state) {
    for (const StateMarker& marker : kStateMarkers) {
        if (marker.state == state) {
            PlayMarker(marker.name, marker.mode, /*speed=*/1, /*notify=*/true, /*frameDelay=*/0, Interpolate::NoEasing);
        }
    }
    return state;
}

// Nobody would see the one image turn into the other. But the intro is asked for as the scene loads or is reset, before
// anybody can see it, and waits for them.
bool FxDynamicImage::IsSkippedUnseen(const PlayRequest& request) const {
    return !request.markerName.EqualsCaseless(UnloadedIntroMarker);
}

void FxDynamicImage::OnPlaybackComplete(const Message<FxPlaybackInfo>& message) {
    // The state is checked because an image may arrive while the marker of LoadingBegun plays. The
    // state is then Loaded already, and the end of a marker must not turn it back to Loading.
    if (message.payload.m_result != PlaybackResult::Stopped && GetState() == State::LoadingBegun) {
        SetState(State::Loading);
    }
}

// ---- Images

void FxDynamicImage::SetLoadedImage(const Ref<Texture>& texture) {
    // Both branches give a Ref<FxImage>, so this reaches the overload that does the work. A null
    // texture arrives there as a null image.
    SetLoadedImage(texture ? ImageOf(texture) : nullptr);
}

void FxDynamicImage::SetLoadedImage(int width, int height, TextureFormat format, const void* pixels, int stride) {
    SetLoadedImage(Texture::CreateTexture(width, height, format, pixels, stride));
}

void FxDynamicImage::SetLoadedImage(const Ref<const IImage>& image) {
    SetLoadedImage(image ? image->GetTexture() : nullptr);
}

void FxDynamicImage::SetLoadedImage(const String& path) {
    SetLoadedImage(ImageOf(path));
}

void FxDynamicImage::SetLoadedImage(const JavaBitmap& bitmap) {
    SetLoadedImage(ImageOf(bitmap));
}

// Drawing a nine-patch would lose its cuts.
void FxDynamicImage::SetLoadedImage(const JavaDrawable& drawable) {
    const JavaNinePatchDrawable ninePatch(drawable);
    SetLoadedImage(ninePatch ? Texture::GetBitmapFromNinePatchDrawable(ninePatch)
                             : Texture::GetBitmapFromDrawable(drawable));
}

void FxDynamicImage::SetLoadedImage(const Ref<FxImage>& image) {
    // Reads and clears the flag in one step: when two threads bring images after one SetLoading,
    // just one of them ends it.
    const bool endsLoading = m_awaitsImage.exchange(false);
    const auto [previous, turn] = ExchangeCurrentImage(image);
    // The turn just taken stays unused here. Gaps do no harm, as turns are only compared with each
    // other.
    if (previous == image && !endsLoading) {
        return;
    }
    // Images can be queued in another order than their turns. If A has turn 5 and B has turn 6 and
    // B runs first, m_shownTurn becomes 6 and A is dropped, because 5 > 6 is false.
    PostWhileHeld(Rule::Timeline, this, [this, image, turn = turn] {
        if (turn > m_shownTurn) {  // another thread's newer image may have come first
            m_shownTurn = turn;
            SetLoadedImage_Inner(image);
        }
    });
}

void FxDynamicImage::SetLoadedImage_Inner(const Ref<FxImage>& image) {
    // Has to come before ShowImage, which puts the picture into whichever node is visible. A null
    // image counts as a plain one and brings the sprite forward.
    SwapImageNode(IsNinePatch(image));
    if (image && ShowImage(*image)) {
        SetState(State::Loaded);
    } else {
        // Forgetting an image that could not be shown lets the caller set the same one again
        // without it being taken for a repeat. The comparison spares a newer image that another
        // thread has set meanwhile. The lock ends with this block, before the state changes.
        if (const AutoLock lock(m_imageMutex); m_currentImage == image) {
            m_currentImage = nullptr;
        }
        // The stub coming back counts as Loaded. Failed is left for a control that has no node at
        // all.
        SetState(RestoreDefaultTexture() ? State::Loaded : State::Failed);
    }
    Dirty::SetDirty();
}

// Image and turn change under one lock, so the highest turn belongs to m_currentImage. The old
// reference moves out to the caller, so an image that dies with it does so after the mutex is
// free.
std::pair<Ref<FxImage>, uint64_t> FxDynamicImage::ExchangeCurrentImage(const Ref<FxImage>& image) {
    const AutoLock lock(m_imageMutex);
    return {std::exchange(m_currentImage, image), ++m_lastTurn};
}

// ---- The life of a scene

bool FxDynamicImage::OnLoad(const ControlAttributes& attributes) {
    m_settings.Load(attributes);
    return FxTimelineControl::OnLoad(attributes);
}

void FxDynamicImage::PostLoad() {
    if (BindStub()) {
        // Initial plays no marker, so the first one asked for is the intro of Unloaded. The
        // listener is bound before that. Without a stub, neither happens.
        SetState(State::Initial);
        GetPlaybackCompleteSource().Bind(&m_playbackCompleteListener);
        SetState(State::Unloaded);
    }
    // Needs the sprite that BindStub has found.
    BindShadowStub();
    FxTimelineControl::PostLoad();
}

void FxDynamicImage::OnUnload() {
    ExchangeCurrentImage(nullptr);
    LetGoOfNodes();
    FxTimelineControl::OnUnload();
}

void FxDynamicImage::Reset() {
    FxTimelineControl::Reset();
    GetPlaybackCompleteSource().Bind(&m_playbackCompleteListener);
    // Takes a turn for the empty image and marks it as shown. An image queued with turn 7 then
    // meets m_shownTurn 8 and is dropped when it runs.
    m_shownTurn = ExchangeCurrentImage(nullptr).second;
    SetState(RestoreDefaultTexture() ? State::Unloaded : State::Failed);
}

bool FxDynamicImage::SetPreviewState(const ControlAttributes& state) {
    // Outside preview mode the state is ignored, yet this reports success.
    if (!IsHostInMode(HOST_MODE_PREVIEW)) {
        return true;
    }
    if (const String* path = state.Find(kPreviewImage)) {
        SetPreviewData(*path);
    }
    return FxNodeControl::SetPreviewState(state);
}

void FxDynamicImage::SetPreviewData(const String& path) {
    // The path is read inside the posted call, not on the thread that asked. SetLoadedImage then
    // posts once more to show the image.
    PostWhileHeld(Rule::Timeline, this, [this, path] { SetLoadedImage(path); });
}

void FxDynamicImage::Emit(MemoryTracer* tracer) {
    FxTimelineControl::Emit(tracer);
    // Without the size of the base class, which has an Emit of its own.
    tracer->EmitAllocation(sizeof(FxDynamicImage) - sizeof(FxTimelineControl), MemoryType::Control);
    tracer->EmitAllocation(m_settings.stubName, MemoryType::Control);
    tracer->EmitAllocation(m_settings.shadow.stubName, MemoryType::Control);
    tracer->EmitObject(m_defaultTexture);
    tracer->EmitObject(m_shadowStubMaterial.GetTexture(blocks::kDiffuseMap));
}

}
