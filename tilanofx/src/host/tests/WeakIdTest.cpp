/*
 * Tests the runtime types of host objects and the ids under which they are handed out: strong
 * ones, which keep an object alive until they are closed or disposed, and weak ones, which only
 * find it while it lives. Animal counts its live instances, so an object that is left over shows
 * as a count above zero. The later tests close and dispose ids on several threads and while the
 * host shuts down.
 */
#include "host/FxHost.h"
#include "host/FxType.h"
#include "host/HostCalls.h"
#include "host/ids/NativeIdReferenced.h"
#include "host/ids/NativeWeakIdTable.h"
#include "testing/fx/RunningHost.h"

#include <gtest/gtest.h>

#include <thread>

namespace morvik::fx {
namespace {

class Animal : public FxType<Animal, FxBase> {
public:
    static constexpr TypeIdentity kIdentity{Guid("{00000000-0000-0000-0000-000000000001}"), u"Animal"};

    Animal() { ++alive; }
    ~Animal() override {
        // Whichever thread drops the last reference, the object has to be destroyed under the host
        // lock.
        EXPECT_TRUE(HoldingHostLock());
        EXPECT_EQ(GetNativeWeakId().code, 0) << "a dying object is not handed out";
        --alive;
    }

    // Destructors see the pure functions of their own class.
    NativeWeakId CreateWeakId(NativeWeakIdTable& table) override { return _AddWeakId(table); }

    // Atomic because some tests create objects on several threads at once.
    static inline std::atomic<int> alive = 0;
};

class Dog : public FxType<Dog, Animal> {
public:
    static constexpr TypeIdentity kIdentity{Guid("{00000000-0000-0000-0000-000000000002}"), u"Dog"};
};

// Declares no identity, so it reports that of Dog, and its base type is therefore Animal.
class NamelessPuppy : public Dog {};

using Strong = NativeIdReferenced<Animal>;
using Weak = NativeWeakIdReferenced<Animal>;

bool IsValid(const NativeWeakId& id) {
    return GetNativeWeakIdTable().Get(id) != nullptr;
}

TEST(FxType, isItsOwnTypeAndEveryBase) {
    const Ref<FxBase> animal = MakeRef<Weak>();
    const Ref<FxBase> puppy = MakeRef<NativeWeakIdReferenced<NamelessPuppy>>();

    EXPECT_EQ(puppy->GetTypeName(), u"Dog");
    EXPECT_EQ(puppy->GetBaseTypeId(), animal->GetTypeId());
    EXPECT_TRUE(puppy->IsA(typeids::kFxBase));
    EXPECT_FALSE(puppy->IsA(Guid::Null()));
    EXPECT_EQ(fx_cast<Animal>(puppy).get(), puppy.get());
    EXPECT_FALSE(fx_cast<Dog>(animal));
}

TEST(WeakId, keepsAStrongObjectUntilItsLastHolderCloses) {
    Ref<Animal> animal = MakeRef<Strong>();
    const NativeWeakId id = animal->GetNativeWeakId();
    // Asking again gives the same id but adds a second holder, which is why two closes are needed
    // below.
    EXPECT_EQ(animal->GetNativeWeakId(), id);
    animal.reset();

    CloseNativeWeakId(id);
    EXPECT_TRUE(IsValid(id));
    CloseNativeWeakId(id);
    EXPECT_FALSE(IsValid(id));
    EXPECT_EQ(Animal::alive, 0);
}

TEST(WeakId, disposingDropsAllHoldersAndOneReference) {
    const Ref<Animal> animal = MakeRef<Strong>();
    const NativeWeakId id = animal->GetNativeWeakId();
    animal->GetNativeWeakId();

    DisposeNativeWeakId(id);
    // The dispose has already dropped both holders, so this close must not take away a further
    // reference.
    CloseNativeWeakId(id);

    EXPECT_FALSE(IsValid(id));
    EXPECT_TRUE(animal->IsUniquelyReferenced());
    // Asking after a dispose enters the object anew under another id. DisposeAll then gives back
    // the reference which that took.
    EXPECT_NE(animal->GetNativeWeakId(), id);
    GetNativeWeakIdTable().DisposeAll();
    EXPECT_TRUE(animal->IsUniquelyReferenced());
}

TEST(WeakId, findsNothingButItsOwnLiveObject) {
    // The temporary dies at the end of this statement, so the id outlives its object.
    const NativeWeakId stale = MakeRef<Weak>()->GetNativeWeakId();
    const Ref<Animal> successor = MakeRef<Weak>();
    const NativeWeakId id = successor->GetNativeWeakId();
    // Both objects have had the same slot, so only the code can tell the stale id from the live
    // one. Without this the lookup of the stale id would prove less.
    ASSERT_EQ(id.index, stale.index);

    EXPECT_EQ(FxBase::GetObjectFromId(id).get(), successor.get());
    EXPECT_FALSE(FxBase::GetObjectFromId(stale));
    EXPECT_FALSE(FxBase::GetObjectFromId({UINT32_MAX, id.code}));
    EXPECT_FALSE(GetNativeWeakIdTable().Get<Dog>(id));
}

TEST(WeakId, survivesThreadsThatHandOutCloseAndDisposeAtOnce) {
    constexpr int kThreads = 4;
    constexpr int kRounds = 3000;
    std::atomic<NativeWeakId> shared;

    const auto churn = [&] {
        for (int round = 0; round < kRounds; ++round) {
            // An id that is left here is taken out by one exchange only, so it is disposed by
            // whichever thread takes it, and the last one after the threads have ended.
            const NativeWeakId theirs = shared.exchange(MakeRef<Strong>()->GetNativeWeakId());
            if (const auto object = FxBase::GetObjectFromId(shared)) {
                // Another thread may dispose the id between the lookup and this line. The object
                // then gets a new id, and closing that at once leaves no holder behind.
                CloseNativeWeakId(object->GetNativeWeakId());
            }
            DisposeNativeWeakId(theirs);
        }
    };
    std::vector<std::jthread> threads;
    std::generate_n(std::back_inserter(threads), kThreads, [&] { return std::jthread(churn); });
    // Destroying a jthread joins it, so from here on no other thread touches shared.
    threads.clear();

    DisposeNativeWeakId(shared);
    EXPECT_EQ(Animal::alive, 0);
}

TEST(WeakId, aClosedObjectStillDoesWhatItWasAskedFor) {
    test::RunningHost host;
    bool done = false;
    {
        const Ref<Animal> animal = MakeRef<Weak>();
        // The test's reference goes at the end of this block, so the posted work itself has to
        // keep the animal until it has run.
        PostWhileHeld(Rule::Timeline, animal.get(), [&] { done = true; });
    }
    host.Settle();
    EXPECT_TRUE(done);
    EXPECT_EQ(Animal::alive, 0);
}

TEST(WeakId, whatIsClosedWhileTheHostStopsIsNotLostAndStartsNoOther) {
    constexpr int kRounds = 30;
    constexpr int kObjects = 300;
    for (int round = 0; round < kRounds; ++round) {
        test::RunningHost host;
        std::jthread closer([] {
            for (int object = 0; object < kObjects; ++object) {
                CloseNativeWeakId(MakeRef<Strong>()->GetNativeWeakId());
            }
        });
        // Runs against the closer, so objects may be closed before, during and after the shutdown.
        FxHost::Shutdown();
        closer.join();
        EXPECT_EQ(Animal::alive, 0);
        // A close that comes after the stop must not start the host again.
        EXPECT_FALSE(host->IsInitialized());
    }
}

TEST(WeakId, whatIsClosedWhileTheHostStopsWaitsForNoListener) {
    constexpr uint32_t kPatienceMs = 3000;
    test::RunningHost host;
    std::jthread closer;
    ManualResetEvent closed;
    // A shared_ptr that is made from nullptr with a deleter still calls the deleter when its last
    // copy goes. This therefore runs when the posted work is destroyed.
    const auto listener = [&](void*) {
        closer = std::jthread([&] {
            CloseNativeWeakId(MakeRef<Strong>()->GetNativeWeakId());
            closed.Signal();
        });
        // The other thread must be able to finish its close while this callback holds up the
        // shutdown. If the close waited for the callback, neither could go on until the patience
        // ran out.
        EXPECT_TRUE(closed.Wait(kPatienceMs));
    };
    // It hears that the work is cancelled.
    PostLater(Rule::RenderDispatcher, [future = std::shared_ptr<void>(nullptr, listener)] {});
    FxHost::Shutdown();
}

}
}
