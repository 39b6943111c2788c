/*
 * Checks threads that stay parked until someone starts or waits for them, a timer that can pause,
 * and the memory figures of the platform. The thread tests pass through a helper that wraps a
 * plain function as a thread body with the result 0. Events force the order of steps between test
 * and thread, and where a join or a release cannot be seen from outside, the test counts or awaits
 * its trace instead. Those tests create the capture before the first thread, so that no trace is
 * missed.
 */
#include "core/threads/Thread.h"

#include "core/threads/Timer.h"
#include "core/threads/tests/TestThreads.h"
#include "testing/CapturedTraces.h"

#include <gmock/gmock.h>

namespace morvik::test {
namespace {

Ref<Thread> MakeThread(std::function<void()> body, const String& name = u"test") {
    // Captured by value, since the thread runs it after this function has returned.
    const auto bodyWithResult = [body] {
        body();
        return 0;
    };
    return new Thread(bodyWithResult, name);
}

TEST(Thread, isKnownToTheKernelByItsPrefixedName) {
    // The kernel keeps 15 characters of a name: "fx:" and the 12 of "PaceMakerThr" fill them.
    for (const auto& [given, expected] : std::initializer_list<std::pair<String, const char*>>{
             {u"Render", "fx:Render"}, {u"", "fx:unnamed"}, {u"PaceMakerThread", "fx:PaceMakerThr"}}) {
        StringUTF8 name;
        ASSERT_TRUE(MakeThread([&] { Thread::GetCurrentThreadName(name); }, given)->WaitForFinish());
        EXPECT_EQ(name.ToStdString(), expected);
    }
}

TEST(Thread, isParkedUntilSomebodyWaitsForIt) {
    ManualResetEvent running, release;
    Ref<Thread> thread;
    // The body may read `thread`, because it cannot run before the assignment is done: nobody has
    // waited yet. Its wait for itself must return true at once instead of blocking for ever.
    thread = MakeThread([&] {
        EXPECT_TRUE(thread->IsCurrent());
        EXPECT_TRUE(thread->WaitForFinish());
        running.Signal();
        release.Wait();
    });
    EXPECT_FALSE(running.Wait(5));
    // This wait starts the thread, then times out, as the body is held by `release`.
    EXPECT_FALSE(thread->WaitForFinish(1));
    EXPECT_TRUE(running.Wait(kLongMs));
    release.Signal();
    EXPECT_TRUE(thread->WaitForFinish());
    EXPECT_FALSE(thread->GetId().IsValid());
}

TEST(Thread, isJoinedOnceHoweverManyWait) {
    constexpr size_t kRounds = 50;
    CapturedTraces traces;
    for (size_t round = 0; round < kRounds; ++round) {
        const auto thread = MakeThread([] {});
        // Four waiters race in each round, but only one may join: 50 traces, not 200.
        OnThreads(4, [&](int) { EXPECT_TRUE(thread->WaitForFinish()); });
    }
    EXPECT_EQ(traces.Count("Thread::Join()"), kRounds);
}

TEST(Thread, runsOnAndCleansUpWhenNobodyHoldsIt) {
    CapturedTraces traces;
    ManualResetEvent dropped;
    // The only reference goes at the end of this statement, while the body still waits.
    MakeThread([&] { dropped.Wait(); })->Start();
    dropped.Signal();
    EXPECT_TRUE(traces.WaitFor("refCount=0"));
    EXPECT_TRUE(traces.Contains("detached due to no waiters, result=0"));
}

TEST(Thread, hasAPriorityOfItsOwn) {
    constexpr int kLowest = 19;
    const auto lowered = MakeThread([] {});
    const auto other = MakeThread([] {});
    const int before = other->GetPriority();
    EXPECT_TRUE(lowered->SetPriority(kLowest));
    EXPECT_EQ(lowered->GetPriority(), kLowest);
    EXPECT_EQ(other->GetPriority(), before);
    lowered->WaitForFinish();
    other->WaitForFinish();
}

TEST(Timer, leavesPausesOut) {
    constexpr uint32_t kPauseMs = 30;
    Timer whole, paused;
    whole.Start();
    paused.Start();
    Platform::Sleep(5);
    paused.Stop();
    const float beforePause = paused.GetTime();
    Platform::Sleep(kPauseMs);
    EXPECT_EQ(paused.GetTime(), beforePause);
    EXPECT_EQ(paused.GetElapsedTime(), 0.0f);

    paused.Start();
    const float lap = paused.GetElapsedTime();
    const float afterPause = paused.GetTime();
    EXPECT_GE(beforePause, 0.005f);
    EXPECT_GE(afterPause, beforePause);
    // The pause lasts at least 30 ms, so the timers must differ by more than 29.
    EXPECT_GT(whole.GetTime() - std::max(afterPause, lap), Timer::PerformanceClock::ToSeconds(kPauseMs - 1));
}

TEST(Platform, seesMemoryThatWasTouched) {
    constexpr uint32_t kBytes = 64'000'000;
    Platform::MemoryStatus before, after;
    Platform::GetMemoryStatus(before);
    // Filling the block touches its pages, which makes them resident.
    const std::vector<char> block(kBytes, 1);
    Platform::GetMemoryStatus(after);
    EXPECT_GT(after.nProcessRSS, before.nProcessRSS + kBytes / 2);
    EXPECT_LT(after.nHeapMemoryRSS, after.nProcessRSS);
    EXPECT_THAT(block.data(), testing::NotNull());  // or the optimiser drops the block
}

}
}
