/*
 * Asks masks whether points lie inside them, and follows which vertices a mask shows as time
 * passes. A point is tested against the outline multiplied by the scale given with it. Keyframes
 * swap the whole vertex list without blending, and the list is selected by the frame of the
 * timeline that holds the node, not by the node's own.
 */
#include "testing/engine/Content.h"
#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

constexpr Vector3 kUnscaled{1, 1, 1};

TEST(Mask, aConvexPolygonHoldsThePointsInsideItHoweverItIsListed) {
    struct Case {
        const char* what;
        List<Vector3> square;
    };
    for (const auto& [what, square] : std::initializer_list<Case>{
             {"one way round", {{0, 0}, {10, 0}, {10, 10}, {0, 10}}},
             {"the other way round", {{0, 0}, {0, 10}, {10, 10}, {10, 0}}},
             {"with a vertex in a side", {{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}}},
             {"closed by its first vertex", {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}},
         }) {
        SCOPED_TRACE(what);
        const Ref<Mask> mask = test::MakePolygonMask(square);
        EXPECT_TRUE(mask->PointInMask({5, 5}, kUnscaled));
        // A point on an edge counts as outside, also where it meets the extra vertex of the third
        // case.
        EXPECT_FALSE(mask->PointInMask({5, 0}, kUnscaled));
        EXPECT_FALSE(mask->PointInMask({-1, 5}, kUnscaled));
    }
}

TEST(Mask, slantedEdgesFollowAnUnevenScale) {
    const Ref<Mask> diamond = test::MakePolygonMask({{5, 0}, {10, 5}, {5, 10}, {0, 5}});
    // Scaled by 2, the edge runs from (10, 0) to (20, 5) and passes x = 18 at y = 4, so 4.5 is
    // just inside and 3.5 just outside.
    EXPECT_TRUE(diamond->PointInMask({18, 4.5f}, {2, 1, 1}));
    EXPECT_FALSE(diamond->PointInMask({18, 3.5f}, {2, 1, 1}));
    EXPECT_FALSE(diamond->PointInMask({0, 5}, {0, 1, 1}));
}

TEST(Mask, verticesThatTurnBothWaysAreTriangles) {
    // Six vertices make two triangles and the seventh is left over. For the point (6, 6) the sum
    // is 12, beyond the first triangle's limit of 10 but within 20 once it is scaled by 2.
    const Ref<Mask> mask = test::MakePolygonMask({{0, 0}, {10, 0}, {0, 10}, {20, 20}, {30, 20}, {20, 30}, {99, 99}});
    EXPECT_EQ(mask->Type.Value(), MaskType::Triangles);
    EXPECT_TRUE(mask->PointInMask({2, 2}, kUnscaled));
    EXPECT_TRUE(mask->PointInMask({22, 22}, kUnscaled));
    EXPECT_FALSE(mask->PointInMask({6, 6}, kUnscaled));
    EXPECT_TRUE(mask->PointInMask({6, 6}, {2, 2, 1}));
}

TEST(Mask, aLoadedOneChangesItsShapeWithItsTimelinesFrame) {
    Mask saved;
    saved.AddKeyframe(5, List<Vector3>(3));
    saved.AddKeyframe(10, {});
    saved.AddKeyframe(20, List<Vector3>(6));
    const auto in = test::MakeContent([&](Serializer& out) { saved.Save(out); });

    test::Stage stage;
    const auto node = test::Add<TransformNode>(*stage.root);
    ASSERT_TRUE(node->Load(*in));
    // By its own count the node would be at frame 50 when the timeline is at 0, and the mask would
    // show six vertices in place of three.
    node->InFrame = -50;  // its own frames do not count
    node->Duration = 100;
    const Ref<Mask> mask = node->GetMasks().front();
    EXPECT_EQ(mask->Type.Value(), MaskType::Triangles);
    for (const auto& [frame, vertices] : {std::pair{0.0f, 3u}, {9.99f, 3u}, {10.0f, 0u}, {25.0f, 6u}}) {
        stage.root->SetFrame(frame);
        stage.Step();
        EXPECT_EQ(mask->GetMaskVertices().size(), vertices) << frame;
    }
}

TEST(Mask, eachCopyOfATimelineShowsItsOwnFrameOfIt) {
    const auto mask = MakeRef<Mask>();
    mask->AddKeyframe(0, List<Vector3>{{1, 0}});
    mask->AddKeyframe(10, List<Vector3>{{2, 0}});

    test::Stage stage;
    const Ref<Timeline> clip = test::AddTimeline(*stage.root);
    test::Add<test::Box>(*clip, u"box")->AddMask(mask);
    const Ref<Timeline> later = static_pointer_cast<Timeline>(clip->CloneRecursive());
    later->InFrame = 10;
    stage.root->Attach(later);
    stage.Step();
    stage.Step(15);
    // At frame 15 the first clip is past its key at 10 and draws 2; the later one is at 15 - 10 =
    // 5 and still draws 1.
    EXPECT_EQ(stage.Draw(), "+1 box -1 +2 box -2");  // from the back
}

}
}
