/*
 * Hands the right to step the host to one exporting thread at a time, through a single auto-reset
 * event. A thread-local flag marks the holder, so that code on its thread can tell that waiting
 * would never end.
 */
#include "highlight/export/ExportTurn.h"

#include "highlight/player/ZarvoPlayer.h"
#include "host/FxHost.h"

#include "core/threads/EventGroup.h"

namespace morvik::zarvo {

namespace {

thread_local bool t_holdsTurn = false;

// Whoever waits for it successfully has reset it, and so has the turn.
Event& HostIsFree() {
    static Event& event = *new Event(u"ExportTurn", /*manualReset=*/false, /*initiallySignalled=*/true);
    return event;
}

}

std::unique_ptr<ExportTurn> ExportTurn::Take(Event& cancelled) {
    const EventGroup freeOrCancelled{&HostIsFree(), &cancelled};
    while (!cancelled.Wait(0)) {
        if (HostIsFree().Wait(0)) {
            return std::unique_ptr<ExportTurn>(new ExportTurn);
        }
        freeOrCancelled.Wait();
    }
    return nullptr;
}

bool ExportTurn::IsHeldByCurrentThread() {
    return t_holdsTurn;
}

ExportTurn::ExportTurn() : m_hostWasPaused(fx::FxHost::Instance().IsRenderingPaused()) {
    t_holdsTurn = true;
    fx::FxHost::Instance().PauseRendering();
    ZarvoPlayer::DelayRendering(true);
}

// The signal comes last, because the next holder reads at once whether the host is paused and must
// not find this one's pause.
ExportTurn::~ExportTurn() {
    ZarvoPlayer::DelayRendering(false);
    if (!m_hostWasPaused) {
        fx::FxHost::Instance().ResumeRendering();
    }
    t_holdsTurn = false;
    HostIsFree().Signal();
}

}
