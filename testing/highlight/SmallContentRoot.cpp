/*
 * Writes a folder of manifests, beat maps and scenes that are just complete enough to be loaded.
 * For each built-in theme, the manifest and beat map are written as text, then the scene is built
 * as a tree of nodes and stored as bytes. The music folder and the end plate follow. The scene and
 * end plate writers can be called again on the same folder to replace what the first pass wrote.
 */
#include "testing/highlight/SmallContentRoot.h"

#include "drawables/Sprite.h"
#include "highlight/controls/ZarvoContent.h"
#include "highlight/controls/ZarvoSegment.h"
#include "highlight/controls/ZarvoTransition.h"
#include "highlight/theme/BuiltInThemes.h"
#include "host/HostLock.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::test {

using namespace zarvo;

namespace {

constexpr char kBeatMap[] = R"({"beatMap": {"beatMapVersion": "1.0", "beats": [{"type": 0, "time": 900}]}})";

std::string TrackList(const std::string& id) {
    // The id goes into the JSON unescaped, so it must hold no quotes or backslashes. The file
    // names are relative: beats.json is written beside each manifest, while track.m4a is only
    // named.
    return R"([{"uri": ")" + id + R"(", "file": "track.m4a", "beatMapFile": "beats.json", "durationMs": 60000}])";
}

void WriteTheme(const TemporaryFolder& folder, const std::string& name) {
    // The theme "zero" gets an empty list, which gives tests a theme without music of its own.
    const std::string music = name == "zero" ? "[]" : TrackList(name + ":music");
    folder.Write("themes/" + name + "/manifest.json",
                 R"({"brevanTheme": {"themeUri": "brevan:theme:)" + name +
                     R"(", "themeRoots": [{"file": "root.tln", "markers": 2}], "music": )" + music + "}}");
    folder.Write("themes/" + name + "/beats.json", kBeatMap);
    WriteThemeScene(folder, name, /*withSegments=*/true, /*withTransition=*/true);
}

void AddSegment(tilano::Node* root, const String& name) {
    const auto segment = AddControl<ZarvoSegment>(root, name);
    // A marker is a name, a first frame and a length, so this one covers 100 frames from frame 0.
    segment->Markers.Set({{u"begin", 0, 100}});
    for (const String& slot : {String(u"Front"), String(u"Back")}) {
        // The content's attribute and the sprite beneath it carry the same name, "Picture"; change
        // them together.
        AddNode<tilano::Sprite>(AddControl<ZarvoContent>(segment, slot, {{u"Image Name", u"Picture"}}), u"Picture");
    }
}

}

void WriteSmallContentRoot(const TemporaryFolder& folder) {
    for (const char* name : kBuiltInThemeFolders) {
        WriteTheme(folder, name);
    }
    folder.Write("music/manifest.json",
                 R"({"musicManifest": {"manifestVersion": "1.0", "musicList": )" + TrackList("extra") + "}}");
    folder.Write("music/beats.json", kBeatMap);
    WriteEndPlate(folder, 30);
}

void WriteThemeScene(const TemporaryFolder& folder, const std::string& theme, bool withSegments, bool withTransition) {
    // Held until the function returns, so that building the tree, storing it and letting go of it
    // all happen under the lock.
    const fx::AutoHostLock lock;
    const auto root = AddTimeline(nullptr, u"Root");
    if (withSegments) {
        AddSegment(root, u"A");
        AddSegment(root, u"B");
    }
    if (withTransition) {
        const fx::ControlAttributes sides{{ZarvoTransition::kFromScene, u"From"}, {ZarvoTransition::kToScene, u"To"}};
        // The transition runs for 30 frames from frame 10 and switches at frame 22. That leaves 12
        // frames before the switch and 18 after it, which at 30 frames a second are 400 ms and 600
        // ms.
        AddControl<ZarvoTransition>(root, u"Fade", sides)->Markers.Set({{u"begin", 10, 30}, {u"switch", 22, 0}});
    }
    // The manifest names "root.tln", but the file on disk has "android" before its extension.
    folder.Write("themes/" + theme + "/root.android.tln", SceneBytes(*root));
}

void WriteEndPlate(const TemporaryFolder& folder, std::optional<int> mediaEndFrame) {
    const fx::AutoHostLock lock;
    const auto plate = AddTimeline(nullptr, u"End plate");
    plate->FramesPerSecond = 30;
    // 120 frames at 30 a second make 4 seconds. A mediaEndFrame of 30 therefore lies 1 second in;
    // without a value the plate has no "brevan_end" marker at all.
    plate->Markers.Set({{u"begin", 0, 120}});
    if (mediaEndFrame) {
        plate->Markers.Reference().push_back({u"brevan_end", *mediaEndFrame, 0});
    }
    folder.Write("endplates/endplate.android.tln", SceneBytes(*plate));
}

}
