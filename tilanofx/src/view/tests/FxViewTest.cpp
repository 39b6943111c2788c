/*
 * Checks how a view reloads parts of its scenes, lets go of them when it ends, takes gesture
 * thresholds from a Java context and shows its performance overlay. The view tests work on a
 * running host and wait for it where an effect comes later; the statistics behind the overlay are
 * tested alone with made-up frame times.
 */
#include "view/FxView.h"

#include "host/FxHost.h"
#include "scene/FindNode.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/engine/SettingsFile.h"
#include "testing/fx/ControlScenes.h"
#include "testing/fx/Labels.h"
#include "testing/java/JavaPackage.h"
#include "view/perf/WindowStatsCalculator.h"

#include <chrono>
#include <ranges>
#include <thread>

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

using View = SceneTest;

TEST_F(View, aReloadReachesOnlyTheSceneThatHoldsTheTimeline) {
    AddTimeline(root, u"Part");
    const Ref<FxScene> other = Show(*root);
    const Ref<FxScene> scene = Show(*root);
    // Both scenes were loaded from the same root, but this node belongs to the second one only, so
    // the first must not gain the new control.
    const Ref<Timeline> part = FindNode<Timeline>(scene->GetNode(), u"Part");
    const String file = files.Save(*AddControl<FxTimelineControl>(nullptr, u"New"));

    const auto loader = SceneLoader::CreateInstance(file, part, /*resetTimeline=*/true);
    ASSERT_TRUE(view->UpdateTimeline(loader));
    ASSERT_TRUE(view->UpdateTimeline(loader)) << "which reads the file again";

    const auto control = scene->GetDescendant<FxNodeControl>(u"New");
    ASSERT_TRUE(control);
    EXPECT_EQ(view->FindControlByNode(part), control);
    EXPECT_FALSE(other->FindControl(u"New"));
    EXPECT_FALSE(view->UpdateTimeline(part, files.PathOf("missing.tln")));
    EXPECT_FALSE(view->UpdateTimeline(nullptr, file));
}

TEST_F(View, itsNameCanBeReadWhileItChanges) {
    const auto rename = [&](int number) { view->SetName(Format(u"view %d", number)); };
    // Set before the thread starts, so that even the first read finds the prefix. The writer holds
    // the host lock and the reader does not, so the name itself has to be readable at any moment;
    // leaving the test stops and joins the writer.
    rename(0);
    const std::jthread renaming([&](const std::stop_token& stop) {
        for (int number = 1; !stop.stop_requested(); ++number) {
            const AutoHostLock lock;
            rename(number);
        }
    });
    for (int count = 0; count < 200'000; ++count) {
        ASSERT_TRUE(view->GetName().BeginsWith(u"view "));
    }
}

TEST_F(View, endingItUnloadsTheScenesThatOutliveIt) {
    const Ref<FxScene> scene = view->CreateScene(files.Save(*root), /*visible=*/true);
    EXPECT_FALSE(view->CreateScene(files.PathOf("missing.tln"), /*visible=*/true));
    EXPECT_EQ(view->GetChildCount(), 1u);
    host.Settle();

    // The test still holds the scene, so its unloading must come from the end of the view and not
    // from the scene's own destruction.
    view.reset();
    host.Settle();

    EXPECT_FALSE(scene->IsFileLoaded());
    EXPECT_FALSE(scene->GetParent());
    EXPECT_TRUE(host->GetViews().empty());
}

using ViewWithJava = HostedJvmTest;

TEST_F(ViewWithJava, takesItsThresholdsFromTheContext) {
    const JavaPackage package;
    const Ref<FxView> view = host.AddView();
    EXPECT_EQ(view->GetGestureThresholds(), (GestureThresholds{500, 12, 130, 300, 75}));

    view->SetJavaContext(package.context);

    // The context changes 12 to 8, 130 to 100 and 75 to 50, while the first and fourth values stay
    // the same.
    EXPECT_EQ(view->GetGestureThresholds(), (GestureThresholds{500, 8, 100, 300, 50}));
}

TEST(PerfOverlay, aViewWorksWithoutItAndTriesAgainWithEachScene) {
    const SettingsFile settings("<PerfDashboard>true</PerfDashboard>");
    const RunningHost host;
    CapturedTraces traces;
    const Ref<FxView> view = host.AddView();
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Failed to load perf text scene"));

    const Ref<Timeline> overlay = AddTimeline(nullptr, u"Root");
    // The name is right but the control is no label, so the retry made with the next scene gets
    // past loading and fails at a later point, with another message.
    AddControl<FxNodeControl>(overlay, u"PerfText");
    const auto file = DeviceRoot().Write("data/PerfText.tln", SceneBytes(*overlay));

    EXPECT_TRUE(view->CreateScene(file.string(), /*visible=*/true));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Failed to find label in perf text scene"));
    EXPECT_EQ(view->GetChildCount(), 1u);
    std::filesystem::remove(file);
}

TEST(PerfOverlay, showsSevenLinesOfFigures) {
    const SettingsFile settings("<PerfDashboard>true</PerfDashboard>");
    const RunningHost host(RunningHost::Graphics::Real);
    const Ref<Timeline> overlay = AddTimeline(nullptr, u"Root");
    const Ref<Text> text = AddLabel(*overlay, u"PerfText", u"");
    CallAndWait(Rule::HostLock, [&] {
        text->Multiline = true;
        text->Size = SizeF{260, 200};
    });
    // Written before the view is made, because the view looks for its overlay then.
    const auto file = DeviceRoot().Write("data/PerfText.tln", SceneBytes(*overlay));
    const TestWindow window(300, 200);
    const Ref<FxView> view = host.AddView(window);
    CallAndWait(Rule::HostLock, [&] { view->SetClearColor(Color::Black); });
    std::filesystem::remove(file);

    const auto showsLine = [&](int line) {
        constexpr int kLineHeight = 23;
        ShowLayouts();
        const Picture picture = window.Newest();
        return std::ranges::any_of(std::views::iota(40, 100),
                                   [&](int x) { return picture.At(x, 24 + line * kLineHeight) >> 24 > 128; });
    };
    EXPECT_TRUE(showsLine(0));
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    // The last line takes time to appear, so each pass draws again until it is there; the deadline
    // keeps a failure from looping forever.
    while (!showsLine(6)) {
        ASSERT_LT(std::chrono::steady_clock::now(), deadline);
    }
}

TEST(WindowStatsCalculator, looksBackTwoSeconds) {
    WindowStatsCalculator calculator;
    int64_t nowUs = 0;
    const auto addFrames = [&](int count, int64_t intervalUs) {
        for (int frame = 0; frame < count; ++frame) {
            TimeLog::Durations interval;
            interval.Add(intervalUs * 1000);
            nowUs += intervalUs;
            calculator.AddFrame({nowUs - 1000, nowUs, interval});
        }
    };
    EXPECT_EQ(calculator.GetWindowStatistics().meanFps, 0);

    // These frames span 62.5 seconds, of which only the last four may count once the next sixteen
    // have filled one second.
    addFrames(250, 250'000);
    addFrames(16, 62'500);

    // One second of each: 4 frames at 4 a second, and 16 at 16.
    const auto statistics = calculator.GetWindowStatistics();
    // Each frame weighs the same, which gives 272 / 20 = 13.6; dividing 20 frames by 2 seconds
    // would give 10.
    EXPECT_DOUBLE_EQ(statistics.meanFps, (4 * 4 + 16 * 16) / 20.0);
    EXPECT_DOUBLE_EQ(statistics.meanFrameToFrame, 0.1);
    // The squares add up to 4 * 9.6² + 16 * 2.4² = 460.8. Divided by 19, one less than the number
    // of frames, the root is 4.92; dividing by 20 would give 4.8.
    EXPECT_NEAR(statistics.fpsDeviation, 4.92, 0.01);
}

}
}
