// What a steady frame costs: the update of an animated scene and the set-up of its draws, on the null device.

#include "benchmarks/Ratio.h"
#include "material/BuiltInMaterials.h"
#include "testing/Stage.h"
#include "testing/ToolEngine.h"

#include <cstdlib>

// The C library's own entry points, so that these two can stand in front of them and count.
extern "C" void* __libc_malloc(size_t size);
extern "C" void* __libc_realloc(void* block, size_t size);

namespace {

thread_local size_t t_allocations = 0;

}

extern "C" void* malloc(size_t size) noexcept {
    ++t_allocations;
    return __libc_malloc(size);
}

extern "C" void* realloc(void* block, size_t size) noexcept {
    ++t_allocations;
    return __libc_realloc(block, size);
}

namespace morvik::tilano {
namespace {

// Masked clips of boxes that all move and fade, at a pace that keeps them between frames.
struct AnimatedScene {
    explicit AnimatedScene(int nodes) {
        constexpr int kBoxesInClip = 49;
        for (int made = 0; made < nodes; made += kBoxesInClip + 1) {
            const Ref<Timeline> clip = test::AddTimeline(*stage.root);
            clip->AddMask(test::MakeMask({0, 0, 500, 500}));
            for (int index = 0; index < kBoxesInClip; ++index) {
                const auto box = test::Add<test::Box>(*clip);
                box->MaterialInstance.SetMaterial(materials::kSolid);
                Animate(box->Position, {{0, {0, 0, 0}}, {99, {400, 200, 0}}});
                Animate(box->Opacity, {{0, 0.9f}, {99, 0.1f}});
            }
        }
        Frame();
    }

    void Frame() {
        stage.root->UpdateSynchronous(stage.device, 0.0137f);
        stage.device.BeginScene();
        stage.device.DrawSetup(stage.root);
    }

    test::Stage stage;
};

void CountAllocations(AnimatedScene& scene) {
    constexpr int kFrames = 100;
    const size_t before = t_allocations;
    for (int frame = 0; frame < kFrames; ++frame) {
        scene.Frame();
    }
    bench::Report("allocations in a steady frame", static_cast<double>(t_allocations - before) / kFrames, 0);
}

}
}

int main() {
    using namespace morvik;
    const test::ToolEngine engine;
    tilano::AnimatedScene small(1'000);
    tilano::AnimatedScene large(10'000);
    tilano::CountAllocations(small);
    bench::CompareWithYardstick(
        "a frame of 10,000 animated nodes / 1,000", 12, [&] { large.Frame(); }, [&] { small.Frame(); });
}
