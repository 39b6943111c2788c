/*
 * Checks in which order the nodes of a scene are drawn and with which masks, depths and flags.
 * Draw returns a record of names in drawing order, in which +n and -n show a mask being set and
 * removed. Most checks build a small tree, step it once and compare that record; others read the
 * parameters a box was last drawn with.
 */
#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::Add;
using test::AddTimeline;
using test::Box;

struct DrawingTest : testing::Test, test::Stage {
    Ref<Box> AddBox(Node& parent, const String& name, RealFloat opacity = 1) {
        const auto box = Add<Box>(parent, name);
        box->Opacity = opacity;
        return box;
    }

    // The device's record names it by that number.
    static Ref<Mask> MaskAt(RealFloat x) { return test::MakeMask({x, 0, x + 50, 50}); }
};

TEST_F(DrawingTest, backToFrontDrawsTheLastChildFirstWhateverItsOpacity) {
    const auto front = AddBox(*root, u"a");
    const auto clip = AddTimeline(*root);
    AddBox(*clip, u"b", 0.5f);
    AddBox(*clip, u"c");
    AddBox(*root, u"d", 0.5f);
    Step();
    EXPECT_EQ(Draw(), "d c b a");
    EXPECT_EQ(front->lastDraw.depth, DrawParams::kNoDepth);
}

// Here 0.999 still counts as opaque and 0.998 does not. So a and c come first, from the front,
// followed by the transparent d and b from the back.
TEST_F(DrawingTest, frontToBackDrawsTheOpaqueNearestFirstAndLetsDepthKeepTheOrder) {
    struct Empty : Box {
        uint32_t GetDrawPasses() const override { return 0; }
    };
    const std::array boxes = {AddBox(*root, u"a", 0.999f), AddBox(*root, u"b", 0.998f), AddBox(*root, u"c"),
                              AddBox(*root, u"d", 0.5f)};
    // It draws in no pass and must not count when the depths are shared out.
    Add<Empty>(*root);
    device.SetDrawMode(DeviceDrawMode::FrontToBack);
    Step();
    EXPECT_EQ(Draw(), "a c d b");
    for (size_t index = 0; index < boxes.size(); ++index) {
        // Four drawn nodes share the range in steps of 1 / 4, by their place in the tree and not
        // by the order of drawing.
        EXPECT_EQ(boxes[index]->lastDraw.depth, index * 0.25f);
    }
    EXPECT_FALSE(device.IsBlendingEnabled());
    EXPECT_TRUE(device.IsDepthWriteEnabled());
}

TEST_F(DrawingTest, aNodeInBothListsDrawsItsOpaquePartFirst) {
    // Asks for both passes and notes each one as it comes.
    struct Mixed : Box {
        uint32_t GetDrawPasses() const override { return DrawPass::Opaque | DrawPass::Transparent; }
        void Draw(GraphicsDevice&, const DrawParams&, DrawPass::Enum pass) override { passes.push_back(pass); }
        std::vector<DrawPass::Enum> passes;
    };
    const auto mixed = Add<Mixed>(*root);
    Step();
    Draw();
    EXPECT_EQ(mixed->passes, (std::vector{DrawPass::Opaque, DrawPass::Transparent}));
}

TEST_F(DrawingTest, onlyTheMasksThatDifferChangeBetweenDraws) {
    AddBox(*root, u"free");
    const auto clip = AddTimeline(*root);
    clip->AddMask(MaskAt(1));
    AddBox(*clip, u"d");
    AddBox(*clip, u"c");
    AddBox(*clip, u"b")->AddMask(MaskAt(3));
    AddBox(*clip, u"a")->AddMask(MaskAt(2));
    Step();
    // Mask 1 stays set over all four boxes of the clip, while 2 and 3 change between a and b.
    EXPECT_EQ(Draw(), "+1 +2 a -2 +3 b -3 c d -1 free");
    // A second drawing gives the same record only if the first left no mask set.
    EXPECT_EQ(Draw(), "+1 +2 a -2 +3 b -3 c d -1 free");
}

TEST_F(DrawingTest, eachCloneIsClippedWhereItStands) {
    const auto box = AddBox(*root, u"box");
    box->AddMask(MaskAt(1));
    const Ref<Box> clone = tilano_cast<Box>(box->Clone());
    clone->Position = {200, 0, 0};
    root->Attach(clone);
    Step();
    // The clone was attached last and is drawn first. Its copy of the mask moves along by 200,
    // from 1 to 201.
    EXPECT_EQ(Draw(), "+201 box -201 +1 box -1");
}

TEST_F(DrawingTest, aTimelinesMasksStretchWithItsLayout) {
    root->Dimensions = {100, 100};
    root->AddMask(MaskAt(10));
    // A width of 100 grows by 100, so the layout doubles and the mask's 10 becomes 20.
    root->SetLayoutSizeOffset({100, 0, 0});
    AddBox(*root, u"box");
    Step();
    EXPECT_EQ(Draw(), "+20 box -20");
}

TEST_F(DrawingTest, theNearestTimelineThatSaysSoDecidesOnTheDepthTest) {
    root->DepthTest = DepthTestMode::On;
    // The timeline in between sets no mode of its own, so the root's applies.
    const auto inheriting = AddBox(*AddTimeline(*root), u"a");
    const auto off = AddTimeline(*root);
    off->DepthTest = DepthTestMode::Off;
    const auto untested = AddBox(*off, u"b");
    untested->TwoDimension = false;
    Step();
    Draw();
    EXPECT_EQ(inheriting->lastDraw.flags, DrawFlags::DepthTest | DrawFlags::TwoDimension);
    EXPECT_EQ(untested->lastDraw.flags, 0u);
}

TEST_F(DrawingTest, aDrawBringsBackTheViewportOfItsSetUp) {
    const auto box = AddBox(*root, u"box");
    // Stands for other code that has changed the viewport since the set-up.
    device.SetViewport(0, 0, 64, 32);
    box->Draw(device, {.viewport = {1, 2, 11, 12}}, DrawPass::Opaque);
    EXPECT_EQ(device.GetViewport(), (RectangleI{1, 2, 11, 12}));
}

}
}
