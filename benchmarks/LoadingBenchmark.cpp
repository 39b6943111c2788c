// Loading takes time in proportion to a scene's nodes, and memory in no proportion to its file.

#include "benchmarks/Ratio.h"
#include "content/Loading.h"
#include "scene/properties/SampleController.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/ToolEngine.h"

#include <malloc.h>

#include <cstdio>

namespace morvik::tilano {
namespace {

// Every node gets a controller of its own over the same positions, so nodeCount and
// framesOfSamples can be varied separately: many nodes with few samples to time the loading, few
// nodes with many samples to weigh the heap.
void SaveScene(const String& path, int nodeCount, int framesOfSamples) {
    List<Vector3> positions;
    for (int frame = 0; frame < framesOfSamples; ++frame) {
        positions.push_back({static_cast<RealFloat>(frame), 0, 0});
    }
    const auto scene = test::AddNode<Timeline>(nullptr, u"Root");
    scene->BeginNodeUpdate();
    for (int index = 0; index < nodeCount; ++index) {
        const auto node = test::AddNode<TransformNode>(scene, Format(u"Node %d", index));
        node->Layer = index;
        node->Position.AddController(MakeRef<SampleController<Vector3>>(0, positions));
    }
    scene->EndNodeUpdate();
    SaveTimeline(path, scene);
}

Ref<Timeline> Load(const String& path) {
    const test::CapturedTraces quiet;
    const Ref<Timeline> scene = LoadTimeline(path, {}, /*prepare=*/true, /*applyLayout=*/false);
    bench::Require(scene && !scene->GetChildren().empty(), "a scene that loads");
    return scene;
}

// Without the time that it takes to end the scene again.
double SecondsToLoad(const String& path, int nodeCount) {
    SaveScene(path, nodeCount, 10);
    return bench::MedianOf([&] {
        Ref<Timeline> scene;
        // The reference is declared outside the timed call, so the scene is released after the
        // clock has been read.
        return bench::SecondsOfOneCall([&] { scene = Load(path); });
    });
}

// Adds the blocks that malloc maps separately to those in its arenas. Large arrays of samples tend
// to be mapped, and a copy of them would go unseen in uordblks alone.
double HeapBytes() {
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

// Not in turns: the heap that a large scene leaves behind slows a small one down.
void CompareSizes(const test::TemporaryFolder& folder) {
    const double small = SecondsToLoad((folder / "small.tln").string(), 1'000);
    const double large = SecondsToLoad((folder / "large.tln").string(), 10'000);
    // Time in proportion to the nodes gives 10, and the goal of 12 leaves a fifth more for larger
    // memory. Quadratic work would come near 100.
    bench::Report("loading 10,000 nodes / 1,000 nodes", large / small, 12);
    std::printf("  1,000 nodes take %.1f ms, and 10,000 %.1f ms\n", small * 1000, large * 1000);
}

void MeasureCopying(const test::TemporaryFolder& folder) {
    const auto file = folder / "long.tln";
    SaveScene(file.string(), 10, 100'000);
    // Read after the saving, so that the scene built for it has been released and does not count.
    const double before = HeapBytes();
    // Held until the second reading, since a released scene would give its heap back.
    const Ref<Timeline> scene = Load(file.string());
    const auto fileBytes = static_cast<double>(std::filesystem::file_size(file));
    // For a file of 12,000,000 bytes the heap may grow by 120,000. A full copy of the samples
    // would give about 1 and miss the goal by far.
    bench::Report("heap of a loaded scene / its file of samples", (HeapBytes() - before) / fileBytes, 0.01);
}

}
}

int main() {
    const morvik::test::ToolEngine engine;
    const morvik::test::TemporaryFolder folder;
    morvik::tilano::CompareSizes(folder);
    morvik::tilano::MeasureCopying(folder);
}
