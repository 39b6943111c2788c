/*
 * Ends a session and blocks until its host reports the shutdown, or fails the test after 30
 * seconds.
 */
#include "testing/highlight/RunningSession.h"

#include "core/threads/Event.h"

namespace morvik::test {

using zarvo::ZarvoSession;

RunningSession::~RunningSession() {
    // The move empties the member, which would otherwise keep the session alive while End waits.
    End(std::move(m_session));
}

void RunningSession::End(std::shared_ptr<ZarvoSession> session) {
    constexpr uint32_t kPatienceMs = 30000;

    ManualResetEvent shutDown;
    // Connected before the reset, or a quick shutdown could signal unheard.
    ZarvoSession::s_OnShutdownThreadShutdownHost.connect(&shutDown, &ManualResetEvent::Signal);
    session.reset();
    EXPECT_TRUE(shutDown.Wait(kPatienceMs)) << "something still holds the session";
    // The event is a local, so the signal must forget it before it goes.
    ZarvoSession::s_OnShutdownThreadShutdownHost.disconnect(&shutDown, &ManualResetEvent::Signal);
}

}
