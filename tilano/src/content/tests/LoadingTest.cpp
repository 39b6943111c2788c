/*
 * Tests loading, saving and reloading of whole scenes with their libraries, shared assets and
 * linked files. Scenes are built in memory, turned into bytes or saved, and loaded again, with the
 * global library manager cleared in between where old entries would hide a failure. Much of it
 * concerns what remains after a failure: libraries, textures in use and the chance to load again.
 * The last tests cover the two library sets that a host can switch between.
 */
#include "content/Loading.h"

#include "content/LibraryManager.h"
#include "content/SharedAsset.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/TextureLibrary.h"
#include "scene/LinkNode.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/engine/Content.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::AddNode;
using test::LoadScene;
using test::MakeSmallScene;
using test::SceneBytes;

// Asked for anew at each use, as the current library changes with the host's mode.
SharedAssetLibrary& SharedAssets() {
    return LibraryManager::Instance().GetCurrentSharedAssetLibrary();
}

void AddSharedAsset(uint32_t id, const String& name) {
    const auto asset = MakeRef<SharedAsset>();
    asset->ID = id;
    asset->Name = name;
    SharedAssets().Add(asset, /*prepare=*/false);
}

// Plays the platform with a function from the test. Its bool becomes the payload, so false is the
// 0 that SharedAsset::EnsureLoaded takes for a failure and true is a payload that stops further
// requests.
struct ScriptedPlatform : PlatformContext {
    static void Register(const std::function<bool(const String&)>& supply) {
        auto platform = std::make_unique<ScriptedPlatform>();
        platform->supply = supply;
        LibraryManager::Instance().RegisterPlatform(std::move(platform));
    }
    Payload LoadSharedAsset(const String& name) override { return supply(name); }

    std::function<bool(const String&)> supply;
};

Ref<Timeline> Load(const String& path) {
    return LoadTimeline(path, {}, /*prepare=*/true, /*applyLayout=*/false);
}

class LoadingTest : public testing::Test {
protected:
    test::ToolEngine engine;
    test::CapturedTraces traces;
    test::TemporaryFolder folder;
    // Built from folder, so it has to be declared after it.
    const String path = (folder / "scene.tln").string();
};

TEST_F(LoadingTest, aSceneIsSavedToTheSameBytesOverItsOwnFileWhileItPlays) {
    AddSharedAsset(1, u"common");
    ASSERT_TRUE(SaveTimeline(path, MakeSmallScene()));
    // A save that succeeds empties the library, unlike the failed ones in the next test.
    EXPECT_EQ(SharedAssets().Size(), 0u);
    const std::string original = folder.Read("scene.tln");

    const Ref<Timeline> playing = Load(path);
    ASSERT_TRUE(playing);
    // Loads from the very file that is then written, while the first scene loaded from it is still
    // alive.
    ASSERT_TRUE(SaveTimeline(path, Load(path)));
    EXPECT_EQ(folder.Read("scene.tln"), original);

    // If the save cut the old file short in place, a scene still reading from it would find its
    // bytes gone when it plays on below.
    ASSERT_TRUE(SaveLibraries(path));  // a far shorter file
    GraphicsDevice device;
    playing->Stop();
    playing->SetFrame(4);
    playing->Update(device, 0);
    EXPECT_EQ(tilano_cast<TransformNode>(playing->GetChildren()[0])->Position.GetX(), 4);
}

TEST_F(LoadingTest, aFailedSaveKeepsTheLibraries) {
    AddSharedAsset(1, u"common");
    EXPECT_FALSE(SaveTimeline(u"/dev/full", MakeSmallScene()));
    EXPECT_FALSE(SaveLibraries(u"/dev/full"));
    EXPECT_EQ(SharedAssets().Size(), 1u);
}

TEST_F(LoadingTest, aLibraryFileLoadsAsLibrariesButNotAsAScene) {
    AddSharedAsset(1, u"common");
    ASSERT_TRUE(SaveLibraries(path));
    EXPECT_TRUE(LoadLibraries(path, {}, true));
    EXPECT_TRUE(SharedAssets().FindRef(1));
    EXPECT_FALSE(Load(path));
}

TEST_F(LoadingTest, filesOfVersion19HaveNoSharedAssets) {
    AddSharedAsset(1, u"common");
    ASSERT_TRUE(SaveLibraries(path));
    std::string bytes = folder.Read("scene.tln");
    // Changes the lowest byte of the stamp from 20 to 19 and leaves the rest, so the shared asset
    // is still in the bytes but must not be read.
    bytes[offsetof(ContentHeader, versionStamp)] = 19;
    EXPECT_TRUE(LoadLibraries(bytes.data(), bytes.size(), true));
    EXPECT_EQ(SharedAssets().Size(), 0u);
}

TEST_F(LoadingTest, sharedAssetsThatLoadFurtherOnesAreAllSuppliedOnce) {
    constexpr uint32_t kChainLength = 40;
    std::vector<std::string> files;  // each names the next, and the last itself
    for (uint32_t id = 1; id <= kChainLength; ++id) {
        AddSharedAsset(id, u"next");
        files.push_back(SceneBytes(*MakeSmallScene()));
        LibraryManager::Instance().ClearCurrentLibraries();
    }
    uint32_t supplied = 0;
    ScriptedPlatform::Register([&](const String&) {
        // The first request gets files[1], the 39th gets files[39] and the 40th gets files[39]
        // again, which names only itself and ends the chain. That makes 40 requests for 40 assets,
        // and the second load of the scene must add none. Each load lengthens the library while it
        // is being walked, often enough to move its entries.
        const std::string& next = files[std::min(++supplied, kChainLength - 1)];
        return LoadLibraries(next.data(), next.size(), true);
    });
    EXPECT_TRUE(LoadScene(files[0]));
    EXPECT_TRUE(LoadScene(files[0]));
    EXPECT_EQ(supplied, kChainLength);
}

TEST_F(LoadingTest, aSceneFailsWhileOneOfItsSharedAssetsCannotBeSupplied) {
    bool available = false;
    ScriptedPlatform::Register([&](const String&) { return available; });
    AddSharedAsset(1, u"first");
    AddSharedAsset(2, u"second");
    const std::string bytes = SceneBytes(*MakeSmallScene());
    EXPECT_FALSE(LoadScene(bytes));
    // The walk stops at the first asset that fails, so the second is never mentioned.
    EXPECT_EQ(traces.Texts(TraceLevel::Error), std::vector<std::string>{"Failed to load shared asset: first\n"});
    // The failure was not remembered, so the same bytes load as soon as the platform can supply
    // the assets.
    available = true;
    EXPECT_TRUE(LoadScene(bytes));
}

TEST_F(LoadingTest, aMissingSharedFileStopsOnlyWhatNamesItUntilItIsThere) {
    const auto scene = AddNode<Timeline>(nullptr, u"Root");
    test::AddSprite(*scene, {0, 0, 8, 8}, test::MakePlainTexture(2, 2, test::colors::kRed));
    const std::string other = SceneBytes(*scene);
    AddSharedAsset(1, u"common");
    const std::string needy = SceneBytes(*scene);
    LibraryManager::Instance().ClearAllLibraries();
    bool isThere = false;
    ScriptedPlatform::Register([&](const String&) { return isThere; });

    const auto textureOf = [](const Ref<Timeline>& loaded) {
        return loaded ? tilano_cast<Sprite>(loaded->GetChildren()[0])->GetTexture() : nullptr;
    };
    // Kept alive for the whole test, so that its texture remains the one to compare with. Each
    // failed load below must leave that texture in the library; were it dropped, loading the other
    // scene would make a second copy and the pointers would differ.
    const Ref<Timeline> playing = LoadScene(other);
    EXPECT_FALSE(LoadScene(needy));
    EXPECT_EQ(textureOf(LoadScene(other)), textureOf(playing));
    EXPECT_FALSE(LoadLibraries(needy.data(), needy.size(), true));
    EXPECT_EQ(textureOf(LoadScene(other)), textureOf(playing));
    EXPECT_TRUE(ReloadTimeline(LoadScene(other), *test::ReadContent(needy), true, nullptr, {}));  // does not ask for it
    EXPECT_EQ(textureOf(LoadScene(other)), textureOf(playing));
    isThere = true;
    EXPECT_TRUE(LoadScene(needy));
    EXPECT_TRUE(LoadLibraries(needy.data(), needy.size(), true));
}

TEST_F(LoadingTest, aFileThatWasReadWhileItWasBeingWrittenLoadsWholeAfterwards) {
    const auto scene = AddNode<Timeline>(nullptr, u"Root");
    test::AddSprite(*scene, {0, 0, 8, 8}, test::MakePlainTexture(2, 2, test::colors::kRed));
    const std::string whole = SceneBytes(*scene);
    for (size_t written = 0; written < whole.size(); written += tilanoNode::kAlignment) {
        LibraryManager::Instance().ClearAllLibraries();
        // A file whose full length is there already but whose tail is still zero.
        const std::string half = whole.substr(0, written) + std::string(whole.size() - written, '\0');
        // The result does not matter here. What counts is that entries left from the half-read
        // file do not take the place of the good ones in the next load.
        LoadScene(half);
        const Ref<Timeline> loaded = LoadScene(whole);
        ASSERT_TRUE(loaded);
        EXPECT_TRUE(SceneBytes(*loaded) == whole) << written;
    }
}

TEST_F(LoadingTest, aCollectionInTheMiddleOfALoadTakesNoneOfItsAssets) {
    const auto scene = AddNode<Timeline>(nullptr, u"Root");
    test::AddSprite(*scene, {0, 0, 8, 8}, test::MakePlainTexture(2, 2, test::colors::kRed));
    const std::string bytes = SceneBytes(*scene);
    LibraryManager::Instance().ClearAllLibraries();

    const Node::NodeEvent::Function collect = [](Node*) { LibraryManager::Instance().GarbageCollection(true); };
    // Runs a full collection as nodes start to load, when the assets of the file may have no user
    // yet but the load itself.
    Node::BeginNodeSerialization().connect(collect);
    const Ref<Timeline> loaded = LoadScene(bytes);
    // The event is shared by all nodes, so a handler left behind would go on collecting in later
    // tests.
    Node::BeginNodeSerialization().disconnect(collect);

    EXPECT_TRUE(tilano_cast<Sprite>(loaded->GetChildren()[0])->GetTexture());
}

TEST_F(LoadingTest, theContentOfASharedAssetLivesAsLongAsThatAsset) {
    const auto scene = AddNode<Timeline>(nullptr, u"Root");
    test::AddSprite(*scene, {0, 0, 8, 8}, test::MakePlainTexture(2, 2, test::colors::kRed));
    const std::string common = SceneBytes(*scene);
    LibraryManager::Instance().ClearAllLibraries();
    AddSharedAsset(1, u"common");
    const std::string bytes = SceneBytes(*scene);
    ScriptedPlatform::Register([&](const String&) { return LoadLibraries(common.data(), common.size(), true); });

    // The second round is the real test. The scene has let go of its sprite and the textures are
    // collected, while the shared asset, once loaded, does not ask the platform again. The texture
    // can be there only because the asset held on to it.
    for (const char* when : {"at first", "after a collection of textures"}) {
        const Ref<Timeline> loaded = LoadScene(bytes);
        ASSERT_TRUE(loaded);
        EXPECT_TRUE(tilano_cast<Sprite>(loaded->GetChildren()[0])->GetTexture()) << when;
        loaded->DetachAll();
        LibraryManager::Instance().GetCurrentTextureLibrary().GarbageCollection(true);
    }
}

TEST_F(LoadingTest, filesThatLinkToEachOtherLeaveTheClosingLinkUnresolved) {
    // The link back is spelt "./a", so the loop must be recognised even when the path is written
    // differently.
    for (const auto& [name, target] : {std::pair("a", "b"), std::pair("b", "./a")}) {
        const auto scene = AddNode<Timeline>(nullptr, u"Root");
        AddNode<LinkNode>(scene, u"Link")->FilePath = target;
        test::DeviceRoot().Write(std::string("data/designer/chunk/") + name, SceneBytes(*scene));
    }
    const Ref<Timeline> a = Load(u"/data/designer/chunk/a");
    ASSERT_TRUE(a);
    const Ref<Timeline> b = tilano_cast<Timeline>(a->GetChildren()[0]);
    ASSERT_TRUE(b);
    // b was put in place of the link in a, but its own link to a stays a plain link node;
    // resolving it would never end.
    EXPECT_TRUE(tilano_cast<LinkNode>(b->GetChildren()[0]));
}

TEST_F(LoadingTest, linkedFilesNestNoDeeperThanOneFileMay) {
    for (const auto& [name, target] : {std::pair("upper", "lower"), std::pair("lower", "")}) {
        const auto scene = AddNode<Timeline>(nullptr, u"Root");
        Node* deepest = scene;
        // Each file takes up half of the permitted nesting, so either loads alone but the two
        // together would go too deep.
        for (size_t level = 0; level < Deserializer::kDeepestNesting / 2; ++level) {
            deepest = AddNode<Timeline>(deepest, u"Level");
        }
        AddNode<LinkNode>(deepest, u"Link")->FilePath = target;
        test::DeviceRoot().Write(std::string("data/designer/chunk/") + name, SceneBytes(*scene));
    }
    const Ref<Timeline> upper = Load(u"/data/designer/chunk/upper");
    ASSERT_TRUE(upper);
    size_t depth = 1;
    for (const Node* node = upper; !node->GetChildren().empty(); node = node->GetChildren()[0]) {
        ++depth;
    }
    // The upper file by itself has its root, half the limit in levels and the link, which is half
    // + 2. More than that proves that the lower file was entered, and the upper bound that it was
    // cut off in time.
    EXPECT_GT(depth, Deserializer::kDeepestNesting / 2 + 2);
    EXPECT_LT(depth, Deserializer::kDeepestNesting);
}

TEST_F(LoadingTest, aReloadKeepsLinkedTimelinesAndAMissingFileLeavesTheSceneEmpty) {
    test::DeviceRoot().Write("data/designer/chunk/linked", SceneBytes(*MakeSmallScene()));
    const auto edited = AddNode<Timeline>(nullptr, u"Root");
    edited->Markers.Set({{.name = u"Intro"}});
    AddNode<LinkNode>(edited, u"Link")->FilePath = u"linked";
    ASSERT_TRUE(SaveTimeline(path, edited));
    const Ref<Timeline> scene = Load(path);
    const Ref<Node> linked = scene->GetChildren()[0];
    AddNode<TransformNode>(edited, u"Added");
    ASSERT_TRUE(SaveTimeline(path, edited));

    ASSERT_TRUE(ReloadTimeline(scene, path, {}, true, false));
    ASSERT_EQ(scene->GetChildren().size(), 2u);
    // The same object and not merely an equal one: the reload adds the new node without loading
    // the linked file afresh.
    EXPECT_EQ(scene->GetChildren()[0], linked);

    EXPECT_FALSE(ReloadTimeline(scene, path + u".missing", {}, true, false));
    // Nothing of the old scene may remain after the failure, neither its nodes nor its own
    // properties such as the markers.
    EXPECT_TRUE(scene->GetChildren().empty());
    EXPECT_TRUE(scene->Markers.Value().empty());
}

TEST_F(LoadingTest, aReloadThatLacksANodeKeepsTheAssetsOfTheOthers) {
    const auto edited = AddNode<Timeline>(nullptr, u"Root");
    test::AddSprite(*edited, {0, 0, 8, 8}, test::MakePlainTexture(2, 2, test::colors::kRed));
    AddNode<LinkNode>(edited, u"Unknown");
    std::string bytes = SceneBytes(*edited);
    const uint32_t type = LinkNode::s_ClassNameHash;
    // Flips one bit in the stored class hash of the link node, so that the file names a class that
    // nobody has registered.
    bytes[bytes.find(std::string(reinterpret_cast<const char*>(&type), sizeof(type)))] ^= 1;
    LibraryManager::Instance().ClearAllLibraries();

    const auto scene = AddNode<Timeline>(nullptr, u"Root");
    EXPECT_FALSE(ReloadTimeline(scene, *test::ReadContent(bytes), true, nullptr, {}));
    // The reload reported failure, but the sprite is expected to have survived with its texture,
    // so saving and loading the scene again must bring both back.
    const Ref<Timeline> saved = LoadScene(SceneBytes(*scene));
    EXPECT_TRUE(tilano_cast<Sprite>(saved->GetChildren()[0])->GetTexture());
}

// Loads, plays a few frames and saves, then drops the libraries. False when the bytes are no scene.
bool LoadAndPlay(std::string_view bytes) {
    const Ref<Timeline> scene = test::LoadScene(bytes);
    if (scene) {
        const auto device = std::make_unique<GraphicsDevice>();
        for (const RealFloat seconds : {0.0f, 0.05f, 10.0f}) {
            scene->Update(*device, seconds);
        }
        // The bytes are thrown away; saving is done to run over everything that was loaded from
        // the damaged file.
        SceneBytes(*scene);
    }
    LibraryManager::Instance().ClearAllLibraries();
    return scene != nullptr;
}

TEST_F(LoadingTest, everyPrefixAndEveryChangedByteOfASceneLoadsOrFailsCleanly) {
    AddSharedAsset(1, u"common");
    const std::string whole = SceneBytes(*MakeSmallScene());
    ASSERT_TRUE(LoadAndPlay(whole));
    for (size_t at = 0; at < whole.size(); ++at) {
        // A scene that lacks even its last byte must be refused. A changed byte may still give a
        // valid scene, so below it is enough that loading, playing and saving come to an end
        // without a crash.
        EXPECT_FALSE(LoadAndPlay(whole.substr(0, at))) << at;
        // 0x01 changes a value by one, such as a size of 24 to 25, and 0xFF inverts the whole
        // byte.
        for (const int flippedBits : {0x01, 0xFF}) {
            std::string changed = whole;
            changed[at] = static_cast<char>(changed[at] ^ flippedBits);
            LoadAndPlay(changed);
        }
        traces.Clear();
    }
}

TEST(LibraryManager, theHostsModeChoosesTheSetButACollectionTakesBoth) {
    // Declared before the engine, which is given its address, so that it is destroyed after it.
    test::TestHost host;
    const test::ToolEngine engine(&host);
    AddSharedAsset(1, u"first set");
    host.modes = HOST_MODE_SECOND_LIBRARIES;
    EXPECT_FALSE(SharedAssets().FindRef(1));
    // Clears the second set alone; asset 1 in the first set is still found further down.
    LibraryManager::Instance().ClearCurrentLibraries();
    AddSharedAsset(2, u"second set");
    host.modes = 0;
    EXPECT_TRUE(SharedAssets().FindRef(1));

    // Nobody holds either asset, so both sets must come out empty although only the first is
    // current at this moment.
    LibraryManager::StaticallyGarbageCollectSafely(false);
    EXPECT_EQ(SharedAssets().Size(), 0u);
    host.modes = HOST_MODE_SECOND_LIBRARIES;
    EXPECT_EQ(SharedAssets().Size(), 0u);
}

TEST(LibraryManager, withAHostSharedAssetsNeedAPlatform) {
    test::TestHost host;
    const test::ToolEngine engine(&host);
    AddSharedAsset(1, u"common");
    // No platform is registered. Without a host the same kind of scene loads all the same, as the
    // first test of the fixture shows.
    EXPECT_FALSE(LoadScene(SceneBytes(*MakeSmallScene())));
}

}
}
