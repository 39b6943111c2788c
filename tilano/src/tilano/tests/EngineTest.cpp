#include "tilano/Engine.h"

#include "content/Loading.h"
#include "testing/CapturedTraces.h"
#include "testing/ProcessCounts.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>
#include <malloc.h>

namespace morvik::tilano {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// Lives as a host does: starts with the settings file watched, loads, and stops while the watch is still active.
void StartLoadAndStop(const String& scenePath) {
    const test::CapturedTraces quiet;
    test::TestHost host;
    host.observer = MakeRef<FileObserver>();
    std::optional<test::ToolEngine> engine(std::in_place, &host);
    EXPECT_TRUE(LoadTimeline(scenePath, {}, true, true));

    const auto stopping = Clock::now();
    host.observer->Close();
    engine.reset();
    EXPECT_LT(Clock::now() - stopping, 1s);
}

// On a thread of its own, because the allocator counts what it caches for a living thread as used.
void Restart(int times, const String& scenePath) {
    std::thread([&] {
        for (int round = 0; round < times; ++round) {
            StartLoadAndStop(scenePath);
        }
    }).join();
}

TEST(Engine, fiftyRestartsLeaveNoThreadDescriptorOrMemoryBehind) {
    const test::SettingsFile settings(test::SettingsFile::kMonitored);
    const test::TemporaryFolder folder;
    const String path = (folder / "scene.tln").string();
    {
        const test::ToolEngine engine;
        ASSERT_TRUE(SaveTimeline(path, test::MakeSmallScene()));
    }
    Restart(2, path);  // makes what lives as long as the process
    const ptrdiff_t threads = test::CountThreads();
    const ptrdiff_t descriptors = test::CountDescriptors();
    const size_t bytes = mallinfo2().uordblks;

    Restart(50, path);
    EXPECT_TRUE(test::ThreadsComeDownTo(threads));
    EXPECT_EQ(test::CountDescriptors(), descriptors);
    constexpr size_t kAllocatorNoise = 4096;  // smaller leaks are the address sanitiser's to find
    EXPECT_LE(mallinfo2().uordblks, bytes + kAllocatorNoise);
}

TEST(Engine, forgetsItsHostAndItsTypesWhenItStops) {
    Shutdown();  // harmless before any start
    test::TestHost host;
    {
        const test::ToolEngine engine(&host);
        EXPECT_TRUE(IsInitialized());
        EXPECT_EQ(GetHostInterface(), &host);
    }
    EXPECT_FALSE(IsInitialized());
    EXPECT_EQ(GetHostInterface(), nullptr);
    EXPECT_FALSE(ClassFactory::Instance().Create<Timeline>(NameHash("Timeline")));
}

}
}
