// Any bytes as a scene file: they are refused, or the scene can be drawn, hit, copied, saved and loaded again.

#include "content/LibraryManager.h"
#include "content/Loading.h"
#include "drawables/Sprite.h"
#include "scene/FindNode.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Content.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"
#include "testing/engine/Texts.h"

namespace morvik::tilano {
namespace {

// The host's settings choose between these ways to draw.
void SetShortcuts(GraphicsDevice& device, bool taken) {
    device.SetDrawMode(taken ? DeviceDrawMode::FrontToBack : DeviceDrawMode::BackToFront);
    device.EnableBatching(taken);
    device.EnableViewportCulling(taken);
}

// Draws first without the shortcuts and then with them, so that both ways meet the same scene.
void Use(test::GraphicsEngine& engine, const Ref<Timeline>& scene, std::string_view bytes) {
    SetShortcuts(engine.Device(), false);
    engine.DrawFrame(*scene);
    // Pending layouts are finished here, so that the second frame has them to draw.
    test::FinishLayouts();
    engine.DrawFrame(*scene, 0.05f);
    test::Pick(engine.Device(), *scene, {10, 10});

    scene->SetLayoutSizeOffset({8, -4, 0});
    if (const Ref<Sprite> sprite = FindNode<Sprite>(scene, u"Sprite")) {
        sprite->SetTexture(test::MakeQuadrants(8, 8));  // only a new picture is blurred
    }
    SetShortcuts(engine.Device(), true);
    // A long step after the short one, which takes the timelines far ahead.
    engine.DrawFrame(*scene, 10);
    engine.DrawFrame(*static_pointer_cast<Timeline>(scene->CloneRecursive()));
    MemoryTracer().Trace(scene);
    test::SceneBytes(*scene);

    // Emptied first, then the same object is filled again from the same bytes.
    scene->DetachAll();
    ReloadTimeline(scene, *test::ReadContent(bytes), /*prepare=*/true, nullptr, {});
    engine.DrawFrame(*scene);
}

}
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace morvik;
    const test::CapturedTraces quiet;
    // Made once for all inputs, as it is costly, and never deleted, so no destructor runs at exit.
    static test::GraphicsEngine& engine = *new test::GraphicsEngine;
    const std::string_view bytes(reinterpret_cast<const char*>(data), size);
    if (const auto scene = test::LoadScene(bytes)) {
        tilano::Use(engine, scene, bytes);
    }
    // The scene has been released by now. Finishing the layouts and clearing the libraries, also
    // after a refused input, keeps one input from affecting the next.
    test::FinishLayouts();
    tilano::LibraryManager::Instance().ClearAllLibraries();
    return 0;
}
