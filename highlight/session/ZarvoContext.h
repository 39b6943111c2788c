#pragma once

#include "core/threads/dispatch/WorkerThread.h"
#include "highlight/session/ZarvoSession.h"

namespace morvik::zarvo {

// The session together with one thread on which a player loads its media. Its end waits for the work that is running,
// except under the host lock, where another film may wait for its next frame. So that work must neither hold the
// context nor wait for whoever does.
class ZarvoContext {
public:
    static std::shared_ptr<ZarvoContext> New();
    ~ZarvoContext();

    Dispatcher& GetThreadPoolDispatcher() { return *m_worker; }

private:
    ZarvoContext();

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    const std::shared_ptr<WorkerThread> m_worker = std::make_shared<WorkerThread>();
};

}
