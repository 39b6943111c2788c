#include "core/memory/Ref.h"

#include "core/memory/ScopedPointer.h"

#include <gtest/gtest.h>

#include <thread>

namespace morvik {
namespace {

template <class Base>
struct Mortal : Base {
    explicit Mortal(int& deaths) : deaths(deaths) {}

    ~Mortal() override {
        EXPECT_FALSE(this->TryAddRef());
        const Ref<Mortal> heldWhileDying = this;
        ++deaths;
    }

    int& deaths;
    Ref<Mortal> next;
};

using Counted = Mortal<Referenced>;

template <class Base>
class Counting : public testing::Test {};
using Bases = testing::Types<Referenced, NonVirtualReferenced>;
TYPED_TEST_SUITE(Counting, Bases);

TYPED_TEST(Counting, destroysOnceWithTheLastReference) {
    int deaths = 0;
    auto* object = new Mortal<TypeParam>(deaths);
    EXPECT_FALSE(object->IsUniquelyReferenced());
    Ref<Mortal<TypeParam>> first = object;
    EXPECT_TRUE(object->IsUniquelyReferenced());

    Ref<TypeParam> second = first;
    first = nullptr;
    EXPECT_EQ(deaths, 0);
    second = nullptr;
    EXPECT_EQ(deaths, 1);
}

TEST(Ref, adoptsAReferenceThatTheCallerHolds) {
    int deaths = 0;
    Counted* held = MakeRef<Counted>(deaths).Detach();
    EXPECT_EQ(deaths, 0);
    Ref<Counted>(held, false).reset();
    EXPECT_EQ(deaths, 1);
}

TEST(Ref, takesTheNewObjectBeforeItDropsTheOld) {
    int deaths = 0;
    auto head = MakeRef<Counted>(deaths);
    head = head.get();
    EXPECT_EQ(deaths, 0);

    head->next = MakeRef<Counted>(deaths);
    head = head->next;
    EXPECT_EQ(deaths, 1);
    EXPECT_TRUE(head->IsUniquelyReferenced());
}

TEST(Ref, aFailedCastGivesNullAndTakesNoReference) {
    struct Unrelated : Referenced {};
    int deaths = 0;
    const Ref<Referenced> object = MakeRef<Counted>(deaths);
    EXPECT_EQ(dynamic_pointer_cast<Unrelated>(object), nullptr);
    EXPECT_EQ(dynamic_pointer_cast<Counted>(object), object);
    EXPECT_TRUE(object->IsUniquelyReferenced());
}

TEST(Ref, aCopiedObjectStartsWithoutHolders) {
    struct Plain : Referenced {};
    const auto original = MakeRef<Plain>();
    EXPECT_TRUE(MakeRef<Plain>(*original)->IsUniquelyReferenced());
}

TEST(Ref, countsRightOnManyThreads) {
    int deaths = 0;
    {
        std::vector<std::jthread> threads;
        const auto object = MakeRef<Counted>(deaths);
        for (int thread = 0; thread < 4; ++thread) {
            threads.emplace_back([object] {
                for (int round = 0; round < 20000; ++round) {
                    const Ref<Counted> copy = object;
                }
            });
        }
    }
    EXPECT_EQ(deaths, 1);
}

TEST(ScopedPointer, keepsItsObjectWhenResetToIt) {
    const auto token = std::make_shared<int>();
    ScopedPointer<std::shared_ptr<int>> owner(new std::shared_ptr(token));
    owner.Reset(owner.get());
    EXPECT_EQ(token.use_count(), 2);
    owner.Reset();
    EXPECT_EQ(token.use_count(), 1);
}

TEST(ScopedArray, freesOnlyWhatItOwns) {
    const auto token = std::make_shared<int>();
    std::shared_ptr<int> borrowed[] = {token};
    ScopedArray<std::shared_ptr<int>> array(2);
    array[1] = token;
    array = {borrowed, 1, false};
    EXPECT_EQ(token.use_count(), 2);
    array = {};
    EXPECT_EQ(token.use_count(), 2);
}

}
}
