/*
 * Draws small scenes of static and skinned meshes with the GL2 device and checks single pixels or
 * whole pictures. The fixture holds one engine and one scene of the same size; a test fills the
 * scene, often sends it through Reload so that it comes from file bytes, and takes pictures with
 * Frame. Positions are pixels with y downwards, and a larger z is nearer to the viewer. Quadrant
 * textures are red and green above, blue and white below, so one pixel tells which part of a face
 * landed there. The later tests bend a nested timeline through a hidden mesh.
 */
#include "content/LibraryManager.h"
#include "content/Loading.h"
#include "core/statistics/Statistics.h"
#include "gl2/drawables/meshes/SkeletalMeshGL2.h"
#include "gl2/drawables/meshes/StaticMeshGL2.h"
#include "scene/FindNode.h"
#include "scene/lights/AmbientLight.h"
#include "scene/lights/ParallelLight.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Materials.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"

namespace morvik::tilano {
namespace {

using namespace test;
using namespace test::colors;

constexpr int kWidth = 320;
constexpr int kHeight = 240;

// One texel is enough: whatever coordinates a mesh has, it takes this colour.
Ref<Texture> Plain(uint32_t color) {
    return MakePlainTexture(1, 1, color);
}

class MeshGL2Test : public ::testing::Test {
protected:
    Ref<StaticMeshInstance> AddTexturedCube(const Vector3& centre, RealFloat side, const Ref<Texture>& texture) {
        const auto cube = AddCube(*scene, centre, side);
        cube->MaterialInstance.SetTexture(blocks::kDiffuseMap, texture);
        return cube;
    }

    // It shines into the screen and to the right, at 45 degrees.
    void AddSun(RealFloat leftInShadow) {
        // A point at height z throws its shadow z pixels to the right on the plane z = 0. The
        // argument is the share of light left in the shadow: 0.5 turns white into 0x80, and 0
        // turns it black.
        const auto light = AddNode<ParallelLight>(scene, u"Sun");
        Quaternion slant;
        slant.BuildLookAt({0, 0, 1}, {1, 0, -1});
        light->Rotation = slant;
        light->CastsShadows = true;
        light->ShadowDarkness = leftInShadow;
    }

    // A deformable timeline of 200 by 40 pixels, whose right end hangs 100 lower while that track is on.
    Ref<SyncAnimTrack> AddBendablePage() {
        const auto page = MakeScene(200, 40, scene);
        page->Deformable = true;
        // Two bones of 100 pixels cover the 200 of the page. The limb is hidden because it only
        // lends its shape; what shows is the picture of the nested scene added below.
        const auto limb = AddSkinned(*page, MakeLimb(100, 40));
        limb->Visible = false;
        AddSprite(*MakeScene(200, 40, page), {0, 0, 200, 40}, MakeQuadrants(200, 40));
        // One frame with an entry for each bone: the first stays put, the second goes down by 100.
        return AddTrack<SyncAnimTrack>(*limb, MakeAnimation({{{}, {.translation = {0, 100, 0}}}}));
    }

    // From here on the scene, and all its assets, are those of its file.
    void Reload() {
        // The bytes must be taken before the libraries are emptied. Emptying them keeps the loaded
        // scene from finding assets that the old one registered. Nodes a test kept from before
        // belong to the old scene, so they have to be fetched again from the new one.
        const std::string bytes = SceneBytes(*scene);
        LibraryManager::Instance().ClearAllLibraries();
        scene = LoadScene(bytes);
        ASSERT_TRUE(scene);
    }

    // Zero seconds leave the time where it is, so pictures of successive calls can be compared.
    Picture Frame(RealFloat seconds = 0) {
        Statistics::Instance().BeginFrame();
        return engine.DrawFrame(*scene, seconds);
    }

    // Declared before the scene, so it is built first and destroyed last; the fixture lets go of
    // its nodes while the engine still exists.
    GraphicsEngine engine{kWidth, kHeight};
    Ref<Timeline> scene = MakeScene(kWidth, kHeight);
};

// The plain cube is added first but lies behind: its front face is at z = -30, that of the small
// cube at z = 30. The small one covers x 130 to 190 and y 90 to 150, the plain one 90 to 230 and
// 50 to 190, so (110, 120) sees only the plain one.
TEST_F(MeshGL2Test, theNearerOfTwoMeshesShowsItsFrontWhateverTheirOrder) {
    AddTexturedCube({160, 120, -100}, 140, Plain(0x808000ff));
    AddTexturedCube({160, 120, 0}, 60, MakeQuadrants(32, 32));
    Reload();

    const Picture picture = Frame();
    EXPECT_TRUE(picture.Shows(140, 100, kRed));
    EXPECT_TRUE(picture.Shows(180, 140, kWhite));
    EXPECT_TRUE(picture.Shows(110, 120, 0x808000ff));
    // The depth test is for the meshes alone; left on, it would also decide about whatever is
    // drawn next.
    EXPECT_FALSE(engine.Device().IsDepthTestEnabled());

    // After a restart the same scene has to build its device resources again, without being
    // reloaded.
    engine.RestartDevice();
    EXPECT_TRUE(Frame().Matches(picture));

    // With its front faces culled, the small cube shows the inside of its far face, where blue
    // stands at the upper left instead of red. The plain cube has to go, as it lies behind that
    // face.
    tilano_cast<MeshInstance>(scene->GetChildren().back())->SetCullMode(CullMode::Front);
    scene->Detach(scene->GetChildren().front());
    EXPECT_TRUE(Frame().Shows(140, 100, kBlue)) << "the far face, from inside";
}

TEST_F(MeshGL2Test, changedVerticesShowAtTheNextDraw) {
    // The cube spans x 140 to 180, so 200 is outside it. Tripling x about the centre makes that
    // 100 to 220.
    const Ref<StaticMesh> mesh = AddTexturedCube({160, 120, 0}, 40, Plain(kGreen))->GetMesh();
    EXPECT_TRUE(Frame().Shows(200, 120, kBlack));

    for (Vector3& vertex : mesh->Vertices.Reference()) {
        vertex.x *= 3;
    }
    // Writing to the lists alone is not enough; this call makes the next draw take up the new
    // vertices.
    mesh->UpdateVertices();
    EXPECT_TRUE(Frame().Shows(200, 120, kGreen));

    const CapturedTraces traces;
    // Fewer vertices than before, with indices to match. Relative to the centre (160, 120), the
    // pixel (170, 190) is at (10, 70) and inside, since 10 + 70 < 100; (150, 120) is at -10 and
    // outside.
    mesh->Vertices = {{0, 0, 0}, {100, 0, 0}, {0, 100, 0}};
    mesh->TextureCoords = List<Vector2>(3);
    mesh->Indices = {0, 1, 2};
    mesh->UpdateVertices();
    const Picture triangle = Frame();
    EXPECT_TRUE(triangle.Shows(170, 190, kGreen));
    EXPECT_TRUE(triangle.Shows(150, 120, kBlack));
    // A list of the wrong length is reported once, and the mesh is drawn all the same.
    EXPECT_EQ(traces.Count("does not fit its vertices"), 1u) << "the normals are still the cube's";
}

TEST_F(MeshGL2Test, eachSetOfCoordinatesAndTangentsReachesItsInput) {
    using namespace graph;
    const auto cube = AddCube(*scene, {160, 120, 0}, 40);
    StaticMesh& mesh = *cube->GetMesh();
    mesh.UVSetCount = 2;
    const size_t count = mesh.Vertices.Value().size();
    // Sets lie one after the other, not interleaved: entry `count + vertex` belongs to the second
    // set of that vertex.
    mesh.TextureCoords = List<Vector2>(2 * count);
    mesh.Tangents = List<Vector4>(2 * count);
    for (size_t vertex = 0; vertex < count; ++vertex) {
        // A quarter across and three quarters down is the middle of the blue quadrant.
        mesh.TextureCoords.Reference()[count + vertex] = {0.25f, 0.75f};
        mesh.Tangents.Reference()[vertex] = {0, 1, 0, 1};
        mesh.Tangents.Reference()[count + vertex] = {1, 1, 1, 1};
    }

    const Ref<MaterialTextureSlot> slot = TextureSlot(blocks::kDiffuseMap);
    const auto position = Transformed(u"Projected", VertexUniform<Matrix4>(blocks::kWorldToView),
                                      Homogeneous(PerVertex<Vector3>(blocks::kPosition)));
    const std::pair<Vector4Expression, uint32_t> cases[] = {
        {Sample(u"Texel", *slot, Interpolated(u"Second", PerVertex<Vector2>(u"UV1_in"))), kBlue},
        {Interpolated(u"First", PerVertex<Vector4>(u"Tangent0_in")), kGreen},
        {Interpolated(u"Second", PerVertex<Vector4>(u"Tangent1_in")), kWhite},
    };
    // Each case has a material with an id of its own, counted from 1, which also names the case
    // that fails.
    for (uint32_t id = 0; const auto& [color, expected] : cases) {
        cube->MaterialInstance.SetMaterial(MakeMaterial(position, color, ++id));
        cube->MaterialInstance.SetTexture(blocks::kDiffuseMap, MakeQuadrants(32, 32));
        EXPECT_TRUE(Frame().Shows(170, 110, expected)) << id;
    }
}

TEST_F(MeshGL2Test, copiesOfDrawnMeshesHaveBuffersOfTheirOwn) {
    const auto cube = AddTexturedCube({160, 120, 0}, 40, MakeQuadrants(32, 32));
    const auto limb = AddSkinned(*scene, MakeLimb(50, 40));
    limb->MaterialInstance.SetTexture(NameHash("Map2"), MakeQuadrants(32, 32));
    AddTrack<AsyncAnimTrack>(*limb, MakeAnimation({{{}, {.translation = {0, 50, 0}}}}))->SetPlaybackPercentage(0);
    const Picture originals = Frame();

    // The originals have been drawn by now, so they have buffers when they are copied. The
    // instances then let go of them, and so does the library below; a copy that relied on its
    // original's buffers could not give the same picture.
    cube->SetMesh(MakeRef<StaticMeshGL2>(static_cast<const StaticMeshGL2&>(*cube->GetMesh())));
    limb->SetMesh(MakeRef<SkeletalMeshGL2>(static_cast<const SkeletalMeshGL2&>(*limb->GetMesh())));
    LibraryManager::Instance().GetCurrentMeshLibrary().Clear();
    EXPECT_TRUE(Frame().Matches(originals));
}

// On screen the cube covers 100 to 140 both ways, after the timeline's shift of 20. Its depths of
// 30 to 70 throw the shadow to x 130 to 210, y 100 to 140. So (190, 120) is shaded, while 215 is
// past its end and 95 above it.
TEST_F(MeshGL2Test, aLitMeshCastsAShadowWhereverItsTimelineStands) {
    AddSun(0.5f);
    AddNode<AmbientLight>(scene, u"Sky")->Intensity = 0.25f;

    const auto cube = AddTexturedCube({100, 100, 50}, 40, MakeQuadrants(32, 32));
    cube->CastsShadows = true;
    cube->AcceptsLights = true;
    cube->SpecularIntensity = 0;
    const auto floor = AddSprite(*scene, {0, 0, 280, 200}, Plain(kWhite));
    floor->AcceptsShadows = true;
    scene->Position = {20, 20, 0};
    Reload();

    for (const DeviceDrawMode mode : {DeviceDrawMode::BackToFront, DeviceDrawMode::FrontToBack}) {
        engine.RestartDevice();
        engine.Device().SetDrawMode(mode);
        const Picture picture = Frame();
        // Ambient 0.25 plus the cosine of 45 degrees, 0.707, gives 0.957 of the white quadrant:
        // 244, or 0xf4. Specular light is off so that nothing is added to this.
        EXPECT_TRUE(picture.Shows(123, 132, 0xf4f4f4ff)) << "lit at 45 degrees";
        EXPECT_TRUE(picture.Shows(190, 120, 0x808080ff));
        EXPECT_TRUE(picture.Shows(215, 120, kWhite));
        EXPECT_TRUE(picture.Shows(190, 95, kWhite));
        EXPECT_TRUE(picture.Shows(60, 120, kWhite));
    }
}

// The card covers 100 to 140 and stands 60 high, so its shadow covers x 160 to 200. The floor lies
// under all of it and casts too; if its depth replaced the card's, the shadow at 180 would be
// lost.
TEST_F(MeshGL2Test, theCasterNearestTheLightCountsWhateverTheirOrder) {
    AddSun(0);
    const auto floor = AddSprite(*scene, {0, 0, kWidth, kHeight}, Plain(kWhite));
    floor->CastsShadows = true;
    floor->AcceptsShadows = true;
    const auto card = AddSprite(*scene, {100, 100, 140, 140}, kRed);
    card->Position.SetZ(60);
    card->CastsShadows = true;

    const bool usedDepthBuffer = GraphicsDevice::GetUseDepthBuffer();
    for (const bool hasDepthBuffer : {true, false}) {
        GraphicsDevice::SetUseDepthBuffer(hasDepthBuffer);
        const Picture picture = Frame();
        EXPECT_TRUE(picture.Shows(180, 120, kBlack)) << hasDepthBuffer;
        EXPECT_TRUE(picture.Shows(220, 120, kWhite)) << "the floor does not shade itself";
    }
    // The setting is static and outlives this test, so it gets its former value back.
    GraphicsDevice::SetUseDepthBuffer(usedDepthBuffer);
}

// The card is at 100 to 140 on screen, as the page is shifted by 20, and its shadow at 160 to 200.
// Freezing the page must not move it.
TEST_F(MeshGL2Test, aShadowFallsOnTheSamePlaceInAFreezeFrameAndThroughACamera) {
    AddSun(0);
    const auto page = MakeScene(280, 200, scene);
    page->Position = {20, 20, 0};
    AddSprite(*page, {0, 0, 280, 200}, Plain(kWhite))->AcceptsShadows = true;
    const auto card = AddSprite(*page, {80, 80, 120, 120}, kRed);
    card->Position.SetZ(60);
    card->CastsShadows = true;

    for (const bool frozen : {false, true}) {
        page->Frozen = frozen;
        const Picture picture = Frame();
        EXPECT_TRUE(picture.Shows(180, 120, kBlack)) << frozen;
        EXPECT_TRUE(picture.Shows(220, 120, kWhite)) << frozen;
    }
    page->Frozen = false;
    const auto camera = AddNode<Camera>(scene, u"Camera");
    // The camera takes in twice the width and height, so everything halves: (180, 120) is seen at
    // (90, 60) and (220, 120) at (110, 60).
    camera->SetupDistance(1000, 2 * kWidth, 2 * kHeight);
    scene->TwoDimension = false;
    const Picture picture = Frame();
    EXPECT_TRUE(picture.Shows(90, 60, kBlack));
    EXPECT_TRUE(picture.Shows(110, 60, kWhite));
}

TEST_F(MeshGL2Test, verticesLandWhereTheirBonesPutThem) {
    for (const uint32_t influences : {1, 2, 3, 4}) {
        SCOPED_TRACE(influences);
        // From two influences on, the first bone holds half of the far end. The second bone is
        // then lowered by 100 / (1 - 0.5) = 200, of which half takes effect, so the far end lands
        // 100 lower in each round.
        const RealFloat share = influences == 1 ? 0 : 0.5f;
        scene = MakeScene(kWidth, kHeight);
        const auto limb = AddSkinned(*scene, MakeLimb(100, 40, influences, share));
        limb->MaterialInstance.SetTexture(NameHash("Map2"), MakeQuadrants(64, 64));
        const auto bend = MakeAnimation({{{.translation = {20, 10, 0}}, {.translation = {0, 100 / (1 - share), 0}}}});
        AddTrack<AsyncAnimTrack>(*limb, bend)->SetEnabledByDefault(true);
        Reload();

        const Picture picture = Frame();
        EXPECT_TRUE(picture.Shows(21, 11, kRed));
        EXPECT_TRUE(picture.Shows(18, 11, kBlack));
        // The second bone also follows the first, by (20, 10). The right end thus reaches x = 220
        // and covers y 110 to 150, which leaves 105 empty.
        EXPECT_TRUE(picture.Shows(218, 111, kGreen));
        EXPECT_TRUE(picture.Shows(218, 146, kWhite));
        EXPECT_TRUE(picture.Shows(218, 105, kBlack));
    }
}

TEST_F(MeshGL2Test, aCloneStandsWhereItsTrackStarts) {
    const auto limb = AddSkinned(*scene, MakeLimb(100, 40));
    limb->MaterialInstance.SetTexture(NameHash("Map2"), MakeQuadrants(64, 64));
    const auto track = AddTrack<AsyncAnimTrack>(*limb, MakeAnimation({{{}, {}}, {{}, {.translation = {0, 100, 0}}}}));
    track->SetEnabledByDefault(true);
    // Of two frames the second begins at one half, so the end already hangs the full 100 lower and
    // covers y 100 to 140. A clone that lost this start would lie straight, with nothing at 105.
    track->SetDefaultPlaybackPercentage(0.5f);
    Reload();

    const Picture loaded = Frame();
    EXPECT_TRUE(loaded.Shows(198, 105, kGreen));
    scene = tilano_cast<Timeline>(scene->CloneRecursive());
    EXPECT_TRUE(Frame().Matches(loaded));
}

TEST_F(MeshGL2Test, drawingAidsShowBonesNormalsAndTracks) {
    const auto limb = AddSkinned(*scene, MakeLimb(50, 40));
    // The half pixel puts the lines on pixel centres. The second bone starts at x = 150.5 and,
    // lowered by 30, at y = 130.5.
    limb->Position = {100.5f, 100.5f, 0};
    auto& mesh = static_cast<SkeletalMeshGL2&>(*limb->GetMesh());
    mesh.Normals = List<Vector3>(mesh.Vertices.Value().size(), {10, 0, 0});
    const auto lowered = MakeAnimation({{{}, {.translation = {0, 30, 0}}}});
    AddTrack<AsyncAnimTrack>(*limb, lowered)->SetPlaybackPercentage(0.5f);
    Frame();

    GraphicsDeviceGL2& device = engine.Device();
    const Picture bones = engine.Draw([&] { mesh.DebugMesh(device, limb->GetWorldMatrix(), limb->GetBoneSpaces()); });
    // Red runs along the bone's x axis and green along its y axis; at 163 the red one has already
    // ended.
    EXPECT_TRUE(bones.Shows(155, 130, kRed));
    EXPECT_TRUE(bones.Shows(150, 135, kGreen));
    EXPECT_TRUE(bones.Shows(163, 130, kBlack));

    const Picture normals =
        engine.Draw([&] { mesh.DebugNormals(device, limb->GetWorldMatrix(), limb->GetBoneSpaces()); });
    // The mesh ends at x = 200.5, so only the line of a normal can reach 205. It starts from the
    // lowered corner, hence nothing at y = 100.
    EXPECT_TRUE(normals.Shows(205, 130, kWhite));
    EXPECT_TRUE(normals.Shows(205, 100, kBlack));

    const Picture bars = engine.Draw([&] { limb->DebugAnimTracks(device); });
    EXPECT_TRUE(bars.Shows(140, 61, kGreen));
    EXPECT_TRUE(bars.Shows(160, 61, kBlack)) << "half way through";
    EXPECT_TRUE(bars.Shows(200, 55, kBlue));
    EXPECT_TRUE(bars.Shows(200, 50, kWhite));
}

TEST_F(MeshGL2Test, aDeformableTimelineBendsItsSourceWhileATrackIsOn) {
    // The times below add up to 0, 2, 3, 4, 8 and 9, and the track is on from 2 until just before
    // 8.
    Animate(AddBendablePage()->AnimationEnabled, 0, 20, [](RealFloat frame) { return frame >= 2 && frame < 8; });
    Reload();

    for (const bool cloned : {false, true}) {
        SCOPED_TRACE(cloned);
        // The second round clones a scene that has already bent and gone back, then starts over at
        // frame 0.
        scene = cloned ? tilano_cast<Timeline>(scene->CloneRecursive()) : scene;
        scene->SetFrame(0);
        const Picture flat = Frame();
        EXPECT_TRUE(flat.Shows(198, 5, kGreen));
        EXPECT_TRUE(Frame(2).Matches(flat)) << "no blank frame while the snapshot is taken";

        Frame(1);
        const Picture bent = Frame(1);
        EXPECT_TRUE(bent.Shows(5, 5, kRed));
        EXPECT_TRUE(bent.Shows(198, 5, kBlack));
        EXPECT_TRUE(bent.Shows(198, 105, kGreen));

        Frame(4);
        EXPECT_TRUE(Frame(1).Matches(flat));
    }
}

TEST_F(MeshGL2Test, aDeformableTimelineBendsFromTheStartWhenATrackIsOnAlready) {
    AddBendablePage()->AnimationEnabled = true;
    Reload();
    // This first draw may still show the source unbent; only the next one is checked.
    Frame();
    EXPECT_TRUE(Frame().Shows(198, 105, kGreen));
}

TEST_F(MeshGL2Test, aDeformableTimelineThatIsReadAnewBendsToo) {
    AddBendablePage()->AnimationEnabled = true;
    const Ref<Timeline> page = tilano_cast<Timeline>(scene->GetChildren().front());
    const TemporaryFolder folder;
    // Only the page is written, not the scene around it. Reading it back goes into the same page
    // object, which the scene still holds and draws.
    const String path(folder.Write("page.tln", SceneBytes(*page)).string());
    ASSERT_TRUE(ReloadTimeline(page, path, {}, /*prepare=*/true, /*applyLayout=*/false));
    Frame();
    EXPECT_TRUE(Frame().Shows(198, 105, kGreen));
}

TEST_F(MeshGL2Test, aCopyOfABentTimelineGoesBackToItsSourceToo) {
    Animate(AddBendablePage()->AnimationEnabled, 0, 20, [](RealFloat frame) { return frame < 8; });
    Reload();
    Frame();
    Frame();
    scene = tilano_cast<Timeline>(scene->CloneRecursive());
    Frame();
    // With the sprite hidden the source is empty. Once the track goes off, red at (5, 5) could
    // only come from the picture taken for bending.
    FindNode<Sprite>(scene, u"Sprite")->Visible = false;
    Frame(8);
    EXPECT_TRUE(Frame().Shows(5, 5, kBlack)) << "no longer the picture of it";
}

TEST_F(MeshGL2Test, aDeformableTimelineWithoutAMeshDoesNotLoad) {
    const CapturedTraces quiet;
    // No mesh here could lend its shape, unlike in AddBendablePage, so the load has to fail.
    scene->Deformable = true;
    EXPECT_FALSE(Reloaded(*scene));
}

}
}
