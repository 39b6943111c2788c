#include "media/MediaFramePump.h"

#include "core/diagnostics/Trace.h"

#include <limits>

namespace morvik::tilano {
namespace {

// A track that has a frame again does not say so.
constexpr uint32_t kRetryMs = 5;
// What goes on after a short pause need not start anew.
constexpr uint32_t kRestAfterMs = 2000;

}

MediaFramePump::MediaFramePump(const Ref<IMediaReaderTrack>& track, const Ref<MediaFrameList>& sink)
    : m_track(track),
      m_sink(sink),
      m_anyReason{&m_stop, &m_run, &sink->GetSpaceGate()},
      m_stopOrSpace{&m_stop, &sink->GetSpaceGate()} {
    Debug::Trace(TraceLevel::Info, "New MediaFramePump\n");
}

MediaFramePump::~MediaFramePump() {
    Stop();
}

bool MediaFramePump::Start(RealFloat startTime) {
    Stop();
    m_startTime = startTime;
    m_sink->GetSpaceGate().Signal();  // it may be open already, but the groups have not heard of that
    m_thread = new Thread(this, &MediaFramePump::Fill, u"MediaFramePump::Fill");
    m_thread->Start();
    return true;
}

void MediaFramePump::StartAnew(RealFloat time, Ref<MediaFramePump> previous) {
    if (previous) {
        previous->m_stop.Signal();
    }
    m_previous = std::move(previous);
    m_isStarting = true;
    Start(time);
}

void MediaFramePump::Stop() {
    if (m_thread) {
        m_run.Reset();
        m_stop.Signal();
        m_thread->WaitForFinish();
        m_stop.Reset();
        m_thread.reset();
    }
}

void MediaFramePump::Pause() {
    if (m_thread) {
        m_run.Reset();
        m_sink->GetSpaceGate().Reset();
    }
}

void MediaFramePump::Run() {
    if (m_thread) {
        m_run.Signal();
        m_sink->GetSpaceGate().Signal();
    }
}

int MediaFramePump::Fill() {
    if (m_isStarting) {
        m_previous.reset();  // which ends its thread
        if (m_stop.Wait(0)) {
            return 0;  // another has taken its place already
        }
        m_track->Start(m_startTime.exchange(std::numeric_limits<RealFloat>::lowest()));  // with what shows by then
        m_isStarting = false;
    }
    while (m_track->GetStatus() == MediaStatus::Active) {
        const bool isNeeded = WaitForRoom();
        if (m_stop.Wait(0)) {
            break;
        }
        if (!isNeeded) {
            m_hasRested = true;
            m_track->Rest();
            m_sink->Clear();
            break;
        }
        if (!m_sink->IsFull() && !PumpFrame()) {
            m_stop.Wait(kRetryMs);
        }
    }
    return 0;
}

// False when it may rest, and there was nothing to do for a while.
bool MediaFramePump::WaitForRoom() const {
    const uint32_t patienceMs = m_mayRest ? kRestAfterMs : kWaitForever;
    if (!m_anyReason.Wait(patienceMs)) {
        return false;
    }
    const uint32_t retryMs = m_sink->GetRetryMs();
    return !m_sink->CloseGateIfFull() || m_stopOrSpace.Wait(std::min(retryMs, patienceMs)) || retryMs < patienceMs;
}

// False when the track had none.
bool MediaFramePump::PumpFrame() {
    const Ref<IMediaFrame> frame = m_track->Read();
    if (frame && frame->GetPresentationTime() >= m_startTime) {
        m_sink->Push(frame);
    }
    return frame != nullptr;
}

}
