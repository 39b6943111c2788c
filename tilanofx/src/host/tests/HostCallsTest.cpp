/*
 * Checks where each rule lets work run at once, and what becomes of queued work when its receiver
 * dies, when other work is running or when all ids are disposed of. It also checks who is warned
 * of a long wait. Work is queued from the test's thread, and Step or Settle lets the host get
 * through it.
 */
#include "core/threads/Platform.h"
#include "host/ids/NativeWeakIdTable.h"
#include "host/tests/ProbeView.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/RunningHost.h"

namespace morvik::fx {
namespace {

class HostCallsTest : public ::testing::Test {
protected:
    test::RunningHost host;
};

// The initials of the rules that let work run at once.
std::string InlineRules() {
    std::string rules;
    // The result has four characters in this order, with a dash for a rule that would have to
    // queue. A thread that has only the lock gives "L---".
    for (const auto& [rule, initial] : {std::pair{Rule::HostLock, 'L'},
                                        {Rule::RenderThread, 'R'},
                                        {Rule::Timeline, 'T'},
                                        {Rule::RenderDispatcher, 'D'}}) {
        rules += MayRunInline(rule) ? initial : '-';
    }
    return rules;
}

TEST_F(HostCallsTest, eachRuleLetsWorkRunWhereItIsSafe) {
    std::string inUpdate;
    std::string afterDrawing;
    const auto view = ProbeView::Create();
    view->onUpdate = [&] { inUpdate = InlineRules(); };
    view->Show();
    PostLater(Rule::RenderDispatcher, [&] { afterDrawing = InlineRules(); });
    host.Step(0);

    EXPECT_EQ(InlineRules(), "----");
    EXPECT_EQ(CallAndWait(Rule::HostLock, InlineRules), "LRT-");
    AutoHostLock lock;
    EXPECT_EQ(InlineRules(), "L---");
    EXPECT_EQ(inUpdate, "LR--");
    EXPECT_EQ(afterDrawing, "LRTD");
    // This thread has no T, as shown above, yet the call must come back with its result.
    EXPECT_EQ(CallAndWait(Rule::Timeline, [] { return 7; }), 7) << "a holder of the lock cannot wait";
}

TEST_F(HostCallsTest, aPostedCallHoldsItsReceiverOnlyIfAskedTo) {
    std::string ran;
    {
        // Locals go in reverse order, so both views' references are dropped before the lock is
        // released. By the time the queue runs, `weak` is dead and its call is skipped, while the
        // queued call itself has kept `strong` alive.
        AutoHostLock keepsThemQueued;
        const auto weak = ProbeView::Create();
        const auto strong = ProbeView::Create();
        PostWhileHeld(Rule::Timeline, weak.get(), [&] { ran += "weak"; });
        Post(Rule::Timeline, strong, [&] { ran += "strong"; });
    }
    host.Settle();

    EXPECT_EQ(ran, "strong");
}

TEST_F(HostCallsTest, postingDoesNotWaitForWorkThatIsRunning) {
    ManualResetEvent running;
    ManualResetEvent posted;
    Post(Rule::HostLock, [&] {
        running.Signal();
        posted.Wait();
    });
    // Makes sure that the first call has begun. It ends only after `posted`, so a Post that waited
    // for it would hang the test.
    running.Wait();

    Post(Rule::HostLock, [] {});

    posted.Signal();
    host.Settle();
}

TEST_F(HostCallsTest, disposingOfAllIdsReleasesThoseWhoWait) {
    auto waiter = std::async(std::launch::async, [] {
        return CallAndWait(Rule::RenderDispatcher, [] { return 7; });  // no frame will come
    });
    // The waiter may not have queued its call yet when the ids are first disposed of, so this is
    // repeated until it returns. It then gets 0, the empty value of an int, and not 7.
    while (waiter.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) {
        DisposeAllNativeWeakId();
    }

    EXPECT_EQ(waiter.get(), 0);
}

TEST_F(HostCallsTest, onlyTheUiThreadIsWarnedOfLongWaits) {
    test::CapturedTraces traces;
    const auto waitLong = [&] {
        CallAndWait(Rule::HostLock, [] { Platform::Sleep(40); });
        host.Settle();
    };

    waitLong();
    EXPECT_FALSE(traces.Contains("PerfAdvisor"));

    // The wait is the same as before; only the role of the calling thread has changed.
    host->SetJavaUiThread(Thread::CurrentId());
    waitLong();
    host->SetJavaUiThread({});
    EXPECT_TRUE(traces.Contains("[1002] PerfAdvisor: Java application waiting too long"));
}

}
}
