// Requests to play and stop, and the watch for their end.

#include "object/FxTimelineControl.h"

#include "core/diagnostics/Trace.h"
#include "scene/Dirty.h"
#include "view/FxScene.h"
#include "view/FxView.h"

#include <algorithm>
#include <cmath>

namespace morvik::fx {

using namespace tilano;

// ---- Asking to play

bool FxTimelineControl::PlayWithName(const String& name, RealFloat start, RealFloat end, Mode mode, RealFloat speed,
                                     bool notify, RealFloat frameDelay, Easing function) {
    return Play({name, start, end, mode, speed, notify, frameDelay, function});
}

bool FxTimelineControl::PlayFrames(RealFloat start, RealFloat end, Mode mode, RealFloat speed, bool notify,
                                   RealFloat frameDelay, Easing function) {
    return PlayWithName(u"", start, end, mode, speed, notify, frameDelay, function);
}

bool FxTimelineControl::PlayMarker(const Marker& marker, Mode mode, RealFloat speed, bool notify, RealFloat frameDelay,
                                   Easing function) {
    const PlayRequest manner{
        .mode = mode, .speed = speed, .notifyOnComplete = notify, .frameDelay = frameDelay, .function = function};
    // The marker supplies name and frames, and the sign of the speed decides which end comes
    // first.
    return Play(manner.OverMarker(marker));
}

// False means that the marker was not found. True means only that the request was queued, not that
// it has started.
bool FxTimelineControl::PlayMarker(const String& name, Mode mode, RealFloat speed, bool notify, RealFloat frameDelay,
                                   Easing function) {
    if (const std::optional<Marker> marker = GetMarker(name)) {
        return PlayMarker(*marker, mode, speed, notify, frameDelay, function);
    }
    const Ref<FxScene> scene = GetScene();
    Debug::Trace(TraceLevel::Error,
                 "Play invalid marker '%s' not found in control '%s' in file '%s' may incur unexpected behavior\n",
                 name, GetName(), scene ? scene->GetLoadedFile() : u"<no parent scene>");
    return false;
}

void FxTimelineControl::PlayRange(const String& name, RealFloat from, RealFloat to, RealFloat speed, bool notify,
                                  RealFloat delaySeconds, AnimationPlayMode::Enum mode, Easing function) {
    Request([=, this](const Timeline& timeline) {
        const std::optional<Marker> marker = GetMarker(name);
        if (!marker) {
            return;
        }
        // The placeholder stands for the percentage last stored, not for one read from the
        // timeline now. Both ends are resolved before m_playbackPercentage is overwritten, or an
        // end at the current percentage would become the start.
        const RealFloat start = from == kCurrentPercentage ? m_playbackPercentage : from;
        const RealFloat end = to == kCurrentPercentage ? m_playbackPercentage : to;
        m_playbackPercentage = start;

        const PlayRequest manner{.mode = static_cast<Mode>(mode),
                                 .speed = speed,
                                 .notifyOnComplete = notify,
                                 .frameDelay = delaySeconds * timeline.FramesPerSecond.Value(),
                                 .function = function};
        Play(manner.OverPartOf(*marker, start, end));
    });
}

// Whoever hears of the stop may take the timeline away.
bool FxTimelineControl::Play(const PlayRequest& request) {
    // The request is copied into the queued work. The old playback is stopped first, while
    // m_request still describes it, so its listeners are told the right marker and mode.
    Post(Rule::Timeline, Ref(this), [this, request] {
        Stop_RenderThread();
        if (const Ref<Timeline> timeline = GetTimeline()) {
            PlayWithNameInternal(*timeline, request);
        }
    });
    return true;
}

void FxTimelineControl::PlayWithNameInternal(Timeline& timeline, const PlayRequest& asked) {
    m_onPlay(asked);
    // Saves the request being replaced together with its progress, so it has to come before
    // m_request is assigned and the frame is moved.
    SetAside(timeline);
    // From here on the range holds real frames. With the timeline at 12, a range from
    // kCurrentFrame to 40 becomes 12 to 40.
    m_request = asked.StartedAt(timeline.GetFrame());
    // Both must hold: the timeline is not enabled for rendering, and IsSkippedUnseen agrees for
    // this request. It then starts on its end frame without delay or easing.
    if (!timeline.RenderEnabled() && IsSkippedUnseen(asked)) {
        m_request = m_request.SkippedToEnd();
    }

    timeline.PlaybackSpeed = m_request.speed;
    timeline.SetFrame(m_request.startFrame);
    timeline.SetFrameDelay(m_request.frameDelay);
    // The last argument is a signed length: a range from 40 to 10 passes -30.
    timeline.SetTimeMapFunction(m_request.function, m_request.startFrame, m_request.endFrame - m_request.startFrame);
    Run(timeline);

    if (IsInViewThatDoesNotRender()) {
        Debug::Trace(TraceLevel::Warning,
                     "[%s:%s] plays marker(%s) when the view doesn't render will hurt power consumption\n",
                     GetTypeName(), GetName(), m_request.markerName);
    }
    Debug::Trace(TraceLevel::Debug, "[TimelineStatus] Play, timeline=%p, marker=%s, mode=%d\n", &timeline,
                 m_request.markerName, m_request.mode);
}

void FxTimelineControl::SetAside(const Timeline& timeline) {
    if (const std::optional<Marker> marker = GetMarker(m_request.markerName)) {
        // Filed under the marker's own name, not the spelling in the request, so that TakeUp finds
        // it by the same key. A request whose name matches no marker is not kept, and a newer
        // entry replaces the older one.
        m_setAside[marker->name] = {m_request, timeline.GetProgress()};
    }
}

// Makes the marker's request the current one without playing it. True means that it already was
// current or had been set aside. False means either that marker or timeline is lacking and nothing
// changed, or that the marker was new and got a default request.
bool FxTimelineControl::TakeUp(const String& markerName) {
    if (m_request.markerName.EqualsCaseless(markerName)) {
        return true;
    }
    const std::optional<Marker> marker = GetMarker(markerName);
    const Ref<Timeline> timeline = GetTimeline();
    if (!marker || !timeline) {
        return false;
    }
    const Playback* found = m_setAside.Find(marker->name);
    const bool wasPlayed = found != nullptr;
    const PlayRequest once{.mode = PlaybackMode::Once, .speed = 1, .notifyOnComplete = true};
    // A copy, not the pointer: Stop_RenderThread may call listeners and SetAside writes to the
    // same map, and either could invalidate what was found. A new marker takes the timeline's
    // present frame, so taking it up does not move the picture.
    const Playback next =
        wasPlayed ? *found : Playback{once.OverMarker(*marker), {.frame = timeline->GetFrame(), .speed = 1}};
    Stop_RenderThread();
    // Runs after the stop and before m_request is replaced, so the outgoing request is saved with
    // the progress at which it was stopped.
    SetAside(*timeline);
    m_request = next.request;
    timeline->SetProgress(next.progress);
    return wasPlayed;
}

bool FxTimelineControl::IsOnItsWayOver(const String& markerName) const {
    const std::optional<Marker> marker = GetMarker(markerName);
    const Ref<Timeline> timeline = GetTimeline();
    if (!marker || !timeline) {
        return false;
    }
    const RealFloat frame = timeline->GetProgress().frame;
    const auto isBetween = [frame](RealFloat a, RealFloat b) {
        constexpr RealFloat kRounding = 0.5f;  // in frames
        // Half a frame of slack on both sides: for a marker from 10 to 20, 9.6 and 20.4 count as
        // inside, 9.5 and 20.5 do not. Taking min and max lets the range run backwards.
        return std::min(a, b) - kRounding < frame && frame < std::max(a, b) + kRounding;
    };
    return isBetween(static_cast<RealFloat>(marker->startFrame), static_cast<RealFloat>(marker->EndFrame())) ||
           (m_request.markerName.EqualsCaseless(markerName) &&
            (isBetween(m_request.startFrame, m_request.endFrame) || frame == m_stoppedAt));
}

// Of two controls on one timeline, the one that has started it decides where it ends.
void FxTimelineControl::Run(Timeline& timeline) {
    AttachController();
    timeline.Play();
    // A pause that playback has left behind must not make a later Stop_RenderThread report a stop
    // for a request that has since completed.
    m_pausedWhilePlaying = false;
    m_playingEvent.Signal();
}

// Goes on from the present frame with m_request as it stands: range, speed and delay are not set
// again. True is returned only when this call got it running.
bool FxTimelineControl::Continue() {
    return Ask(false, [this](Timeline& timeline) {
        if (IsPlaying()) {
            return false;
        }
        const RealFloat frame = timeline.GetFrame();
        // Told before playback starts, with the frame it will go on from.
        m_onContinue(frame);
        Run(timeline);
        if (IsInViewThatDoesNotRender()) {
            Debug::Trace(TraceLevel::Warning,
                         "[%s:%s] continue frame(%f) when the view doesn't render will hurt power consumption\n",
                         GetTypeName(), GetName(), frame);
        }
        return true;
    });
}

bool FxTimelineControl::IsInViewThatDoesNotRender() const {
    const Ref<FxView> view = GetView();
    return view && !view->IsRendering();
}

// ---- The end of a request

void FxTimelineControl::OnFrameReached(Timeline& timeline, RealFloat dt, RealFloat frame) {
    // Frames that arrive while this control is not playing must not complete its request.
    if (!IsPlaying()) {
        return;
    }
    if (!timeline.UpdateTimeline(m_request.mode, dt, m_request.startFrame, m_request.endFrame, frame)) {
        return;
    }
    // A request played once is over here. The other modes stay in play and report Completed at the
    // end of each pass.
    if (m_request.mode == PlaybackMode::Once) {
        m_playingEvent.Reset();
    } else if (m_request.frameDelay > 0) {
        WaitForNextPass(timeline);
    }
    Notify(timeline, PlaybackResult::Completed);
}

// It waits where it begins: the frame that passed the end has used up a part of the delay, and none of the way.
// Rounding may have left that frame a hair short of the end.
void FxTimelineControl::WaitForNextPass(Timeline& timeline) const {
    constexpr RealFloat kRounding = 1e-3f;
    const RealFloat speed = timeline.PlaybackSpeed.Value();
    // Written this way round to catch NaN as well as 0, since the speed is a divisor below.
    if (!(std::abs(speed) > 0)) {
        return;
    }
    const auto [low, high] = std::minmax(m_request.startFrame, m_request.endFrame);
    const RealFloat start = speed > 0 ? low : high;
    const RealFloat way = std::abs(timeline.GetProgress().frame - start);
    // A way as long as the whole range means that the frame still stands at the end, not that it
    // has run through a new pass. Nothing is then taken off the delay.
    const RealFloat wait = m_request.frameDelay - (way < high - low - kRounding ? way / std::abs(speed) : 0);
    timeline.SetFrame(wait > 0 ? start : start - wait * speed);
    timeline.SetFrameDelay(std::max(wait, 0.0f));
}

void FxTimelineControl::Stop() {
    Post(Rule::Timeline, Ref(this), [this] { Stop_RenderThread(); });
}

// A request may have been queued ahead of the news that the one before it has ended.
void FxTimelineControl::Stop_RenderThread() {
    // Earlier ends go out first, so listeners hear Completed for the old request before Stopped
    // for the next. The timeline is fetched afterwards, because a listener may have removed it.
    TellOfEnds_RenderThread();
    const Ref<Timeline> timeline = GetTimeline();
    if (!timeline) {
        Debug::Trace(TraceLevel::Debug, "[TimelineStatus] Stop, timeline=NULL\n");
        return;
    }
    Debug::Trace(TraceLevel::Debug, "[TimelineStatus] Stop, timeline=%p, is playing=%s, marker=%s, mode=%d\n",
                 timeline.get(), IsPlaying() ? "true" : "false", m_request.markerName, m_request.mode);
    // A playback paused midway still counts as something to stop. Otherwise a repeated stop ends
    // here and sends no second message.
    if (!IsPlaying() && !m_pausedWhilePlaying) {
        return;
    }
    timeline->Stop();
    m_playingEvent.Reset();
    m_pausedWhilePlaying = false;
    Notify(*timeline, PlaybackResult::Stopped);
}

void FxTimelineControl::StopDescendants() {
    Post(Rule::HostLock, Ref(this), [this] {
        // Queued from within this work, so the control's own stop may run after the descendants
        // have been asked to stop.
        Stop();
        FxNodeControl::StopDescendants();
    });
}

void FxTimelineControl::Notify(const Timeline& timeline, PlaybackResult::Enum result) {
    if (m_request.notifyOnComplete) {
        // The report is a copy made now, so it still describes this request after m_request has
        // been replaced. The speed is the timeline's, which may have been changed since the start.
        PlaybackCompleteSourceHelper(m_request.Report(result, timeline.PlaybackSpeed.Value()));
    }
}

// What is found during an update is told after it.
void FxTimelineControl::PlaybackCompleteSourceHelper(const FxPlaybackInfo& info) {
    // An end is told by the work posted here or by an earlier Stop_RenderThread, whichever runs
    // first. The later one finds the list empty and does nothing.
    m_untoldEnds.push_back(info);
    Post(Rule::Timeline, Ref(this), [this] { TellOfEnds_RenderThread(); });
}

// One at a time: a listener may get here again, by a request of its own.
void FxTimelineControl::TellOfEnds_RenderThread() {
    while (!m_untoldEnds.empty()) {
        // Copied and removed before the listeners are called. If one of them leads back here, it
        // carries on with the next end and this one is not told twice.
        const FxPlaybackInfo info = m_untoldEnds[0];
        m_untoldEnds.erase(0, 1);
        m_playbackCompleteSource.RaiseMessage(info);
    }
}

// ---- Where it stands

void FxTimelineControl::SetFrame(RealFloat frame) {
    // Raised at once on the calling thread, before the timeline itself has moved.
    m_onSetFrame(frame);
    Request([this, frame](Timeline& timeline) {
        // Drops the easing of the last request; PlayWithNameInternal sets it anew for the next
        // one.
        timeline.SetTimeMapFunction(Interpolate::NoEasing, 0, 0);
        timeline.SetFrame(frame);
        if (!IsPlaying()) {
            timeline.SetFrameDelay(0);  // it was to wait where it stood
        }
    });
}

RealFloat FxTimelineControl::GetFrame() const {
    return Ask(0.0f, [](const Timeline& timeline) { return timeline.GetFrame(); });
}

void FxTimelineControl::StopAtFrame(RealFloat frame) {
    Request([this, frame](Timeline& timeline) {
        SetFrame(frame);
        // Kept exactly as given, because IsOnItsWayOver compares it for equality.
        m_stoppedAt = frame;
        timeline.SetFrameDelay(0);
        // These names refer to the fields of m_request and are not copies, so they must not be
        // read after startFrame is changed below.
        const auto [low, high] = std::minmax(m_request.startFrame, m_request.endFrame);
        if (m_request.mode == PlaybackMode::Once && (frame < low || frame > high)) {
            m_request.startFrame = frame;  // or Continue would find it at its end
            // Sets the direction anew: stopped at 30 with a range from 10 to 20, the request now
            // runs from 30 back to 20, and the speed turns negative.
            m_request = m_request.StartedAt(frame);
            timeline.PlaybackSpeed = m_request.speed;
        }
        Stop();
        // A share and not a number out of 100: frame 50 of 200 is stored as 0.25.
        m_playbackPercentage = ShareOf(frame, timeline.TimelineDuration.Value());
        Dirty::SetDirty();
    });
}

void FxTimelineControl::SetPlaybackPercentage(RealFloat percentage) {
    Request([this, percentage](const Timeline& timeline) {
        // A percentage of 0.25 on a timeline of 200 frames stops at frame 50.
        StopAtFrame(percentage * timeline.TimelineDuration.Value());
        m_stoppedAt.reset();  // it was not put there as a part of a marker's way
    });
}

RealFloat FxTimelineControl::GetPlaybackPercentage() {
    return Ask(0.0f, [this](const Timeline& timeline) {
        // Stored as well as returned, so a later PlayRange that starts at kCurrentPercentage
        // begins from here.
        m_playbackPercentage = ShareOf(timeline.GetFrame(), timeline.TimelineDuration.Value());
        return m_playbackPercentage;
    });
}

void FxTimelineControl::SetMarkerName(const String& name) {
    Post(Rule::Timeline, Ref(this), [this, name] {
        // Changes the name alone; range, mode and speed stay. TakeUp will treat this marker as the
        // current one.
        m_request.markerName = name;
        Dirty::SetDirty();
    });
}

RealFloat FxTimelineControl::GetPlaybackSpeed() const {
    return Ask(0.0f, [](const Timeline& timeline) { return timeline.PlaybackSpeed.Value(); });
}

PlaybackMode::Enum FxTimelineControl::GetPlaybackMode() const {
    return Ask(PlayRequest::kModeNotSet, [](const Timeline& timeline) { return timeline.PlaybackMode.Value(); });
}

}
