#pragma once

#include "highlight/session/ZarvoSession.h"
#include "testing/fx/RunningHost.h"

namespace morvik::test {

// A RunningHost for tests of highlight objects. It holds their session, so that the host does not shut down between
// two of them, and at its end waits for that shutdown. A highlight object that outlives it fails the test.
class RunningSession : public RunningHost {
public:
    explicit RunningSession(Graphics graphics = Graphics::Null) : RunningHost(graphics) {}
    ~RunningSession();

    // Lets go of the last reference to a session, and returns when its host has shut down.
    static void End(std::shared_ptr<zarvo::ZarvoSession> session);

private:
    std::shared_ptr<zarvo::ZarvoSession> m_session = zarvo::ZarvoSession::GetSession();
};

}
