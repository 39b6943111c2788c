/*
 * Checks the ordered Map by listing its pairs as text, and HashedMap by comparing it with
 * std::map, counting its table sizes and using it after a move. The exact listings catch lost,
 * added or reordered pairs.
 */
#include "core/containers/Map.h"

#include "core/containers/HashedMap.h"
#include "core/text/StringEncoded.h"

#include <gtest/gtest.h>

#include <random>

namespace morvik {
namespace {

String Listed(const Map<String, String>& map) {
    String text;
    for (const auto& [key, value] : map) {
        text += Format(u"%s=%s;", key, value);
    }
    return text;
}

TEST(Map, keepsInsertionOrderAndRepeatedKeys) {
    Map<String, String> map{{u"z", u"1"}, {u"é", u"2"}};
    EXPECT_EQ(map.Add(u"z", u"3"), 2);
    EXPECT_EQ(map.FindKey(u"z"), 0);
    EXPECT_EQ(map.FindKey(StringUTF8("é")), 1);
    EXPECT_EQ(map.FindKey(u"Z"), -1);

    EXPECT_TRUE(map.Remove(u"z"));
    EXPECT_FALSE(map.Remove(u"missing"));
    EXPECT_FALSE(map.RemoveAt(2));
    EXPECT_EQ(Listed(map), u"é=2;z=3;");
}

TEST(Map, setsInPlaceOrAppends) {
    Map<String, String> map{{"a", "1"}, {"b", "2"}};
    // SetAt takes its arguments by value, so the pair's own key and value are copied before it is
    // overwritten.
    EXPECT_EQ(map.SetAt(map.KeyAt(0), map.ValueAt(0)), 0);
    EXPECT_EQ(map.SetAt(u"b", u"3"), 1);
    // Reading a missing key through a const map adds no pair, as the listing below confirms.
    EXPECT_TRUE(std::as_const(map)[u"only read"].IsNull());
    map[u"c"] += u"4";
    EXPECT_EQ(Listed(map), u"a=1;b=3;c=4;");
}

TEST(HashedMap, agreesWithTheStandardMapThroughManyEdits) {
    // Below one bucket per item, entries may have to share buckets. The default seed repeats the
    // same edits in each run.
    HashedMap<String, int> map(0.75f);
    std::map<std::string, int> expected;
    std::minstd_rand random;
    for (int edit = 0; edit < 3000; ++edit) {
        const std::string key = std::to_string(random() % 500);
        if (random() % 3 == 0) {
            ASSERT_EQ(map.Remove(key), expected.erase(key) == 1);
            ASSERT_EQ(map.FindKey(key), map.BAD_INDEX);
        } else {
            expected[key] = edit;
            ASSERT_EQ(map.SetAt(key, edit)->value, edit);
        }
    }

    std::map<std::string, int> walked;
    for (const auto& [key, value] : map) {
        EXPECT_TRUE(walked.emplace(key.ToStdString(), value).second);
    }
    EXPECT_EQ(walked, expected);
    EXPECT_EQ(map.size(), expected.size());
}

TEST(HashedMap, keepsEnoughBucketsAndRarelyRebuilds) {
    HashedMap<uint32_t, int> map(1.0f);
    std::set<size_t> tableSizes{map.BucketCount()};
    for (uint32_t key = 0; key < 1000; ++key) {
        map[key] = 1;
        ASSERT_GE(map.BucketCount(), map.size());
        tableSizes.insert(map.BucketCount());
    }
    EXPECT_EQ(*tableSizes.begin(), 1u);
    // A rebuild at least doubles the table and adds one, then seeks a prime: 1, 3, 7, 17 and so on
    // to 1361, ten sizes.
    EXPECT_LE(tableSizes.size(), 11u);
}

TEST(HashedMap, isUsableAfterBeingMovedFromOrEmptied) {
    HashedMap<int, int> map;
    map[1] = 2;
    HashedMap<int, int> moved = std::move(map);
    // The move swaps in a fresh table with one empty bucket, so this look-up does not divide by
    // zero.
    EXPECT_EQ(map.Find(1), nullptr);
    EXPECT_EQ(moved[1], 2);
    moved.RemoveAll();
    EXPECT_TRUE(moved.begin() == moved.end());
    EXPECT_FALSE(moved.Contains(1));
}

}
}
