/*
 * Checks that locks keep other threads out, count the levels their owner takes and give them all
 * back. The owner of a Mutex may lock it again, so the tests ask from a second thread whether it
 * is free.
 */
#include "core/threads/Atomic.h"
#include "core/threads/Condition.h"
#include "core/threads/SpinLock.h"
#include "core/threads/ThreadLocal.h"
#include "core/threads/tests/TestThreads.h"

#include <gtest/gtest.h>

namespace morvik::test {
namespace {

bool OtherThreadCanLock(Mutex& mutex) {
    bool taken = false;
    OnThreads(1, [&](int) {
        taken = mutex.TryLock();
        mutex.Unlock();
    });
    return taken;
}

template <class LockType>
void ExpectNoUpdateIsLost() {
    constexpr int kThreads = 4;
    constexpr int kRounds = 20'000;
    LockType lock;
    int guarded = 0;
    int32_t unguarded = 0;
    OnThreads(kThreads, [&](int) {
        for (int round = 0; round < kRounds; ++round) {
            // Comes before the lock, so only its own atomicity keeps this count at 4 * 20000 =
            // 80000.
            AtomicImpl<long, 4>::Increment(&unguarded);
            AutoLock held(lock);
            ++guarded;
        }
    });
    EXPECT_EQ(guarded, kThreads * kRounds);
    EXPECT_EQ(unguarded, kThreads * kRounds);
}

TEST(Locks, loseNoUpdate) {
    ExpectNoUpdateIsLost<Mutex>();
    ExpectNoUpdateIsLost<SpinLock>();
}

TEST(Mutex, isOwnedUntilTheLastUnlock) {
    Mutex mutex;
    mutex.Lock();
    ASSERT_TRUE(mutex.TryLock());
    // Ends the second level only, so the mutex is still owned.
    mutex.Unlock();
    EXPECT_FALSE(OtherThreadCanLock(mutex));
    EXPECT_EQ(mutex.GetOwner(), ThreadId::Current());
    mutex.Unlock();
    EXPECT_FALSE(mutex.GetOwner().IsValid());
    EXPECT_TRUE(OtherThreadCanLock(mutex));
}

TEST(AutoLock, letsGoAndTakesAgainAndSkipsNull) {
    Mutex mutex;
    {
        AutoLock lock(mutex);
        lock.Unlock();
        EXPECT_TRUE(OtherThreadCanLock(mutex));
        EXPECT_TRUE(lock.Lock());
        EXPECT_TRUE(lock.Lock());
        EXPECT_FALSE(OtherThreadCanLock(mutex));
    }
    EXPECT_TRUE(OtherThreadCanLock(mutex));
    EXPECT_FALSE(AutoMutex(nullptr).IsHeld());
}

TEST(Condition, letsGoOfEveryLevelAndGivesThemBack) {
    Mutex mutex;
    Condition condition;
    bool ready = false;
    AutoLock outer(mutex);
    AutoLock inner(mutex);
    EXPECT_FALSE(condition.Wait(mutex, 1));
    std::jthread other([&] {
        AutoLock lock(mutex);
        ready = true;
        condition.Signal();
    });
    // The other thread gets in only when the wait gives up both levels, so its signal cannot come
    // before the wait.
    while (!ready) {
        ASSERT_TRUE(condition.Wait(mutex, kLongMs));
    }
    // One level must remain after this, which shows that the wait gave back both.
    inner.Unlock();
    EXPECT_TRUE(mutex.IsHeldByCurrentThread());
}

TEST(ThreadLocal, keepsAValueInPlaceWhileOthersAddTheirs) {
    ThreadLocal<int> local;
    local.Set(-1);
    // New entries may rehash the map, but that does not move its elements, so the reference stays
    // valid.
    const int& mine = local.Get();
    OnThreads(16, [&](int index) {
        local.Set(index);
        EXPECT_EQ(local.Get(), index);
    });
    EXPECT_EQ(mine, -1);
}

}
}
