#include "content/Engine.h"

#include "content/Loading.h"
#include "testing/CapturedTraces.h"
#include "testing/SceneFiles.h"
#include "testing/SettingsFile.h"
#include "testing/TemporaryFolder.h"
#include "testing/TestHost.h"
#include "testing/ToolEngine.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <thread>

namespace morvik::tilano {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

ptrdiff_t CountEntries(const char* folder) {
    return std::ranges::distance(std::filesystem::directory_iterator(folder));
}

// The kernel may list a thread for a moment after it was joined.
bool ThreadsComeDownTo(ptrdiff_t count) {
    const auto deadline = Clock::now() + 10s;
    while (CountEntries("/proc/self/task") > count && Clock::now() < deadline) {
        std::this_thread::yield();
    }
    return CountEntries("/proc/self/task") <= count;
}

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
    const ptrdiff_t threads = CountEntries("/proc/self/task");
    const ptrdiff_t descriptors = CountEntries("/proc/self/fd");
    const size_t bytes = mallinfo2().uordblks;

    Restart(50, path);
    EXPECT_TRUE(ThreadsComeDownTo(threads));
    EXPECT_EQ(CountEntries("/proc/self/fd"), descriptors);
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
