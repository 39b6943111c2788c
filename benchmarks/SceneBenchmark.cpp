// What a steady frame costs: the update of an animated scene and the set-up of its draws, on the null device.

#include "benchmarks/Allocations.h"
#include "benchmarks/Ratio.h"
#include "material/BuiltInMaterials.h"
#include "testing/engine/Stage.h"
#include "testing/engine/ToolEngine.h"

#include <algorithm>
#include <cstdio>
#include <deque>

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
        const uint32_t draws = stage.device.GetTransparentDrawList().GetDrawCount();
        bench::Require(draws == stage.root->GetChildren().size() * kBoxesInClip, "a draw for each box");
    }

    void Frame() {
        stage.root->UpdateSynchronous(stage.device, 0.0137f);
        stage.device.BeginScene();
        stage.device.DrawSetup(stage.root);
    }

    test::Stage stage;
};

void CountAllocations() {
    AnimatedScene scene(1'000);
    bench::ReportAllocations("allocations in a steady frame", [&] { scene.Frame(); });
}

void CompareSizes() {
    AnimatedScene large(10'000);
    std::deque<AnimatedScene> small;
    while (small.size() < 10) {
        small.emplace_back(1'000);
    }
    const auto playLarge = [&] { large.Frame(); };
    const auto playSmall = [&] { std::ranges::for_each(small, &AnimatedScene::Frame); };

    // Ten small scenes meet the memory as the large one does; a single one would stay in the processor's caches.
    bench::CompareWithYardstick("a frame of 10,000 animated nodes / of ten scenes of 1,000", 1.2, playLarge, playSmall);
    std::printf("  a frame of 10,000 nodes takes %.2f ms\n", bench::SecondsOf(playLarge) * 1000);
}

}
}

int main() {
    const morvik::test::ToolEngine engine;
    morvik::tilano::CountAllocations();
    morvik::tilano::CompareSizes();
}
