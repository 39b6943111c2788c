/*
 * Carries one player's scene through the frames of its host, and applies time and volume to the
 * media in it. Update moves the time on, PreRender lets the player act on what that time has made
 * due, and Process gives it its turn after the frame. Two flags decide how far Update steps: one
 * holds time still until it is resumed, the other drops a single step. Calls to media walk the
 * tree as it is at that moment, so media that come later need the call again.
 */
#include "highlight/player/ZarvoView.h"

#include "host/FxHost.h"
#include "host/ids/NativeIdReferenced.h"
#include "media/MediaEffect.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "scene/TransformNode.h"

#include "core/diagnostics/Trace.h"

namespace morvik::zarvo {

using namespace tilano;

namespace {

const fx::TypeRegistration<ZarvoView> registration;

// Finds the media nodes of a tree, and those that its effects show.
class MediaVisitor final : public NodeVisitor, private EffectVisitor {
public:
    // Keeps a reference only, so the function must outlive the visitor.
    explicit MediaVisitor(const std::function<void(Media&)>& visit) : m_visit(visit) {}

    using NodeVisitor::Apply;
    void Apply(Node* node) override {
        if (Media* media = tilano_cast<Media>(node)) {
            m_visit(*media);
        }
    }
    void Apply(TransformNode* node) override { node->VisitEffects(*this); }

private:
    void Visit(Effect* effect) override {
        const auto* mediaEffect = dynamic_cast<MediaEffect*>(effect);
        // An effect may have no media node yet. One that several effects show can be visited more
        // than once.
        if (mediaEffect && mediaEffect->MediaNode.Value()) {
            m_visit(*mediaEffect->MediaNode.Value());
        }
    }

    const std::function<void(Media&)>& m_visit;
};

// The plug-in is optional, so only those who debug hear that it is missing.
void ConnectLivePreview() {
    constexpr uint16_t kPort = 65001;

    const auto plugIn = fx::FxHost::Instance().GetDebugHost();
    if (!plugIn) {
        if (Debug::GetDebugFlag()) {
            Debug::Trace(TraceLevel::Error, "[ZarvoView::CreateInstance] GetDebugHost() failed\n");
        }
        return;
    }
    // A failure is traced and no more; the view is created all the same.
    if (!plugIn->InitializeNetworkDebugging(/*options=*/0, kPort)) {
        Debug::Trace(TraceLevel::Error, "[ZarvoView::CreateInstance] InitializeNetworkDebugging() failed\n");
    }
    if (!plugIn->IsConnected()) {
        Debug::Trace(TraceLevel::Error, "[ZarvoView::CreateInstance] IsConnected() returned false\n");
    }
}

}

Ref<ZarvoView> ZarvoView::CreateInstance(fx::FxObject* /*parent*/) {
    ConnectLivePreview();
    return MakeRef<NativeIdReferenced<ZarvoView>>();
}

void ZarvoView::Update(GraphicsDevice& device, RealFloat frameTime) {
    // Cleared as it is read, so one request drops one step only.
    const bool dropped = std::exchange(m_dropsElapsedTime, false);
    if (dropped && !m_timeStopped) {
        HoldTime();  // this frame may take long
    }
    // With the flag set, a frame that comes 0.8 s after the last still steps by 0, and the film
    // does not jump over what was being loaded.
    FxView::Update(device, m_timeStopped || dropped ? 0 : frameTime);
}

void ZarvoView::PreRender(GraphicsDevice& device) {
    if (m_onPreRender()) {
        // The events have changed the scene after its update. A second one with a step of 0 takes
        // that in without moving the clock.
        FxView::Update(device, 0);
    }
}

void ZarvoView::Process(GraphicsDevice* device) {
    m_onProcess();
    FxView::Process(device);
}

void ZarvoView::StopTime(bool stop) {
    m_timeStopped = stop;
    // Media have to be paused one by one, as a step of 0 does not reach their own playback.
    ForEachMedia(stop ? &Media::Pause : &Media::Resume);
}

// The steps of a paused host are not measured by the clock.
void ZarvoView::StartTimeAnew() {
    m_dropsElapsedTime = !fx::FxHost::Instance().IsRenderingPaused();
    Dirty::SetDirty();
}

bool ZarvoView::IsMoving(const Node& timeline) const {
    // The next step will be 0, so until Update has taken the flag the timeline does not count as
    // moving.
    return !m_dropsElapsedTime && FxView::IsMoving(timeline);
}

void ZarvoView::RepositionMedia() {
    ForEachMedia(&Media::Reposition);
}

void ZarvoView::SetVolume(RealFloat volume, bool muted, const Ref<Media>& music) {
    ForEachMedia([&](Media& media) {
        // With a volume of 0.3 the videos get 0.3 and the music 1; muted, both get 0. Without
        // music every node gets the volume.
        const RealFloat heard = &media == music.get() ? 1 : volume;
        media.Volume = muted ? 0 : heard;
    });
}

Ref<Media> ZarvoView::FindFailedMedia() {
    Ref<Media> failed;
    ForEachMedia([&failed](Media& media) {
        if (media.HasFailed()) {
            // The last one found wins. The caller detaches it after the walk, not during it, and
            // finds any others in later frames.
            failed = &media;
        }
    });
    return failed;
}

void ZarvoView::ForEachMedia(const std::function<void(Media&)>& visit) {
    MediaVisitor visitor(visit);
    Accept(visitor);
}

}
