#pragma once

#include "core/callables/MulticastEvent.h"

#include <memory>

namespace morvik::zarvo {

// Keeps the host running for as long as any highlight object lives. Each of them holds the one session as its first
// member. After the last has let go, a thread of its own shuts the host down: the last holder may well be the render
// thread. If the application uses the scene layer too, the host goes on for it. Any thread may take and release it.
class ZarvoSession {
    struct Key {};

public:
    // The live session, or a new one. A new one waits until the host of the one before has shut down.
    // A holder of the host lock, such as a callback, cannot wait: it calls the shutdown off, or, when that has begun,
    // has the host started again after it.
    static std::shared_ptr<ZarvoSession> GetSession();

    explicit ZarvoSession(Key);
    virtual ~ZarvoSession();
    ZarvoSession(const ZarvoSession&) = delete;
    ZarvoSession& operator=(const ZarvoSession&) = delete;

    // While these two are raised, no other thread gets a session.
    static event<void(ZarvoSession*)>& s_OnSessionCreated;
    static event<void(ZarvoSession*)>& s_OnSessionDestroyed;
    // Raised on the thread that has just shut the host down.
    static event<void()>& s_OnShutdownThreadShutdownHost;

private:
    class ShutdownThread;
    struct State;

    static State& GetState();
};

}
