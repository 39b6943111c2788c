#pragma once

#include "core/containers/List.h"
#include "core/math/RealFloat.h"
#include "core/threads/EventGroup.h"
#include "core/threads/Mutex.h"
#include "core/threads/Thread.h"
#include "jni/Object.h"

namespace morvik::fx {

// A thread that signals events at a frame rate: the tick of the frame loop. Any thread may call it.
class FxPaceMaker : public Referenced {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxPaceMaker"> s_javaWrapperClass{};
    // In seconds: a tick that is later than this gives up the beat and starts a new one.
    static constexpr RealFloat s_surrenderThreshold = 0.005f;

    // Starts the thread.
    FxPaceMaker(bool notifyOnDemand, bool unlockFramerate, int framesPerSecond);
    ~FxPaceMaker() override;

    static const jni::Class& GetJavaWrapperClassStatic() { return s_javaWrapperClass; }
    virtual const jni::Class& GetJavaWrapperClass() const { return GetJavaWrapperClassStatic(); }

    // On demand it ticks only between Activate and Deactivate, otherwise always.
    void SetNotifyOnDemand(bool onDemand);
    void Activate() { m_activeEvent.Signal(); }
    void Deactivate() { m_activeEvent.Reset(); }

    // Unlocked, it pauses only a millisecond between ticks.
    void SetUnlockFramerate(bool unlock) { m_unlockFramerate = unlock; }
    void SetTargetFramerate(int framesPerSecond);
    void SetPriority(int priority);

    // The events must outlive the thread. False when memory ran out.
    bool SetNotifyEvents(const List<Event*>& events);
    // One tick.
    void NotifyEvents();

    // Ends the thread.
    void WaitForFinish();

private:
    int PaceMakerThread();

    std::atomic<bool> m_unlockFramerate;
    std::atomic<int> m_targetFramerate = 1;
    Mutex m_notifyMutex;
    List<Event*> m_notifyEvents;
    ManualResetEvent m_quitPacing;
    ManualResetEvent m_activeEvent;
    ManualResetEvent m_continuousEvent;
    EventGroup m_pacingGroup{&m_quitPacing, &m_activeEvent, &m_continuousEvent};
    Ref<Thread> m_pacingThread;
};

}
