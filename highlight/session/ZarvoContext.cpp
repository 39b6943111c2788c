/*
 * Ties a worker thread to a session and keeps both until running work ends, if need be on a thread
 * that outlives the context.
 */
#include "highlight/session/ZarvoContext.h"

#include "core/threads/Thread.h"
#include "host/HostLock.h"

namespace morvik::zarvo {

std::shared_ptr<ZarvoContext> ZarvoContext::New() {
    return std::shared_ptr<ZarvoContext>(new ZarvoContext);
}

ZarvoContext::ZarvoContext() {
    m_worker->Start();
}

ZarvoContext::~ZarvoContext() {
    if (!fx::HoldingHostLock()) {
        return;
    }
    // The copies outlive the members.
    const auto awaitWork = [session = m_session, worker = m_worker] {
        worker->Stop(/*wait=*/true);
        return 0;
    };
    const Ref<Thread> waiter = new Thread(awaitWork, u"ZarvoContextEnd");
    waiter->Start();
}

}
