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

// Made with a session, and parked until that ends.
class ZarvoSession::ShutdownThread final : public Thread {
public:
    ShutdownThread() : Thread(&ShutdownProc, u"ZarvoSessionShutdown") {}

private:
    static int ShutdownProc() {
        fx::FxHost::Shutdown();
        Debug::Trace(TraceLevel::Debug, "[ZarvoSession::ShutdownThread] host destroyed\n");
        s_OnShutdownThreadShutdownHost();
        return 0;
    }
};

struct ZarvoSession::State {
    Mutex s_mutex;  // guards the rest
    std::weak_ptr<ZarvoSession> s_session;
    Ref<ShutdownThread> s_shutdownThread;
};

ZarvoSession::State& ZarvoSession::GetState() {
    static State& state = *new State;
    return state;
}

std::shared_ptr<ZarvoSession> ZarvoSession::GetSession() {
    State& state = GetState();
    AutoLock lock(state.s_mutex);
    Ref<ShutdownThread> finished;
    while (true) {
        if (auto live = state.s_session.lock()) {
            return live;
        }
        if (state.s_shutdownThread == finished) {
            break;
        }
        // Not under the mutex: the shutdown waits for the render thread, which may be in the last session's
        // destructor. The thread stays in its place meanwhile, so that other callers wait for it too.
        finished = state.s_shutdownThread;
        lock.Unlock();
        finished->WaitForFinish();
        lock.Lock();
    }

    state.s_shutdownThread = new ShutdownThread;
    auto session = std::make_shared<ZarvoSession>(Key{});
    state.s_session = session;
    s_OnSessionCreated(session.get());
    return session;
}

ZarvoSession::ZarvoSession(Key) {
    Debug::Trace(TraceLevel::Debug, "[ZarvoSession::ZarvoSession] session created\n");
    Debug::Trace(TraceLevel::Info, "Zarvo Version:  %s\n", GetMorvikVersion());
    fx::FxHost::GetHost();
}

ZarvoSession::~ZarvoSession() {
    State& state = GetState();
    AutoLock lock(state.s_mutex);
    if (state.s_session.expired()) {  // otherwise the host is a newer session's already
        state.s_shutdownThread->Start();
    }
    Debug::Trace(TraceLevel::Debug, "[ZarvoSession::~ZarvoSession] session destroyed\n");
    s_OnSessionDestroyed(this);
}

}
