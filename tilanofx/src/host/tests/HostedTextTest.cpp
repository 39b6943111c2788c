/*
 * Draws text with real graphics and reads the pixels back, from a window and from a snapshot. Text
 * must be in the very first step, must come back after its memory was trimmed, and must not need a
 * hosted view to get into a snapshot.
 */
#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "scene/Dirty.h"
#include "testing/TestWindow.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Texts.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test::colors;

TEST(HostedText, showsInTheNextStepHoweverSlowItsLayoutAndAgainAfterATrim) {
    const test::RunningHost host(test::RunningHost::Graphics::Real);
    const test::TestWindow window(64, 48);
    const Ref<FxView> view = host.AddView(window);
    test::SceneFolder files;
    const Ref<tilano::Timeline> root = test::AddTimeline(nullptr, u"Root");
    // At 500 it lies far below the window's 48 rows, so it adds nothing but the time for its
    // layout.
    const Ref<tilano::Text> slow = test::AddText(*root, 200, {0, 500});
    slow->ShadowSoftness = 40;
    slow->String = u"W";
    test::AddText(*root, 40, {0, 40})->String = u"\u2598";  // the upper left quarter of a block

    view->AddChild(files.Load(*root));
    for (const char* when : {"at first", "after the trim"}) {
        SCOPED_TRACE(when);
        host.Step(0.1f);
        // The first point lies inside the quarter block, the second below it.
        EXPECT_EQ(window.PixelAt(8, 15), kWhite);
        EXPECT_NE(window.PixelAt(8, 35), kWhite);

        // Cleared first, so that a flag found afterwards can only come from the trims.
        tilano::Dirty::ClearDirty();
        host->TrimMemory();
        host->TrimMemory();
        host.Settle();
        EXPECT_FALSE(tilano::Dirty::IsDirty()) << "another frame would take all the memory again";

        // Counted before the request, so that the wait is for a new frame and not for pixels that
        // were there already.
        const int64_t frames = window.Screen().FrameCount();
        host->RenderFrameOnly();
        EXPECT_TRUE(window.Screen().WaitForFrames(frames + 1, std::chrono::seconds(20)));
        EXPECT_EQ(window.PixelAt(8, 15), kWhite);
    }
}

TEST(HostedText, isInASnapshotEvenAfterTheLastViewHasGone) {
    const test::RunningHost host(test::RunningHost::Graphics::Real);
    // The returned reference is dropped at once, so graphics have been set up but no view remains.
    host.AddView();
    test::SceneFolder files;
    const Ref<tilano::Timeline> root = test::MakeScene(16, 16);
    // Large enough to cover the whole 16 by 16 scene, so the first pixel lies inside it.
    test::AddText(*root, 40, {-20, 20})->String = u"\u2588";  // a solid block
    const Ref<FxScene> scene = files.Load(*root);

    bool isTaken = false;
    const Ref<tilano::Texture> snapshot = scene->GetSnapshot({}, 1)->Get(isTaken, 20'000);

    ASSERT_TRUE(snapshot);
    EXPECT_EQ(*snapshot->Pixels.Value().Pointer(), 255);
}

}
}
