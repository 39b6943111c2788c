/*
 * Checks how events, event groups, ticket counters and futures release their waiters. Several
 * tests start waiters on other threads, signal from their own and then collect the results; where
 * a pulse or a reset is involved, the waiters must be waiting before it comes. A last poll with a
 * time-out of 0 shows whether a signal was used up. The waits of kLongMs are bounds, so that a
 * lost release fails the test and does not hang it.
 */
#include "core/threads/EventGroup.h"
#include "core/threads/Future.h"
#include "core/threads/TakeANumber.h"
#include "core/threads/tests/TestThreads.h"
#include "testing/CapturedTraces.h"

#include <gtest/gtest.h>

namespace morvik::test {
namespace {

TEST(Event, staysSignalledAsItsKindSays) {
    struct Case {
        const char* what;
        bool manual;
        void (Event::*action)();
        bool first, second;
    };
    for (const auto& [what, manual, action, first, second] :
         std::initializer_list<Case>{{"a signal is taken once", false, &Event::Signal, true, false},
                                     {"a manual signal stays", true, &Event::Signal, true, true},
                                     {"a pulse without waiters is lost", false, &Event::Pulse, false, false},
                                     {"so is a manual one", true, &Event::Pulse, false, false}}) {
        SCOPED_TRACE(what);
        Event event(u"", manual, false);
        (event.*action)();
        EXPECT_EQ(event.Wait(0), first);
        EXPECT_EQ(event.Wait(1), second);
    }
}

TEST(Event, oneSignalReleasesOneWaiter) {
    constexpr int kSignals = 3000;
    Event work;
    Event taken;
    std::atomic<int> passes = 0;
    std::atomic<bool> done = false;
    std::jthread signaller([&] {
        for (int i = 0; i < kSignals; ++i) {
            work.Signal();
            // Each signal waits for its pass, so signals cannot merge, and one that released two
            // waiters would push the count past 3000.
            EXPECT_TRUE(taken.Wait(kLongMs));
        }
        done = true;
    });
    OnThreads(6, [&](int) {
        while (!done) {
            if (work.Wait(1)) {
                ++passes;
                taken.Signal();
            }
        }
    });
    EXPECT_EQ(passes, kSignals);
}

TEST(Event, aPulseReleasesOnlyTheOldestWaiter) {
    Event event;
    auto first = StartWaiting([&] { return event.Wait(kLongMs); });
    auto second = StartWaiting([&] { return event.Wait(kLongMs); });
    event.Pulse();
    EXPECT_TRUE(first.get());
    // Had the pulse released both waiters, nobody would take this signal and the last poll would
    // find it.
    event.Signal();
    EXPECT_TRUE(second.get());
    EXPECT_FALSE(event.Wait(0)) << "the second waiter did not need the signal";
}

TEST(Event, twoSignalsInARowReleaseTwoWaiters) {
    Event event;
    auto first = StartWaiting([&] { return event.Wait(kLongMs); });
    auto second = StartWaiting([&] { return event.Wait(kLongMs); });
    event.Signal();
    // May come before the first waiter has woken. Were the signal a mere flag, the two would merge
    // and one waiter would time out.
    event.Signal();
    EXPECT_TRUE(first.get());
    EXPECT_TRUE(second.get());
    EXPECT_FALSE(event.Wait(0));
}

TEST(Event, aManualSignalReleasesAllEvenIfResetAtOnce) {
    ManualResetEvent event;
    auto first = StartWaiting([&] { return event.Wait(kLongMs); });
    auto second = StartWaiting([&] { return event.Wait(kLongMs); });
    event.Signal();
    // A waiter that only looked at the flag on waking could find it cleared here.
    event.Reset();
    EXPECT_TRUE(first.get());
    EXPECT_TRUE(second.get());
}

TEST(EventGroup, followsItsMembersFromThenOnAndResetsNone) {
    ManualResetEvent early, manual;
    Event automatic;
    early.Signal();
    const EventGroup group{&early, &manual, &automatic};
    // `early` was signalled before the group existed, so its bit 0 stays clear.
    EXPECT_EQ(group.Wait(1), 0u);

    auto waiter = StartWaiting([&] { return group.Wait(kLongMs); });
    automatic.Signal();
    EXPECT_EQ(waiter.get(), 0b100u);
    manual.Signal();
    EXPECT_EQ(group.Wait(0), 0b110u);
    // Takes the automatic signal, so bit 2 goes while bit 1 stays.
    EXPECT_TRUE(automatic.Wait(0));
    EXPECT_EQ(group.Wait(0), 0b010u);
    manual.Reset();
    EXPECT_EQ(group.Wait(0), 0u);
}

TEST(EventGroup, alsoWakesForASignalThatAnotherWaiterTakes) {
    Event event;
    const EventGroup group{&event};
    auto watcher = StartWaiting([&] { group.Wait(kLongMs); });
    auto waiter = StartWaiting([&] { return event.Wait(kLongMs); });
    event.Signal();
    EXPECT_TRUE(waiter.get());
    // A watcher that missed the signal would sleep for all of kLongMs, so being ready within half
    // of that proves that it was woken.
    EXPECT_EQ(watcher.wait_for(std::chrono::milliseconds(kLongMs / 2)), std::future_status::ready);
}

TEST(EventGroup, hasBitsForThirtyTwoMembers) {
    ManualResetEvent events[33];
    List<Event*> members;
    for (Event& event : events) {
        members.push_back(&event);
    }
    const EventGroup group(members);
    // The member at index 32 has no bit, so the mask must hold bit 31 alone.
    events[32].Signal();
    events[31].Signal();
    EXPECT_EQ(group.Wait(0), 1u << 31);
}

TEST(EventGroup, survivesAMemberThatDiesTooEarly) {
    CapturedTraces traces;
    auto event = std::make_unique<Event>();
    const EventGroup group{event.get()};
    // The group outlives its member here, and its own destructor still runs at the end of the
    // test.
    event.reset();
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Don't destroy an event"));
}

TEST(TakeANumber, completesTicketsByCount) {
    TakeANumber counter;
    const uint32_t first = counter.AssignNext();
    const uint32_t second = counter.AssignNext();
    EXPECT_EQ(first, 1337u);
    auto waiter = StartWaiting([&] { return counter.Wait(first, kLongMs); });
    // One completion, of whichever ticket, lets the first ticket through; the second needs two.
    counter.Process(second);
    EXPECT_TRUE(waiter.get());
    EXPECT_FALSE(counter.Wait(second, 1));
}

TEST(Future, givesItsValueToEveryWaiterOnceSet) {
    const auto future = MakeRef<Future<int>>();
    // Starts as true, so that the time-out has to clear it.
    bool isSet = true;
    EXPECT_EQ(future->Get(isSet, 1), 0);
    EXPECT_FALSE(isSet);

    auto first = StartWaiting([&] { return future->Get(); });
    auto second = StartWaiting([&] { return future->Get(isSet, kLongMs); });
    future->Set(7);
    EXPECT_EQ(first.get(), 7);
    EXPECT_EQ(second.get(), 7);
    EXPECT_TRUE(isSet);
}

TEST(Future, holdsAPlainPointerOnlyWhenAsked) {
    const auto object = MakeRef<Referenced>();
    for (const bool hold : {true, false}) {
        Future<Referenced*> future(hold);
        future.Set(object);
        // With `hold` the future adds a reference to the one that `object` has.
        EXPECT_EQ(object->IsUniquelyReferenced(), !hold);
    }
}

}
}
