/*
 * Checks billboards, which turn to the camera and keep one size on screen, and the globe items
 * placed in them. The scene is updated with a device that keeps a stack of cameras, and the
 * billboard's world matrix is then applied to the unit x vector. The result shows its place,
 * direction and scale together.
 */
#include "scene/timeline/BillBoardedTimeline.h"

#include "gl2/scene/CameraGL2.h"
#include "scene/timeline/GlobeItemTimeline.h"
#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

// Compares by distance, so one tolerance covers all three components.
void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_NEAR((actual - expected).Length(), 0, 0.01) << actual.x << ", " << actual.y << ", " << actual.z;
}

// Makes the camera pushed last the active one, and none when the stack is empty.
struct DeviceWithCameras : GraphicsDevice {
    Camera* GetActiveCamera() const override { return cameras.empty() ? nullptr : cameras.back(); }
    void PushCamera(Camera* camera) override { cameras.push_back(camera); }
    void PopCamera() override { cameras.pop_back(); }

    std::vector<Camera*> cameras;
};

TEST(BillBoardedTimeline, facesTheCameraOfItsSceneAtOneSizeOnScreen) {
    DeviceWithCameras device;
    const Stage stage;
    const Ref<Timeline> globe = AddTimeline(*stage.root);
    // This turn of the parent must not show in the billboard, whose x axis is expected along the
    // camera's.
    globe->Rotation = Quaternion{0, 0, 1, 1};
    globe->Position = {0, 0, -200};
    const auto billboard = Add<BillBoardedTimeline>(*globe);
    const auto item = Add<GlobeItemTimeline>(*billboard);

    const auto camera = Add<CameraGL2>(*stage.root);
    camera->VerticalFOV = 90;
    camera->Viewport = RectangleF{0, 0, 200, 200};
    camera->Position = {0, 0, 100};
    stage.root->UpdateSynchronous(device, 0);
    // At 90 degrees a camera sees a height of twice the distance. Over 200 pixels that is distance
    // / 100 per pixel, and the distance from z 100 to -200 is 300, so one unit grows to 3.
    ExpectNear(billboard->GetWorldMatrix() * Vector3{1, 0, 0}, {3, 0, -200});

    camera->Position = {300, 0, -200};
    camera->Rotation = Quaternion{0, 1, 0, 1};  // looks along -x
    stage.root->UpdateSynchronous(device, 0);
    // The distance is 300 again, but this camera's right is -z, so the unit lies there.
    ExpectNear(billboard->GetWorldMatrix() * Vector3{1, 0, 0}, {0, 0, -203});

    Vector3 normal;
    Vector3 lookAt;
    ASSERT_TRUE(item->GetNormalAndLookAtVectorsInViewspace(camera, normal, lookAt));
    ExpectNear(normal, {0, 0, 1});
    // The globe is at the centre of the view, so the normal and the direction to the camera
    // coincide.
    ExpectNear(lookAt, {0, 0, 1});
    EXPECT_EQ(item->GetGlobeController(), globe);
}

TEST(BillBoardedTimeline, facesACameraThatMovesWithItsLayerParentWithoutDelay) {
    DeviceWithCameras device;
    const Stage stage;
    const auto billboard = Add<BillBoardedTimeline>(*stage.root);
    Add<Box>(*billboard);
    // The camera moves only through this box, its layer parent, and both come after the billboard
    // among the children. A billboard updated in plain order would still see the camera's old
    // place.
    const auto dolly = Add<Box>(*stage.root);
    const auto camera = Add<CameraGL2>(*stage.root);
    camera->VerticalFOV = 90;
    camera->Viewport = RectangleF{0, 0, 200, 200};
    dolly->Layer = 7;
    camera->LayerParent = 7;
    stage.root->BuildUpdateTree();

    for (const RealFloat distance : {300, 500}) {
        dolly->Position = {0, 0, distance};
        stage.root->UpdateSynchronous(device, 0);
        // The same scale as above: distance 300 gives 3 and distance 500 gives 5.
        ExpectNear(billboard->GetWorldMatrix() * Vector3{1, 0, 0}, {distance / 100, 0, 0});
    }
}

TEST(GlobeItemTimeline, centresTheCameraOnlyWhenToldTo) {
    const auto item = MakeRef<GlobeItemTimeline>();
    item->UpdateCentralizedCameraPos({1, 2, 3});
    Matrix4 camera;
    camera.SetTranslation({7, 8, 9});

    item->CameraShiftRule(camera);
    ExpectNear(camera.GetTranslation(), {7, 8, 9});
    item->EnableCentralizeCamera(true);
    item->CameraShiftRule(camera);
    // The x and y come from the centralized position, while the z of 9 stays.
    ExpectNear(camera.GetTranslation(), {1, 2, 9});
}

TEST(BillBoardedTimeline, ranksItsGlobeItemsByTheirPlaceAmongAllChildren) {
    const auto billboard = MakeRef<BillBoardedTimeline>();
    Add<Box>(*billboard);
    const auto second = Add<GlobeItemTimeline>(*billboard);
    const auto third = Add<GlobeItemTimeline>(*billboard);

    ASSERT_TRUE(billboard->SendChildToFront(third));
    // The order is now third, box, second. The box takes up a place without being a globe item, so
    // second gets 0.3 and not 0.2.
    EXPECT_FLOAT_EQ(third->GetZOrder(), 0.1f);
    EXPECT_FLOAT_EQ(second->GetZOrder(), 0.3f);
}

}
}
