/*
 * Checks the growable array's capacity rules, edits, destruction and refusals, then ScratchList
 * and CircularBuffer. The tests share no state. The editing cases come from a table: one loop
 * builds a fresh list for each, applies its function and compares the contents.
 */
#include "core/containers/List.h"

#include "core/containers/CircularBuffer.h"
#include "core/containers/ScratchList.h"
#include "core/text/StringEncoded.h"

#include <gmock/gmock.h>

namespace morvik {
namespace {

using testing::ElementsAre;

TEST(List, growsByHalfAndShrinksOnlyWhenTold) {
    List<int> list;
    // The first push makes room for 8, the ninth for 8 + 4 = 12 and the thirteenth for 12 + 6 =
    // 18.
    std::set<size_t> capacities;
    for (int value = 0; value < 13; ++value) {
        list.push_back(value);
        capacities.insert(list.capacity());
    }
    EXPECT_THAT(capacities, ElementsAre(8, 12, 18));

    list.resize(3);
    list.erase(0);
    EXPECT_EQ(list.capacity(), 18u);
    list.Trim();
    EXPECT_EQ(list.capacity(), 2u);
    list.resize(0, ResizePolicy::Exact);
    EXPECT_EQ(list.capacity(), 0u);
}

// Short standard strings point into themselves, so they also show any move as raw bytes.
TEST(List, editsKeepTheOrder) {
    using Words = List<std::string>;
    struct Case {
        const char* what;
        void (*edit)(Words&);
        Words expected;
    };
    // Where an edit returns a pointer, the case writes through it, so that a wrong position would
    // spoil the result.
    for (const auto& [what, edit, expected] : std::initializer_list<Case>{
             {"append its own element", [](Words& l) { l.push_back(l[0]); }, {"a", "b", "c", "a"}},
             {"insert its own element", [](Words& l) { l.insert(0, l[2]); }, {"c", "a", "b", "c"}},
             {"insert at a late index", [](Words& l) { l.insert(9, "x"); }, {"a", "b", "c", "x"}},
             {"insert at a position", [](Words& l) { *l.insert(l.begin() + 1, "x") += "y"; }, {"a", "xy", "b", "c"}},
             {"erase at a position", [](Words& l) { *l.erase(l.begin()) += "!"; }, {"b!", "c"}},
             {"erase at the end", [](Words& l) { l.erase(l.end()); }, {"a", "b", "c"}},
             {"erase too many", [](Words& l) { l.erase(1, 9); }, {"a"}},
             {"pop too many", [](Words& l) { l.pop_back(9); }, {}},
             {"fill with its own element", [](Words& l) { l.resize(5, l[1]); }, {"a", "b", "c", "b", "b"}},
             {"remove a value", [](Words& l) { l.Remove("b"); }, {"a", "c"}},
             {"assign itself", [](Words& l) { l = std::as_const(l); }, {"a", "b", "c"}}}) {
        SCOPED_TRACE(what);
        Words words{"a", "b", "c"};
        // The constructor reserves 8 places. Trimmed to 3, the list must reallocate to add an
        // element, just when a reference into it would dangle.
        words.Trim();
        edit(words);
        EXPECT_EQ(words, expected);
    }
}

TEST(List, destroysWhatItDrops) {
    const auto token = std::make_shared<int>();
    // Six copies and the token itself make 7 owners; dropping two at a time leaves 5, 3 and 1.
    List<std::shared_ptr<int>> list(6, token);
    list.pop_back(2);
    EXPECT_EQ(token.use_count(), 5);
    list.erase(1, 2);
    EXPECT_EQ(token.use_count(), 3);
    list.clear();
    EXPECT_EQ(token.use_count(), 1);
    EXPECT_EQ(list.capacity(), 0u);
}

TEST(List, staysAsItWasWhenItCannotGrow) {
    List<int> list{1, 2};
    EXPECT_FALSE(list.resize(SIZE_MAX));
    // With 64-bit sizes, this count times 4 bytes wraps to 4, which malloc could grant, so the
    // count is checked before it is multiplied.
    EXPECT_FALSE(list.reserve(SIZE_MAX / sizeof(int) + 2));
    // Added to the 2 elements this would wrap to 1, so grow checks the count before adding.
    EXPECT_FALSE(list.grow(SIZE_MAX));
    EXPECT_THAT(list, ElementsAre(1, 2));
}

TEST(List, copiesFromAnotherElementTypeAndSortsThroughTheProxy) {
    constexpr auto byLength = +[](const String& a, const String& b) { return a.Length() - b.Length(); };
    const StringUTF8 narrow[] = {"three", "é"};
    List<String> wide{u"old"};
    wide.Copy(narrow, 2);
    std::qsort(wide.data(), wide.size(), sizeof(String), List<String>::SortProxy<byLength>);
    EXPECT_THAT(wide, ElementsAre(u"é", u"three"));
}

TEST(ScratchList, handsBackTheElementsItKept) {
    ScratchList<int> scratch;
    scratch.resize(10);
    scratch[3] = 7;
    scratch.resize(3);
    EXPECT_EQ(scratch.ConstructedCount(), 10u);
    // Index 3 still has its 7, as shrinking destroyed nothing; index 4 is zero from the first
    // resize.
    EXPECT_EQ(*scratch.push(), 7);
    EXPECT_EQ(*scratch.push(), 0);
    EXPECT_EQ(scratch.size(), 5u);
}

TEST(CircularBuffer, forgetsTheOldestAndWrapsBothWays) {
    CircularBuffer<int, 3> recent;
    for (const int value : {1, 2, 3, 4}) {
        recent.push_back(value);
    }
    EXPECT_EQ(recent.size(), 3);
    // The buffer holds 2, 3, 4. Indices wrap modulo 3, so -5 lands on index 1, the 3.
    for (const auto& [index, expected] : {std::pair{0, 2}, {2, 4}, {3, 2}, {-1, 4}, {-5, 3}}) {
        EXPECT_EQ(recent[index], expected) << index;
    }
}

}
}
