/*
 * Checks cameras by projecting points of the scene and comparing where they land, with -1 to 1
 * spanning the view in x and y. Further checks cover the name under which a camera is stored and
 * how a timeline finds one.
 */
#include "gl2/scene/CameraGL2.h"

#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

struct CameraTest : testing::Test, test::Stage {
    // Where the point comes out in normalised device coordinates.
    void ExpectSeenAt(const Vector3& point, const Vector2& expected) {
        // The step comes first so that the matrices reflect what the test has just set.
        Step();
        const Vector4 clip =
            (camera->GetViewMatrix() * camera->GetProjectionMatrix()) * Vector4{point.x, point.y, point.z, 1};
        EXPECT_NEAR(clip.x / clip.w, expected.x, 1e-4);
        EXPECT_NEAR(clip.y / clip.w, expected.y, 1e-4);
        EXPECT_LT(std::abs(clip.z / clip.w), 1);
    }

    Ref<Camera> camera = test::Add<CameraGL2>(*root);
};

TEST_F(CameraTest, bothSetUpsFillTheViewWithTheAreaAndLetYRunDown) {
    camera->SetupMillimeter(50, 36.0f * 480 / 800, 800, 480, true);
    // The distance at which 800 units fill 36 mm of film behind a 50 mm lens, about 1111.
    EXPECT_NEAR(camera->Position.GetZ(), 800 * 50 / 36.0f, 0.01);
    ExpectSeenAt({0, 0, 0}, {-1, 1});
    ExpectSeenAt({800, 480, 0}, {1, -1});

    camera->SetupDistance(500, 100, 200);
    ExpectSeenAt({100, 50, 0}, {1, 0.5f});
    // Twice as far away as the point before, so both coordinates halve.
    ExpectSeenAt({100, 50, -500}, {0.5f, 0.25f});
    root->Scale = {0.01f, 0.01f, 0.01f};
    ExpectSeenAt({1, 0.5f, -5}, {0.5f, 0.25f});  // what shrinks with the camera looks the same
}

TEST_F(CameraTest, anAnimatedHorizontalAngleDecidesTheVerticalOne) {
    Animate(camera->HorizontalFOV, {{0, 60}, {1, 90}});
    Step();
    Step(1);
    // At frame 1 the angle is 90 degrees, so at depth 200 half the width is 200, and the vertical
    // angle has to make half the height 120.
    ExpectSeenAt({200, 120, -200}, {1, 1});
}

TEST_F(CameraTest, anOrthographicOneIsCentredOnItsViewportsFirstCornerUnlessItHasAnAreaOfItsOwn) {
    camera->Ortho = true;
    ExpectSeenAt({400, 120, -200}, {1, 0.5f});

    camera->OrthoViewport = {0, 10, 100, -10};
    camera->UseOrthoViewport = true;
    // Here x 75 of 0 to 100 gives 0.5, and y 10, the rectangle's first y, lies at the lower edge.
    ExpectSeenAt({75, 10, -9000}, {0.5f, -1});
}

TEST_F(CameraTest, filesKnowItByTheNeutralName) {
    EXPECT_EQ(camera->Clone()->GetSerializeType(), NameHash("Camera"));
}

TEST_F(CameraTest, aTimelineWithoutOneIsSeenThroughItsParents) {
    const auto inner = test::AddTimeline(*test::AddTimeline(*root));
    EXPECT_EQ(inner->GetRenderCamera(), camera);
    root->Detach(camera);
    EXPECT_FALSE(inner->GetRenderCamera());
}

}
}
