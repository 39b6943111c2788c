#include "media/MediaFramePump.h"

#include "core/diagnostics/Trace.h"

#include <limits>

namespace morvik::tilano {
namespace {

// A track that has a frame again does not say so.
constexpr uint32_t kRetryMs = 5;
// So many clips that stand keep their decoders.
constexpr size_t kMostStanding = 8;

// Each by the event that has it rest. The one that has stood for the longest comes first.
struct StandingClips {
    static StandingClips& Instance() {
        static auto& instance = *new StandingClips;
        return instance;
    }

    Mutex mutex;
    List<Event*> rests;
};

}

MediaFramePump::MediaFramePump(const Ref<IMediaReaderTrack>& track, const Ref<MediaFrameList>& sink)
    : m_track(track),
      m_sink(sink),
      m_anyReason{&m_stop, &m_run, &sink->GetSpaceGate()},
      m_stopSpaceOrRest{&m_stop, &sink->GetSpaceGate(), &m_rest} {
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
        const bool isNeeded = WaitForRoom() || (m_track->GetType() == MediaTrackType::Video && WaitAmongOthers());
        if (m_stop.Wait(0)) {
            break;
        }
        if (!isNeeded) {
            m_hasRested = true;
            m_track->Rest();
            m_sink->KeepFirst();
            break;
        }
        if (!m_sink->IsFull() && !PumpFrame()) {
            m_stop.Wait(kRetryMs);
        }
    }
    return 0;
}

// False when there was nothing to do for a while.
bool MediaFramePump::WaitForRoom() const {
    if (!m_anyReason.Wait(m_patienceMs)) {
        return false;
    }
    if (!m_sink->CloseGateIfFull()) {
        return true;
    }
    if (const uint32_t retryMs = m_sink->GetRetryMs(); retryMs != kWaitForever) {
        m_stopSpaceOrRest.Wait(retryMs);
        return true;
    }
    return m_stopSpaceOrRest.Wait(m_patienceMs);  // which may be new since the gate was opened
}

// Goes on waiting. False when it is to rest, since enough others have come to stand meanwhile.
bool MediaFramePump::WaitAmongOthers() {
    auto& [mutex, rests] = StandingClips::Instance();
    AutoLock lock(mutex);
    rests.push_back(&m_rest);
    if (rests.size() > kMostStanding) {
        rests.front()->Signal();
        rests.erase(0);
    }
    lock.Unlock();
    m_stopSpaceOrRest.Wait();
    lock.Lock();
    rests.Remove(&m_rest);
    return !m_rest.Wait(0);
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
