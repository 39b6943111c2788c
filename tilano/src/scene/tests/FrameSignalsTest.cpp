/*
 * Checks two signals to the host: the notice that the scene has become dirty, and the callbacks
 * told whether an awaited frame was shown. The callback checks write a string in which a dot marks
 * each call of CheckFrames and a plus or minus the outcome.
 */
#include "scene/Dirty.h"
#include "scene/FrameCounter.h"

#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

#include <thread>

namespace morvik::tilano {
namespace {

TEST(Dirty, wakesTheHostOnceUntilItIsCleared) {
    test::TestHost host;
    const test::ToolEngine engine(&host);
    for (const int expected : {1, 2}) {
        Dirty::ClearDirty();
        {
            // The inner block makes the threads join before the notices are counted.
            std::vector<std::jthread> threads;
            for (int index = 0; index < 10; ++index) {
                threads.emplace_back(Dirty::SetDirty);
            }
        }
        EXPECT_EQ(host.dirtyNotices, expected);
    }
}

struct FrameCounterTest : testing::Test {
    void Add(char name) {
        counter->AddFrameCompleteSignal([this, name](bool shown) { calls += {name, shown ? '+' : '-'}; });
    }

    void Check(int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            counter->CheckFrames();
            calls += '.';
        }
    }

    // Declared before the counter and so destroyed after it, because the counter's callbacks still
    // write here when it goes.
    std::string calls;
    Ref<FrameCounter> counter = MakeRef<FrameCounter>();
};

TEST_F(FrameCounterTest, callsBackAtTheThirdFrame) {
    Add('a');
    Check(1);
    Add('b');
    Add('c');
    Check(4);
    // The frames of b and c count from when they were added, one check later than a.
    EXPECT_EQ(calls, "..a+.b+c+..");
}

TEST_F(FrameCounterTest, tellsThoseWhoseFrameNeverCame) {
    Add('a');
    counter->SignalAllFrames(false);
    Check(3);
    Add('b');
    counter.reset();
    EXPECT_EQ(calls, "a-...b-");
}

TEST_F(FrameCounterTest, aCallbackMayAskForAnother) {
    counter->AddFrameCompleteSignal([this](bool) { Add('a'); });
    Check(6);
    // The new callback is added during the third check and comes three checks later, at the sixth.
    EXPECT_EQ(calls, ".....a+.");
}

}
}
