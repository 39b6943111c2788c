/*
 * Checks the catalogue, the manifests and the scene loading against a content root on disk. The
 * fixture supplies the folder, the themes read from it and the recorded traces; a test rewrites a
 * file, loads again and looks at what remains. Most failure cases break the drift theme, which
 * comes right after the plain one, so a single theme is left when it fails. Tests that touch scene
 * objects hold the host lock.
 */
#include "content/LibraryManager.h"
#include "content/Loading.h"
#include "content/SharedAsset.h"
#include "highlight/controls/ZarvoSegment.h"
#include "highlight/controls/ZarvoTransition.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/ThemeRoot.h"
#include "testing/engine/SceneFiles.h"
#include "testing/highlight/ContentRootTest.h"
#include "testing/java/JavaPackage.h"
#include "text/Text.h"

#include <gmock/gmock.h>

namespace morvik::zarvo {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zarvoapi::MusicGenre;
using Beat = zarvoapi::IMusicItem::Beat;

constexpr char kDriftManifest[] = "themes/drift/manifest.json";
constexpr unsigned kThemeCount = kBuiltInThemeFolders.size();
constexpr unsigned kThemesMusicCount = kThemeCount - 1;  // the plain theme has none

class Themes : public test::ContentRootTest {
protected:
    // Traces are cleared before the reload, so later expectations see just what the new content
    // caused.
    void Change(const char* file, const std::string& text) {
        folder.Write(file, text);
        traces.Clear();
        LoadThemes();
    }
};

TEST(FileLoader, namesThePlatformsVariantOfAContentFile) {
    for (const char* name : {"root", "root.tln", "root.ios.tln", "root.uncompressed.tln", "root.android.tln"}) {
        EXPECT_EQ(getPlatformNormalizedTlnFilename(name), "root.android.tln");
    }
    // The ending is matched by case, so "root.TLN" counts as a bare name and gets the full ending
    // appended.
    EXPECT_EQ(getPlatformNormalizedTlnFilename("root.TLN"), "root.TLN.android.tln");
    // Endings are stripped once: the last ".tln" goes, and the ".ios.tln" before it stays as part
    // of the name.
    EXPECT_EQ(getPlatformNormalizedTlnFilename("a.ios.tln.tln"), "a.ios.tln.android.tln");
}

TEST_F(Themes, areCataloguedInOrderWithTheirMusicBeforeTheFolders) {
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());
    ASSERT_EQ(themes->getThemeCount(), kThemeCount);
    EXPECT_TRUE(themes->getThemes().front()->isZeroTheme());
    EXPECT_FALSE(themes->getTheme(kThemeCount));

    // One track for each theme but the plain one, plus the music folder's own, which therefore has
    // the index kThemesMusicCount.
    ASSERT_EQ(themes->getMusicCount(), kThemesMusicCount + 1);
    EXPECT_EQ(themes->getMusic(0)->getId(), "drift:music");
    EXPECT_EQ(themes->getMusic(kThemesMusicCount)->getFilename(), folder / "music/track.m4a");
    EXPECT_FALSE(themes->getMusic(kThemesMusicCount + 1));
    EXPECT_FALSE(themes->getMusic("unknown"));
}

TEST_F(Themes, loadFromAPackageToo) {
    const test::JavaPackage package;
    const auto inside = package / "content";
    // Has to be saved before the copy below, or the package would lack the shared file.
    ASSERT_TRUE(tilano::SaveLibraries(folder.Write("shared/common.android.tln", "").string()));
    std::filesystem::copy(folder.Path(), inside, std::filesystem::copy_options::recursive);

    const auto packaged = zarvoapi::IThemeManager::New(package.assets.Get(), "content");
    ASSERT_EQ(packaged->getThemeCount(), kThemeCount);
    EXPECT_EQ(packaged->getMusic("extra")->getBeats().size(), 1u);
    EXPECT_EQ(packaged->getMusic("extra")->getFilename(), inside / "music/track.m4a");
    // Index 1 is the drift theme, the first after the plain one.
    EXPECT_TRUE(std::static_pointer_cast<Theme>(packaged->getTheme(1))->loadThemeRootByIndex(0));
    EXPECT_THAT(traces.Texts(TraceLevel::Error), IsEmpty());

    // The packaged manager registered its context last, so this request goes to the package. It
    // asks for "common.tln" and gets the file stored as "common.android.tln".
    EXPECT_TRUE(tilano::LibraryManager::Instance().GetCurrentContext().LoadSharedAsset(u"common.tln"));

    // Comes last because this constructor registers a context of its own and its failures would
    // show up among the error traces checked above.
    EXPECT_EQ(zarvoapi::IThemeManager::New(package.context.Get(), "content")->getThemeCount(), 0u);
}

TEST_F(Themes, aManifestIsReadWhole) {
    Change(kDriftManifest, R"(// with a comment
        {"brevanTheme": {"themeUri": "u", "titles": [{"lang": "de", "title": "Schweben 🎈"}, {"title": "Drift"}],
         "themeRoots": [{"file": "a", "markers": 2}, {"file": "b"}], "icons": [{"file": "beats.json"}],
         "recommendedMusic": ["other", "extra"],
         "music": [{"uri": "extra", "file": "own.m4a", "beatMapFile": "beats.json", "durationMs": 7,
                    "titles": [{"title": "Own"}], "genres": ["rock", "Rock"]}]}})");

    const auto theme = FindTheme("u");
    ASSERT_TRUE(theme);
    EXPECT_EQ(theme->getTitle(), "Schweben 🎈");
    EXPECT_EQ(theme->getIconFilename(), folder / "themes/drift/beats.json");
    // The theme's own track comes first, then the recommended list as written, so "extra" appears
    // twice.
    EXPECT_THAT(theme->getRecommendedMusicUris(), ElementsAre("extra", "other", "extra"));
    // Two markers on "a" make two entries with the indices 0 and 1, and "b", which gives no count,
    // makes one with index 0: 2 + 1 = 3.
    ASSERT_EQ(theme->getThemeRootDataCount(), 3u);
    EXPECT_EQ(theme->getThemeRootData(1), (ThemeRootData{"a", 1}));
    EXPECT_EQ(theme->getThemeRootData(2), (ThemeRootData{"b", 0}));

    const auto music = themes->getMusic("extra");  // the theme's wins over the music folder's
    EXPECT_EQ(music->getTitle(), "Own");
    EXPECT_EQ(music->getEndTimeMs(), 7u);
    // "Rock" is not a known keyword because of its capital, and becomes the default genre.
    EXPECT_THAT(music->getGenres(), ElementsAre(MusicGenre::ROCK, MusicGenre::ELECTRONIC));
    // Drift still brings one track, now called "extra", and the folder's track of that id is
    // dropped. That leaves one fewer than in the untouched content.
    EXPECT_EQ(themes->getMusicCount(), kThemesMusicCount);
}

TEST_F(Themes, loadingStopsAtTheFirstBrokenOne) {
    struct Case {
        const char* what;
        std::string manifest;
    };
    // The cases fail at different stages: some while the text is parsed, others while the theme is
    // built from it, and the last when the finished theme is registered under a URI that the plain
    // theme already holds.
    for (const auto& [what, manifest] : std::initializer_list<Case>{
             {"empty", ""},
             {"not JSON", "{"},
             {"no object", "[1]"},
             {"nested without end", std::string(5000, '[')},
             {"a list of the wrong type", R"({"brevanTheme": {"titles": 3}})"},
             {"a negative count", R"({"brevanTheme": {"themeRoots": [{"markers": -1}]}})"},
             {"a count that would fill the memory", R"({"brevanTheme": {"themeRoots": [{"markers": 4000000000}]}})"},
             {"a URI that is taken", R"({"brevanTheme": {"themeUri": "brevan:theme:zero"}})"}}) {
        SCOPED_TRACE(what);
        Change(kDriftManifest, manifest);
        // The plain theme was registered before drift failed, and the themes after drift are not
        // tried.
        EXPECT_EQ(themes->getThemeCount(), 1u);
        EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Failed to load theme 'drift'\n"));
        // The music folder is read even though loading the themes stopped.
        EXPECT_TRUE(themes->hasMusic("extra"));
    }
}

TEST_F(Themes, aBadMusicManifestLeavesTheThemesMusic) {
    // The empty file fails to parse, version "1.1" is refused before its list is read, and the
    // entry 7 throws because it is not an object.
    for (const char* manifest : {"", R"({"musicManifest": {"manifestVersion": "1.1", "musicList": [{"uri": "x"}]}})",
                                 R"({"musicManifest": {"manifestVersion": "1.0", "musicList": [7]}})"}) {
        SCOPED_TRACE(manifest);
        Change("music/manifest.json", manifest);
        EXPECT_EQ(themes->getMusicCount(), kThemesMusicCount);
        EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Problem loading music\n"));
    }
}

TEST_F(Themes, aTrackKeepsTheBeatsBeforeABadOne) {
    Change("music/beats.json", R"({"beatMap": {"beatMapVersion": "1.0", "beats":
        [{"type": 0, "time": 10}, {"type": 1, "time": 20}, {"type": 2, "time": 30}, {"type": 0, "time": 40}]}})");
    // The beat at 40 is valid but comes after the bad one at 30, so it is left out as well.
    EXPECT_THAT(themes->getMusic("extra")->getBeats(), ElementsAre(Beat{0, 10}, Beat{1, 20}));

    Change("music/beats.json", R"({"beatMap": {"beatMapVersion": "2.0", "beats": [{"type": 0, "time": 10}]}})");
    // The version is checked before the first beat is read, so here not even a valid beat gets
    // through.
    EXPECT_THAT(themes->getMusic("extra")->getBeats(), IsEmpty());
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Invalid beat map version: 2.0\n"));
}

TEST_F(Themes, aRootHasItsPiecesTakenOutAndPairedWithTwins) {
    const auto root = FindTheme(kDrift)->loadThemeRootByIndex(1);
    ASSERT_TRUE(root);
    const fx::AutoHostLock lock;
    // Both trees are checked, the controls here and the nodes in the next line, because a piece
    // has to be removed from each separately.
    EXPECT_EQ(root->getRootScene()->GetDescendantCount(), 0u);
    EXPECT_THAT(root->getRootScene()->GetNode()->GetChildren(), IsEmpty());
    // Names are compared exactly, so "b" does not find "B".
    EXPECT_FALSE(root->findSegmentByName(u"b"));

    // The common base class lets one loop check a segment and a transition alike.
    for (const Ref<ZarvoBase>& piece :
         {Ref<ZarvoBase>(root->findSegmentByName(u"B")), Ref<ZarvoBase>(root->findTransitionByName(u"Fade"))}) {
        ASSERT_TRUE(piece && piece->GetBackupControl());
        const ZarvoBase& twin = *piece->GetBackupControl();
        EXPECT_EQ(twin.GetName(), piece->GetName());
        // A twin has the same name but a node of its own, which has also been detached from the
        // cloned scene.
        EXPECT_NE(twin.GetNode(), piece->GetNode());
        EXPECT_FALSE(twin.GetNode()->GetParent());
    }
}

TEST_F(Themes, aRootsTextsShowTheirLayersNames) {
    const fx::AutoHostLock lock;
    const auto scene = test::LoadScene(folder.Read("themes/drift/root.android.tln"));
    // The node gets a name but no string, and the changed scene is written back before the root is
    // loaded from it.
    test::AddNode<tilano::Text>(scene, u"Caption");
    folder.Write("themes/drift/root.android.tln", test::SceneBytes(*scene));

    const auto root = FindTheme(kDrift)->loadThemeRootByIndex(0);
    // The segments and transitions are gone from the root scene by now, which leaves the caption
    // as the first child.
    const auto text = tilano::tilano_cast<tilano::Text>(root->getRootScene()->GetNode()->GetChildren()[0]);
    EXPECT_EQ(text->String.Value(), u"Caption");
}

TEST_F(Themes, aSceneWaitsForItsFileInTheSharedFolderAndKeepsNoFilmWaiting) {
    const fx::AutoHostLock lock;
    tilano::LibraryManager& libraries = tilano::LibraryManager::Instance();
    const auto common = MakeRef<tilano::SharedAsset>();
    common->Name = u"common.tln";
    // The asset is in the library while the scene is made and is cleared out afterwards, so
    // loading the scene's bytes has to ask the platform context for it.
    libraries.GetCurrentSharedAssetLibrary().Add(common, /*prepare=*/false);
    const std::string scene = test::SceneBytes(*test::MakeSmallScene());
    libraries.ClearCurrentLibraries();

    // Without a context there is nobody to ask for the shared file.
    libraries.RegisterPlatform(nullptr);
    EXPECT_FALSE(test::LoadScene(scene)) << "before the themes are read";
    // Reading the themes registers the context for the "shared" folder, but the file itself does
    // not exist yet.
    LoadThemes();
    EXPECT_FALSE(test::LoadScene(scene)) << "without its file";
    // Drift's own scene still loads while the other one lacks its file.
    EXPECT_TRUE(FindTheme(kDrift)->loadThemeRootByIndex(0));
    ASSERT_TRUE(tilano::SaveLibraries(folder.Write("shared/common.android.tln", "").string()));
    // The same bytes load now without reading the themes again, so the earlier miss was not
    // remembered.
    EXPECT_TRUE(test::LoadScene(scene));
}

TEST_F(Themes, aRootNeedsItsFileAndBothKindsOfPieces) {
    const auto failsWith = [&](const char* trace) {
        // The load has to be the left operand, since it writes the trace that the right one looks
        // for. Traces are not cleared between the steps, which works because each step expects a
        // different text.
        return !FindTheme(kDrift)->loadThemeRootByIndex(0) && traces.Contains(TraceLevel::Error, trace);
    };
    // Segments are checked first, so the transition in this scene does not matter.
    test::WriteThemeScene(folder, "drift", /*withSegments=*/false, /*withTransition=*/true);
    EXPECT_TRUE(failsWith("No segments found!\n"));
    test::WriteThemeScene(folder, "drift", /*withSegments=*/true, /*withTransition=*/false);
    EXPECT_TRUE(failsWith("No transitions found!\n"));
    // With the file gone, loading ends before any pieces are sought.
    std::filesystem::remove(folder / "themes/drift/root.android.tln");
    EXPECT_TRUE(failsWith("Failed to create root scene.\n"));
}

}
}
