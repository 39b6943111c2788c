/*
 * Checks what a node makes of its properties: its world matrix, its opacity and visibility, its
 * layout, its hit area and its effects. Tests put nodes under the root of a Stage, step it so that
 * the values are worked out, and compare matrices, drawn names or hits. The root and its child
 * timelines matter throughout, since a node takes over place, opacity and masks from the nodes
 * above it.
 */
#include "scene/Null.h"
#include "scene/timeline/AnimationNode.h"

#include "testing/engine/Content.h"
#include "testing/engine/Stage.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::Add;
using test::AddTimeline;
using test::Box;
using test::MakeMask;

struct TransformNodeTest : testing::Test, test::Stage {};

// Compares by distance, because turns and scales leave rounding errors, and prints the actual
// point when it fails.
void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_LT((actual - expected).Length(), 1e-4) << actual.x << ", " << actual.y << ", " << actual.z;
}

TEST_F(TransformNodeTest, movesByThePivotThenScalesTurnsAndMovesInsideItsParent) {
    const auto clip = AddTimeline(*root);
    clip->Position = {0, 100, 0};
    const auto node = Add<TransformNode>(*clip);
    node->PivotPosition = {-5, 0, 0};
    node->Scale = {3, 1, 1};
    node->Rotation = {0, 0, 2, 2};  // a quarter turn, of any length
    node->Position = {10, 0, 0};
    Step();
    // The point goes 6 - 5 = 1, times 3 = 3, is turned from x to y, moves by 10 in x and then by
    // the parent's 100 in y. Another order of these steps gives another point.
    ExpectNear(node->GetWorldMatrix() * Vector3{6, 0, 0}, {10, 103, 0});

    // A rotation of zero length cannot be normalized and has to count as no turn.
    node->Rotation = {0, 0, 0, 0};
    Step();
    ExpectNear(node->GetWorldMatrix() * Vector3{6, 0, 0}, {13, 100, 0});
}

TEST_F(TransformNodeTest, canFindItsPlaceBeforeTheFirstUpdate) {
    const auto clip = AddTimeline(*root);
    clip->Position = {0, 100, 0};
    const auto leader = Add<TransformNode>(*clip);
    leader->Layer = 7;
    leader->Scale = {3, 1, 1};
    const auto box = Add<Box>(*clip);
    box->LayerParent = 7;
    clip->BuildUpdateTree();
    Animate(box->Position, {{0, Vector3{10, 0, 0}}, {10, Vector3{20, 0, 0}}});

    // The box's first x of 10 is scaled by its layer parent to 30. Nothing has been updated yet,
    // so the second call must pick up the clip's new position.
    for (const Vector3& place : {Vector3{30, 100, 0}, Vector3{30, 200, 0}}) {
        box->FindFirstPlace();
        ExpectNear(box->GetWorldMatrix() * Vector3(), place);
        clip->Position = {0, 200, 0};
    }
    Step();
    clip->Position = {0, 0, 0};
    // After a real update the call leaves the place alone; the clip's move to 0 does not show.
    box->FindFirstPlace();
    ExpectNear(box->GetWorldMatrix() * Vector3(), {30, 200, 0});
}

TEST_F(TransformNodeTest, isDrawnOnlyWhileItLivesAndCanBeSeen) {
    struct Case {
        const char* what;
        std::function<void(Timeline&, Box&)> change;
        const char* drawn;
    };
    // All cases are looked at on frame 10. A box that starts there is alive, one with five frames
    // from 5 on had its last at 9.
    for (const auto& [what, change, drawn] : std::initializer_list<Case>{
             {"as it comes", [](Timeline&, Box&) {}, "box"},
             {"disabled", [](Timeline&, Box& box) { box.Enabled = false; }, ""},
             {"invisible", [](Timeline&, Box& box) { box.SetVisible(false); }, ""},
             {"transparent", [](Timeline&, Box& box) { box.Opacity = 0; }, ""},
             {"in an invisible parent", [](Timeline& clip, Box&) { clip.Visible = false; }, ""},
             {"in a transparent parent", [](Timeline& clip, Box&) { clip.Opacity = 0; }, ""},
             {"in its first frame", [](Timeline&, Box& box) { box.InFrame = 10, box.Duration = 5; }, "box"},
             {"after its last frame", [](Timeline&, Box& box) { box.InFrame = 5, box.Duration = 5; }, ""},
         }) {
        SCOPED_TRACE(what);
        // Every case gets a stage of its own, so no change carries over to the next.
        test::Stage stage;
        const auto clip = AddTimeline(*stage.root);
        const auto box = Add<Box>(*clip, u"box");
        stage.Step();
        change(*clip, *box);
        stage.Step(10);
        EXPECT_EQ(stage.Draw(), drawn);
    }
}

TEST_F(TransformNodeTest, animatesOnItsOwnFramesAndTakesOnItsParentsOpacity) {
    root->Opacity = 0.5f;
    const auto box = Add<Box>(*root);
    box->InFrame = 10;
    box->Duration = 20;
    Animate(box->Opacity, {{0, 0}, {10, 1}});
    Step();
    Step(14);
    // On root frame 14 the box is on its own frame 4, which gives 0.4, times the root's 0.5.
    EXPECT_FLOAT_EQ(box->GetOpacity(), 0.2f);
}

TEST_F(TransformNodeTest, aFadeByTheClockIsAdvancedOnceAFrame) {
    // Takes something off with every call, so calling it twice in one frame would give 0.75
    // instead of 0.875. Eighths are exact in floating point, hence the plain comparison.
    struct Fade : Controller<RealFloat> {
        bool GetValue(RealFloat dt, RealFloat, RealFloat& value) override {
            value -= dt / 8;
            return true;
        }
    };
    const auto box = Add<Box>(*root);
    box->Opacity.AddController(MakeRef<Fade>());
    root->Opacity.AddController(MakeRef<Fade>());
    Step(1);
    EXPECT_EQ(box->Opacity.Value(), 0.875f);
    EXPECT_EQ(root->Opacity.Value(), 0.875f);
}

TEST_F(TransformNodeTest, staysFaintlyVisibleWhileAnimationsRunBelowIt) {
    const auto clip = AddTimeline(*root);
    clip->Opacity = 0;
    // The animation nodes sit one timeline further down, so the clip must learn of them through
    // its child.
    const auto inner = AddTimeline(*clip);
    for (int count = 0; count < 128; ++count) {
        Add<AnimationNode>(*inner);
    }
    Step();
    // The smallest bit of opacity keeps the clip rendered and so its content running. Once the
    // nodes are detached the real value of 0 counts again.
    EXPECT_EQ(clip->GetOpacity(), 0.01f);
    inner->DetachAll();
    Step();
    EXPECT_FALSE(clip->RenderEnabled());
}

TEST_F(TransformNodeTest, aRootKeepsItsRenderFlagWhenThatIsWorkedOutAgain) {
    Add<Box>(*root, u"box");
    Step();
    // The root has no parent from which to take its visibility, so working the flag out must not
    // hide what is below it.
    root->AdjustRenderFlag(false, true);
    EXPECT_EQ(Draw(), "box");
}

TEST_F(TransformNodeTest, theHostCanKeepItVisible) {
    struct Vetoing : test::TestHost {
        using TestHost::IsDisabled;
        // Refuses the change to invisible only, by calling the node disabled for it.
        bool IsDisabled(const Ref<TransformNode>&, bool visible) override { return !visible; }
    } host;
    const test::ToolEngine engine(&host);
    root->SetVisible(false);
    EXPECT_TRUE(root->Visible.Value());
}

TEST_F(TransformNodeTest, layoutMovesAndStretchesChildrenByTheirAlignment) {
    const auto box = Add<Box>(*root);  // has no depth to stretch
    box->LayoutAlignment = {Alignment::Center, Alignment::Stretch, Alignment::Stretch};
    const auto null = Add<Null>(*root);
    null->SetScaleViaSize(200, 50);
    null->LayoutAlignment = {Alignment::Stretch, Alignment::End};
    root->SetLayoutSizeOffset({20, 10, 4});
    Step();
    // Centered in x, the box moves by half of 20. Stretched in y, it grows from 100 to 110. In z
    // there is no size to take a ratio from, so that axis stays as it is.
    ExpectNear(box->GetWorldMatrix() * Vector3{100, 100, 1}, {110, 110, 1});
    // The size was 200 by 50: stretching makes it 220 wide, and aligning to the end moves its
    // lower edge from 50 to 60.
    ExpectNear(null->GetWorldMatrix() * Vector3{100, 100, 0}, {220, 60, 0});

    // The box would shrink to 100 - 130 = -30; it stops at 0 instead of being turned over.
    root->SetLayoutSizeOffset({0, -130, 0});
    Step();
    ExpectNear(box->GetWorldMatrix() * Vector3{100, 100, 1}, {100, 0, 1});
}

TEST_F(TransformNodeTest, isHitInsideItsRectangleAndAllMasksAroundIt) {
    const auto clip = AddTimeline(*root);
    clip->AddMask(MakeMask({0, 0, 1000, 80}));
    const auto null = Add<Null>(*clip);
    null->Position = {100, 0, 0};
    null->Scale = {2, 1, 1};
    // In the node's own units: scaled by 2 and moved by 100, the opening begins at x = 120.
    const auto opening = MakeMask({10, 0, 500, 500});
    opening->Mode = MaskMode::Intersect;
    null->AddMask(opening);
    Step();

    const auto hits = Pick({150, 50});
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].node, null);
    // The point is relative to the rectangle, which runs from 100 to 300: (150 - 100) / 200 =
    // 0.25.
    EXPECT_EQ(hits[0].point, (Vector2{0.25f, 0.5f}));
    EXPECT_TRUE(Pick({301, 50}).empty()) << "beside the rectangle";
    EXPECT_TRUE(Pick({110, 50}).empty()) << "outside its own mask";
    EXPECT_TRUE(Pick({150, 90}).empty()) << "outside its parent's mask";

    // The numbers are edges, so in the world the hole runs from 140 to 160 in x. It lets 180
    // through.
    const auto hole = MakeMask({20, 40, 30, 60});
    hole->Mode = MaskMode::Subtract;
    null->AddMask(hole);
    EXPECT_TRUE(Pick({150, 50}).empty()) << "in a hole of its masks";
    EXPECT_EQ(Pick({180, 50}).size(), 1u) << "beside that hole";
    null->RemoveMask(hole);

    // Stretching from 200 to 400 doubles the scale for the mask too, so its edge moves from 120 to
    // 140.
    null->SetLayoutSizeOffset({200, 0, 0});
    Step();
    EXPECT_TRUE(Pick({130, 50}).empty()) << "outside its stretched mask";
    EXPECT_EQ(Pick({150, 50}).size(), 1u) << "inside it";
}

class AntiAliasWipeEffect : public Effect {
    MORVIK_EFFECT(AntiAliasWipeEffect, Effect)
};

class LinearWipeEffect : public Effect {
    MORVIK_EFFECT(LinearWipeEffect, Effect)

public:
    // Registering by name is what lets Progress be saved, loaded and cloned along with the effect.
    LinearWipeEffect() { m_properties.Register("Progress", &Progress); }

    RealAnimatedProperty Progress;
};

TEST_F(TransformNodeTest, loadsTheEffectsItKnowsAndALinearWipeDisplacesAntiAliasing) {
    const test::ToolEngine engine;
    ClassFactory::Instance().AddType<AntiAliasWipeEffect>(u"AntiAliasWipeEffect");
    ClassFactory::Instance().AddType<LinearWipeEffect>(u"LinearWipeEffect");
    LinearWipeEffect wipe;
    Animate(wipe.Progress, {{0, 0}, {10, 1}});
    // Anti-aliasing stands before and after the wipe, to show that it gives way in either order.
    // The two elements between them name an unknown class and one that is no effect; both are
    // skipped without failing the load.
    const auto in = test::MakeContent([&](Serializer& out) {
        AntiAliasWipeEffect().Save(out);
        out.WriteElement("Effect", NameHash("OfANewerVersion"), [] { return true; });
        out.WriteElement("Effect", NameHash("Timeline"), [] { return true; });
        wipe.Save(out);
        AntiAliasWipeEffect().Save(out);
    });
    const auto node = Add<TransformNode>(*root);
    ASSERT_TRUE(node->Load(*in));
    ASSERT_EQ(node->GetEffects().size(), 1u);
    EXPECT_EQ(node->GetEffects()[0]->GetNode(), node);

    // The clone starts two frames later, so on frame 5 its wipe is at 3 of 10 and the original's
    // at 5 of 10. The copied effect must follow the clone's frames, not those of the node it came
    // from.
    const Ref<TransformNode> clone = tilano_cast<TransformNode>(node->Clone());
    clone->InFrame = 2;
    clone->Duration = 10;
    root->Attach(clone);
    Step();
    Step(5);
    const auto progressOf = [](const TransformNode& owner) {
        return dynamic_pointer_cast<LinearWipeEffect>(owner.GetEffects()[0])->Progress.Value();
    };
    EXPECT_FLOAT_EQ(progressOf(*node), 0.5f);
    EXPECT_FLOAT_EQ(progressOf(*clone), 0.3f);
}

}
}
