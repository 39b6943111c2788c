#include "scene/timeline/Timeline.h"

#include "scene/Dirty.h"
#include "scene/timeline/AnimationNode.h"

#include "graphics/FramebufferManager.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/Texture.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Event.h"

#include <algorithm>
#include <cmath>
#include <utility>

// Freezing and snapshots. A timeline only queues the work; the device does it after the next update.
namespace morvik::tilano {

namespace {

// The lists belong to the render thread, or to whoever holds the host lock.
struct PendingWork {
    List<Ref<Timeline>> frozenTimelines;
    Event frozenTimelinesProcessed{u"FrozenTimelinesProcessed", /*manualReset=*/true, /*initiallySignalled=*/true};
    List<Timeline::SnapshotRequestInfo> snapshots;
};

PendingWork& Pending() {
    static PendingWork& it = *new PendingWork;
    return it;
}

// A snapshot draws the children of frozen timelines, which may have been left behind since.
class FrozenTimelineUpdater final : public NodeVisitor {
public:
    using NodeVisitor::Apply;
    void Apply(Timeline* timeline) override {
        if (timeline->IsFreezeFrameTaken()) {
            timeline->ForceUpdate();
        }
    }
};

}

Vector3 Timeline::GetPictureSize() const {
    const Vector3 size = GetActualSize();
    return {std::abs(size.x), std::abs(size.y), size.z};
}

void Timeline::Freeze(RealFloat scale) {
    if (IsFrozen()) {
        Debug::Trace(TraceLevel::Warning, "Timeline[%s] has been frozen, reject freeze call\n", Name.Value());
        if (m_freezeFrameTaken) {  // the device has nothing to draw, but is to answer whoever waits for the picture
            PrepareFreeze();
            Dirty::SetDirty();
        }
        return;
    }
    if (scale > 1) {
        m_freezeScale = 1;
    }
    if (!FramebufferManager::MatchFrameForTargetSize(m_freezeFramebuffer, GetPictureSize(), scale)) {
        m_freezeScale = scale;
        RecycleFreezeFramebuffer();
    }
    m_frozenByRequest = true;
    PulseFreeze();
}

void Timeline::PulseFreeze() {
    FlagForPendingFreeze();
    m_freezeFrameTaken = false;
    ForceUpdate();
    ForceParentUpdate();
    ForceChildrenUpdate();
    Dirty::SetDirty();
}

void Timeline::Thaw() {
    m_frozenByRequest = false;
    m_freezeFrameTaken = false;
    Dirty::SetDirty();
}

void Timeline::UpdateFreezing(const GraphicsDevice& device) {
    const bool fading = IsFadingAsOne();
    if (!IsFrozen() && !fading) {
        if (m_fadesAsOne && m_freezeFramebuffer) {
            ReleaseFreezeResources();
        }
        m_freezeFrameTaken = false;
        return;
    }
    if (m_freezeFrameTaken && IsFreezeFrameOutdated()) {
        ReleaseFreezeResources();
    }
    if (fading) {
        m_freezeScale = static_cast<RealFloat>(device.GetViewport().Width()) / std::max(device.GetSize().width, 1);
        m_freezeFrameTaken = false;  // its children go on
    }
    if (!m_freezeFrameTaken && CanTakeFreezeFrame()) {
        PrepareFreeze();
        ForceUpdate();  // its children may have been left behind
        ForceChildrenUpdate();
    }
}

// Whether the picture went with its device, or the timeline has more than doubled since, on its way to the size that
// it was designed in.
bool Timeline::IsFreezeFrameOutdated() const {
    const auto isOutgrown = [this](RealFloat actual, RealFloat designed, uint32_t taken) {
        return std::min(actual, designed) * m_freezeScale > 2 * static_cast<RealFloat>(taken);
    };
    const Vector3 size = GetPictureSize();
    const SizeF designed = ToSizeF(Dimensions.Value());
    return !m_freezeFramebuffer->IsMipReady(0) || isOutgrown(size.x, designed.width, m_freezeFramebuffer->GetWidth()) ||
           isOutgrown(size.y, designed.height, m_freezeFramebuffer->GetHeight());
}

// The picture is taken through the inverse of the carrier's world matrix. A timeline that is too flat or too small for
// that, such as one that is about to pop up, is drawn live.
bool Timeline::CanTakeFreezeFrame() const {
    constexpr RealFloat kFurthestOrigin = 1e6f;  // from there, floats hardly tell the parts of a pixel apart
    const Vector3 size = GetPictureSize();
    const SizeF designed = ToSizeF(Dimensions.Value());
    const bool vanishes =
        std::min(size.x, size.y) * m_freezeScale < 1 && std::min(designed.width, designed.height) * m_freezeScale >= 1;
    Matrix4 fromWorld;
    return !vanishes && GetCarrier().GetWorldMatrix().GetInverse(fromWorld, 0) &&
           fromWorld.GetTranslation().Length() < kFurthestOrigin;
}

Matrix4 Timeline::GetFreezeFrameShift() const {
    const Timeline& carrier = GetCarrier();
    return m_freezeFrameTaken ? InverseOf(carrier.m_childrenMatrix) * carrier.GetWorldMatrix() : Matrix4::Identity;
}

RealFloat Timeline::FadeChildren(RealFloat opacity) {
    if (AnimationNode* glide = AnimationNode::FindBelow(*this)) {
        return glide->FadeChildren(opacity);
    }
    const RealFloat before = std::exchange(m_effectiveOpacity, opacity);
    UpdateChildrenOpacity();
    return before;
}

void Timeline::PrepareFreeze() {
    if (!m_freezeFramebuffer) {
        const Vector3 size = GetPictureSize();
        const Framebuffer::InitParams params{.width = SaturatingCast<uint32_t>(size.x * m_freezeScale),
                                             .height = SaturatingCast<uint32_t>(size.y * m_freezeScale),
                                             .depthOption = FramebufferDepthOption::DepthStencil,
                                             .format = TextureFormat::RGBA8888};
        m_freezeFramebuffer = FramebufferManager::Instance().Obtain(size, m_freezeScale, params);
    }
    if (!m_freezeFramebuffer) {
        Debug::Trace(TraceLevel::Error, "Unable to create framebuffer for %s timeline\n", Name.Value());
        Thaw();
    } else if (!Pending().frozenTimelines.Contains(this)) {
        Pending().frozenTimelines.push_back(this);
    }
}

void Timeline::ReleaseFreezeResources() {
    RecycleFreezeFramebuffer();
}

// The picture is of the old size.
void Timeline::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    if (m_freezeFramebuffer && offset != GetLayoutSizeOffset()) {
        ReleaseFreezeResources();
    }
    TransformNode::SetLayoutSizeOffsetOverride(offset);
}

// A timeline that is still frozen is drawn live until its next update has got it a new framebuffer.
void Timeline::RecycleFreezeFramebuffer() {
    FramebufferManager::Instance().Recyle(m_freezeFramebuffer);
    m_freezeFrameTaken = false;
    Pending().frozenTimelines.Remove(this);
}

const List<Ref<Timeline>>& Timeline::GetPendingFrozenTimelines() {
    return Pending().frozenTimelines;
}

// By index: rendering one may freeze another.
void Timeline::ProcessPendingFrozenTimelines(const function<bool(Timeline&)>& render) {
    List<Ref<Timeline>>& pending = Pending().frozenTimelines;
    List<Ref<Timeline>> left;
    bool anyIsDone = false;
    for (size_t index = 0; index < pending.size(); ++index) {
        const Ref<Timeline> timeline = pending[index];
        if (render(*timeline)) {
            anyIsDone = true;
        } else {
            left.push_back(timeline);
        }
    }
    if (anyIsDone) {
        pending.swap(left);
        Pending().frozenTimelinesProcessed.Signal();
    }
}

void Timeline::ClearPendingFrozenTimelines() {
    Pending().frozenTimelines.clear();
    Pending().frozenTimelinesProcessed.Signal();
}

void Timeline::FlagForPendingFreeze() {
    Pending().frozenTimelinesProcessed.Reset();
}

bool Timeline::WaitForFrozenTimelineProcessing(uint32_t milliseconds) {
    if (Pending().frozenTimelinesProcessed.Wait(milliseconds)) {
        return true;
    }
    Debug::Trace(TraceLevel::Debug, "Wait for frozen timeline processed timeout: %u\n", milliseconds);
    return false;
}

// ---- Snapshots

void Timeline::AddPendingSnapshotTimeline(const Ref<Timeline>& timeline, const SnapshotCallback& callback,
                                          const RectangleI& rectangle, RealFloat scale, ReadPixelsMode mode) {
    if (timeline && Pending().snapshots.push_back({timeline, callback, rectangle, scale, mode})) {
        ++timeline->m_pendingSnapshots;
        timeline->ForceParentUpdate();  // a hidden one has left it behind
        FrozenTimelineUpdater updater;
        timeline->Accept(updater);
    }
}

void Timeline::RemovePendingSnapshotTimeline(const Ref<Timeline>& timeline) {
    List<SnapshotRequestInfo>& requests = Pending().snapshots;
    const auto* request = std::ranges::find_if(requests, [&](const auto& each) { return each.timeline == timeline; });
    if (request != requests.end()) {
        --timeline->m_pendingSnapshots;
        requests.erase(request);
    }
}

void Timeline::ClearPendingSnapshotTimelines() {
    for (const SnapshotRequestInfo& request : std::exchange(Pending().snapshots, {})) {
        --request.timeline->m_pendingSnapshots;
    }
}

const List<Timeline::SnapshotRequestInfo>& Timeline::GetPendingSnapshotTimelines() {
    return Pending().snapshots;
}

void Timeline::ProcessPendingSnapshots(const function<Ref<Texture>(const SnapshotRequestInfo&)>& render) {
    for (const SnapshotRequestInfo& request : std::exchange(Pending().snapshots, {})) {
        const Ref<Texture> picture = render(request);
        --request.timeline->m_pendingSnapshots;
        request.callback(picture);
    }
}

}
