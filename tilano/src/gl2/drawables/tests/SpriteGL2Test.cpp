/*
 * Draws small scenes of sprites and checks the pixels that come out, and at times the number of
 * draw calls. The tests of the first group run once for each road of drawing and often send the
 * scene through a file before they draw it. The second group sets batching, culling and the order
 * of drawing on the device itself, and compares the picture or the count before and after. The
 * last group measures where an edge lies to a fraction of a pixel. Throughout, siblings added
 * earlier lie in front, so a backdrop is added last.
 */
#include "gl2/drawables/SpriteGL2.h"

#include "drawables/effects/ColorAdjustEffect.h"
#include "drawables/effects/ColorBlendEffect.h"
#include "gl2/drawables/tests/DrawingRoads.h"
#include "graphics/GraphicsStatistics.h"
#include "scene/lights/AmbientLight.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"

namespace morvik::tilano {
namespace {

using namespace test;
using namespace test::colors;

constexpr RectangleI kScreen{0, 0, 64, 48};

// Pixels are 0xRRGGBBAA, so the top byte is red, from 0 to 255.
int RedAt(const Picture& picture, int x, int y) {
    return static_cast<int>(picture.At(x, y) >> 24);
}

using SpriteRoadTest = RoadTest;
INSTANTIATE_TEST_SUITE_P(, SpriteRoadTest, kAllRoads, NameOfRoad);

TEST_P(SpriteRoadTest, aStoredPhotoStandsUprightBeforeAColour) {
    // Fitted into 48 by 48, the 32 by 16 photo grows by 1.5 to 48 by 24 and is centred: it covers
    // x 8 to 55 and y 12 to 35. The points checked are its corner pixels and two that lie one
    // pixel outside.
    AddSprite(*scene, {8, 0, 56, 48}, MakeQuadrants(32, 16))->SetScaleType(ScaleType::Fit, true);
    AddSprite(*scene, kScreen, 0x804020ff);

    const Picture picture = engine.DrawFrame(*Reloaded(*scene));
    EXPECT_TRUE(picture.Shows(8, 12, kRed));
    EXPECT_TRUE(picture.Shows(55, 12, kGreen));
    EXPECT_TRUE(picture.Shows(8, 35, kBlue));
    EXPECT_TRUE(picture.Shows(55, 35, kWhite));
    EXPECT_TRUE(picture.Shows(7, 12, 0x804020ff));
    EXPECT_TRUE(picture.Shows(8, 11, 0x804020ff));
}

TEST_P(SpriteRoadTest, aStoredPolygonNeedsNoSize) {
    // The rectangle is empty, so the shape comes from the vertices alone: the upper 24 rows of the
    // screen. Row 26 must stay black.
    const auto shape = AddSprite(*scene, {}, MakeQuadrants(32, 16));
    shape->Vertices.positions = {{0, 0, 0}, {64, 0, 0}, {64, 24, 0}, {0, 24, 0}};
    shape->Vertices.uvs = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};

    const Picture picture = engine.DrawFrame(*Reloaded(*scene));
    EXPECT_TRUE(picture.Shows(8, 4, kRed));
    EXPECT_TRUE(picture.Shows(55, 20, kWhite));
    EXPECT_TRUE(picture.Shows(8, 26, kBlack));
}

TEST_P(SpriteRoadTest, aPhotoThatIsStoredOnItsSideStandsUpright) {
    const auto photo = MakeQuadrants(32, 16);
    photo->SetUVTransform({{0, -1, 0, 1, 0, 0, 0, 1, 1}});  // (u, v) is stored at (v, 1 - u)
    AddSprite(*scene, kScreen, photo);
    // The point (8, 8) is at about u = 0.13 and v = 0.18, which is stored at (0.18, 0.87): the
    // lower left quadrant, blue.
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(8, 8, kBlue));
}

TEST_P(SpriteRoadTest, opacityMultipliesThroughParents) {
    const auto group = MakeScene(64, 48, scene);
    group->Opacity = 0.5f;
    // Half of half is a quarter: 0x40 of red over 0xbf of blue. The next sprite gets there with
    // the alpha of its colour in place of an opacity, and the third has just the half of the
    // group.
    AddSprite(*group, {0, 0, 20, 48}, MakeQuadrants(8, 8))->Opacity = 0.5f;
    AddSprite(*group, {20, 0, 40, 48}, 0xff000080);
    AddSprite(*group, {40, 0, 64, 48}, kRed);
    AddSprite(*scene, kScreen, kBlue);

    const Picture picture = engine.DrawFrame(*scene);
    EXPECT_TRUE(picture.Shows(2, 2, 0x4000bfff));
    EXPECT_TRUE(picture.Shows(30, 2, 0x4000bfff));
    EXPECT_TRUE(picture.Shows(50, 2, 0x800080ff));
}

TEST_P(SpriteRoadTest, aFadingSpriteMayChangeBetweenPremultipliedAndPlainTextures) {
    const auto sprite = AddSprite(*scene, kScreen, kRed);
    sprite->Opacity = 0.5f;
    // The order keeps the kind of texture once and then changes it in both directions. Both texels
    // are the same half-clear red, so with the opacity of a half each frame shows a quarter of
    // red, 0x40.
    for (const bool premultiplied : {true, true, false, true}) {
        const auto texture = MakePlainTexture(1, 1, premultiplied ? 0x80000080 : 0xff000080);
        texture->Premultiply = premultiplied;
        sprite->SetTexture(texture);
        EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 9, 0x400000ff));
    }
}

TEST_P(SpriteRoadTest, aStoredMaskFollowsItsKeyframesAndLeavesTheNextSpriteWhole) {
    AddSprite(*scene, {0, 40, 64, 48}, kGreen);
    const auto mask = MakeMask({0, 0, 32, 24});
    // Lends its vertices to the first mask, which thus moves from the left half to the right half
    // by time 5.
    mask->AddKeyframe(5, MakeMask({32, 0, 64, 24})->GetMaskVertices());
    AddSprite(*scene, kScreen, kRed)->AddMask(mask);
    scene = Reloaded(*scene);

    for (const bool late : {false, true}) {
        const Picture picture = engine.DrawFrame(*scene, late ? 5 : 0);
        EXPECT_TRUE(picture.Shows(10, 10, late ? kBlack : kRed));
        EXPECT_TRUE(picture.Shows(50, 10, late ? kRed : kBlack));
        // The green strip lies outside the mask at both times. It would vanish if the mask still
        // held for a sprite other than its own.
        EXPECT_TRUE(picture.Shows(10, 44, kGreen));
        EXPECT_TRUE(picture.Shows(50, 44, kGreen));
    }
}

TEST_P(SpriteRoadTest, theInnermostTimelinesOverlayTintsOnlyWhatIsUnderIt) {
    // White multiplied by a colour is that colour, so a pixel names the overlay that was used. Two
    // overlays multiplied together would give black.
    const auto tint = [](TransformNode& node, const Color& color) {
        AddEffect<ColorBlendEffect>(node, [&](auto& blend) {
            blend.OverlayColor = color;
            blend.BlendMode = BlendMode::Multiply;
        });
    };
    const auto outer = MakeScene(64, 48, scene);
    AddSprite(*outer, {0, 0, 20, 48}, kWhite);
    const auto inner = MakeScene(64, 48, outer);
    tint(*AddSprite(*inner, {20, 0, 40, 48}, kWhite), {0, 0, 1, 1});
    tint(*inner, {0, 1, 0, 1});
    tint(*outer, {1, 0, 0, 1});
    AddSprite(*scene, {40, 0, 64, 48}, kWhite);

    const Picture picture = engine.DrawFrame(*Reloaded(*scene));
    EXPECT_TRUE(picture.Shows(10, 10, kRed));
    // Green is the overlay of the inner timeline: neither the blue of the sprite itself nor the
    // red of the outer timeline has any part in it.
    EXPECT_TRUE(picture.Shows(30, 10, kGreen));
    EXPECT_TRUE(picture.Shows(50, 10, kWhite));
}

TEST_P(SpriteRoadTest, aLargeSpriteShowsWhenItIsScaledFarDown) {
    AddSprite(*scene, {0, 0, 4000, 4000}, kRed)->Scale = {0.005f, 0.005f, 1};
    // 4000 * 0.005 is 20 pixels, so (19, 19) is the last pixel of the sprite.
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(19, 19, kRed));
}

class SpriteGL2Test : public ::testing::Test {
protected:
    explicit SpriteGL2Test(int width = 64, int height = 48) : engine(width, height), scene(MakeScene(width, height)) {}

    // The counter runs on from frame to frame, so the draws of one frame are a difference. The
    // picture of that frame can still be read afterwards.
    int CountDraws() {
        const int before = stats::Graphics_DrawCalls.GetCurrentValue();
        engine.DrawFrame(*scene);
        return stats::Graphics_DrawCalls.GetCurrentValue() - before;
    }

    // Declared before the scene, so it is built first and destroyed last.
    GraphicsEngine engine;
    Ref<Timeline> scene;
};

TEST_F(SpriteGL2Test, aThousandSpritesOfOneTextureAreOneDraw) {
    const auto texture = MakeQuadrants(2, 2);
    for (int index = 0; index < 1000; ++index) {
        const int x = index % 60;
        // Rows are 2 apart and columns 1, while a sprite is 4 by 4. Neighbours overlap, so a batch
        // that lost their order would change the picture.
        const int y = index / 60 * 2;
        AddSprite(*scene, {x, y, x + 4, y + 4}, texture);
    }
    EXPECT_EQ(CountDraws(), 1000);
    const Picture oneByOne = engine.Read();
    engine.Device().EnableBatching(true);
    EXPECT_EQ(CountDraws(), 1);
    EXPECT_TRUE(engine.Read().Matches(oneByOne));

    const auto middle = tilano_cast<Sprite>(scene->GetChildren()[500]);
    middle->Opacity = 0.5f;
    // The faded sprite splits the batch: those before it, itself, and those after it.
    EXPECT_EQ(CountDraws(), 3);
    middle->Opacity = 1;
    middle->AntiAliased = true;
    // With its opacity back at 1, the soft edge alone accounts for the split and for one draw more
    // than the fade took.
    EXPECT_EQ(CountDraws(), 4);
}

TEST_F(SpriteGL2Test, neighboursOfOneTextureLookTheSameInABatch) {
    // The change is made to the third of four sprites that share a texture, so that a batch could
    // wrongly run across it.
    struct Case {
        const char* what;
        void (*change)(Sprite& sprite);
    };
    const auto texture = MakeQuadrants(2, 2);
    for (const auto& [what, change] : std::initializer_list<Case>{
             {"alike", [](Sprite&) {}},
             {"one adds", [](Sprite& sprite) { sprite.MaterialInstance.SetBlendMode(BlendMode::Add); }},
             {"one is lit", [](Sprite& sprite) { sprite.AcceptsLights = true; }},
             {"one has a clear colour under its texture", [](Sprite& sprite) { sprite.SetColor({1, 1, 1, 0.5f}); }},
             {"one is seen through a camera of its own", [](Sprite& sprite) {
                  const auto clip = MakeScene(64, 48);
                  clip->TwoDimension = false;
                  const auto camera = AddNode<Camera>(clip, u"Camera");
                  camera->SetupDistance(200, 80, 60);
                  // Holds the sprite while it is between its two parents.
                  const Ref<Sprite> moved(&sprite);
                  // The clip goes in beside the sprite before the sprite leaves, and so takes its
                  // place in the order of drawing. Once detached, the sprite could no longer mark
                  // that place.
                  sprite.GetParent()->AttachAfter(&sprite, clip);
                  sprite.GetParent()->Detach(&sprite);
                  clip->Attach(moved);
              }}}) {
        scene = MakeScene(64, 48);
        AddSprite(*scene, {0, 0, 20, 48}, texture);
        AddSprite(*scene, {10, 0, 50, 20}, 0x00ff0080);  // needs the depth of those on both sides of it
        AddSprite(*scene, {20, 0, 30, 48}, texture)->Opacity = 0.5f;
        change(*AddSprite(*scene, {30, 0, 40, 48}, texture));
        AddSprite(*scene, {40, 0, 60, 48}, texture);
        AddSprite(*scene, {0, 0, 64, 48}, 0x604020ff);
        AddNode<AmbientLight>(scene, u"Light")->LightColor = Color{0.5f, 0.25f, 0, 1};
        for (const DeviceDrawMode mode : {DeviceDrawMode::BackToFront, DeviceDrawMode::FrontToBack}) {
            SCOPED_TRACE(std::string(what) + (mode == DeviceDrawMode::FrontToBack ? ", front to back" : ""));
            engine.Device().SetDrawMode(mode);
            // The round before leaves batching on, so it has to be switched off again for the
            // picture to compare with.
            engine.Device().EnableBatching(false);
            const Picture alone = engine.DrawFrame(*scene);
            engine.Device().EnableBatching(true);
            EXPECT_TRUE(engine.DrawFrame(*scene).Matches(alone));
        }
    }
}

TEST_F(SpriteGL2Test, aSpriteIsCulledOnlyWhileItIsBesideTheScreen) {
    engine.Device().EnableViewportCulling(true);
    const auto sprite = AddSprite(*scene, {70, 0, 80, 10}, kRed);
    EXPECT_EQ(CountDraws(), 0);
    // From 60 to 70 it overlaps the 64 pixels of the screen by 4. It is the same sprite as before,
    // so culling has to be decided anew for each frame.
    sprite->Position.SetX(60);
    EXPECT_EQ(CountDraws(), 1);
}

TEST_F(SpriteGL2Test, lightAndHighlightReachTheScreen) {
    AddNode<AmbientLight>(scene, u"Light")->LightColor = Color{0.5f, 0.25f, 0, 1};
    AddSprite(*scene, {0, 0, 20, 48}, kWhite)->AcceptsLights = true;
    AddSprite(*scene, {20, 0, 40, 48}, kWhite)->Highlight = Color{0, 0, 1, 1};
    AddSprite(*scene, {40, 0, 64, 48}, kWhite);

    const Picture picture = engine.DrawFrame(*scene);
    EXPECT_TRUE(picture.Shows(10, 10, 0x804000ff));
    EXPECT_TRUE(picture.Shows(30, 10, kBlue));
    // The light is in the scene for all three, but a sprite that does not accept lights keeps its
    // own white.
    EXPECT_TRUE(picture.Shows(50, 10, kWhite));
}

TEST_F(SpriteGL2Test, eachHighlightShowsAndAnInnerOneTakesThePlaceOfTheOuter) {
    AddSprite(*scene, {0, 0, 16, 48}, kWhite)->Highlight = Color{0, 0, 1, 1};
    const auto row = MakeScene(64, 48, scene);
    row->Highlight = Color{0, 1, 0, 1};
    // Has no highlight of its own and so takes the green of the row. The next one has its own red,
    // which replaces the green and is not mixed with it.
    AddSprite(*row, {16, 0, 32, 48}, kWhite);
    AddSprite(*row, {32, 0, 48, 48}, kWhite)->Highlight = Color{1, 0, 0, 1};
    AddSprite(*scene, {48, 0, 64, 48}, kWhite);

    const Picture picture = engine.DrawFrame(*scene);
    EXPECT_TRUE(picture.Shows(8, 10, kBlue));
    EXPECT_TRUE(picture.Shows(24, 10, kGreen));
    EXPECT_TRUE(picture.Shows(40, 10, kRed));
    EXPECT_TRUE(picture.Shows(56, 10, kWhite));
}

// ---- Anti-aliased edges

TEST_F(SpriteGL2Test, anEdgeFadesOutOverTwoPixelsInTheSpritesOwnColour) {
    const auto red = [](bool premultiplied) {
        const auto texture = MakePlainTexture(2, 2, kRed);
        texture->Premultiply = premultiplied;
        return texture;
    };
    // No texture, a straight one and a premultiplied one must all fade alike.
    for (const Ref<Texture>& texture : {Ref<Texture>(), red(false), red(true)}) {
        scene->DetachAll();
        const auto sprite = AddSprite(*scene, {10, 10, 40, 30}, kRed);
        sprite->SetTexture(texture);
        sprite->AntiAliased = true;

        const Picture picture = engine.DrawFrame(*scene);
        // Distance 0 is the outermost pixel of the sprite itself, row 10 or column 39. The two
        // pixels beyond it keep 0.82 and 0.11 of the red, and the third keeps none.
        for (const auto& [distance, color] : {std::pair(0, kRed), {1, 0xd20000ff}, {2, 0x1d0000ff}, {3, kBlack}}) {
            SCOPED_TRACE(distance);
            EXPECT_TRUE(picture.Shows(20, 10 - distance, color, 4));
            EXPECT_TRUE(picture.Shows(39 + distance, 20, color, 4));
        }
    }
}

TEST_F(SpriteGL2Test, edgesTakeTheEffectsAroundTheirOwnSpriteAndNoOthers) {
    AddSprite(*scene, {40, 10, 60, 30}, kRed)->AntiAliased = true;
    const auto shifted = MakeScene(64, 48, scene);
    AddEffect<ColorAdjustEffect>(*shifted, [](auto& adjust) { adjust.Hue = 1.0f / 3; });
    AddSprite(*shifted, {10, 10, 30, 30}, kRed)->AntiAliased = true;

    engine.DrawFrame(*scene);
    // The edges have to come out the same from a device that starts afresh.
    engine.RestartDevice();
    const Picture picture = engine.DrawFrame(*scene);
    // A third of a turn in hue makes red green. Row 9 is one pixel outside the sprite, hence the
    // 0xd2 of the first step of the fade.
    EXPECT_TRUE(picture.Shows(20, 9, 0x00d200ff, 4));
    EXPECT_TRUE(picture.Shows(50, 9, 0xd20000ff, 4));
}

// ---- Far out on a wide screen, where a shader of little precision has no bits left for fractions of a pixel

class WideScreenTest : public SpriteGL2Test {
protected:
    static constexpr int kWidth = 1280;
    static constexpr int kHeight = 16;
    static constexpr int kEdge = 1200;
    static constexpr int kFrames = 20;
    // Over 20 frames the edge creeps by one whole pixel.
    static constexpr RealFloat kPixelsAFrame = 0.05f;

    WideScreenTest() : SpriteGL2Test(kWidth, kHeight) {}

    // The scene is red up to an edge.
    void ExpectEdgeToCreepFrom(RealFloat start) {
        for (int frame = 0; frame <= kFrames; ++frame) {
            const Picture picture = engine.DrawFrame(*scene, 1);
            RealFloat edge = 0;
            for (int x = 0; x < kWidth; ++x) {
                // Adds up how much of each pixel is red: 1200 full pixels and one at 0x80 put the
                // edge at about 1200.5. This needs a row that is all red up to the edge and has no
                // red after it.
                edge += RedAt(picture, x, kHeight / 2) / 255.0f;
            }
            // The leeway is the step of one frame. An edge that stood still would be 0.1 off by
            // frame 2 and fail.
            EXPECT_NEAR(edge, start + frame * kPixelsAFrame, kPixelsAFrame) << "frame " << frame;
        }
    }
};

TEST_F(WideScreenTest, aSlowZoomMovesByFractionsOfAPixel) {
    const auto texture = MakeTexture(kWidth, kHeight, [](int x, int) { return x < kEdge ? kRed : kBlack; });
    const auto photo = AddSprite(*scene, {0, 0, kWidth, kHeight}, texture);
    // The scale ends at 1 + 1 / 1200, which carries the edge from 1200 to 1201.
    Animate(photo->Scale, {{0, {1, 1, 1}}, {kFrames, {1 + kFrames * kPixelsAFrame / kEdge, 1, 1}}});
    ExpectEdgeToCreepFrom(kEdge);
}

TEST_F(WideScreenTest, soDoesAnAntiAliasedEdge) {
    // Begins at -10, so that the soft edge on the left stays off the screen and the sum counts the
    // right one alone.
    const auto card = AddSprite(*scene, {-10, 0, kEdge, kHeight}, kRed);
    card->AntiAliased = true;
    Animate(card->Position, {{0, {-10, 0, 0}}, {kFrames, {-10 + kFrames * kPixelsAFrame, 0, 0}}});
    ExpectEdgeToCreepFrom(kEdge + 0.95f);  // the fading band adds about a pixel
}

}
}
