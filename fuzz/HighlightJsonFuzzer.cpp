// Any text as a script, a generator's state, a theme's manifest, the music manifest and a beat map: each is read and
// can be used, or is refused.

#include "highlight/api/IGenerator.h"
#include "highlight/script/Script.h"
#include "testing/CapturedTraces.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/RunningSession.h"
#include "testing/highlight/SmallContentRoot.h"

namespace {

using namespace morvik;
using zarvoapi::IGenerator;
using zarvoapi::IThemeManager;

struct World {
    World() {
        test::WriteSmallContentRoot(Folder(kIntact));
        themes = IThemeManager::New(Folder(kIntact).Path());
        const auto video = test::Video(9000, "v");
        video->filename = "";  // so that no still of it is ever written
        application->media = {test::Photo("p"), video};
    }

    // Unlike the rest, the folders go away at exit.
    enum Which { kIntact, kFuzzed };
    static const test::TemporaryFolder& Folder(Which which) {
        static const test::TemporaryFolder folders[2];
        return folders[which];
    }

    test::RunningSession session;
    std::shared_ptr<IThemeManager> themes;
    const std::shared_ptr<test::KnownItems> application = std::make_shared<test::KnownItems>();
};

void ReadAsScript(const World& world, const std::string& text) {
    if (const auto script = IGenerator::New(world.themes)->initializeFromScript(text, world.application)) {
        script->updateForTrimmedMedia();
        script->serialize();
    }
}

void ReadAsState(const World& world, const std::string& text) {
    if (const auto generator = IGenerator::RestoreGenerator(text, world.application, world.themes)) {
        generator->renderToScript();
    }
}

void ReadAsContentRoot(const std::string& text) {
    const test::TemporaryFolder& folder = World::Folder(World::kFuzzed);
    for (const char* file : {"themes/zero/manifest.json", "music/manifest.json", "music/beats.json"}) {
        std::filesystem::remove(folder / file);  // a file that is written over goes to the disk at once
        folder.Write(file, text);
    }
    if (const auto theme = IThemeManager::New(folder.Path())->getTheme(0)) {
        theme->getIconFilename();
        theme->getRecommendedMusicUris();
    }
}

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const test::CapturedTraces quiet;
    static const World& world = *new World;
    const std::string text(reinterpret_cast<const char*>(data), size);
    ReadAsScript(world, text);
    ReadAsState(world, text);
    if (text.find("brevanTheme") != text.npos || text.find("musicManifest") != text.npos) {  // files are dear
        ReadAsContentRoot(text);
    }
    return 0;
}
