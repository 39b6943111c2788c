#pragma once

#include "core/threads/EventGroup.h"
#include "core/threads/Thread.h"
#include "media/IMediaReaderTrack.h"
#include "media/MediaFrameList.h"

#include <algorithm>
#include <atomic>

namespace morvik::tilano {

// The thread that decodes one track into a sink, as far ahead as that has room. It ends with the track.
// Its owner calls it from one thread at a time.
class MediaFramePump final : public Referenced {
public:
    // What goes on after a short pause is still at hand.
    static constexpr uint32_t kShortPauseMs = 2000;

    MediaFramePump(const Ref<IMediaReaderTrack>& track, const Ref<MediaFrameList>& sink);
    ~MediaFramePump() override;

    // Fills the sink once, without waiting for Run. Frames before `startTime` are dropped.
    bool Start(RealFloat startTime);
    // The same for a track that `previous` pumps, if it is not null: the thread waits for that one's end, and then has
    // the track start anew at that time.
    void StartAnew(RealFloat time, Ref<MediaFramePump> previous);
    // Raises the start time of a pump that has started.
    void DropBefore(RealFloat time) { m_startTime = std::max(m_startTime.load(), time); }
    // Waits for the frame that is being read.
    void Stop();

    // A paused pump decodes only when the sink opens its gate.
    void Pause();
    void Run();

    // With nothing to do for that long, counted from the next Pause or Run on, a sound comes to rest: its pump ends,
    // and its track and sink give back what they can. Pictures do so only once many others have had nothing to do for a
    // shorter time, because their decoder is slow to open. They keep their first frame.
    void RestAfter(uint32_t milliseconds) { m_patienceMs = milliseconds; }
    bool HasRested() const { return m_hasRested; }

    // Whether frames can still come.
    bool IsActive() const { return m_isStarting || m_track->GetStatus() == MediaStatus::Active; }

    MediaFrameList& GetSink() const { return *m_sink; }

private:
    int Fill();
    bool WaitForRoom() const;
    bool WaitAmongOthers();
    bool PumpFrame();

    const Ref<IMediaReaderTrack> m_track;
    const Ref<MediaFrameList> m_sink;
    Ref<Thread> m_thread;
    ManualResetEvent m_stop;
    ManualResetEvent m_run;
    Event m_rest;
    EventGroup m_anyReason;
    EventGroup m_stopSpaceOrRest;
    std::atomic<RealFloat> m_startTime = 0;
    Ref<MediaFramePump> m_previous;
    std::atomic<bool> m_isStarting = false;
    std::atomic<uint32_t> m_patienceMs = kWaitForever;
    std::atomic<bool> m_hasRested = false;
};

}
