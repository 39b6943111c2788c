/*
 * Checks that dispatchers keep the order of work, cancel by key and leave no waiter behind. The
 * fixture's tests drain a QueueDispatcher by hand on their own thread, so the letters in `ran`
 * show exactly what ran and when. The later tests put one load from many producers on a worker
 * pool, an inline dispatcher and an event loop, and then stop worker threads.
 */
#include "core/threads/EventGroup.h"
#include "core/threads/dispatch/InlineDispatcher.h"
#include "core/threads/dispatch/WorkerThread.h"
#include "core/threads/tests/TestThreads.h"
#include "testing/CapturedTraces.h"

#include <gtest/gtest.h>

namespace morvik::test {
namespace {

class QueueDispatcherTest : public testing::Test {
protected:
    // An operation that writes its letter into `ran`, and gives 1.
    Ref<Operation<int>> Enqueue(char letter, const void* key = nullptr) {
        const auto work = [this, letter] {
            ran += letter;
            return 1;
        };
        return dispatcher.Enqueue(work, key);
    }

    std::string ran;
    QueueDispatcher dispatcher;
};

TEST_F(QueueDispatcherTest, whatABatchEnqueuesWaitsForTheNext) {
    const EventGroup work{&dispatcher.GetNotEmptyEvent()};
    const auto first = Enqueue('a');
    // Runs between a and b, but c goes into the queue and not into the batch already taken, so the
    // first drain gives "ab".
    dispatcher.Enqueue([&] { Enqueue('c'); });
    Enqueue('b');
    EXPECT_FALSE(first->Wait(0));

    dispatcher.ExecuteCurrentlyEnqueuedOperations();
    EXPECT_EQ(ran, "ab");
    EXPECT_EQ(first->WaitForValue(), 1);
    EXPECT_EQ(work.Wait(0), 1u);

    EXPECT_TRUE(dispatcher.ExecuteEnqueuedOperations());
    EXPECT_EQ(ran, "abc");
    EXPECT_EQ(work.Wait(0), 0u);
    EXPECT_FALSE(dispatcher.ExecuteNextOperation(0));
}

TEST_F(QueueDispatcherTest, cancellingByKeyReachesTheQueueAndTheRunningBatch) {
    const auto cancel = [&] {
        Enqueue('q', this);
        dispatcher.CancelOperationsByKey(this);
    };
    // Already taken from the batch when it runs, so its own key does not cancel it, while b in the
    // batch and q in the queue are both reached.
    const auto canceller = dispatcher.Enqueue(cancel, this);
    const auto inBatch = Enqueue('b', this);
    Enqueue('o');
    dispatcher.ExecuteCurrentlyEnqueuedOperations();
    dispatcher.ExecuteCurrentlyEnqueuedOperations();
    EXPECT_EQ(ran, "o");
    EXPECT_TRUE(canceller->Wait(0));
    EXPECT_FALSE(inBatch->Wait());
    EXPECT_EQ(inBatch->WaitForValue(), 0);
}

TEST_F(QueueDispatcherTest, cancelledWorkMayUseTheDispatcherAsItDies) {
    // A shared_ptr made with a deleter runs it for a null pointer too, so this acts as the
    // destructor of what the work captures.
    auto requester = std::shared_ptr<void>(nullptr, [&](void*) {
        dispatcher.CancelOperationsByKey(this);
        Enqueue('d');
    });
    dispatcher.Enqueue([requester = std::move(requester)] {}, this);
    Enqueue('x', this);
    // Drops the first work, whose deleter cancels by the same key again and enqueues d without a
    // key, so d alone is left to run.
    dispatcher.CancelOperationsByKey(this);
    dispatcher.ExecuteEnqueuedOperations();
    EXPECT_EQ(ran, "d");
}

TEST_F(QueueDispatcherTest, aLaterCompletionDoesNotEndAnEarlierWait) {
    Ref<OperationBase> running;
    running = dispatcher.Enqueue([&] {
        Enqueue('x');
        dispatcher.CancelAllOperations();
        // By now x has completed through the same counter, which a wait by ticket would take for
        // this operation's completion.
        EXPECT_FALSE(running->Wait(0));
    });
    dispatcher.ExecuteCurrentlyEnqueuedOperations();
    EXPECT_TRUE(running->Wait(0));
    EXPECT_EQ(ran, "");
}

TEST_F(QueueDispatcherTest, aNestedDrainKeepsTheOrder) {
    dispatcher.Enqueue([&] {
        Enqueue('b');
        // The outer batch still holds a. The nested drain adds b behind it and runs both, so the
        // outer loop finds nothing left.
        dispatcher.ExecuteCurrentlyEnqueuedOperations();
    });
    Enqueue('a');
    dispatcher.ExecuteCurrentlyEnqueuedOperations();
    EXPECT_EQ(ran, "ab");
}

TEST_F(QueueDispatcherTest, shutdownWakesWaitersAndRefusesWorkUntilEnabled) {
    auto waiter = StartWaiting([queued = Enqueue('x')] { return queued->Wait(); });
    dispatcher.ShutdownDispatcher();
    EXPECT_FALSE(waiter.get());
    // Returns at once though nobody drains, as Submit has cancelled it. y stays queued, and the
    // drain below completes it without running it.
    EXPECT_FALSE(Enqueue('y')->Wait());
    dispatcher.EnableDispatcher();
    Enqueue('z');
    dispatcher.ExecuteEnqueuedOperations();
    EXPECT_EQ(ran, "z");
}

TEST_F(QueueDispatcherTest, workThatThrowsFailsAlone) {
    CapturedTraces traces;
    const auto throwing = dispatcher.Enqueue([] { throw std::runtime_error("no luck"); });
    Enqueue('a');
    dispatcher.ExecuteCurrentlyEnqueuedOperations();
    EXPECT_FALSE(throwing->Wait());
    EXPECT_EQ(ran, "a");
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "no luck"));
}

// Half of the operations are waited for at once, the others at the end. Meanwhile each producer cancels what has a key
// of its own, which is nothing.
void ExpectEachRunsOnceAndAnswersItsOwnWaiter(Dispatcher& dispatcher) {
    constexpr int kProducers = 8;
    constexpr int kEach = 400;
    std::vector<int> runs(kProducers * kEach);
    OnThreads(kProducers, [&](int producer) {
        std::vector<Ref<OperationBase>> operations;
        for (int id = producer * kEach; id < (producer + 1) * kEach; ++id) {
            // Gives id on a first run and twice id on a second, so for an odd id both a repeat and
            // a default 0 would show.
            const auto operation = dispatcher.Enqueue([&runs, id] { return ++runs[id] * id; });
            operations.push_back(operation);
            if (id % 2 == 1) {
                EXPECT_EQ(operation->WaitForValue(), id);
            } else {
                dispatcher.CancelOperationsByKey(&operations);
            }
        }
        for (const auto& operation : operations) {
            EXPECT_TRUE(operation->Wait(kLongMs));
        }
    });
    EXPECT_EQ(std::ranges::count(runs, 1), kProducers * kEach);
}

TEST(ManyProducers, areServedByAPool) {
    for (const unsigned threadCount : {1, 4}) {
        WorkerThread pool(threadCount);
        pool.Start();
        ExpectEachRunsOnceAndAnswersItsOwnWaiter(pool);
    }
}

TEST(ManyProducers, areServedInline) {
    InlineDispatcher dispatcher;
    ExpectEachRunsOnceAndAnswersItsOwnWaiter(dispatcher);
}

TEST(ManyProducers, areServedByALoopThatDrainsBatches) {
    QueueDispatcher dispatcher;
    ManualResetEvent quit;
    const EventGroup events{&dispatcher.GetNotEmptyEvent(), &quit};
    std::jthread loop([&] {
        constexpr uint32_t kWorkBit = 1;
        // Bit 0 is the work and bit 1 is quit, so after quit the mask is 2 or 3 and the loop ends.
        // By then each operation has been waited for.
        while (events.Wait() == kWorkBit) {
            dispatcher.ExecuteCurrentlyEnqueuedOperations();
        }
    });
    ExpectEachRunsOnceAndAnswersItsOwnWaiter(dispatcher);
    quit.Signal();
}

TEST(WorkerThread, stoppingLeavesNobodyWaiting) {
    WorkerThread worker(1);
    // Stop runs on the worker's only thread, which ends after this operation and leaves the next
    // one queued.
    const auto stopping = worker.Enqueue([&] { worker.Stop(false); });
    const auto leftOver = worker.Enqueue([] {});
    auto waiter = StartWaiting([&] { return leftOver->Wait(); });
    worker.Start();
    EXPECT_TRUE(stopping->Wait(kLongMs));
    worker.Stop(true);
    EXPECT_FALSE(waiter.get());
    EXPECT_FALSE(worker.Enqueue([] {})->Wait());
}

TEST(WorkerThread, endsAllItsThreadsEvenIfNeverStarted) {
    CapturedTraces traces;
    {
        // Stop in the destructor starts each thread in order to join it. The scope ends while the
        // traces are still being captured.
        WorkerThread pool(3);
    }
    EXPECT_EQ(traces.Count("Thread::Join()"), 3u);
}

}
}
