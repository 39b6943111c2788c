/*
 * Exercises loading from several places: a scene by path, a library out of a package, and an asset
 * as a stream. The fixture supplies an engine, a package on disk that is also handed out as an
 * asset manager, and the captured traces. Each test writes files into the package and then loads
 * them by relative path, so the name or item that comes back shows which source answered.
 * Libraries are first saved into the package folder and then read back through its asset manager.
 */
#include "content/AssetFileMapStream.h"
#include "content/LibraryManager.h"
#include "content/Loading.h"
#include "content/SharedAsset.h"
#include "media/MediaClip.h"
#include "platform/Package.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/ToolEngine.h"
#include "testing/java/JavaPackage.h"
#include "testing/java/Jvm.h"

namespace morvik::tilano {
namespace {

std::string SceneNamed(const String& name) {
    return test::SceneBytes(*test::MakeSmallScene(name));
}

class PackageTest : public test::JvmTest {
protected:
    // Gives back "none" when no scene could be loaded, so one string comparison covers both
    // failure and the choice of source.
    String NameOfScene(const String& path) {
        const Ref<Timeline> scene = LoadTimeline(path, package.assets, true, true);
        return scene ? scene->Name.Value() : u"none";
    }

    test::ToolEngine engine;
    test::JavaPackage package;
    test::CapturedTraces traces;
};

TEST_F(PackageTest, theDesignerFolderComesBeforeTheFileSystemAndThatBeforeThePackage) {
    const test::TemporaryFolder workingFolder;
    const auto earlierFolder = std::filesystem::current_path();
    std::filesystem::current_path(workingFolder.Path());

    EXPECT_EQ(NameOfScene(u"scenes\\a.tln"), u"none");
    package.Write("scenes/a.tln", SceneNamed(u"package"));
    // A file on disk that does not parse must not stop the search: the copy in the package still
    // answers.
    workingFolder.Write("scenes/a.tln", "does not parse");
    EXPECT_EQ(NameOfScene(u"scenes\\a.tln"), u"package");
    const auto onDisk = workingFolder.Write("scenes/a.tln", SceneNamed(u"disk"));
    EXPECT_EQ(NameOfScene(u"scenes/a.tln"), u"disk");
    const auto preview = test::DeviceRoot().Write("data/designer/scenes/a.tln", SceneNamed(u"designer"));
    EXPECT_EQ(NameOfScene(u"scenes/a.tln"), u"designer");
    // The full path leads straight to the file on disk, although the preview still exists under
    // the relative name.
    EXPECT_EQ(NameOfScene(onDisk.string()), u"disk");

    // The expectations above do not end the test when they fail, so this cleanup still runs; the
    // old working directory returns before the temporary folder is destroyed.
    std::filesystem::remove(preview);
    std::filesystem::current_path(earlierFolder);
}

TEST_F(PackageTest, aMisalignedAssetIsRefused) {
    package.Write("a.tln", SceneNamed(u"package"));
    platform::MisalignAssets(AAssetManager_fromJava(env, package.assets.Get()));
    EXPECT_EQ(NameOfScene(u"a.tln"), u"none");
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "4-byte boundaries"));
}

TEST_F(PackageTest, aSceneFindsItsLayoutUnderItsNameInLowerCase) {
    package.Write("Scenes/Main.tln", SceneNamed(u"Root"));
    package.Write("Scenes/main.tlnlayout", R"(<layout><Timeline name="Root" halign="stretch"/></layout>)");
    const Ref<Timeline> scene = LoadTimeline(u"Scenes/Main.tln", package.assets, true, /*applyLayout=*/true);
    ASSERT_TRUE(scene);
    EXPECT_EQ(scene->LayoutAlignment.Value().x, Alignment::Stretch);
}

TEST_F(PackageTest, anAssetServesAsAStreamSource) {
    SharedAssetLibrary& library = LibraryManager::Instance().GetCurrentSharedAssetLibrary();
    const auto asset = MakeRef<SharedAsset>();
    asset->ID = 7;
    library.Add(asset, false);
    ASSERT_TRUE(SaveLibraries((package / "library.tln").string()));

    const auto sources = library.GetStreamSourceCollection();
    EXPECT_FALSE(sources->LoadAPK({}, u"app", u"library.tln", 0));
    EXPECT_FALSE(sources->LoadAPK(package.assets, u"app", u"missing.tln", 0));
    // Asset 7 is expected to be gone after the two failed loads, so finding it below proves that
    // it came out of library.tln.
    EXPECT_FALSE(library.FindRef(7));
    EXPECT_TRUE(sources->LoadAPK(package.assets, u"app", u"library.tln", 0));
    EXPECT_TRUE(library.FindRef(7));
}

TEST_F(PackageTest, mediaEmbeddedInALibraryKnowsTheAssetItLiesIn) {
    MediaClipLibrary& library = LibraryManager::Instance().GetCurrentMediaClipLibrary();
    const auto clip = MakeRef<MediaClip>();
    clip->ID = 7;
    clip->Data = Binary("film", 4);
    library.Add(clip, false);
    ASSERT_TRUE(SaveLibraries((package / "library.tln").string()));

    ASSERT_TRUE(LoadLibraries(u"library.tln", package.assets, false));
    const Ref<MediaClip> loaded = library.FindRef(7);
    ASSERT_TRUE(loaded);
    EXPECT_TRUE(loaded->Data.GetContentFile()->GetAssetManager().IsSet());
    EXPECT_EQ(loaded->Data.GetContentFile()->GetAssetPath(), u"library.tln");
}

TEST_F(PackageTest, anAssetStreamReadsOnButCannotSeek) {
    package.Write("text", "abcde");
    package.Write("empty", "");
    const auto stream = CreateAssetFileMapStream();
    EXPECT_FALSE(stream->Open(u"text"));
    stream->SetAssetManager(package.assets);
    EXPECT_FALSE(stream->Open(u"empty"));
    ASSERT_TRUE(stream->Open(u"text"));

    std::string read(3, '-');
    // A read at an offset yields nothing and must not use up any bytes: the next two reads still
    // get "abc" and "de".
    EXPECT_EQ(stream->Read(read.data(), /*offset=*/1, 3), 0u);
    EXPECT_EQ(stream->Read(read.data(), 3), 3u);
    EXPECT_EQ(stream->Read(read.data(), 3), 2u);
    // The second read overwrites just two characters, so the "c" of the first one remains at the
    // end.
    EXPECT_EQ(read, "dec");
}

}
}
