/*
 * Loads the photo or the video of a slot on a worker and leaves the result in the same
 * ContentData. StartLoadingImage and StartLoadingVideo go through Start, which keeps the queued
 * work in `operation`; the load runs as that operation and returns whether it worked. A photo
 * passes from OpenImage through Shrink to a texture, and `operation` is asked about cancellation
 * on the way. A video has its path handed to `media` or, without one, becomes a single captured
 * frame.
 */
#include "highlight/controls/ContentData.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "core/threads/Timer.h"
#include "media/MediaFrameCapture.h"

#include <algorithm>
#include <utility>

namespace morvik::zarvo {

using namespace tilano;

namespace {

// What the sprite will scale the photo by, given the factors that make it as wide and as high as the sprite.
RealFloat ShownScale(ScaleType::Enum scaleType, RealFloat byWidth, RealFloat byHeight) {
    // Fill and its group go by the larger factor, so that the photo keeps enough pixels in both
    // directions. An unlisted type gets 1, which leaves the photo at its size.
    switch (scaleType) {
        case ScaleType::Fill:
        case ScaleType::Stretch:
        case ScaleType::Repeat:
        case ScaleType::Center:
        case ScaleType::ActualSize:
            return std::max(byWidth, byHeight);
        case ScaleType::Fit:
            return std::min(byWidth, byHeight);
        case ScaleType::FitWidth:
            return byWidth;
        case ScaleType::FitHeight:
            return byHeight;
        default:
            return 1;
    }
}

// Null, with one of the two traces, when there is none in that time.
Ref<const IImage> WaitForImage(const IImage::FutureImage& future, uint32_t timeoutMs, const char* timedOut,
                               const char* failed) {
    // Tells the two kinds of null apart: still false means that the time ran out, true that the
    // load ended without an image.
    bool isSet = false;
    Ref<const IImage> image = future->Get(isSet, timeoutMs);
    if (!image) {
        Debug::Trace(TraceLevel::Error, isSet ? failed : timedOut);
    }
    return image;
}

Ref<const IImage> OpenImage(const String& path) {
    const IImage::FutureImage future = IImage::Open(path);
    if (!future) {
        Debug::Trace(TraceLevel::Error, "[ZarvoContent] Platform failed to implement IImage::Open\n");
        return nullptr;
    }
    return WaitForImage(future, kWaitForever, "Timeout waiting to load image\n", "Image failed to load\n");
}

}

void SpriteGroupTextureLocation::Add(Sprite* sprite) {
    if (sprite) {
        m_sprites.push_back(sprite);
    }
}

bool SpriteGroupTextureLocation::SetTexture(const Ref<Texture>& texture) {
    for (Sprite* sprite : m_sprites) {
        sprite->SetTexture(texture);
    }
    return true;
}

ContentData::Size ContentData::ShrinkToTarget(const Size& photo, const Size& target, ScaleType::Enum scaleType) {
    constexpr RealFloat kSmallestGain = 0.00001f;

    const RealFloat scale = ShownScale(scaleType, static_cast<RealFloat>(target.width) / photo.width,
                                       static_cast<RealFloat>(target.height) / photo.height);
    // Written as a negation so that NaN, like a scale of 1 or more, gives the photo back
    // unchanged. A 4000 x 3000 photo for a 1000 x 1000 target has the factors 0.25 and 0.333: Fit
    // makes it 1000 x 750, Fill 1333 x 1000.
    if (!(1 - scale > kSmallestGain)) {
        return photo;
    }
    const auto shrink = [scale](unsigned side) { return std::max(SaturatingCast<unsigned>(scale * side), 1u); };
    return {shrink(photo.width), shrink(photo.height)};
}

void ContentData::StartLoadingImage(Dispatcher& worker, const void* key) {
    Start(worker, key, &ContentData::LoadImageOperation);
}

void ContentData::StartLoadingVideo(Dispatcher& worker, const void* key) {
    Start(worker, key, &ContentData::LoadVideoOperation);
}

void ContentData::Start(Dispatcher& worker, const void* key, bool (ContentData::*load)()) {
    const AutoLock lock(worker.GetMutex());  // the work looks at its own operation
    // The captured Ref keeps this object alive for as long as the work exists, even when the slot
    // has dropped it.
    operation = worker.Enqueue([self = Ref(this), load] { return (self.get()->*load)(); }, key);
}

// ---- On the worker

bool ContentData::LoadImageOperation() {
    Timer timer;
    timer.Start();
    Debug::Trace(TraceLevel::Debug, "Load: %s\n", info.path);

    const Ref<SharedPhoto> whole = std::exchange(info.photo, nullptr);  // it is large, and goes with its last load
    // Another slot that shares the photo may have decoded it already. After a failure it stays
    // null, so the next load tries again.
    if (!whole->image) {
        whole->image = OpenImage(info.path);
    }
    Ref<const IImage> image = whole->image ? Shrink(whole->image) : nullptr;
    if (image && scaleType == ScaleType::Fill) {
        image = image->MakeOpaque();  // or the old picture shows through until the transition ends, and then vanishes
    }
    if (!image || operation->IsCanceled()) {
        return false;
    }
    texture = image->GetTexture();
    if (!texture) {
        return false;
    }
    Debug::Trace(TraceLevel::Debug, "Loaded in %f secs!\n", timer.GetTime());
    return true;
}

Ref<const IImage> ContentData::Shrink(const Ref<const IImage>& image) const {
    constexpr uint32_t kRescaleTimeoutMs = 2000;

    const Size from = image->ToDisplayDimensions(image->GetPhysicalSize());
    // ShrinkToTarget divides by both sides.
    if (from.width == 0 || from.height == 0) {
        return nullptr;
    }
    const Size to = ShrinkToTarget(from, targetSize, scaleType);
    if (to == from) {
        return image;
    }
    if (operation->IsCanceled()) {
        Debug::Trace(TraceLevel::Warning, "Rescale from (%u, %u) to (%u, %u) CANCELLED\n", from.width, from.height,
                     to.width, to.height);
        return nullptr;
    }
    Debug::Trace(TraceLevel::Info, "Rescale from (%u, %u) to (%u, %u)\n", from.width, from.height, to.width, to.height);
    // `to` is in display dimensions while Rescale is given physical ones, hence the conversion.
    // Without a result after two seconds the whole load fails.
    return WaitForImage(image->Rescale(image->ToPhysicalDimensions(to), ScaleFilter::Linear), kRescaleTimeoutMs,
                        "Timeout waiting to rescale image\n", "Rescaled image failed to load\n");
}

bool ContentData::LoadVideoOperation() {
    Debug::Trace(TraceLevel::Debug, "Load: %s\n", info.path);
    if (!media) {
        texture = CaptureMediaFrame(info.path, 0, shownSize);
        return texture != nullptr;
    }
    // From here on the result is true whatever Load does: it says only that the path was handed
    // over.
    media->SetPath(info.path);
    if (opensMedia) {
        media->Load();  // after a failure the node tries again
    }
    return true;
}

}
