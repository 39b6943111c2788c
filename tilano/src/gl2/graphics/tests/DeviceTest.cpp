/*
 * Tests the graphics device through what it draws and reports: cameras and projection, clearing,
 * depth and scissor state, picking, culling, post-processing, debug shapes, masks in a scene,
 * snapshots, and its start and restart. Most tests set state on the fixture's device, draw, and
 * read single pixels back, with colours and places chosen so that a wrong result shows another
 * colour. The last ones stop or replace the device, or need none at all.
 */
#include "gl2/graphics/tests/Quads.h"

#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "gl2/scene/CameraGL2.h"
#include "graphics/OffScreenWindow.h"
#include "scene/timeline/Timeline.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Stage.h"

#include <gmock/gmock.h>

namespace morvik::tilano {
namespace {

using ::testing::ElementsAre;
using DeviceTest = QuadTest;

TEST_F(DeviceTest, the2DCameraShowsOneUnitAsOnePixelFromTheTopLeft) {
    // The rectangle gives left, top, right and bottom, and the last two are outside it: pixel (9,
    // 19) is filled, (10, 19) and (9, 20) are not.
    const test::Picture picture = engine.Draw([&] { Fill({2, 3, 10, 20}, kRedColor); });
    EXPECT_TRUE(picture.Shows(2, 3, kRed));
    EXPECT_TRUE(picture.Shows(9, 19, kRed));
    for (const auto [x, y] : {Vector2I{1, 3}, {2, 2}, {10, 19}, {9, 20}}) {
        EXPECT_TRUE(picture.Shows(x, y, kBlack));
    }
    // The point (1, 2) moved by (5, 6) lands on pixel (6, 8).
    const Vector2 projected = Device().ProjectCoordinate(Matrix4::Translation({5, 6, 0}), {1, 2, 0, 1});
    EXPECT_NEAR(projected.x, 6, 0.01);
    EXPECT_NEAR(projected.y, 8, 0.01);
}

TEST_F(DeviceTest, aClearReachesDepthAndEveryPixelWhateverIsMasked) {
    // With the identity matrix the rectangle is in clip space and covers the whole surface, and z
    // sets its depth directly.
    const auto fillAtDepth = [&](RealFloat z, const Color& color) {
        Device().DebugRect({-1, -1, 1, 1}, {0, 0, z}, Matrix4::Identity, color);
    };
    Device().SetDepthTestEnabled(true);
    Device().SetDepthWriteEnabled(true);
    // Leaves a near depth everywhere. If the clear did not reset it, both later fills would be
    // hidden.
    engine.Draw([&] { fillAtDepth(-0.9f, kRedColor); });

    // By itself, glClear obeys the depth mask and the scissor rectangle, so these would keep depth
    // as it is and limit the colour to one pixel.
    Device().SetDepthWriteEnabled(false);
    Device().SetScissorRect({0, 0, 1, 1});
    Device().SetScissorEnabled(true);
    Device().SetClearColor(kBlueColor);
    Device().Clear();
    EXPECT_TRUE(engine.Read().Shows(30, 30, kBlue));

    fillAtDepth(0, kRedColor);
    fillAtDepth(0.5f, kGreenColor);  // shows only if the clear has left depth writes off
    EXPECT_TRUE(engine.Read().Shows(30, 30, kGreen));
}

TEST_F(DeviceTest, aFramebuffersClearColourDoesNotBecomeTheWindows) {
    Device().SetClearColor(kBlueColor);
    Device().Clear();
    // This clear brings its own colour. The next one sets none and must still use the blue given
    // before.
    Device().ClearBuffers(GL_COLOR_BUFFER_BIT, kRedColor);
    Device().Clear();
    EXPECT_TRUE(engine.Read().Shows(0, 0, kBlue));
}

TEST_F(DeviceTest, depthSwitchesCountOnlyWhileRendering) {
    Device().SetShadowMapMode();
    // Outside render mode the request must change neither the device's own answer nor the state of
    // GL.
    Device().SetDepthTestEnabled(true);
    EXPECT_FALSE(Device().IsDepthTestEnabled());
    EXPECT_FALSE(glIsEnabled(GL_DEPTH_TEST));

    Device().SetRenderMode();
    Device().SetDepthTestEnabled(true);
    EXPECT_TRUE(glIsEnabled(GL_DEPTH_TEST));
}

TEST_F(DeviceTest, flatNodesUseThe2DCameraUnlessInsideA3DTimeline) {
    const auto camera = MakeRef<CameraGL2>();
    camera->Update(Device(), 0, 0, false);
    const auto uses2DCamera = [&] {
        return Device().GetProjectionMatrix() == Device().Get2DCamera()->GetProjectionMatrix();
    };
    Device().SetCameraDepth(false);
    EXPECT_TRUE(uses2DCamera()) << "there is no other";

    Device().PushCamera(camera);
    Device().SetCameraDepth(true);
    EXPECT_TRUE(uses2DCamera());
    // Stands for entering a 3D timeline: flat nodes inside it must then use the pushed camera,
    // until the matching pop.
    Device().PushCameraDepth(false);
    Device().SetCameraDepth(true);
    EXPECT_FALSE(uses2DCamera());
    Device().PopCameraDepth(false);
    EXPECT_TRUE(uses2DCamera()) << "a sibling after the 3D timeline";
}

TEST_F(DeviceTest, theViewAdjustmentUndoesAWorldMatrix) {
    // The world matrix takes (4, 8) to (2, 4) by its scale and on to (22, 14). The adjustment is
    // its inverse and brings the point back to (4, 8).
    const Matrix4 world = Matrix4::Scale({0.5f, 0.5f, 1}) * Matrix4::Translation({20, 10, 0});
    Matrix4 inverse;
    ASSERT_TRUE(world.GetInverse(inverse));
    Device().SetViewAdjustmentMatrix(inverse);
    Device().EnableViewAdjustment(true);
    const Vector2 projected = Device().ProjectCoordinate(world, {4, 8, 0, 1});
    EXPECT_NEAR(projected.x, 4, 0.01);
    EXPECT_NEAR(projected.y, 8, 0.01);
}

TEST_F(DeviceTest, thePickRayTellsWhereItHitsAndWhatIsNearer) {
    // The ray goes through pixel (15, 30), and the area starts at (10, 20) and is 20 wide and
    // high, so the hit is at 5 / 20 = 0.25 and 10 / 20 = 0.5.
    Device().SetSelectionMode({15, 30}, nullptr);
    Vector2 uv;
    const auto distanceAt = [&](RealFloat z) {
        RealFloat distance = 0;
        EXPECT_TRUE(
            Device().HitProjection(Matrix4::Translation({10, 20, z}), {0, 0, 0}, {20, 0, 0}, {0, 20, 0}, uv, distance));
        return distance;
    };
    // Each call overwrites uv, so the values checked below come from the second, at z = 0.
    const RealFloat raised = distanceAt(10);
    EXPECT_LT(raised, distanceAt(0));
    EXPECT_NEAR(uv.x, 0.25, 0.001);
    EXPECT_NEAR(uv.y, 0.5, 0.001);
}

TEST_F(DeviceTest, cullsWhatLiesBesideTheView) {
    struct Case {
        const char* what;
        Vector3 place;
        bool culled;
    };
    Device().EnableViewportCulling(true);
    for (const auto& [what, place, culled] :
         std::initializer_list<Case>{{"reaches in from the left", {-9, 0, 0}, false},
                                     {"left", {-11, 0, 0}, true},
                                     {"right", {65, 0, 0}, true},
                                     {"far enough to come into view", {65, 0, -100}, false},
                                     {"below, which is not looked at", {0, 500, 0}, false}}) {
        EXPECT_EQ(Device().IsViewportCulling(Matrix4::Translation(place), Corners({0, 0, 10, 10})), culled) << what;
    }
}

TEST_F(DeviceTest, postProcessingBringsATargetToTheWindow) {
    ASSERT_TRUE(Device().InitializeTargetBuffers());
    const test::Picture picture = engine.Draw([&] {
        // From here drawing goes to a target, so the red fill must not be in the window until
        // RenderForPostProcess.
        Device().SwapTargetBuffers(/*toWindow=*/false);
        Fill({0, 0, 8, 8}, kRedColor);
        Device().SwapTargetBuffers(/*toWindow=*/true);
        EXPECT_TRUE(engine.Read().Shows(4, 4, kBlack));
        Device().RenderForPostProcess();
    });
    EXPECT_TRUE(picture.Shows(4, 4, kRed));
    // A picture brought over upside down would have its red at rows 40 to 47, and so here.
    EXPECT_TRUE(picture.Shows(4, 44, kBlack));
}

TEST_F(DeviceTest, drawsDebugShapes) {
    const test::Picture picture = engine.Draw([&] {
        Device().DebugSphere({{12, 12, 0}, 10}, engine.PixelsToClipSpace(), kRedColor);
        Device().DebugAABB({{30, 10, 0}, {50, 30, 0}}, engine.PixelsToClipSpace(), kGreenColor);
    });
    // The point lies 8 below the centre, within the radius of 10. The next, at (20, 20), is about
    // 11.3 away and so outside.
    EXPECT_TRUE(picture.Shows(12, 20, kRed));
    EXPECT_TRUE(picture.Shows(20, 20, kBlack));
    // The middles of the four edges; the box is drawn as an outline, so its centre stays black.
    for (const auto [x, y] : {Vector2I{40, 10}, {40, 30}, {30, 20}, {50, 20}}) {
        EXPECT_TRUE(picture.Shows(x, y, kGreen));
    }
    EXPECT_TRUE(picture.Shows(40, 20, kBlack));
}

// Paints 40 by 40 units whatever its mask, so what is missing from the picture has been clipped by
// the device.
struct PaintedBox : test::Box {
    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum) override {
        device.DebugRect({0, 0, 40, 40}, {}, params.modelViewProjection, color);
    }

    Color color;
};

TEST_F(DeviceTest, aSceneClipsOnlyItsMaskedNodes) {
    const auto scene = MakeRef<Timeline>();
    const auto add = [&](RealFloat x, const Color& color, bool masked) {
        const auto box = test::Add<PaintedBox>(*scene);
        box->Position = {x, 0, 0};
        box->color = color;
        if (masked) {
            box->AddMask(test::MakeMask({0, 0, 10, 10}));
        }
    };
    add(40, kBlueColor, true);  // in front
    add(20, kGreenColor, false);
    add(0, kRedColor, true);

    const test::Picture picture = engine.DrawFrame(*scene);
    EXPECT_TRUE(picture.Shows(5, 5, kRed));
    // Within the red box but below its mask.
    EXPECT_TRUE(picture.Shows(5, 15, kBlack));
    EXPECT_TRUE(picture.Shows(45, 5, kBlue));
    // The blue box is in front here but its mask ends at row 10, so the unmasked green one behind
    // it shows.
    EXPECT_TRUE(picture.Shows(45, 15, kGreen));

    // Drawn after the scene, without a mask, and read at a place that no box covers.
    Fill(kSurface, kRedColor);
    EXPECT_TRUE(engine.Read().Shows(60, 44, kRed)) << "the scene's last mask still clips";
}

// Draws nothing: it hands back the target's own texture, whose size then tells how large the
// target was made, and keeps the rectangle it was asked for.
struct SnapshotTimeline : Timeline {
    Vector3 GetBaseSize() const override { return {10, 20, 0}; }
    void RenderToSnapshot(GraphicsDevice&, Framebuffer& target, Ref<Texture>& picture,
                          const SnapshotRequestInfo& request) override {
        picture = target.GetColorTexture();
        rectangle = request.rectangle;
    }

    RectangleI rectangle;
};

TEST_F(DeviceTest, everySnapshotIsAnsweredAtItsScaleOrWithNothing) {
    const test::CapturedTraces traces;
    const auto timeline = MakeRef<SnapshotTimeline>();
    std::vector<SizeI> sizes;
    const auto note = [&](Ref<Texture> picture) { sizes.push_back(picture ? picture->GetDimensions() : SizeI{}); };
    // Scale 2 turns the base size of 10 by 20 into 20 by 40, and the rectangle into {2, 4, 6, 8}.
    Timeline::AddPendingSnapshotTimeline(timeline, note, {1, 2, 3, 4}, 2, ReadPixelsMode::TopDown);
    // Scale 0 asks for a target of 0 by 0, which cannot be made. The callback must still run, with
    // a null picture, or its caller would wait for ever.
    Timeline::AddPendingSnapshotTimeline(timeline, note, {}, 0, ReadPixelsMode::TopDown);

    Device().ProcessPendingRendering(PendingRenderingMode::SnapshotsOnly);
    EXPECT_THAT(sizes, ElementsAre(SizeI{20, 40}, SizeI{}));
    EXPECT_EQ(timeline->rectangle, (RectangleI{2, 4, 6, 8}));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Failed to create FBO fmt: 6 w: 0 h: 0"));
}

TEST_F(DeviceTest, whatOutlivesADeviceDrawsOnTheNextAndDeletesNothingOfIt) {
    MaterialProperty material = MakeMaterial(materials::kSolid);
    material.SetFragmentParameter(blocks::kDiffuseColor, kRedColor);
    PlacedNode node(engine.PixelsToClipSpace());
    SpriteRenderObjectGL2 sprite;
    sprite.item = MakeItem({32, 0, 64, 48}, MakeTexture({kBlue}));
    const auto draw = [&] {
        DrawWithMaterial(material, kSurface);
        DrawWithPolicy(ShaderPolicyType::Sprite, node, sprite);
    };
    engine.Draw(draw);

    // The material, the item and its texture live on from the old device and are used again on the
    // new one.
    engine.RestartDevice();
    // The old texture is kept alive until the new one has its GL name. If letting go of it deleted
    // that name, the last draw would lose its green.
    Ref<Texture> old = std::exchange(sprite.item->texture, MakeTexture({kGreen}));
    engine.Draw(draw);  // the new texture gets the GL name that the old one had
    old.reset();
    const test::Picture picture = engine.Draw(draw);
    EXPECT_TRUE(picture.Shows(10, 10, kRed));
    EXPECT_TRUE(picture.Shows(40, 10, kGreen));
}

std::vector<std::string> s_calls;

// Records '+' and the name when set up, '-' and the name when shut down; the second argument is
// what the set-up reports.
template <char name, bool succeeds>
constexpr StaticResources kResources = {[](GraphicsDeviceGL2&) {
                                            s_calls.push_back({'+', name});
                                            return succeeds;
                                        },
                                        [] { s_calls.push_back({'-', name}); }};

TEST_F(DeviceTest, aFailedStartShutsDownWhatItHasSetUp) {
    // The fixture's own device has to go first, so that the check for no current device below is
    // about the one that failed.
    engine.StopDevice();
    s_calls.clear();
    {
        GraphicsDeviceGL2 device({kResources<'a', true>, kResources<'b', false>, kResources<'c', true>});
        EXPECT_FALSE(device.Initialize(MakeRef<OffScreenWindow>(8, 8), DeviceFormat::RGB888, {8, 8}, 0, {}));
    }
    // The failed resource is shut down too, in reverse order, and the third is never touched. The
    // device is destroyed by now, so a second shutdown from its destructor would also be in the
    // list.
    EXPECT_THAT(s_calls, ElementsAre("+a", "+b", "-b", "-a"));
    EXPECT_EQ(GraphicsDeviceGL2::GetGraphicsDevice(), nullptr);
}

// Vendor and renderer must both match: the third pair has the renderer of the first under another
// vendor. The model number counts as well, as the second pair shows.
TEST(GpuInfoTest, knowsAGpuByBothItsNames) {
    EXPECT_TRUE(GpuInfo::Identify("Qualcomm", "Adreno (TM) 330").IsAdreno());
    EXPECT_FALSE(GpuInfo::Identify("Qualcomm", "Adreno (TM) 420").IsAdreno());
    EXPECT_FALSE(GpuInfo::Identify("Mesa", "Adreno (TM) 330").IsAdreno());
    EXPECT_TRUE(GpuInfo::Identify("NVIDIA Corporation", "NVIDIA Tegra 3").IsTegra());
}

}
}
