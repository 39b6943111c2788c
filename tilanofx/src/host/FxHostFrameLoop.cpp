// The render thread: every wake is one pass over the hosted views and the queues.

#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "core/statistics/Statistics.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/TextureLibrary.h"
#include "host/FxHost.h"
#include "host/FxPaceMaker.h"
#include "host/HostStatistics.h"
#include "media/Media.h"
#include "scene/Dirty.h"
#include "scene/timeline/Timeline.h"
#include "text/TextLayoutWorker.h"
#include "text/glyphs/GlyphCache.h"
#include "view/FxView.h"

#include <algorithm>
#include <cmath>

namespace morvik::fx {

using namespace tilano;

namespace {

// What a step or a picture shows must not depend on how fast the layout thread is, which never waits for this one.
void AwaitLayouts() {
    constexpr uint32_t kPatienceMs = 10'000;
    if (!TextLayoutWorker::Instance().WaitForLayouts(kPatienceMs)) {
        Debug::Trace(TraceLevel::Warning, "FxHost::RenderThread(): a frame goes on without the newest text\n");
    }
}

// Runs what is queued now; what that queues waits for the next pass. The dispatcher's own batch would hold its mutex
// throughout, and so hold up every thread that posts, with all the locks that thread has.
void Drain(QueueDispatcher& dispatcher) {
    if (!dispatcher.GetNotEmptyEvent().Wait(0)) {
        return;
    }
    const TimeLog::Scope timing(stats::FxHost_Dispatch);
    const Ref<OperationBase> end = dispatcher.EnqueueNoOp();
    while (!end->IsDone() && dispatcher.ExecuteNextOperation(0)) {
    }
}

}

int FxHost::RenderThread() {
    Statistics& statistics = Statistics::Instance();
    m_lastCollectionMs = Platform::GetMonotonicMilliseconds();
    for (uint32_t wake = RenderThread_AwaitWake(); !(wake & kQuit); wake = RenderThread_AwaitWake()) {
        statistics.SetCurrentFrameRendered(false);
        statistics.BeginFrame();
        RenderThread_RunPass(wake);
        statistics.EndFrame();
        if (statistics.IsCurrentFrameRendered()) {
            RenderThread_RefreshPerfText();
        }
    }
    if (m_processEnds) {
        RenderThread_SaveShaders();
        m_renderThreadParked.Signal();
        ManualResetEvent().Wait();
    }
    RenderThread_Quit();
    m_renderThreadParked.Signal();  // the process may have begun to end meanwhile
    return 0;
}

// A process may be killed at any time, so new shaders are saved as soon as that delays no frame.
uint32_t FxHost::RenderThread_AwaitWake() {
    constexpr uint32_t kRestMs = 1000;

    if (const uint32_t wake = m_eventGroup.Wait(kRestMs)) {
        return wake;
    }
    RenderThread_SaveShaders();
    return m_eventGroup.Wait();
}

void FxHost::RenderThread_SaveShaders() {
    if (m_device) {
        m_device->SaveShaderCache();
    }
}

void FxHost::RenderThread_RunPass(uint32_t wake) {
    const TimeLog::Scope timing(stats::FxHost_Frame);
    AutoHostLock lock;
    if (m_quitEvent.Wait(0)) {
        return;  // it was signalled while this thread waited for the lock
    }

    m_renderPhase = RenderPhase::Update;
    RenderThread_BeginFrame(wake);
    // A step is due for as long as somebody waits for it, whichever wake was meant to bring it.
    const Ref<Future<bool>> step = m_passViews.empty() ? nullptr : std::exchange(m_pendingStep, nullptr);
    wake = step ? wake | kStep : wake & ~kStep;
    m_passIsStep = step != nullptr;
    m_passIsPictured = m_pictureExpected && (wake & kAsksForDrawing);
    const bool updates = m_passIsPictured || (!m_passViews.empty() && (wake & kAsksForUpdate));
    const bool draws = (updates && (wake & kAsksForDrawing)) || (wake & kRenderOnly);

    const RealFloat delta = updates ? RenderThread_TakeFrameDelta(wake) : 0;
    if (updates && IsFrameExact()) {
        AwaitLayouts();
    }
    if (draws) {  // a trim may have released the glyphs, and while nothing draws they stay so
        GlyphCache::ProcessAll_RenderThread();
    }
    if (updates) {
        RenderThread_UpdateViews(wake, delta);
    }

    m_renderPhase = RenderPhase::Render;
    if (draws) {
        m_pictureExpected = m_pictureExpected && !m_device;
        RenderThread_RenderViews(delta);
        m_heldFrameIsDrawn = updates;
        m_renderPhase = RenderPhase::AfterRender;
        m_rendered = true;
        Statistics::Instance().SetCurrentFrameRendered(true);
        Drain(m_renderDispatcher);
    }
    if (updates) {
        ForEachPassView([this](FxView& view) { ProcessView(view); });
    }
    if (m_device) {
        ResizeTo(m_surface);
    }
    if (step) {
        step->Set(true);
    }

    m_renderPhase = RenderPhase::Dispatch;
    if (wake & kHostWork) {
        Drain(m_hostDispatcher);
    }
    RenderThread_CueClips();
    RenderThread_SetUnpausedAndHasValidSurface(wake);
    RenderThread_OpportunisticProcessing();
    m_passViews.resize(0);
    if (wake & kViewsChanged) {
        m_viewsProcessedEvent.Signal();
    }

    m_renderPhase = RenderPhase::EndOfFrame;
    RenderThread_EndFrame();
}

// Whoever still waits for this thread is let go.
void FxHost::RenderThread_Quit() {
    AutoHostLock lock;
    m_renderPhase = RenderPhase::Quit;
    CleanUpDevice();
    m_renderThreadId = ThreadId();
    m_dirtyPending = false;
    m_hadViews = false;
    m_pictureExpected = false;
    WithdrawStep_HostLocked();
    Timeline::ProcessPendingSnapshots([](const auto&) { return nullptr; });
    m_viewsProcessedEvent.Signal();
}

void FxHost::RenderThread_BeginFrame(uint32_t wake) {
    m_frameStartTime = Platform::GetHighPerformanceTimer();
    if (m_device) {
        m_device->BeginFrame();
    }
    RenderThread_ResetOneShotEvents(wake);

    CollectViews_HostLocked(m_passViews);
    if (!m_hadViews && !m_passViews.empty()) {
        m_lastUpdateMs = GetTimeMs();
        m_lastCollectionMs = Platform::GetMonotonicMilliseconds();
    }
    m_hadViews = !m_passViews.empty();

    if (wake & kTick) {
        m_dirtyPending = false;
        Dirty::ClearDirty();
    } else if (wake & kDirty) {
        m_dirtyPending = true;
    }
}

// The queues' events follow their contents.
void FxHost::RenderThread_ResetOneShotEvents(uint32_t wake) {
    const std::pair<Wake, Event*> oneShots[] = {
        {kViewsChanged, &m_viewsChangedEvent},
        {kSurfaceChanged, &m_surfaceChangedEvent},
        {kPauseOrResume, &m_pauseResumeEvent},
        {kViewRenderState, &m_viewRenderStateEvent},
        {kTick, &m_tickEvent},
        {kDirty, &m_dirtyEvent},
        {kStep, &m_stepEvent},
        {kRenderOnly, &m_renderOnlyEvent},
    };
    for (const auto& [bit, event] : oneShots) {
        if (wake & bit) {
            event->Reset();
        }
    }
}

RealFloat FxHost::RenderThread_TakeFrameDelta(uint32_t wake) {
    constexpr RealFloat kStall = 0.5f;

    const int64_t now = std::max(GetTimeMs(), m_lastUpdateMs);
    const int64_t elapsedMs = now - std::exchange(m_lastUpdateMs, now);
    const bool rested = std::exchange(m_rested, false);
    const bool stepped = wake & kStep;
    const RealFloat delta = stepped ? m_stepDelta : m_paused ? 0 : Timer::PerformanceClock::ToSeconds(elapsedMs);
    if (delta >= kStall && (stepped || !rested)) {
        Debug::Trace(TraceLevel::Error, "FxHost::RenderThread(): elapsed time between frames: %f\n", delta);
    }
    return delta;
}

// A callback may remove any view in the middle of a pass.
void FxHost::ForEachPassView(const std::function<void(FxView&)>& visit) {
    for (const auto& view : m_passViews) {
        if (m_views.Contains(view.get())) {
            visit(*view);
        }
    }
}

void FxHost::RenderThread_UpdateViews(uint32_t wake, RealFloat delta) {
    TextLayoutWorker::Instance().Process_RenderThread();
    if (const auto debugHost = GetDebugHost()) {
        debugHost->OnFrameUpdate();
    }
    ForEachPassView([=, this](FxView& view) {
        SetupView(view);
        if (IsDrawnInPass(view)) {
            if (m_device && !m_surface.window) {
                HoldTime();
            }
            // Things in motion ask for their next frame by moving, which they cannot do in a tick without time.
            if ((wake & kTick) && (delta == 0 || view.IsFirstFrame())) {
                Dirty::SetDirty();
            }
        }
        UpdateView(view, delta);
    });
}

// Without a surface a view stands still, and its first frame is yet to come.
void FxHost::UpdateView(FxView& view, RealFloat delta) {
    if (!m_device) {
        return;
    }
    if (!IsDrawnInPass(view) || view.IsFirstFrame()) {
        delta = 0;
    }
    if (m_views[&view].surface.window) {
        view.ClearFirstFrame();
    }
    const TimeLog::Scope timing(stats::FxHost_Update);
    view.Update(*m_device, delta);
}

// All scenes get ready first, for that may ask for pictures, and then the pictures are taken that the views draw. Those
// that are seen come last, so that one of them is captured.
void FxHost::RenderThread_RenderViews(RealFloat delta) {
    if (!m_device) {
        return;
    }
    ForEachPassView([this](FxView& view) {
        if (IsDrawnInPass(view)) {
            SetupView(view);
            view.PreRender(*m_device);
        }
    });
    UpdateUnshownSnapshotScenes();
    {
        const TimeLog::Scope timing(stats::FxHost_PendingRender);
        m_device->ProcessPendingRendering(PendingRenderingMode::All);
    }
    for (const bool isSeen : {false, true}) {
        ForEachPassView([=, this](FxView& view) {
            if (IsDrawnInPass(view) && m_views[&view].surface.IsSeen() == isSeen) {
                const Ref<FrameCounter> frameCounter = GetFrameCounter(&view);
                SwitchWindowTo(m_views[&view].surface);
                RenderView(view, delta);
                frameCounter->CheckFrames();
            }
        });
    }
}

bool FxHost::IsShown(const FxView& view) const {
    const HostedView* hosted = m_views.Find(&view);
    return hosted && hosted->surface.window && view.IsRendering();
}

bool FxHost::IsAnyViewShown() const {
    return std::ranges::any_of(m_views, [this](const auto& entry) { return IsShown(*entry.key); });
}

bool FxHost::IsDrawnInPass(const FxView& view) const {
    return IsShown(view) && (m_passIsStep || !view.FollowsStepsOnly());
}

// The buffers of a new surface hold anything, and nobody tells how many it has.
void FxHost::RenderView(FxView& view, RealFloat delta) {
    constexpr uint32_t kWarmUpFrames = 100;

    const TimeLog::Scope timing(stats::FxHost_Render);
    m_device->SetClearColor(view.GetClearColor());
    if (m_warmUpFrames < kWarmUpFrames) {
        m_device->ForceClear();
    }
    view.Render(*m_device);
    m_device->Present(delta);
    if (m_warmUpFrames == 0) {
        m_device->Finish();
    }
    m_warmUpFrames = std::min(m_warmUpFrames + 1, kWarmUpFrames);
}

// ---- Time and sound

void FxHost::HoldTime() {
    const AutoHostLock lock;
    m_heldFrameIsDrawn = false;
    if (!m_heldSinceMs) {
        m_heldSinceMs = GetTimeMs();
        for (const Ref<Media>& clip : Media::GetPlaying()) {
            clip->HoldSound();
        }
    }
    Dirty::SetDirty();  // for the frame that ends it
}

// Clips are heard where their pictures move, and nowhere else. All that have waited for a picture go on together. Where
// every sound is late, the pictures wait for it.
void FxHost::RenderThread_CueClips() {
    constexpr RealFloat kLongestWait = 0.25f;

    if (m_heldSinceMs && !m_heldFrameIsDrawn) {
        return;
    }
    if (const auto heldSinceMs = std::exchange(m_heldSinceMs, std::nullopt)) {
        m_lastUpdateMs += GetTimeMs() - *heldSinceMs;
    }
    const RealFloat elapsed = Timer::PerformanceClock::ToSeconds(GetTimeMs() - m_lastUpdateMs);
    std::optional<RealFloat> lead;  // of the sound that is least late
    for (const Ref<Media>& clip : Media::GetPlaying()) {
        if (IsMoving(*clip)) {
            lead = std::max(lead, clip->CueSound(elapsed));
        } else {
            clip->HoldSound();
        }
    }
    if (lead && *lead < 0 && *lead > -kLongestWait) {
        m_lastUpdateMs -= std::lround(*lead * 1000);
    }
}

bool FxHost::IsMoving(const Media& clip) const {
    const Timeline* clock = m_paused || !m_device ? nullptr : clip.FindRunningClock();
    return clock && std::ranges::any_of(
                        m_views, [&](const auto& entry) { return IsShown(*entry.key) && entry.key->IsMoving(*clock); });
}

void FxHost::ProcessView(FxView& view) {
    const TimeLog::Scope timing(stats::FxHost_Process);
    view.Process(m_device.get());
}

// The pace maker ticks while a frame is wanted and something can show it.
void FxHost::RenderThread_SetUnpausedAndHasValidSurface(uint32_t wake) {
    const bool canShow = !m_paused && IsAnyViewShown();
    if (!m_dirtyPending || !canShow) {
        m_paceMaker->Deactivate();
    } else if (wake & kConcernsPaceMaker) {
        m_paceMaker->Activate();
    }
    m_rested = m_rested || !canShow || !Dirty::IsDirty();

    // No tick will bring the frames that these wait for.
    ForEachPassView([this](FxView& view) {
        if (!IsShown(view)) {
            GetFrameCounter(&view)->SignalAllFrames(false);
        }
    });
    if (m_pictureExpected && (wake & kMayHideLastView) && !IsAnyViewShown()) {
        RenderFrameOnly();
    }
}

void FxHost::RenderThread_OpportunisticProcessing() {
    constexpr int64_t kCollectionPeriodMs = 60'000;

    const int64_t now = Platform::GetMonotonicMilliseconds();
    if (now - m_lastCollectionMs > kCollectionPeriodMs) {
        LibraryManager::Instance().GetCurrentTextureLibrary().GarbageCollection(/*collectSources=*/true);
        TextLayoutWorker::Instance().GarbageCollectionGlyphAtlas();
        m_lastCollectionMs = now;
    }
}

void FxHost::RenderThread_EndFrame() {
    if (m_device) {
        m_device->EndFrame(m_rendered);
    }
    if (!m_rendered) {
        return;
    }
    m_rendered = false;
    const int64_t now = Platform::GetHighPerformanceTimer();
    stats::FxHost_FrameRendered.AddSample(now - m_frameStartTime);
    if (const int64_t previous = std::exchange(m_lastRenderedTime, now)) {
        stats::FxHost_FrameToFrameRendered.AddSample(now - previous);
    }
    m_frameRateWatch.AddFrame(std::chrono::nanoseconds(now - m_frameStartTime));
}

// Only just after a frame that was drawn do the statistics tell of one.
void FxHost::RenderThread_RefreshPerfText() {
    const AutoHostLock lock;
    for (const auto& [view, hosted] : m_views) {
        view->RefreshPerfText();
    }
}

}
