// Photos and videos on their way into the slot.

#include "highlight/controls/ZarvoContent.h"

#include "highlight/controls/ZarvoSegment.h"
#include "host/FxHost.h"
#include "view/FxView.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "core/registry/ClassFactory.h"
#include "core/threads/Timer.h"

#include <ranges>

namespace morvik::zarvo {

using namespace tilano;

namespace {

// The three waits of WaitForLoad add up. On screen they end after 20 + 1000 + 5000 = 6020 ms at
// the latest, and with an encoder after 20 + 1000 + 60,000 = 61,020 ms.
constexpr uint32_t kUnnoticedWaitMs = 20;
constexpr uint32_t kUnannouncedWaitMs = 1000;  // for that long the film stands still, and nobody is told
constexpr uint32_t kLongestDelayMs = 5000;
constexpr uint32_t kLongestExportDelayMs = 60'000;  // nobody is watching, and a gap would stay in the film

// Surface pixels to a unit of the scene.
Vector2 SurfaceScale(const fx::FxView* view) {
    // Without a usable surface a unit counts as one pixel. Otherwise a viewport 1080 pixels wide
    // over 720 units gives 1.5, where a division of integers would give 1.
    const fx::ViewSurface surface = view ? view->GetSurface() : fx::ViewSurface();
    if (!surface.IsUsable()) {
        return {1, 1};
    }
    const SizeI pixels = surface.viewportSize;
    const SizeI units = surface.viewSize;
    return {static_cast<RealFloat>(pixels.width) / units.width, static_cast<RealFloat>(pixels.height) / units.height};
}

bool IsHeardAt(RealFloat speed) {
    return speed >= ZarvoContent::ThresholdToMuteSlowPlayback && speed <= ZarvoContent::ThresholdToMuteFastPlayback;
}

// Frames of the clip for each frame of the timeline: 60 in 120 is half speed. Duration must be set
// and not zero.
RealFloat SpeedOf(const Media& media) {
    return media.MediaDuration.Value() / media.Duration.Value();
}

}

// ---- Starting

Ref<Operation<bool>> ZarvoContent::StartLoadingImageAsset(const ContentInfo& info, Dispatcher& worker,
                                                          const fx::FxView* view) {
    GiveUpSharperPhoto();
    m_pendingLoad = CreatePhotoLoad(info, view);
    m_pendingLoad->StartLoadingImage(worker, this);
    return m_pendingLoad->operation;
}

Ref<ContentData> ZarvoContent::CreatePhotoLoad(const ContentInfo& info, const fx::FxView* view) const {
    auto load = MakeRef<ContentData>();
    load->info = info;
    load->scaleType = m_scaleType;
    load->targetSize = GetSizeInPixels(view);
    return load;
}

void ZarvoContent::SharpenPhoto(const Ref<SharedPhoto>& photo, Dispatcher& worker, const fx::FxView* view) {
    // A photo still to come counts before the one on show, and a sharper one under way before
    // both, as its size is the one to beat.
    const Ref<ContentData> first = m_pendingLoad ? m_pendingLoad : m_photo;
    const Ref<ContentData> newest = m_sharperPhoto ? m_sharperPhoto : first;
    if (!newest || newest->spriteGroup) {  // a video's
        return;
    }
    const Ref<ContentData> load = CreatePhotoLoad({.path = newest->info.path, .photo = photo}, view);
    const auto [width, height] = newest->targetSize;
    // One side that grows is enough. With 1080 x 608 loaded or under way, 1080 x 600 changes
    // nothing, while 1620 x 912 starts a new load and gives up a sharper one still running.
    if (load->targetSize.width <= width && load->targetSize.height <= height) {
        return;
    }
    GiveUpSharperPhoto();
    m_sharperPhoto = load;
    load->onLoaded = [this] { TakeSharperPhoto(); };
    load->StartLoadingImage(worker, this);
    // Queued behind the load on the same worker. The post then takes the result to the timeline's
    // rule, where TakeSharperPhoto may touch the slot.
    worker.Enqueue([load] { fx::Post(fx::Rule::Timeline, load, [load = load.get()] { load->onLoaded(); }); });
}

void ZarvoContent::TakeSharperPhoto() {
    const Ref<ContentData> load = std::exchange(m_sharperPhoto, nullptr);
    if (!load->operation->GetValue()) {
        return;
    }
    if (m_pendingLoad) {  // its time has not come
        // FinishAssetLoading then finds a load that is already done, and need not wait for the
        // coarser one.
        m_pendingLoad = load;
    } else if (load->texture->PrepareToDraw()) {
        Show(*load);
    }
}

void ZarvoContent::GiveUpSharperPhoto() {
    if (const Ref<ContentData> load = std::exchange(m_sharperPhoto, nullptr)) {
        load->operation->Cancel();
        // The callback holds a bare pointer to the slot, and the load may outlive the slot.
        load->onLoaded = {};
    }
}

ContentData::Size ZarvoContent::GetSizeInPixels(const fx::FxView* view) const {
    const SizeI size = m_sprite ? m_sprite->Size.Value() : SizeI();
    const Vector2 scale = SurfaceScale(view);
    // At least 1 x 1, also without a sprite. 640 x 360 units at a scale of 1.5 give 960 x 540
    // pixels.
    return {std::max(SaturatingCast<unsigned>(size.width * scale.x), 1u),
            std::max(SaturatingCast<unsigned>(size.height * scale.y), 1u)};
}

Ref<Operation<bool>> ZarvoContent::StartLoadingVideoAsset(const ContentInfo& info, Dispatcher& worker,
                                                          const fx::FxView* view) {
    Debug::Trace(TraceLevel::Debug, "MP: %p ZarvoContent::StartLoadingVideoAsset(); path: %s, %llu\n", this, info.path,
                 Timer::HighPerformanceClock::GetTime());
    SetMedia(nullptr);
    GiveUpSharperPhoto();
    m_pendingLoad = MakeRef<ContentData>();
    // The order counts: GetShownSize reads info through m_pendingLoad, and CreateMedia reads info,
    // spriteGroup and shownSize.
    m_pendingLoad->info = info;
    m_pendingLoad->spriteGroup = MakeRef<SpriteGroupTextureLocation>();
    m_pendingLoad->spriteGroup->Add(m_sprite);
    m_pendingLoad->shownSize = GetShownSize(view);
    m_pendingLoad->media = info.still ? nullptr : CreateMedia(*m_pendingLoad);
    m_pendingLoad->opensMedia = fx::FxHost::Instance().GetGraphicsDevice() != nullptr;  // the first frame brings it
    m_pendingLoad->StartLoadingVideo(worker, this);
    return m_pendingLoad->operation;
}

// A video takes its time from the segment. Without one the slot makes do with a still.
Ref<Media> ZarvoContent::CreateMedia(const ContentData& load) const {
    const Ref<Timeline> clock = GetSegmentTimeline();
    const Ref<Media> media = clock ? ClassFactory::Instance().Create<Media>(Media::s_ClassNameHash) : nullptr;
    if (!media) {
        return nullptr;
    }
    media->InFrame = 0;
    media->Duration = load.info.duration;
    media->MediaInFrame = static_cast<RealFloat>(load.info.startFrame);
    media->MediaDuration = load.info.mediaDuration;
    // SpeedOf reads Duration and MediaDuration, so both must be set by now. At speed 1.05 a
    // skipped of 40 seeks 42.
    media->SeekOffset = load.info.skipped * SpeedOf(*media);
    media->FramesPerSecond = clock->FramesPerSecond.Value();
    media->SetShownSize(load.shownSize);
    // In seconds of the clip: from frame 60, 90 frames at 30 per second end at (60 + 90) / 30 = 5.
    media->SetEndTime((media->MediaInFrame.Value() + media->MediaDuration.Value()) / media->FramesPerSecond.Value());
    media->BindToTexture(load.spriteGroup);
    media->BindToEncoder(m_encoder);
    media->SetLoadsSound(IsHeardAt(SpeedOf(*media)));
    ApplySound(*media);
    return media;
}

// A segment shows its video in all of its slots, and the largest tells. On screen a small surface does not count: the
// video may play for minutes, and the surface grow meanwhile.
IMediaPlayer::ShownSize ZarvoContent::GetShownSize(const fx::FxView* view) const {
    struct Slot {
        ContentData::Size size;
        ScaleType::Enum scaleType;
    };
    const Ref<ZarvoSegment> segment = GetAncestorByType_HostLocked<ZarvoSegment>(/*skip=*/1);
    if (!segment) {
        return {};
    }
    const bool isExact = m_encoder && !m_pendingLoad->info.still;  // a still looks better when shrunk in two steps
    List<Slot> slots;
    for (const Ref<ZarvoContent>& slot : segment->GetZarvoContents()) {
        const ContentData::Size pixels = slot->GetSizeInPixels(view);
        // On screen each side is at least the sprite's size in units: 640 x 360 units on 480 x 270
        // pixels count as 640 x 360. For an exact size the pixels alone count, here 480 x 270.
        const ContentData::Size units = isExact ? pixels : slot->GetSizeInPixels(nullptr);
        slots.push_back(
            {{std::max(units.width, pixels.width), std::max(units.height, pixels.height)}, slot->m_scaleType});
    }
    // The slots are copied into the function, which can thus run later, when the size of the clip
    // is known, without touching the segment.
    return [slots](const SizeI& clip) {
        SizeI largest;
        for (const auto& [size, scaleType] : slots) {
            const auto [width, height] = ContentData::ShrinkToTarget(
                {static_cast<unsigned>(clip.width), static_cast<unsigned>(clip.height)}, size, scaleType);
            if (std::cmp_greater(width, largest.width)) {
                largest = {static_cast<int>(width), static_cast<int>(height)};
            }
        }
        return largest;
    };
}

void ZarvoContent::JoinCurrentZarvoContentAsset(ZarvoContent* first) {
    if (!first) {
        return;
    }
    // Without a load of its own this slot's FinishAssetLoading returns false, and the first slot's
    // load fills its sprite through the group. That load must still be pending, as finishing it
    // empties first's m_pendingLoad.
    m_pendingLoad.reset();
    if (m_sprite && first->m_sprite) {
        m_sprite->SetTexture(first->m_sprite->GetTexture());
    }
    if (first->m_pendingLoad && first->m_pendingLoad->spriteGroup) {
        first->m_pendingLoad->spriteGroup->Add(m_sprite);
    }
}

// ---- Finishing

bool ZarvoContent::FinishAssetLoading(LoadingDelayHandler& handler) {
    const Ref<ContentData> load = m_pendingLoad;
    if (!load) {
        return false;
    }
    const bool done = WaitForLoad(*load->operation, handler);
    if (load != m_pendingLoad) {  // whoever heard of the delay has reset the slot
        return false;
    }
    m_pendingLoad.reset();
    // The order matters: the value is asked for only after the wait succeeded, and the texture
    // only after the load did. A load without a texture passes, as a video's can.
    const bool loaded = done && load->operation->GetValue() && (!load->texture || load->texture->PrepareToDraw());
    if (!loaded) {
        load->operation->Cancel();
        Debug::Trace(TraceLevel::Error, done ? "Asset loading failed\n" : "Asset loading timed out\n");
        handler.onAssetLoadingFailed(load->info.path);
        return false;
    }
    Show(*load);
    return true;
}

// A load of 800 ms holds the time but tells nobody. One of 3000 ms is announced after 1020 ms, and
// resolved when it ends 1980 ms later.
bool ZarvoContent::WaitForLoad(Operation<bool>& operation, LoadingDelayHandler& handler) const {
    if (operation.Wait(kUnnoticedWaitMs)) {
        return true;
    }
    HoldTime();
    if (operation.Wait(kUnannouncedWaitMs)) {
        return true;
    }
    handler.onAssetLoadingDelay();
    const bool done = operation.Wait(m_encoder ? kLongestExportDelayMs : kLongestDelayMs);
    handler.onAssetLoadingDelayResolved();
    return done;
}

void ZarvoContent::Show(ContentData& load) {
    if (const Ref<Timeline> clock = GetSegmentTimeline(); clock && load.media) {
        // CreateMedia has bound the media to the group's sprites, so no texture is set here. The
        // handler is connected before the video is attached, to hear also what attaching sets off.
        SetMedia(load.media);
        clock->Attach(load.media);
    } else if (load.spriteGroup) {
        load.spriteGroup->SetTexture(load.texture);
    } else {
        // Set before the call, which forgets the photo if its texture is not the one passed.
        m_photo = &load;
        SetLoadedImage_Inner(load.texture);
    }
}

// ---- The video

void ZarvoContent::SetMedia(const Ref<Media>& media) {
    if (m_media) {
        m_media->OnStateChange.disconnect(this, &ZarvoContent::OnMediaSetState);
    }
    m_media = media;
    if (m_media) {
        m_media->OnStateChange.connect(this, &ZarvoContent::OnMediaSetState);
        // Volume and fades may have changed since CreateMedia applied them.
        ApplySound(*m_media);
    }
}

void ZarvoContent::SetMediaVolume(RealFloat volume) {
    m_volume = volume;
    if (m_media) {
        ApplySound(*m_media);
    }
}

void ZarvoContent::SetOutroVolumeRamp(uint32_t startMs, uint32_t durationMs) {
    m_outroStartMs = startMs;
    m_outroDurationMs = durationMs;
    if (m_media) {
        ApplySound(*m_media);
    }
}

void ZarvoContent::SetSoundFade(const Media::SoundFade& fade) {
    m_soundFade = fade;
    if (m_media) {
        ApplySound(*m_media);
    }
}

void ZarvoContent::ApplySound(Media& media) const {
    using Clock = Timer::PerformanceClock;

    // Media times count from the start of the clip: frame 60 at 30 per second puts the first
    // picture at 2 s. An outro start of 5000 ms then becomes 7 s.
    const RealFloat firstPicture = media.MediaInFrame.Value() / media.FramesPerSecond.Value();
    media.Volume = IsHeardAt(SpeedOf(media)) ? m_volume : 0;
    media.OutroVolumeRampStartTime = firstPicture + Clock::ToSeconds(m_outroStartMs);
    media.OutroVolumeRampDuration = Clock::ToSeconds(m_outroDurationMs);
    // Works on a copy, or each call would scale the stored fade again. With the first picture at 2
    // s and speed 1.05, a fade that starts at 4 s and lasts 2 s becomes 2 + 4.2 = 6.2 s and 2.1 s.
    Media::SoundFade fade = m_soundFade;
    fade.startTime = firstPicture + fade.startTime * SpeedOf(media);
    fade.duration *= SpeedOf(media);
    media.SetSoundFade(fade);
}

bool ZarvoContent::IsMediaPaused() const {
    return !m_media || m_media->GetState() == Media::State::Paused;
}

void ZarvoContent::OnMediaSetState(Media::State state) {
    if (state == Media::State::Paused) {
        m_onMediaPaused();
    }
}

void ZarvoContent::NukeAnyAttachedMedia() {
    Debug::Trace(TraceLevel::Debug, "MP: %p %llu ZarvoContent::NukeAnyAttachedMedia();\n", this,
                 Timer::HighPerformanceClock::GetTime());
    SetMedia(nullptr);
    const Ref<Timeline> segment = GetSegmentTimeline();
    if (!segment) {
        return;
    }
    // A copy, so that detaching does not change the list under the loop.
    const List<Ref<Node>> children = segment->GetChildren();
    for (const Ref<Node>& child : children | std::views::reverse) {
        if (tilano_cast<Media>(child)) {
            segment->Detach(child);
        }
    }
}

}
