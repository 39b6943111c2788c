/*
 * Checks when a timeline that is frozen into a picture, or asked for snapshots, updates its
 * content. The fixture plays the renderer's part: it steps the clip, looks in the static list of
 * pending timelines and reports pictures as taken. Since the box's x equals the frame of its last
 * update, ShownFrame tells whether the content moved, while the clip's own time may run on.
 */
#include "graphics/FramebufferManager.h"
#include "graphics/Texture.h"
#include "testing/CapturedTraces.h"
#include "testing/SizeOnlyFramebuffer.h"
#include "testing/engine/Stage.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

// Makes the method public, so that the fixture can report a picture as taken.
struct Freezable : Timeline {
    using Timeline::SetFreezeFrameTaken;
};

// A clip with a box whose x is the frame of its last update.
struct TimelineOffScreenTest : testing::Test, test::ToolEngine, test::Stage {
    // Framebuffers created by their class name are of the registered test type. The last Step puts
    // the clip on frame 0, so the first Step(1) of a test shows frame 1.
    TimelineOffScreenTest() {
        ClassFactory::Instance().AddType<test::SizeOnlyFramebuffer>(u"Framebuffer");
        clip->InFrame = 0;
        clip->TimelineInFrame = 0;
        clip->Dimensions = {200, 100};
        Animate(box->Position, {{0, {0, 0, 0}}, {64, {64, 0, 0}}});
        Step();
    }

    // The pending lists and the framebuffer manager are shared by the whole process; what one test
    // leaves there would be met by the next.
    ~TimelineOffScreenTest() override {
        Timeline::ClearPendingFrozenTimelines();
        Timeline::ClearPendingSnapshotTimelines();
        FramebufferManager::Instance().TrimMemory();
    }

    // Steps of one frame, after each of which the pictures are taken. Tells how many were.
    int Frames(int count) {
        int pictures = 0;
        for (int frame = 0; frame < count; ++frame) {
            Step(1);
            // A timeline that rests is not in the list, so the count grows only when a new picture
            // is wanted.
            if (Timeline::GetPendingFrozenTimelines().Contains(clip.get())) {
                clip->SetFreezeFrameTaken();
                Timeline::ClearPendingFrozenTimelines();
                ++pictures;
            }
        }
        return pictures;
    }

    void RequestSnapshot(const Timeline::SnapshotCallback& callback) {
        Timeline::AddPendingSnapshotTimeline(clip, callback, {}, 1, ReadPixelsMode::TopDown);
    }

    RealFloat ShownFrame() const { return box->Position.GetX(); }

    test::CapturedTraces traces;
    // Declaration order matters: the clip is attached to the root of the base class, and the box
    // to the clip.
    Ref<Freezable> clip = test::Add<Freezable>(*root, u"clip");
    Ref<test::Box> box = test::Add<test::Box>(*clip);
};

TEST_F(TimelineOffScreenTest, aFrozenTimelineRestsBetweenItsPictures) {
    clip->Freeze(0.5f);
    EXPECT_FALSE(Timeline::WaitForFrozenTimelineProcessing(0));
    EXPECT_EQ(Frames(3), 1);
    EXPECT_TRUE(Timeline::WaitForFrozenTimelineProcessing(0));
    // The picture was taken at frame 1 and the content has rested since. The clip's frame went on
    // to 3, which is why the pulse below shows 4 and the thaw 7.
    EXPECT_EQ(ShownFrame(), 1);
    // Half of the clip's width of 200.
    EXPECT_EQ(clip->GetStaticFramebuffer()->GetWidth(), 100u);

    clip->Freeze(1);
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "Timeline[clip] has been frozen"));
    clip->PulseFreeze();
    EXPECT_EQ(Frames(3), 1);
    EXPECT_EQ(ShownFrame(), 4);

    clip->Thaw();
    EXPECT_EQ(Frames(1), 0);
    EXPECT_EQ(ShownFrame(), 7);
}

TEST_F(TimelineOffScreenTest, contentFreezesAndThawsItByItsProperty) {
    Animate(clip->Frozen, {{0, false}, {2, true}, {5, false}});
    // The property turns true at frame 2, which is still updated for the picture. Frames 3 and 4
    // rest, and at 5 the clip plays again.
    EXPECT_EQ(Frames(4), 1);
    EXPECT_EQ(ShownFrame(), 2);
    Frames(1);
    EXPECT_EQ(ShownFrame(), 5);
}

TEST_F(TimelineOffScreenTest, itPlaysOnWhenThereIsNoFramebuffer) {
    // An empty size yields no framebuffer, so the freeze is given up instead of leaving the clip
    // waiting for a picture.
    clip->Dimensions = {0, 0};
    clip->Freeze(1);
    EXPECT_EQ(Frames(2), 0);
    EXPECT_FALSE(clip->IsFrozen());
    EXPECT_EQ(ShownFrame(), 2);
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Unable to create framebuffer for clip timeline"));
}

TEST_F(TimelineOffScreenTest, noPictureIsTakenOrShownOfAFramebufferThatWasGivenBack) {
    clip->Freeze(1);
    Frames(1);
    clip->ReleaseFreezeResources();
    EXPECT_FALSE(clip->IsFreezeFrameTaken());

    // Step is used instead of Frames so that the request for a picture stays pending while the
    // framebuffer changes.
    Step(1);
    ASSERT_EQ(Timeline::GetPendingFrozenTimelines().size(), 1u);
    clip->Thaw();
    clip->Freeze(0.25f);
    // The request made for the old framebuffer must be gone, or its picture would count for the
    // new one, which is 200 * 0.25 = 50 wide.
    EXPECT_TRUE(Timeline::GetPendingFrozenTimelines().empty());
    EXPECT_EQ(Frames(1), 1);
    EXPECT_EQ(clip->GetStaticFramebuffer()->GetWidth(), 50u);
}

TEST_F(TimelineOffScreenTest, aStillTimelineIsKeptUpToDateUntilItsLastSnapshotIsAnswered) {
    const auto failAll = [] { Timeline::ProcessPendingSnapshots([](const auto&) { return Ref<Texture>(); }); };
    clip->SetStill(true);
    int answers = 0;
    // The second request is made while the first is being answered, so the list changes during its
    // own processing. The new entry has to wait for the next round.
    RequestSnapshot([&](Ref<Texture>) { RequestSnapshot([&](Ref<Texture>) { ++answers; }); });
    Frames(1);
    failAll();
    Frames(1);
    failAll();
    Frames(2);
    // A failed snapshot is answered too, with null. Each pending request let the still clip
    // update, to frames 1 and 2; the last two steps found none and changed nothing.
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(ShownFrame(), 2);
}

TEST_F(TimelineOffScreenTest, removingASnapshotDropsOnlyTheOldest) {
    const auto picture = MakeRef<Texture>();
    Ref<Texture> answer;
    RequestSnapshot([](Ref<Texture>) { ADD_FAILURE(); });
    RequestSnapshot([&](Ref<Texture> texture) { answer = texture; });
    Timeline::RemovePendingSnapshotTimeline(clip);
    // One request is still waiting, so the clip must go on updating.
    EXPECT_TRUE(clip->IsNeedForceUpdate());
    Timeline::ProcessPendingSnapshots([&](const auto&) { return picture; });
    EXPECT_EQ(answer, picture);
}

}
}
