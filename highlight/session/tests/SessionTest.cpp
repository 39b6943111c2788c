/*
 * Checks when the host starts and stops as sessions and contexts come and go, on plain threads and
 * in callbacks under the host lock. Several tests race a release against the shutdown thread,
 * repeating it to hit different moments. GetSession doubles as the way to wait for a shutdown, and
 * each test finishes through RunningSession::End.
 */
#include "core/threads/Event.h"
#include "highlight/session/ZarvoContext.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/highlight/RunningSession.h"
#include "view/FxView.h"

#include <thread>

namespace morvik::zarvo {
namespace {

using fx::FxHost;
using test::RunningSession;

class Session : public testing::Test {
protected:
    Session() {
        test::DeviceRoot();
        FxHost::SetNullGraphicsDevice(true);
    }
    ~Session() override { FxHost::SetNullGraphicsDevice(false); }

    // IsInitialized comes first, so nothing is sent to a host that is down.
    static bool HostAnswers() {
        return FxHost::Instance().IsInitialized() && fx::CallAndWait(fx::Rule::HostLock, [] { return true; });
    }

    test::CapturedTraces traces;
};

TEST_F(Session, runsTheHostFromTheFirstHolderToTheLast) {
    auto session = ZarvoSession::GetSession();
    auto context = ZarvoContext::New();
    EXPECT_EQ(traces.Count("Zarvo Version:  01.2213.01\n"), 1u);
    EXPECT_FALSE(context->GetThreadPoolDispatcher().Enqueue([] { return fx::HoldingHostLock(); })->WaitForValue());

    // The context shares the session held here, so its end must not stop the host.
    context.reset();
    EXPECT_TRUE(HostAnswers());
    RunningSession::End(std::move(session));
    EXPECT_FALSE(FxHost::Instance().IsInitialized());
}

TEST_F(Session, aContextsWorkHoldsUpNoFrameWhenItEndsOnTheRenderThread) {
    constexpr uint32_t kPatienceMs = 3000;
    auto context = ZarvoContext::New();
    ManualResetEvent begun;
    ManualResetEvent released;
    const auto work = context->GetThreadPoolDispatcher().Enqueue([&] {
        begun.Signal();
        // Were the reset below to wait for this work, nobody could signal it: the wait would time
        // out and give false, so the test fails instead of hanging.
        return released.Wait(kPatienceMs);
    });
    begun.Wait();

    fx::CallAndWait(fx::Rule::HostLock, [&] { context.reset(); });
    released.Signal();

    // Also keeps both events alive until the work that refers to them is done.
    EXPECT_TRUE(work->WaitForValue());
    RunningSession::End(ZarvoSession::GetSession());
}

TEST_F(Session, leavesTheHostToTheViewsOfTheApplication) {
    auto session = ZarvoSession::GetSession();
    FxHost::GetHostForApplication();
    Ref<fx::FxView> view = fx::FxView::CreateInstance(nullptr);
    for (int round = 0; round < 2; ++round) {
        session.reset();
        session = ZarvoSession::GetSession();  // waits until that is over
        EXPECT_TRUE(FxHost::Instance().IsHosted(view));
    }
    FxHost::Shutdown();
    RunningSession::End(std::move(session));
}

TEST_F(Session, leavesTheHostToAnApplicationThatComesAtAnyMomentOfItsEnd) {
    const auto use = [] { return FxHost::GetHostForApplication()->GetRenderThread(); };
    for (int round = 0; round < 120; ++round) {
        auto session = ZarvoSession::GetSession();
        // Declared after the session it refers to, so it is joined before that goes.
        const std::jthread last([&] { session.reset(); });
        const bool inCallback = round % 2;
        const ThreadId used = inCallback ? fx::CallAndWait(fx::Rule::HostLock, use) : use();

        ZarvoSession::GetSession();  // waits until that is over
        // A callback that comes after the host has gone is dropped and gives an invalid id. Any
        // other use must have seen the render thread that is still the host's now.
        const bool dropped = inCallback && !used.IsValid();
        EXPECT_TRUE(dropped || used == FxHost::Instance().GetRenderThread());
        FxHost::Shutdown();
    }
    RunningSession::End(ZarvoSession::GetSession());
}

TEST_F(Session, mayEndOnTheRenderThreadWhileOthersAskForANewOne) {
    const auto comeAndGo = [] {
        for (int round = 0; round < 30; ++round) {
            auto session = ZarvoSession::GetSession();
            EXPECT_TRUE(HostAnswers());
            // Resetting inside the callback, not when the callback is destroyed, makes the release
            // happen under the host lock.
            fx::PostLater(fx::Rule::HostLock, [session = std::move(session)]() mutable { session.reset(); });
        }
    };
    {
        const std::jthread first(comeAndGo);
        const std::jthread second(comeAndGo);
    }
    RunningSession::End(ZarvoSession::GetSession());
}

TEST_F(Session, aCallbackMayEndItAndTakeTheNextWhileTheHostRunsOn) {
    auto session = ZarvoSession::GetSession();
    fx::CallAndWait(fx::Rule::HostLock, [&] {
        // The shutdown thread started here needs the host lock before it looks for a session. The
        // callback holds that lock until the next session is made, so the thread finds the host
        // wanted and leaves it running. The one "host destroyed" counted below thus comes from
        // End.
        session.reset();
        session = ZarvoSession::GetSession();
    });

    EXPECT_TRUE(HostAnswers());
    RunningSession::End(std::move(session));
    EXPECT_EQ(traces.Count("host destroyed"), 1u);
}

TEST_F(Session, aCallbackMayTakeOneAtAnyMomentOfAShutdown) {
    for (int round = 0; round < 30; ++round) {
        auto session = ZarvoSession::GetSession();
        for (int callback = 0; callback < 100; ++callback) {
            // Many of these may still be queued when the round lets its session go, so they meet
            // the shutdown at different stages.
            fx::PostLater(fx::Rule::HostLock, [] { ZarvoSession::GetSession(); });
        }
    }
    RunningSession::End(ZarvoSession::GetSession());
}

}
}
