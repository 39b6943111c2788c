// What the player does in each frame.

#include "highlight/player/ZarvoPlayer.h"

#include "highlight/player/DueEvents.h"
#include "host/FxHost.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Timer.h"

namespace morvik::zarvo {

using zarvoapi::IPlayerListener;

// A cut shows, and a sound starts, in the very frame that reaches it. Only the end waits until the frame is drawn.
// While a film is paused nothing comes due, except in its first frame if the pause came before that.
bool ZarvoPlayer::PreRender() {
    if (!m_stage || !m_stage->IsPlaying()) {
        return false;
    }
    const ContentEvent* content = m_script->getContentEvent(m_stage->GetTimeMs());
    return !(content && content->eventType == ContentEvent::END) && ProcessDueEvents();
}

// Each step may call out to somebody who stops the player.
void ZarvoPlayer::Process() {
    ProcessSnapshots();
    GiveUpFailedMedia();
    if (m_state == State::Playing) {
        m_positionMs = m_stage->GetTimeMs();
        Tell(&IPlayerListener::onTimeUpdate, getCurrentPlaybackPositionMs());
    }
    if (m_state == State::Playing) {
        ProcessDueEvents();
    }
    m_playManager.KeepClocksRunning();
    TellStart();
}

bool ZarvoPlayer::ProcessDueEvents() {
    if (!fx::FxHost::Instance().GetGraphicsDevice()) {
        return false;  // the first frame brings it, and until then no video can be opened
    }
    const std::shared_ptr<Script> script = m_script;  // the events are its own, and a listener may replace it
    Script::ScriptEvent inForce = EventsInForce(*script, m_stage->GetTimeMs());
    if (m_forExport) {  // whose music starts on the very sample, and needs the frame before that to fade in
        inForce.audioEvent = script->getAudioEvent(m_stage->GetNextFrameMs());
    }
    const Script::ScriptEvent due = DueEvents(std::exchange(m_handledEvents, inForce), inForce);
    const bool isAnyDue = due.audioEvent || due.brandingEvent || due.globalMotionEvent || due.contentEvent;
    if (isAnyDue) {
        ProcessEvents(due, /*seeking=*/false);
    }
    return isAnyDue;
}

void ZarvoPlayer::ProcessEvents(const Script::ScriptEvent& events, bool seeking) {
    if (const auto thrown = CatchFrom([&] { PlayEvents(events, seeking); })) {
        Debug::Trace(TraceLevel::Error, "ZarvoPlayer::ProcessEvents(): %s\n", *thrown);
        Stop_HostLocked();
        Tell(&IPlayerListener::onError, *thrown);
    }
    m_view->StopTime(m_state != State::Playing);  // for the music and the videos that have just come
}

// The content comes last, because it alone reaches the listener.
void ZarvoPlayer::PlayEvents(const Script::ScriptEvent& events, bool seeking) {
    if (events.audioEvent && m_script->getMusicItem()) {
        m_stage->ProcessAudioEvent(*events.audioEvent, seeking, m_muted, m_playManager.GetEncoder());
    }
    if (events.brandingEvent) {
        m_stage->ProcessBrandingEvent(*events.brandingEvent);
    }
    if (events.globalMotionEvent) {
        m_stage->ProcessGlobalMotionEvent(*events.globalMotionEvent);
    }
    if (events.contentEvent) {
        ProcessContentEvent(*events.contentEvent);
    }
}

void ZarvoPlayer::ProcessContentEvent(const ContentEvent& event) {
    LogOutPlayerState("ProcessScriptEvent(); begin evenType");
    switch (event.eventType) {
        case ContentEvent::SEGMENT:
            Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::ProcessContentEvent: Segment\n");
            PopulateSegmentMedia(m_playManager.LoadSegment(event, m_stage->GetFrame()), event, event.segment);
            break;
        case ContentEvent::TRANSITION: {
            Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::ProcessContentEvent: Transition\n");
            Ref<ZarvoSegment> from;
            const Ref<ZarvoSegment> to = m_playManager.LoadTransition(event, m_stage->GetFrame(), from);
            // After a seek or a slow frame the one is as new as the other.
            PopulateSegmentMedia(from, event, event.from, /*firstShare=*/1, /*lastShare=*/0);
            PopulateSegmentMedia(to, event, event.to, /*firstShare=*/0, /*lastShare=*/1);
            break;
        }
        case ContentEvent::END:
            Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::ProcessContentEvent: End\n");
            Complete(/*positionMs=*/0);
            break;
        default:
            const std::string message = "ZarvoPlayer::processScriptEvent() : bad value for scriptEvent.eventType";
            Debug::Trace(TraceLevel::Error, "%s\n", message);
            Tell(&IPlayerListener::onError, message);
    }
    LogOutPlayerState("ProcessScriptEvent(); end");
    Debug::Trace(TraceLevel::Debug, "\n\n\n");
}

void ZarvoPlayer::PopulateSegmentMedia(const Ref<ZarvoSegment>& control, const ContentEvent& event,
                                       const ScriptSegment& segment, RealFloat firstShare, RealFloat lastShare) {
    using Clock = Timer::PerformanceClock;

    if (!control) {
        ReportLoss(u"a segment or a transition of the theme");
        return;
    }
    // The sound fades out with the event, and the video has been playing since the transition before that.
    const int64_t endMs = int64_t{event.startTimeMs} + event.lengthMs - segment.globalStartTimeMs;
    const int64_t fadeStartMs = std::max<int64_t>(endMs - event.fadeDurationMs, 0);
    const tilano::Media::SoundFade fade{
        .startTime = Clock::ToSeconds(int64_t{event.startTimeMs} - segment.globalStartTimeMs),
        .duration = Clock::ToSeconds(event.lengthMs),
        .from = firstShare,
        .to = lastShare,
    };
    const List<Ref<ZarvoContent>>& slots = control->GetZarvoContents();
    for (size_t i = 0; i < std::min<size_t>(slots.size(), segment.mediaItems.size()); ++i) {
        ZarvoContent& slot = *slots[i];
        const int64_t clipEndMs = int64_t{segment.mediaItems[i]->getDurationMs()} - segment.mediaStartOffsetMs;
        const int64_t fadeMs = std::max<int64_t>(std::min(endMs, clipEndMs) - fadeStartMs, 0);
        slot.SetVisibility(true);
        slot.FinishAssetLoading(m_delayHandler);
        slot.SetMediaVolume(m_muted ? 0 : GetVolume());
        slot.SetOutroVolumeRamp(static_cast<uint32_t>(fadeStartMs), static_cast<uint32_t>(fadeMs));
        slot.SetSoundFade(fade);
    }
}

// Left in the scene, a video or the music would try its file again, and trace that, in every frame.
void ZarvoPlayer::GiveUpFailedMedia() {
    if (const Ref<tilano::Media> failed = m_view->FindFailedMedia()) {
        if (tilano::Node* parent = failed->GetParent()) {
            parent->Detach(failed);
        }
        ReportLoss(failed->GetPath());
    }
}

// A preview goes on with a gap. An export must not pass for complete.
void ZarvoPlayer::ReportLoss(const String& what) {
    if (m_forExport && !std::exchange(m_reportedLoss, true)) {
        Tell(&IPlayerListener::onError, "Cannot load " + what.ToStdString());
    }
}

void ZarvoPlayer::LogOutPlayerState(const char* label) const {
    constexpr const char* kStateNames[] = {"Playing", "Stopped", "Paused"};

    Debug::Trace(TraceLevel::Debug, "[player_state] [%s] %s; Root: %s\n", label, kStateNames[static_cast<int>(m_state)],
                 m_playManager.DescribeShownControls());
}

}
