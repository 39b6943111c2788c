/*
 * Tests the generic library on a small one of coins, each with an ID and a worth. Coins come from
 * the library's own file or from stream sources laid over it, and the tests read them back by ID
 * to see which one won. The rest covers bad entries, reloading in place and what a garbage
 * collection may take.
 */
#include "content/Library.h"

#include "content/Asset.h"
#include "testing/DeviceRoot.h"
#include "testing/engine/Content.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

// A worth that makes PrepareEntry refuse the coin, to stand for an entry that is read well but
// cannot be used.
constexpr int kUnpreparable = -1;

struct Coin : Asset<> {
    Coin() : Asset("Coin") { m_properties.Register("Worth", &Worth); }

    PrimitiveProperty<int> Worth;
};

struct Purse : Library<Coin> {
    Purse() : Library("Purse") {}
    bool PrepareEntry(Coin& coin) override { return coin.Worth.Value() != kUnpreparable; }
    void OnReloaded(Coin&) override { ++reloads; }

    // 0 when there is no such coin.
    int WorthOf(uint32_t id) {
        const Ref<Coin> coin = FindRef(id);
        return coin ? coin->Worth.Value() : 0;
    }

    int reloads = 0;
};

// className can be set apart from the contents, so that a file can claim an unknown type, a
// foreign one or, with 0, none.
struct StoredCoin {
    uint32_t id;
    int worth;
    Tag className = "Coin";
};

std::string PurseFile(std::initializer_list<StoredCoin> coins) {
    return test::ContentBytes([&](Serializer& out) {
        out.PushTag("Purse");
        for (const StoredCoin& coin : coins) {
            out.WriteElement("Type", coin.className.Hash(), [&] {
                return test::WriteProperty(out, "ID", coin.id) && test::WriteProperty(out, "Worth", coin.worth);
            });
        }
        out.PopTag();
    });
}

class LibraryTest : public testing::Test {
protected:
    LibraryTest() { ClassFactory::Instance().AddType<Coin>(u"Coin"); }

    static bool Load(Purse& into, std::initializer_list<StoredCoin> coins, bool reload = false) {
        return into.Load(*test::ReadContent(PurseFile(coins)), /*prepare=*/true, reload);
    }

    static bool AddSource(Purse& to, std::initializer_list<StoredCoin> coins, int index) {
        const std::string file = PurseFile(coins);
        return to.GetStreamSourceCollection()->Load(file.data(), file.size(), index);
    }

    // Declared before the purse, so that the engine is there first and outlives it.
    test::ToolEngine engine;
    Purse purse;
};

TEST_F(LibraryTest, skipsEntriesItCannotUseAndKeepsTheFirstOfAKey) {
    EXPECT_TRUE(
        Load(purse, {{1, 10}, {2, 20, "Unknown"}, {3, 30, "SharedAsset"}, {4, kUnpreparable}, {1, 11}, {5, 50}}));
    // Saving shows what was kept: the unknown class, the class that is no Coin, the unpreparable
    // coin and the second coin with ID 1 are gone, and the coin after them still got in.
    EXPECT_EQ(test::ContentBytes([&](Serializer& out) { purse.Save(out); }), PurseFile({{1, 10}, {5, 50}}));
}

TEST_F(LibraryTest, anEntryWithoutATypeEndsTheLoadAndLeavesTheReaderWhereItWas) {
    const auto in = test::ReadContent(PurseFile({{1, 10, 0}, {2, 20}}));
    const auto root = in->GetPosition();
    EXPECT_FALSE(purse.Load(*in, true, false));
    EXPECT_EQ(purse.Size(), 0u);
    EXPECT_EQ(in->GetPosition(), root);
}

TEST_F(LibraryTest, aReloadChangesEntriesInPlaceAndDropsOneThatBreaks) {
    Load(purse, {{1, 10}, {2, 20}});
    const Ref<Coin> held = purse.FindRef(1);
    // Coin 2 breaks, so the load reports failure, yet coin 1 is updated. The reference taken
    // before must see 11, which it would not if the entry were replaced by a new object.
    EXPECT_FALSE(Load(purse, {{1, 11}, {2, kUnpreparable}}, /*reload=*/true));
    EXPECT_EQ(held->Worth.Value(), 11);
    EXPECT_EQ(purse.reloads, 1);
    EXPECT_FALSE(purse.FindRef(2));
}

TEST_F(LibraryTest, aCollectionTakesOnlyWhatNobodyHolds) {
    Load(purse, {{1, 10}, {2, 20}, {3, 30}});
    const Ref<Coin> held = purse.FindRef(3);
    purse.GarbageCollection(false);
    EXPECT_EQ(purse.GetCollection(), List<Ref<Coin>>{held});
}

TEST_F(LibraryTest, streamSourcesHideEntriesUnlessTheSwitchFileExists) {
    // Written after purse was made and removed once internalFirst exists, so the two differ only
    // in whether the file was there at their construction.
    const auto switchFile = test::DeviceRoot().Write("data/designer/InternalAssetFirst.txt", "");
    Purse internalFirst;
    std::filesystem::remove(switchFile);
    for (Purse* each : {&purse, &internalFirst}) {
        Load(*each, {{1, 10}, {2, 20}});
        AddSource(*each, {{1, 11}, {3, 30}}, 0);
        // Coin 2 comes from the library and coin 3 from the source, 20 + 30, whichever of the two
        // goes first.
        EXPECT_EQ(each->WorthOf(2) + each->WorthOf(3), 50);
    }
    EXPECT_EQ(purse.WorthOf(1), 11);
    EXPECT_EQ(internalFirst.WorthOf(1), 10);
}

TEST_F(LibraryTest, theEarlierSourceWinsAndAFileAddedAgainIsOnlyMoved) {
    const test::TemporaryFolder folder;
    const auto file = folder.Write("a.tln", PurseFile({{1, 10}}));
    const auto sources = purse.GetStreamSourceCollection();
    ASSERT_TRUE(sources->Load(file.string(), -1));
    // With the file gone, adding it again below can succeed only if the source already loaded is
    // reused.
    std::filesystem::remove(file);
    AddSource(purse, {{1, 11}}, -1);
    EXPECT_EQ(purse.WorthOf(1), 10);
    // Index 7 lies past the end and so puts the source last, which lets the 11 of the other one
    // win.
    EXPECT_TRUE(sources->Load(file.string(), 7));
    EXPECT_EQ(purse.WorthOf(1), 11);
    AddSource(purse, {{1, 12}}, 0);
    EXPECT_EQ(purse.WorthOf(1), 12);
    EXPECT_FALSE(sources->Load((folder / "missing.tln").string(), 0));
}

TEST_F(LibraryTest, aSourceKeepsAnEntryUntilItsCollectionAndThenLoadsItAgain) {
    AddSource(purse, {{1, 10}}, 0);
    purse.FindRef(1)->Worth = 99;
    purse.GarbageCollection(/*collectSources=*/false);
    // The changed worth shows that the entry is still the same object. Once sources are collected
    // too, the next lookup reads 10 from the source again.
    EXPECT_EQ(purse.WorthOf(1), 99);
    purse.GarbageCollection(/*collectSources=*/true);
    EXPECT_EQ(purse.WorthOf(1), 10);
}

}
}
