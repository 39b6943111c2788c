// Starting, pausing, stopping, seeking and muting.

#include "highlight/player/ZarvoPlayer.h"

#include "highlight/player/DueEvents.h"
#include "host/FxHost.h"

#include "core/diagnostics/Trace.h"

namespace morvik::zarvo {

using zarvoapi::IPlayerListener;

void ZarvoPlayer::startPlayback() {
    KeepNewestSeek();
    Request([this] { Start_HostLocked(); });
}

void ZarvoPlayer::Start_HostLocked() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::startPlayback()\n");
    if (m_state == State::Playing || m_delayed) {
        return;
    }
    if (!m_stage) {
        Tell(&IPlayerListener::onError, m_script ? "the script's theme cannot be played" : "no script set on player");
        return;
    }
    // A seek may have left nothing to play. An export is never sought, and goes on from wherever it was paused.
    if (!m_forExport && m_positionMs + 1 >= m_lengthMs) {
        Rewind();
    }
    HostView();
    m_view->ResumeRendering();
    m_view->StopTime(false);
    m_view->StartTimeAnew();
    m_stage->Play();
    m_state = State::Playing;
    m_isStarting = true;
    if (fx::FxHost::Instance().GetGraphicsDevice()) {
        Process();
    } else {
        // The first frame brings it. Then all is loaded anew that a seek has loaded, for it could open no video.
        m_playManager.InvalidateControls();
        m_handledEvents = {};
    }
}

void ZarvoPlayer::TellStart() {
    if (m_state == State::Playing && std::exchange(m_isStarting, false)) {
        Tell(&IPlayerListener::onPlaybackStarted);
    }
}

void ZarvoPlayer::pausePlayback() {
    Request([this] { Pause_HostLocked(); });
}

void ZarvoPlayer::Pause_HostLocked() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::pausePlayback()\n");
    TellStart();
    m_view->StopTime(true);
    m_state = State::Paused;
}

void ZarvoPlayer::stopPlayback() {
    Request([this] { Stop_HostLocked(); });
}

void ZarvoPlayer::Stop_HostLocked() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::stopPlayback()\n");
    Pause_HostLocked();
    Rewind();
    m_state = State::Stopped;
    Tell(&IPlayerListener::onTimeUpdate, 0);
}

void ZarvoPlayer::Rewind() {
    m_playManager.InvalidateControls();
    if (m_stage) {
        m_stage->Rewind();
    }
    m_handledEvents = {};
    m_positionMs = 0;
}

// ---- Seeking

// Each seek may wait for a photo, and a dragged slider sends them faster than that. So one that a later seek has
// overtaken is left out, unless it completes the film, or a start or a snapshot lies between the two.
void ZarvoPlayer::seekToTimeMs(unsigned timeMs) {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::seekToTimeMs()\n");
    const auto isOvertaken = std::make_shared<std::atomic<bool>>(false);
    if (const auto previous = m_newestSeek.exchange(isOvertaken)) {
        *previous = true;
    }
    Request([this, timeMs, isOvertaken] {
        if (!*isOvertaken || timeMs >= m_lengthMs) {
            Seek_HostLocked(timeMs);
        }
    });
}

void ZarvoPlayer::Seek_HostLocked(uint32_t timeMs) {
    if (!m_stage) {
        return;
    }
    const std::shared_ptr<Script> script = m_script;  // the events are its own, and a listener may replace it
    Script::ScriptEvent events = EventsInForce(*script, timeMs);
    m_view->ResumeRendering();
    if (events.contentEvent && events.contentEvent->eventType == ContentEvent::END) {
        Complete(std::max(events.contentEvent->startTimeMs, 1u) - 1);
        return;
    }

    m_view->StartTimeAnew();
    m_stage->SetTime(timeMs);
    m_positionMs = timeMs;
    if (std::exchange(m_handledEvents, events).contentEvent == events.contentEvent) {
        m_playManager.SetOffsets(m_stage->GetFrame());
        events.contentEvent = nullptr;
    } else {
        m_playManager.InvalidateControls();
    }
    m_view->RepositionMedia();
    ProcessEvents(events, /*seeking=*/true);
    m_playManager.KeepClocksRunning();
}

void ZarvoPlayer::Complete(uint32_t positionMs) {
    const std::shared_ptr<Script> script = m_script;
    Stop_HostLocked();
    if (m_script == script && m_state == State::Stopped) {
        m_positionMs = positionMs;
        if (const BrandingEvent* last = script->getBrandingEvent(m_lengthMs)) {
            m_stage->ShowEndOf(*last);
        }
    }
    Tell(&IPlayerListener::onComplete);
}

// ---- Volume

void ZarvoPlayer::mutePlayback() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::mutePlayback()\n");
    SetMuted(true);
}

void ZarvoPlayer::unmutePlayback() {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::unmutePlayback()\n");
    SetMuted(false);
}

void ZarvoPlayer::SetMuted(bool muted) {
    Request([this, muted] {
        m_muted = muted;
        SetVolume();
    });
}

RealFloat ZarvoPlayer::GetVolume() const {
    return m_script ? m_script->getMediaVolumePercentage() : 0;
}

void ZarvoPlayer::SetVolume() {
    m_view->SetVolume(GetVolume(), m_muted, m_stage ? m_stage->GetMusic() : nullptr);
}

}
