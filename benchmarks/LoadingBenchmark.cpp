// Loading takes time in proportion to a scene's nodes, and memory in no proportion to its file.

#include "benchmarks/Ratio.h"
#include "content/Loading.h"
#include "scene/properties/SampleController.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/ToolEngine.h"

#include <malloc.h>

#include <chrono>

namespace morvik::tilano {
namespace {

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
    return LoadTimeline(path, {}, /*prepare=*/true, /*applyLayout=*/false);
}

// The best of several loads, without the time that it takes to end the scene again.
double SecondsToLoad(const String& path) {
    using Clock = std::chrono::steady_clock;
    auto best = Clock::duration::max();
    for (int round = 0; round < 30; ++round) {
        const auto start = Clock::now();
        const Ref<Timeline> scene = Load(path);
        best = std::min(best, Clock::now() - start);
    }
    return std::chrono::duration<double>(best).count();
}

double HeapBytes() {
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

void CompareSizes(const test::TemporaryFolder& folder) {
    const String small = (folder / "small.tln").string();
    const String large = (folder / "large.tln").string();
    SaveScene(small, 1'000, 10);
    SaveScene(large, 10'000, 10);
    bench::Report("loading 10,000 nodes / 1,000 nodes", SecondsToLoad(large) / SecondsToLoad(small), 12);
}

void MeasureCopying(const test::TemporaryFolder& folder) {
    const auto file = folder / "long.tln";
    SaveScene(file.string(), 10, 100'000);
    const double before = HeapBytes();
    const Ref<Timeline> scene = Load(file.string());
    const auto fileBytes = static_cast<double>(std::filesystem::file_size(file));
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
