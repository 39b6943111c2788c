/*
 * Builds each theme's scene and the end plate in memory and saves them, every theme beside its
 * icon and manifest. WriteSceneFolders starts the engine, compares the designs with the expected
 * folder names, and then takes the themes one at a time, so that each root is saved before the
 * next is begun. A failed comparison or save throws, and what was written before it stays on the
 * disk.
 */
#include "content/scenes/SceneFolders.h"

#include "content/Files.h"
#include "content/Loading.h"
#include "content/music/MusicFolder.h"
#include "content/scenes/EndPlate.h"
#include "content/scenes/Icon.h"
#include "content/scenes/Nodes.h"
#include "content/scenes/Segments.h"
#include "core/callables/ScopeExit.h"
#include "highlight/theme/BuiltInThemes.h"
#include "highlight/theme/FileLoader.h"
#include "highlight/theme/SceneNames.h"
#include "tilano/Engine.h"

#include <algorithm>
#include <stdexcept>

namespace morvik::content {

using namespace tilano;
using std::filesystem::path;

namespace {

// Manifests name a scene without the platform; the loader puts that in.
constexpr char kRootInManifest[] = "root.tln";
constexpr char kRootFile[] = "root.android.tln";
constexpr char kIconFile[] = "icon.png";

// The root's clock is the film's.
constexpr int kLongestFilmFrames = 24 * 60 * 60 * kFramesPerSecond;

Ref<Timeline> MakeThemeRoot(const ThemeDesign& theme) {
    const Ref<Timeline> root = MakeClock(theme.name, kLongestFilmFrames);
    // The player takes these out of the root, and shows them in the container when their time comes.
    AddSegments(*root, theme);
    // The number counts through the whole theme, not per kind: a cross-fade, a push and a second
    // cross-fade become 1, 2 and 3.
    for (int number = 0; const Transition& transition : theme.transitions) {
        AddTransition(*root, transition, theme.frame, ++number);
    }
    // Added after the segments and before the overlays, so that the overlays lie over the pictures
    // shown in it.
    AddContainer(*root, zarvo::kRootContainer);
    for (const Overlay& addOverlay : theme.overlays) {
        addOverlay(*root);
    }
    return root;
}

Json::Value MakeManifest(const ThemeDesign& theme) {
    Json::Value root;
    Json::Value& manifest = root["brevanTheme"];
    manifest["manifestVersion"] = kFormatVersion;
    manifest["themeUri"] = "brevan:theme:" + theme.name;
    manifest["titles"] = Titles(theme.title);
    manifest["themeRoots"][0]["file"] = kRootInManifest;
    Json::Value& icon = manifest["icons"][0];
    icon["file"] = kIconFile;
    icon["widthPixels"] = kIconSize.width;
    icon["heightPixels"] = kIconSize.height;
    // A theme without tracks gets no "music" member at all, because only the append creates it.
    for (const std::string& track : theme.music) {
        manifest["music"].append(MusicItemForTheme(track));
    }
    return root;
}

// Saving empties the libraries, so a scene is built only after the one before it has been saved.
void SaveScene(const path& file, const Ref<Timeline>& scene) {
    create_directories(file.parent_path());
    if (!SaveTimeline(file.string(), scene)) {
        throw std::runtime_error("cannot write " + file.string());
    }
}

}

void WriteSceneFolders(const path& root) {
    Initialize(/*host=*/nullptr);
    // Runs on an exception too. The themes are declared later and so destroyed earlier, while the
    // engine is still up.
    const ScopeExit shutDown([] { Shutdown(); });
    Graphics::Initialize(/*nullGraphics=*/true);

    const std::vector<ThemeDesign> themes = BuiltInThemes();
    // Compares the number of themes as well as their names and order, so one missing at the end is
    // noticed too.
    if (!std::ranges::equal(themes, zarvo::kBuiltInThemeFolders, {}, &ThemeDesign::name)) {
        throw std::runtime_error("highlight/theme/BuiltInThemes.h names other themes, or in another order");
    }
    for (const ThemeDesign& theme : themes) {
        const path folder = root / "themes" / theme.name;
        SaveScene(folder / kRootFile, MakeThemeRoot(theme));
        WriteFile(folder / kIconFile, PaintIcon(theme).ToPng());
        WriteJson(folder / zarvo::kManifestFile, MakeManifest(theme));
    }
    create_directories(root / "shared");
    SaveScene(root / "endplates" / "endplate.android.tln", MakeEndPlate());
}

}
