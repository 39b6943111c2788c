/*
 * Follows a file change from the host's FileObserver through FileMonitorItem to a handler. Some
 * tests raise the observer's signal by hand for exact timing, others write into a temporary folder
 * and wait for the real notification. Handlers run apart from the test's own flow, so they report
 * through a semaphore and an atomic counter.
 */
#include "settings/FileMonitorItem.h"
#include "testing/LogCapture.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

#include <semaphore>

namespace morvik::tilano {
namespace {

using namespace std::chrono_literals;

class FileMonitorTest : public testing::Test {
protected:
    FileMonitorTest() { host.observer = MakeRef<FileObserver>(); }
    ~FileMonitorTest() override {
        // The handlers use the fixture's counter and semaphore, so each item is stopped and
        // disconnected here, before those members are destroyed.
        for (const auto& item : m_items) {
            item->Stop();
            item->GetOnChange().clear();
        }
    }

    Ref<FileMonitorItem> Watch(const String& fileName, const std::function<void()>& onChange) {
        const auto item = m_items.emplace_back(MakeRef<FileMonitorItem>());
        item->SetTarget(folder.Path().string(), fileName);
        item->GetOnChange().connect([onChange](const String&) { onChange(); });
        EXPECT_TRUE(item->Start());
        return item;
    }

    // Returns as soon as a notice arrives; the full ten seconds pass only when none comes.
    bool AwaitNotice() { return notices.try_acquire_for(10s); }

    test::TestHost host;
    test::ToolEngine engine{&host};
    test::TemporaryFolder folder;
    std::counting_semaphore<> notices{0};
    std::atomic<int> count = 0;

private:
    std::vector<Ref<FileMonitorItem>> m_items;
};

TEST_F(FileMonitorTest, aBurstGivesOneNoticeAndOtherFilesNone) {
    const auto item = Watch(u"watched", [&] {
        ++count;
        notices.release();
    });
    // Raised here, and not by writing, so that a busy disk cannot stretch the burst.
    const WatchedHandle handle = host.observer->AddTarget(folder.Path().string());
    // Adding 100 makes a stray notice visible: one for this file would turn the expected count of
    // 1 into 101.
    Watch(u"bystander", [&] { count += 100; });
    for (int change = 0; change < 5; ++change) {
        host.observer->GetOnChange()(handle, u"watched");
    }
    ASSERT_TRUE(AwaitNotice());
    EXPECT_FALSE(notices.try_acquire_for(300ms));
    EXPECT_EQ(count, 1);
}

TEST_F(FileMonitorTest, aChangeWhileTheHandlerRunsIsNotLost) {
    // Adding the folder again yields a handle with which the test can raise changes that also
    // reach the item's watch.
    const WatchedHandle handle = host.observer->AddTarget(folder.Path().string());
    Watch(u"watched", [&, handle] {
        // The first call raises the same change from inside the handler. Only a later call
        // releases the semaphore, so the wait succeeds only if that nested change was delivered
        // too.
        if (++count == 1) {
            host.observer->GetOnChange()(handle, u"watched");
        } else {
            notices.release();
        }
    });
    host.observer->GetOnChange()(handle, u"watched");
    EXPECT_TRUE(AwaitNotice());
}

TEST_F(FileMonitorTest, watchesAgainAfterTheLastWatchWasRemoved) {
    const auto item = Watch(u"watched", [&] { notices.release(); });
    item->Stop();
    ASSERT_TRUE(item->Start());
    folder.Write("watched", "text");
    EXPECT_TRUE(AwaitNotice());
}

TEST_F(FileMonitorTest, keepsWatchingAFolderInWhichAnotherItemStops) {
    Watch(u"watched", [&] { notices.release(); });
    // The returned reference is dropped at once, but m_items still holds the stopped item.
    Watch(u"bystander", [] {})->Stop();
    folder.Write("watched", "text");
    EXPECT_TRUE(AwaitNotice());
}

TEST_F(FileMonitorTest, closingEndsTheThreadThoughAWatchIsActive) {
    Watch(u"watched", [] {});
    const test::LogCapture log;
    host.observer->Close();
    EXPECT_TRUE(log.Contains("FileObserver end thread!"));
    EXPECT_FALSE(log.Contains("ending failed"));
    EXPECT_EQ(host.observer->AddTarget(folder.Path().string()), kNoWatch);
}

}
}
