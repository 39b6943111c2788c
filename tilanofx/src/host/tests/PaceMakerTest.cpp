/*
 * Runs a real pace maker against one event and judges it by when that event is signalled: not
 * before it is activated, then on demand, freely, and with the rate unlocked.
 */
#include "host/FxPaceMaker.h"

#include <gtest/gtest.h>

namespace morvik::fx {
namespace {

using namespace std::chrono_literals;

constexpr uint32_t kPatienceMs = 20'000;

TEST(PaceMaker, ticksOnDemandOrAlways) {
    Event tick;
    const auto paceMaker = MakeRef<FxPaceMaker>(/*notifyOnDemand=*/true, /*unlockFramerate=*/false, 200);
    paceMaker->SetNotifyEvents({&tick});
    EXPECT_FALSE(tick.Wait(50));

    paceMaker->Activate();
    EXPECT_TRUE(tick.Wait(kPatienceMs));

    paceMaker->Deactivate();
    paceMaker->SetNotifyOnDemand(false);
    for (int count = 0; count < 3; ++count) {
        EXPECT_TRUE(tick.Wait(kPatienceMs));
    }
}

TEST(PaceMaker, neverTicksFasterThanItsRateUnlessUnlocked) {
    Event tick;
    const auto paceMaker = MakeRef<FxPaceMaker>(/*notifyOnDemand=*/true, /*unlockFramerate=*/true, 1);
    paceMaker->SetNotifyEvents({&tick});
    const auto timeOfTicks = [&](int count) {
        const auto start = std::chrono::steady_clock::now();
        paceMaker->Activate();
        while (count-- > 0) {
            tick.Wait();
        }
        return std::chrono::steady_clock::now() - start;
    };
    // At one tick a second, 21 ticks would span 20 seconds, so less than that shows that the rate
    // does not hold them back.
    EXPECT_LT(timeOfTicks(21), 20s);

    paceMaker->SetTargetFramerate(250);
    paceMaker->SetUnlockFramerate(false);
    // At 250 a second a tick takes 4 ms, so 30 ticks span 29 * 4 = 116 ms. The lower bound leaves
    // room for one tick that was signalled before the clock started.
    EXPECT_GE(timeOfTicks(30), 100ms);
}

}
}
