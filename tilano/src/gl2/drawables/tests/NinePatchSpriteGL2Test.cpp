/*
 * Draws nine-patch sprites, stretched and tiled, and checks pixels of their corners, middles and
 * surroundings. Most tests run once for each drawing road, on a fixture with a 60 by 40 patch in
 * front of a backdrop; the effects and the PNG file have tests with engines and scenes of their
 * own. They mostly share one generated texture whose colours tell corner, left half and right half
 * apart. Children added earlier are in front, so backdrops are added last.
 */
#include "gl2/drawables/tests/DrawingRoads.h"

#include "drawables/effects/LayerBlendEffect.h"
#include "drawables/effects/LinearWipeEffect.h"
#include "drawables/ninepatch/NinePatchInfoExtractor.h"
#include "graphics/Image.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/SceneFiles.h"
#include "testing/java/BridgeTest.h"

namespace morvik::tilano {
namespace {

using namespace test;
using namespace test::colors;

constexpr uint32_t kBackdrop = 0x804020ff;

// Of 12 x 12 texels. The corners are blue with a clear tip; between them lie a red and a green stripe.
uint32_t FrameAt(int x, int y) {
    // The distance to the nearer edge, 0 to 5; from 4 on, a place is in the middle. There x
    // decides, or y where x is not in the middle: (5, 0) is red, (0, 6) green, (3, 3) blue and
    // (11, 0) clear.
    const auto fromEdge = [](int place) { return std::min(place, 11 - place); };
    if (fromEdge(x) >= 4 || fromEdge(y) >= 4) {
        return (fromEdge(x) >= 4 ? x : y) < 6 ? kRed : kGreen;
    }
    return fromEdge(x) + fromEdge(y) == 0 ? 0 : kBlue;
}

// Expects a patch of 60 by 40 at the origin and checks its upper left and lower right corners, 4
// by 4 pixels each. The backdrop must show through the clear tips and right beyond the edge at x =
// 60.
void ExpectUnchangedCorners(const Picture& picture) {
    for (int y = 0; y < 4; ++y) {
        for (int x = 0; x < 4; ++x) {
            const uint32_t color = x + y == 0 ? kBackdrop : kBlue;
            EXPECT_TRUE(picture.Shows(x, y, color));
            EXPECT_TRUE(picture.Shows(59 - x, 39 - y, color));
        }
    }
    EXPECT_TRUE(picture.Shows(60, 20, kBackdrop));
}

class NinePatchRoadTest : public RoadTest {
protected:
    // Member initialisers run before this body, so the patch is already in the scene and the
    // backdrop goes behind it.
    NinePatchRoadTest() { AddSprite(*scene, {0, 0, 64, 48}, kBackdrop); }

    Ref<NinePatchSprite> patch = AddNinePatch(*scene, {60, 40}, MakeTexture(12, 12, FrameAt), {{4, 4}});
};

INSTANTIATE_TEST_SUITE_P(, NinePatchRoadTest, kAllRoads, NameOfRoad);

TEST_P(NinePatchRoadTest, stretchesBetweenItsCornersAlsoWhenScaled) {
    patch->Size = {30, 20};
    // Twice 30 by 20 fills the same 60 by 40, yet the corners stay 4 pixels wide: the sprite's own
    // scale must not magnify them.
    patch->Scale = {2, 2, 1};
    const Picture picture = engine.DrawFrame(*Reloaded(*scene));
    ExpectUnchangedCorners(picture);
    // The 4 middle texels are spread over 52 pixels, 13 each, so red gives way to green at x = 30.
    EXPECT_TRUE(picture.Shows(18, 2, kRed));
    EXPECT_TRUE(picture.Shows(41, 2, kGreen));
}

TEST_P(NinePatchRoadTest, tilesBetweenItsCorners) {
    patch->Mode = NinePatchMode::Tile;
    const Picture picture = engine.DrawFrame(*Reloaded(*scene));
    ExpectUnchangedCorners(picture);
    for (int x = 4; x < 56; ++x) {
        // The middle holds 13 whole tiles of 4 pixels, and the first begins at 4, so x % 4 is the
        // place within a tile.
        EXPECT_TRUE(picture.Shows(x, 20, x % 4 < 2 ? kRed : kGreen));
    }
}

TEST_P(NinePatchRoadTest, showsNothingOfItsFrameBetweenMagnifiedTiles) {
    const auto isInside = [](int place) { return place >= 4 && place < 8; };
    const auto plate = MakeTexture(12, 12, [&](int x, int y) { return isInside(x) && isInside(y) ? kWhite : kBlack; });
    scene = MakeScene(64, 48);
    // Scaling the scene magnifies the corners as well: they take 16 pixels, and so does each tile.
    // Filtering at the seams, such as x = 32, must not mix in the black texels next to the white
    // middle.
    scene->Scale = {4, 4, 1};
    AddNinePatch(*scene, {60, 40}, plate, {{4, 4}})->Mode = NinePatchMode::Tile;

    const Picture picture = engine.DrawFrame(*Reloaded(*scene));
    EXPECT_TRUE(picture.Shows(15, 40, kBlack));
    for (int x = 16; x < 64; ++x) {
        EXPECT_TRUE(picture.Shows(x, 40, kWhite));
    }
}

TEST_P(NinePatchRoadTest, fadesAsAWhole) {
    patch->Opacity = 0.5f;
    const Picture picture = engine.DrawFrame(*scene);
    // Half of blue and half of the backdrop: 0x80 gives 0x40, 0x40 gives 0x20, and 0xff with 0x20
    // gives 0x90.
    EXPECT_TRUE(picture.Shows(2, 2, 0x402090ff));
    EXPECT_TRUE(picture.Shows(18, 20, 0xc02010ff));
}

TEST_P(NinePatchRoadTest, drawsMoreIndicesThanSixteenBitsCount) {
    patch->Mode = NinePatchMode::Tile;
    patch->Size = {440, 440};
    // Puts the lower right corner of the patch at (60, 40). The pixel (52, 37) is then (432, 437)
    // within it, the red start of the last tile on the bottom edge. The middle alone has 108 x 108
    // tiles, which at six indices each makes 69984.
    patch->Position = {60 - 440, 40 - 440, 0};
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(52, 37, kRed));
    EXPECT_GT(patch->GetIndices().size(), 65535u);
}

// The built-in program knows no such effects.
TEST(NinePatchEffects, uncoverWhatIsBehindAnOpaquePatchInBothDrawOrders) {
    GraphicsEngine engine;
    for (const DeviceDrawMode order : {DeviceDrawMode::BackToFront, DeviceDrawMode::FrontToBack}) {
        engine.Device().SetDrawMode(order);
        const Ref<Timeline> scene = MakeScene(64, 48);
        const auto add = [&](int x) {
            const auto patch = AddNinePatch(*scene, {20, 20}, MakePlainTexture(12, 12, kGreen), {{4, 4}});
            patch->Position = Vector3{static_cast<RealFloat>(x), 0, 0};
            return patch;
        };
        // A complete wipe leaves nothing of the patch. Its texture is opaque, but drawn front to
        // back it still must not keep the backdrop from being drawn.
        AddEffect<LinearWipeEffect>(*add(0), [](auto& wipe) { wipe.Completion = 100; });
        AddEffect<LayerBlendEffect>(*add(20), [](auto& layer) { layer.BlendMode = BlendMode::Add; });
        AddSprite(*scene, {0, 0, 64, 48}, kBackdrop);

        const Picture picture = engine.DrawFrame(*scene);
        EXPECT_TRUE(picture.Shows(10, 10, kBackdrop));
        // Green added to the backdrop: 0x80 and 0x20 stay, while 0x40 + 0xff stops at 0xff.
        EXPECT_TRUE(picture.Shows(30, 10, 0x80ff20ff));
    }
}

using NinePatchFileTest = BridgeTest;

TEST_F(NinePatchFileTest, aPngKeepsItsCornersStretchedAndTiled) {
    GraphicsEngine engine;
    const TemporaryFolder folder;
    const std::string path = folder / "frame.9.png";
    // Opens the file anew at each call, since its contents change between the calls.
    const auto open = [&] {
        return dynamic_pointer_cast<const Image>(IImage::Open(StringUTF8(path.c_str()))->Get())->GetBitmap();
    };
    ASSERT_TRUE(engine.DrawTexture(*MakeTexture(12, 12, FrameAt)).SavePng(path));
    // As first saved, the picture has no spans, so there is nothing to extract.
    EXPECT_FALSE(NinePatchInfoExtractor::ExtractNinePatchInfo(open()));
    ASSERT_TRUE(RunJava("com.korvi.testing.NinePatches", "addSpans", {path, "4", "8"}));

    // At x = 18 the stretched middle is still in its red half, while tiles have 18 % 4 = 2, the
    // first green pixel.
    for (const auto& [mode, atTheLeft] : {std::pair{NinePatchMode::Stretch, kRed}, {NinePatchMode::Tile, kGreen}}) {
        const Ref<Timeline> scene = MakeScene(64, 48);
        const auto patch = AddNode<NinePatchSprite>(scene, u"Frame");
        patch->Size = {60, 40};
        patch->Mode = mode;
        patch->SetTexture(Texture::CreateTextureFromJavaBitmap(open()));
        patch->SetNinePatchInfo(NinePatchInfoExtractor::ExtractNinePatchInfo(open()));
        AddSprite(*scene, {0, 0, 64, 48}, kBackdrop);

        const Picture picture = engine.DrawFrame(*scene);
        ExpectUnchangedCorners(picture);
        EXPECT_TRUE(picture.Shows(18, 20, atTheLeft));
    }
}

}
}
