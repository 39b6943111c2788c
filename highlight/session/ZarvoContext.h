#pragma once

#include "core/threads/dispatch/WorkerThread.h"
#include "highlight/session/ZarvoSession.h"

namespace morvik::zarvo {

// The session together with one thread on which a player loads its media. Its end waits for the work that is running,
// so that work must neither hold the context nor wait for whoever does.
class ZarvoContext {
public:
    static std::shared_ptr<ZarvoContext> New();

    Dispatcher& GetThreadPoolDispatcher() { return m_worker; }

private:
    ZarvoContext();

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    WorkerThread m_worker{1};
};

}
