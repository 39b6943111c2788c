// The film stands still: for an export, or because a photo or a video is late.

#include "highlight/player/ZarvoPlayer.h"

#include "highlight/player/ZarvoPlayerList.h"
#include "host/FxHost.h"

namespace morvik::zarvo {

using zarvoapi::IPlayerListener;

// Returns only when each listed player has switched over.
void ZarvoPlayer::DelayRendering(bool delay) {
    CallAndWait(fx::Rule::HostLock, [delay] { ZarvoPlayerList::Instance().DelayRendering(delay); });
}

void ZarvoPlayer::OnPlaybackDelayed(bool delay) {
    // True for the side that yields: with a delay, a player on screen (true != false); without
    // one, a player for export (false != true).
    const bool stepsAside = delay != m_forExport;
    // A repeated call ends here, which keeps each delay paired with its end.
    if (stepsAside == std::exchange(m_delayed, stepsAside)) {
        return;
    }
    if (!stepsAside) {
        if (!m_forExport) {  // of the exports only one goes on, and that one starts its player
            HostView();
        }
        m_delayHandler.onPlaybackDelayResolved();
        return;
    }
    Pause_HostLocked();
    if (fx::FxHost& host = fx::FxHost::Instance(); host.IsHosted(m_view)) {
        host.RemoveView(m_view);
    }
    // Off the host no frame would fulfil a pending snapshot, so its callback gets an empty picture
    // now.
    AnswerSnapshot(nullptr);
    m_delayHandler.onPlaybackDelay();
}

void ZarvoPlayer::PlaybackDelayHandler::onPlaybackDelay() {
    // Stepping aside and late media share this count. A late photo makes it 1 and is told, an
    // export then makes it 2, the photo's arrival 1, and the export's end 0, which is told.
    if (++m_delayCount == 1) {
        m_player.Tell(&IPlayerListener::onPlaybackDelay);
    }
}

void ZarvoPlayer::PlaybackDelayHandler::onPlaybackDelayResolved() {
    if (--m_delayCount == 0) {
        m_player.Tell(&IPlayerListener::onPlaybackDelayResolved);
    }
}

void ZarvoPlayer::PlaybackDelayHandler::onAssetLoadingDelay() {
    onPlaybackDelay();
}

void ZarvoPlayer::PlaybackDelayHandler::onAssetLoadingDelayResolved() {
    onPlaybackDelayResolved();
}

void ZarvoPlayer::PlaybackDelayHandler::onAssetLoadingFailed(const String& path) {
    m_player.ReportLoss(path);
}

}
