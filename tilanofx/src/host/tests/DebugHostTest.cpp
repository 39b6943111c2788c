/*
 * Puts a debug host into a real plug-in library and checks that the running host consults it, lets
 * go of it at the end and keeps its library open for as long as a caller holds it. OpenPlugin has
 * to come before the RunningHost is made, because the host looks the library up by name. The last
 * test calls the timeline cleanup directly and needs no plug-in.
 */
#include "host/tests/ProbeView.h"
#include "scene/timeline/Timeline.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/RunningHost.h"
#include "view/FxScene.h"

#include <dlfcn.h>

namespace morvik::fx {
namespace {

using namespace tilano;

// Vetoes and overrides whatever it is asked about.
class Overbearing final : public debug::IDebugHost {
public:
    void OnFrameUpdate() override { ++updates; }
    bool IsConnected() override { return true; }
    bool InitializeNetworkDebugging(int, uint16_t) override { return true; }
    void ShutdownDebugging() override { ++shutdowns; }
    bool IsDisabled(const Ref<TransformNode>&, bool) override { return true; }
    bool IsDisabled(MaterialProperty&, uint32_t, const Ref<Texture>&) override { return true; }
    bool IsOverridden(MaterialProperty&, BlendMode::Enum) override { return true; }
    bool IsOverridden(const String&, void*) override { return true; }
    void AddScene(FxScene*) override {}
    void RemoveScene(FxScene*) override {}

    // Atomic, as it is read while the host still runs; `shutdowns` is read only after the host has
    // gone.
    std::atomic<int> updates = 0;
    int shutdowns = 0;
};

class MeshInstance : public TransformNode {
    MORVIK_NODE(MeshInstance, TransformNode)
};

template <class T>
Ref<T> AddTo(Node& parent) {
    const auto node = MakeRef<T>();
    parent.Attach(node);
    return node;
}

// Once it is open, the host finds it by its name alone.
void* OpenPlugin(debug::IDebugHost* debugHost) {
    // The caller must close this handle. On failure nothing is stored and null is returned. dlsym
    // gives the address of the exported variable, not its value, hence the pointer to a pointer.
    void* const plugin = dlopen(DEBUG_HOST_PLUGIN, RTLD_NOW);
    if (plugin) {
        *static_cast<debug::IDebugHost**>(dlsym(plugin, "nextDebugHost")) = debugHost;
    }
    return plugin;
}

TEST(DebugHost, isConsultedForAsLongAsTheHostRuns) {
    const auto debugHost = MakeRef<Overbearing>();
    void* const plugin = OpenPlugin(debugHost);
    ASSERT_TRUE(plugin) << dlerror();
    {
        test::CapturedTraces traces;
        test::RunningHost host;
        const auto view = host.AddView();

        EXPECT_GT(debugHost->updates, 0);
        // There is no node to judge by, so the true can only be the debug host's answer. Without
        // the plug-in the same question gives false, as the end of the test shows.
        EXPECT_TRUE(host->IsDisabled(nullptr, true));
        EXPECT_FALSE(traces.Contains("Setting Render On Demand"));
    }
    dlclose(plugin);
    EXPECT_EQ(debugHost->shutdowns, 1);
    // Neither the host nor the library has kept a reference.
    EXPECT_TRUE(debugHost->IsUniquelyReferenced());

    test::RunningHost withoutPlugin;
    EXPECT_FALSE(withoutPlugin->GetDebugHost());
    EXPECT_FALSE(withoutPlugin->IsDisabled(nullptr, true));
}

TEST(DebugHost, itsLibraryStaysOpenForACallerThatOutlastsTheHost) {
    const auto isOpen = [] {
        // RTLD_NOLOAD finds the library only if it is already loaded, but a hit counts as one more
        // opening, so it has to be closed again.
        void* const again = dlopen(DEBUG_HOST_PLUGIN, RTLD_NOW | RTLD_NOLOAD);
        return again && dlclose(again) == 0;
    };
    void* const plugin = OpenPlugin(new Overbearing);
    ASSERT_TRUE(plugin) << dlerror();

    // The temporary host ends with this statement, so from here on `inUse` outlives it.
    auto inUse = test::RunningHost()->GetDebugHost();
    dlclose(plugin);

    EXPECT_TRUE(isOpen());
    inUse.reset();
    EXPECT_FALSE(isOpen());
}

TEST(DebugHost, cleaningUpTakesOutOnlyTimelinesThatHeldMeshes) {
    test::RunningHost host;
    const auto root = MakeRef<Timeline>();
    const auto withMesh = AddTo<Timeline>(*root);
    const auto holder = AddTo<Timeline>(*withMesh);
    AddTo<MeshInstance>(*holder);
    const auto without = AddTo<Timeline>(*root);
    AddTo<TransformNode>(*AddTo<Timeline>(*without));

    // The mesh sits two levels down, in root > withMesh > holder. Both timelines above it go,
    // while `without`, which has only a plain node below it, stays.
    MakeRef<Overbearing>()->CleanupTimelineForUpdate(FxScene::CreateInstance(nullptr), root);

    ASSERT_EQ(root->GetChildren().size(), 1u);
    EXPECT_EQ(root->GetChildren()[0].get(), without.get());
    EXPECT_TRUE(holder->GetChildren().empty());
}

}
}
