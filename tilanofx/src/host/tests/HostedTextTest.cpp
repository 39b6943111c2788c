#include "host/FxHost.h"
#include "testing/ControlScenes.h"
#include "testing/TestWindow.h"
#include "testing/Texts.h"
#include "text/TextLayoutWorker.h"

namespace morvik::fx {
namespace {

constexpr uint32_t kWhite = 0xffffffff;

TEST(HostedText, showsInTheFrameAfterItsLayoutAndAgainAfterATrim) {
    const test::RunningHost host(test::RunningHost::Graphics::Real);
    const test::TestWindow window(64, 48);
    const Ref<FxView> view = host.AddView(window);
    test::SceneFolder files;
    const Ref<tilano::Timeline> root = test::AddTimeline(nullptr, u"Root");
    test::AddText(*root, 40, {0, 40})->String = u"\u2598";  // the upper left quarter of a block

    view->AddChild(files.Load(*root));
    ASSERT_TRUE(tilano::TextLayoutWorker::Instance().WaitForLayouts(60'000));
    for (const char* when : {"at first", "after the trim"}) {
        SCOPED_TRACE(when);
        host.Step(0.1f);
        EXPECT_EQ(window.PixelAt(8, 15), kWhite);
        EXPECT_NE(window.PixelAt(8, 35), kWhite);
        host->TrimMemory();
    }
}

}
}
