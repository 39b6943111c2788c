/*
 * Tests the callables together: how functions compare and own their targets, how functors keep
 * arguments, and how events connect, call and drop subscribers, also during a call and from
 * several threads. Listener serves as the bound object, and its total or its reference count shows
 * what was called or is still held.
 */
#include "core/callables/Functor.h"
#include "core/callables/MulticastEvent.h"
#include "core/callables/ScopeExit.h"
#include "core/text/StringEncoded.h"

#include <gtest/gtest.h>

#include <thread>

namespace morvik {
namespace {

struct Listener : Referenced {
    void Add(int amount) { total += amount; }
    void Subtract(int amount) { total -= amount; }
    String Repeat(const String& text, int times) const { return times > 0 ? text + Repeat(text, times - 1) : u""; }

    int total = 0;
};

void Ignore(int) {}

using Callback = function<void(int)>;

TEST(function, equalsOnlyTheSameTarget) {
    const auto listener = MakeRef<Listener>();
    const auto other = MakeRef<Listener>();
    const Callback add(listener.get(), &Listener::Add);
    const auto body = [](int) {};
    // The closure gets its id here and its copies keep it, whereas wrapping body again draws a new
    // id and so compares unequal.
    const Callback lambda = body;

    struct Case {
        const char* what;
        Callback a, b;
        bool equal;
    };
    for (const auto& [what, a, b, equal] :
         std::initializer_list<Case>{{"same free function", Ignore, Ignore, true},
                                     {"same member, held either way", add, {listener, &Listener::Add}, true},
                                     {"other object", add, {other, &Listener::Add}, false},
                                     {"other member", add, {listener, &Listener::Subtract}, false},
                                     {"other kind", add, Ignore, false},
                                     {"copies of a lambda's function", lambda, lambda, true},
                                     {"a lambda wrapped anew", lambda, body, false},
                                     {"both empty", {}, {}, false}}) {
        SCOPED_TRACE(what);
        EXPECT_EQ(a.Equals(b), equal);
        // Equality is asked both ways because each side runs its own Equals, and the owning and
        // plain member bindings are different classes.
        EXPECT_EQ(b.Equals(a), equal);
    }
}

TEST(function, whenEmptyReturnsTheDefault) {
    const function<int()> empty;
    EXPECT_EQ(empty(), 0);
    EXPECT_EQ(function<int()>(empty).GetType(), CallableType::Empty);
}

TEST(function, holdsARefForAsLongAsAnyCopyLives) {
    const auto listener = MakeRef<Listener>();
    Callback original(listener, &Listener::Add);
    Callback copy = original;
    original = nullptr;
    // The copy cloned the binding together with its Ref, so clearing the original releases only
    // one of the two.
    EXPECT_FALSE(listener->IsUniquelyReferenced());
    copy = nullptr;
    EXPECT_TRUE(listener->IsUniquelyReferenced());
}

TEST(Functor, keepsItsOwnArguments) {
    String text = u"ab";
    // The functor's Ref is the listener's only owner, and the text is copied now, so the later
    // change does not reach it.
    const auto functor = MakeMemberFunctor(MakeRef<Listener>(), &Listener::Repeat, text, 2);
    text += u"changed";
    EXPECT_EQ(functor->Execute(), u"abab");
    // Execute passes the stored arguments without moving them out, so a second run gives the same
    // result.
    EXPECT_EQ(functor->Execute(), u"abab");
    EXPECT_EQ(MakeFunctor([only = std::make_unique<int>(7)] { return *only; })->Execute(), 7);
    EXPECT_FALSE(MakeFunctor(Callback(), 1)->IsSet());
}

TEST(event, connectsEachSubscriberOnce) {
    const auto listener = MakeRef<Listener>();
    event<void(int)> changed;
    EXPECT_TRUE(changed.connect(listener, &Listener::Add));
    // A plain pointer to the same object equals the Ref already connected, so this is refused as a
    // duplicate.
    EXPECT_FALSE(changed.connect(listener.get(), &Listener::Add));
    EXPECT_FALSE(changed.connect(Callback()));
    changed.disconnect(listener, &Listener::Subtract);
    changed(1);
    changed.disconnect(listener.get(), &Listener::Add);
    changed(10);
    EXPECT_EQ(listener->total, 1);
    EXPECT_TRUE(listener->IsUniquelyReferenced());
}

TEST(event, subscribersMayChangeItDuringACall) {
    event<void()> raised;
    std::string heard;
    const function<void()> victim = [&] { heard += "victim "; };
    function<void()> first;
    // The long name lives on the heap inside the closure. It is read after the subscriber has
    // disconnected itself, which works only because the running call still holds the subscriber.
    first = [&, name = std::string("a name too long to lie inside the string ")] {
        raised.disconnect(first);
        raised.disconnect(victim);
        raised.connect([&] { heard += "late "; });
        heard += name.substr(0, 2);
    };
    raised.connect(first);
    raised.connect(victim);
    raised.connect([&] { heard += "last "; });

    raised();
    // The victim was in the call's copy of the list but is skipped once marked disconnected; the
    // late one was not in that copy.
    EXPECT_EQ(heard, "a last ");
    raised();
    EXPECT_EQ(heard, "a last last late ");
}

TEST(event, aCopyHasSubscribersOfItsOwn) {
    Listener listener;
    event<void(int), event_NoLocks> original;
    original.connect(&listener, &Listener::Add);
    auto copy = original;
    copy(1);
    copy.disconnect(&listener, &Listener::Add);
    copy(10);
    original(100);
    // 1 came through the copy and 100 through the original; the 10 found the copy without
    // subscribers.
    EXPECT_EQ(listener.total, 101);
}

TEST(event, serialisesItsUsersFromTheFirstOneOn) {
    constexpr int threadCount = 4;
    constexpr int rounds = 500;
    event<void(int)> raised;
    Listener listener;
    {
        // The threads join as this vector dies, so the total is read only after they are done.
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < threadCount; ++thread) {
            threads.emplace_back([&] {
                for (int round = 0; round < rounds; ++round) {
                    // Only the first of these connects succeeds, and nobody disconnects the
                    // listener, so each raise adds exactly 1: 4 threads of 500 rounds make 2000.
                    // The total is a plain int, guarded by the event's lock alone.
                    raised.connect(&listener, &Listener::Add);
                    raised.connect(Ignore);
                    raised(1);
                    raised.disconnect(Ignore);
                }
            });
        }
    }
    EXPECT_EQ(listener.total, threadCount * rounds);
}

TEST(ScopeExit, runsOnceAsItsScopeEnds) {
    int ran = 0;
    {
        // The inner block ends the guard's life before the last check.
        const ScopeExit count([&] { ++ran; });
        EXPECT_EQ(ran, 0);
    }
    EXPECT_EQ(ran, 1);
}

}
}
