#include "highlight/session/ZarvoSession.h"

#include "core/Version.h"
#include "core/diagnostics/Trace.h"
#include "core/threads/Mutex.h"
#include "core/threads/Thread.h"
#include "host/FxHost.h"

namespace morvik::zarvo {

event<void(ZarvoSession*)>& ZarvoSession::s_OnSessionCreated = *new event<void(ZarvoSession*)>;
event<void(ZarvoSession*)>& ZarvoSession::s_OnSessionDestroyed = *new event<void(ZarvoSession*)>;
event<void()>& ZarvoSession::s_OnShutdownThreadShutdownHost = *new event<void()>;

struct ZarvoSession::State {
    Mutex s_mutex;  // guards the rest; the render thread takes it under the host lock
    std::weak_ptr<ZarvoSession> s_session;
    Ref<Thread> s_shutdownThread;  // until it has shut the host down
    uint64_t sessionsMade = 0;
};

// Made with a session, and parked until that ends.
class ZarvoSession::ShutdownThread final : public Thread {
public:
    ShutdownThread() : Thread(&ShutdownProc, u"ZarvoSessionShutdown") {}

private:
    // A holder of the host lock cannot wait for this thread, so it may make the next session meanwhile.
    static int ShutdownProc() {
        bool wanted = IsHostWanted();
        bool runs = SetHostRunning(wanted);
        while (!HandOver(wanted)) {
            wanted = !wanted;
            runs = SetHostRunning(wanted);
        }
        if (!runs) {
            s_OnShutdownThreadShutdownHost();
        }
        return 0;
    }

    static bool IsHostWanted() {
        const fx::AutoHostLock afterTheCallbackThatLetGo;
        const AutoLock lock(GetState().s_mutex);
        return !GetState().s_session.expired();
    }

    // Whether it runs now. It goes on for an application that uses the scene layer too.
    static bool SetHostRunning(bool wanted) {
        if (wanted) {
            fx::FxHost::GetHost();
            return true;
        }
        if (!fx::FxHost::ShutdownUnlessUsed()) {
            return true;
        }
        Debug::Trace(TraceLevel::Debug, "[ZarvoSession::ShutdownThread] host destroyed\n");
        return false;
    }

    // Leaves a parked thread to the live session, if any. False when a session has come or gone since the host was set.
    static bool HandOver(bool hostWanted) {
        State& state = GetState();
        const AutoLock lock(state.s_mutex);
        if (hostWanted == state.s_session.expired()) {
            return false;
        }
        state.s_shutdownThread = hostWanted ? new ShutdownThread : nullptr;
        return true;
    }
};

ZarvoSession::State& ZarvoSession::GetState() {
    static State& state = *new State;
    return state;
}

std::shared_ptr<ZarvoSession> ZarvoSession::GetSession() {
    State& state = GetState();
    AutoLock lock(state.s_mutex);
    uint64_t madeBefore = 0;
    do {
        if (auto live = state.s_session.lock()) {
            return live;
        }
        madeBefore = state.sessionsMade;
        const Ref<Thread> shutdown = state.s_shutdownThread;

        // Not under the mutex: the shutdown waits for the render thread, which may be in the last session's destructor.
        lock.Unlock();
        if (shutdown && !fx::HoldingHostLock()) {
            shutdown->WaitForFinish();
        }
        fx::FxHost::GetHost();
        lock.Lock();
    } while (state.sessionsMade != madeBefore);  // another caller was faster, and may even have let go again

    ++state.sessionsMade;
    if (!state.s_shutdownThread) {
        state.s_shutdownThread = new ShutdownThread;
    }
    auto session = std::make_shared<ZarvoSession>(Key{});
    state.s_session = session;
    s_OnSessionCreated(session.get());
    return session;
}

ZarvoSession::ZarvoSession(Key) {
    Debug::Trace(TraceLevel::Debug, "[ZarvoSession::ZarvoSession] session created\n");
    Debug::Trace(TraceLevel::Info, "Zarvo Version:  %s\n", GetMorvikVersion());
}

ZarvoSession::~ZarvoSession() {
    State& state = GetState();
    const AutoLock lock(state.s_mutex);
    // A caller of GetSession may have got here first: then the host is down already, or a newer session's.
    if (state.s_session.expired() && state.s_shutdownThread) {
        state.s_shutdownThread->Start();
    }
    Debug::Trace(TraceLevel::Debug, "[ZarvoSession::~ZarvoSession] session destroyed\n");
    s_OnSessionDestroyed(this);
}

}
