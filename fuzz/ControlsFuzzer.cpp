// Any bytes as a scene file with controls, in a view and as a theme's scene: they are refused, or the scene plays and
// a script can be made of it.

#include "host/HostCalls.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/Labels.h"
#include "testing/highlight/Generators.h"
#include "testing/highlight/HighlightItems.h"
#include "testing/highlight/SmallContentRoot.h"

#include "content/LibraryManager.h"

namespace morvik::fx {
namespace {

// Unlike the rest, it goes away at exit.
const test::TemporaryFolder& Folder() {
    static const test::TemporaryFolder folder;
    return folder;
}

struct World {
    World() {
        test::WriteSmallContentRoot(Folder());
        themes = zarvoapi::IThemeManager::New(Folder().Path());
    }

    test::RunningHost host;
    const Ref<FxView> view = test::RunningHost::AddView();
    std::shared_ptr<zarvoapi::IThemeManager> themes;
};

void Show(const World& world, const String& path) {
    const Ref<FxScene> scene = FxScene::Create(path, /*visible=*/true);
    if (!scene) {
        return;
    }
    world.view->AddChild(scene);
    test::ShowLayouts();
    test::RunningHost::Step(0.5f);
    CallAndWait(Rule::HostLock, [&] { scene->Reset(); });
    test::RunningHost::Step(10);
    scene->DestroyScene();
}

void MakeScript(const World& world) {
    const zarvoapi::MediaList media{test::Photo("a"), test::Video(9000, "b"), test::Photo("c"), test::Photo("d")};
    test::MakeGenerator(world.themes, "drift", media)->renderToScript();
}

}
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace morvik;
    const test::CapturedTraces quiet;
    static const fx::World& world = *new fx::World;
    const auto path = fx::Folder().Write("themes/drift/root.android.tln", {reinterpret_cast<const char*>(data), size});
    fx::Show(world, path.string());
    fx::MakeScript(world);
    test::ShowLayouts();
    fx::CallAndWait(fx::Rule::HostLock, [] { tilano::LibraryManager::Instance().ClearAllLibraries(); });
    std::filesystem::remove(path);  // whatever still maps it must not see it change
    return 0;
}
