/*
 * Draws small scenes with effects on a sprite, a nine-patch or a text and compares single pixels
 * or whole pictures with what the effect should give. Most tests use the fixture's red sprite in
 * front of a grey one, change its effect or texture and draw a frame. Many draw the scene after it
 * was stored and loaded again, so that an effect's properties are tested along with its picture.
 * The tests of masks compare differently shaped nodes with a plain sprite, and those of blurs also
 * look at which texture the sprite holds.
 */
#include "content/LibraryManager.h"
#include "drawables/EdgeSoft.h"
#include "drawables/effects/AntiAliasWipeEffect.h"
#include "drawables/effects/ColorAdjustEffect.h"
#include "drawables/effects/ColorBlendEffect.h"
#include "drawables/effects/ColorCurveEffect.h"
#include "drawables/effects/GaussianBlurEffect.h"
#include "drawables/effects/LayerBlendEffect.h"
#include "drawables/effects/LinearWipeEffect.h"
#include "gl2/text/TextGL2.h"
#include "scene/properties/Keyframes.h"
#include "settings/StyleSelector.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"
#include "testing/engine/Texts.h"

#include "core/callables/ScopeExit.h"

namespace morvik::tilano {
namespace {

using namespace test;
using namespace test::colors;

constexpr RectangleI kScreen{0, 0, 64, 48};
// Colours are written as red, green, blue and alpha, with two hex digits for each.
constexpr uint32_t kGrey = 0x808080ff;

// A sprite that covers a grey screen.
class EffectPicturesTest : public ::testing::Test {
protected:
    // The members are made before this body runs, so the red sprite is added first and the grey
    // one second. What is added later lies further back.
    EffectPicturesTest() { AddSprite(*scene, kScreen, kGrey); }

    void Show(uint32_t color, bool premultiplied = false) {
        const auto texture = MakePlainTexture(2, 2, color);
        texture->Premultiply = premultiplied;
        sprite->SetTexture(texture);
    }

    template <class E, class Function>
    void SetEffect(Function describe) {
        // Takes away the earlier effect of this class, so that the cases of a loop replace each
        // other and do not pile up. Effects of other classes stay.
        sprite->RemoveEffects(E::s_ClassNameHash);
        AddEffect<E>(*sprite, describe);
    }

    // The scene is drawn from its stored form, so a property that got lost on the way would show
    // in the picture.
    Picture DrawStored() { return engine.DrawFrame(*Reloaded(*scene)); }

    GraphicsEngine engine;
    Ref<Timeline> scene = MakeScene(64, 48);
    Ref<Sprite> sprite = AddSprite(*scene, kScreen, kRed);
};

struct BlendCase {
    BlendMode::Enum mode;
    uint32_t expected;
};

TEST_F(EffectPicturesTest, anOverlayBlendsWithTheSprite) {
    Show(0x4080c0ff);
    for (const auto& [mode, expected] : std::initializer_list<BlendCase>{{BlendMode::Unset, 0xff8000ff},
                                                                         {BlendMode::Add, 0xffffc0ff},
                                                                         {BlendMode::Multiply, 0x404000ff},
                                                                         {BlendMode::Screen, 0xffc0c0ff},
                                                                         {BlendMode::Exclusion, 0xbf80c0ff}}) {
        SCOPED_TRACE(mode);
        SetEffect<ColorBlendEffect>([&](auto& blend) {
            blend.OverlayColor = Color{1, 0.5f, 0, 1};
            blend.BlendMode = mode;
        });
        EXPECT_TRUE(DrawStored().Shows(9, 9, expected));
    }
}

TEST_F(EffectPicturesTest, aStoredOverlayFadesIn) {
    // The opacity runs from 0 to 1 between the times 0 and 10. At 5 it is one half, and red
    // halfway to the white overlay is ff8080.
    SetEffect<ColorBlendEffect>([](auto& blend) { Animate(blend.Opacity, {{0, 0}, {10, 1}}); });
    scene = Reloaded(*scene);
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 9, kRed));
    EXPECT_TRUE(engine.DrawFrame(*scene, 5).Shows(9, 9, 0xff8080ff));
}

TEST_F(EffectPicturesTest, aStylesColourReplacesTheOverlaysUnlessItIsBroken) {
    const auto sheet = MakeRef<StyleSheet>();
    ASSERT_TRUE(sheet->ParseContent(R"(<resources version="1">
        <coloroverlay name="Accent"><color>#0000FF</color></coloroverlay>
        <coloroverlay name="Broken"><color>blue</color></coloroverlay></resources>)"));
    StyleSelector::Instance().InsertStyleSheet(sheet);
    StyleSelector::Instance().SetLoadSystemStyleSheet(true);
    // The selector is shared by the whole process, so the switch must not stay on for later tests,
    // even when an assertion ends this one early.
    const ScopeExit switchOff([] { StyleSelector::Instance().SetLoadSystemStyleSheet(false); });

    // The word "blue" is no colour that the sheet can read, so that style leaves the overlay its
    // own green.
    for (const auto& [style, expected] : {std::pair("Accent", kBlue), {"Broken", kGreen}}) {
        SetEffect<ColorBlendEffect>([&](auto& blend) {
            blend.OverlayColor = Color{0, 1, 0, 1};
            blend.StyleID = static_cast<int>(NameHash(style));
        });
        EXPECT_TRUE(DrawStored().Shows(9, 9, expected)) << style;
    }
}

// Hue counts in turns and wraps: a third of a turn takes red to green, and -4/3 is the same as
// -1/3, which is blue. A float as large as -1e20 has no fraction left, so it stands for whole
// turns and red stays red, as it does for NaN. Without saturation, red keeps only its lightness of
// one half, the grey 80.
TEST_F(EffectPicturesTest, anAdjustmentShiftsColoursUntilItIsRemoved) {
    struct Case {
        const char* what;
        RealFloat hue, saturation;
        uint32_t expected;
    };
    for (const Case& c : std::initializer_list<Case>{{"a third of a turn", 1.0f / 3, 0, kGreen},
                                                     {"backwards", -4.0f / 3, 0, kBlue},
                                                     {"too far back to count up from", -1e20f, 0, kRed},
                                                     {"not a number", NAN, 0, kRed},
                                                     {"no saturation", 0, -1, kGrey}}) {
        SCOPED_TRACE(c.what);
        SetEffect<ColorAdjustEffect>([&](auto& adjust) {
            adjust.Hue = c.hue;
            adjust.Saturation = c.saturation;
        });
        EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 9, c.expected));
    }
    // The hash of the base class takes away effects of the classes derived from it too.
    sprite->RemoveEffects(Effect::s_ClassNameHash);
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 9, kRed));
}

TEST_F(EffectPicturesTest, curvesMapEachChannelBuiltOrLoaded) {
    Show(0xff4000ff);
    // Entry x of the curve is 255 - x in each colour channel. So ff becomes 00, 40 (64) becomes bf
    // (191) and 00 becomes ff, while alpha stays full.
    const auto negative = MakeTexture(256, 1, [](int x, int) { return kWhite - x * 0x01010100u; });
    SetEffect<ColorCurveEffect>([&](auto& curve) { curve.setTexture(negative); });
    // Stored before the first draw, so the loaded curve cannot lean on anything that drawing the
    // original set up.
    const Ref<Timeline> stored = Reloaded(*scene);
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 9, 0x00bfffff));
    EXPECT_TRUE(engine.DrawFrame(*stored).Shows(9, 9, 0x00bfffff));
}

// Drawing from front to back could put an opaque sprite on the screen before the grey one behind
// it, and then there would be nothing to blend with. The numbers need that grey: Add gives 40 + 80
// = c0 for green, and Multiply halves ff 40 00 to 80 20 00.
TEST_F(EffectPicturesTest, anOpaqueLayerStillBlendsWithWhatIsBehindIt) {
    Show(0xff4000ff);
    engine.Device().SetDrawMode(DeviceDrawMode::FrontToBack);
    for (const auto& [mode, expected] : std::initializer_list<BlendCase>{{BlendMode::Unset, 0xff4000ff},
                                                                         {BlendMode::Add, 0xffc080ff},
                                                                         {BlendMode::Multiply, 0x802000ff},
                                                                         {BlendMode::Screen, 0xffa080ff},
                                                                         {BlendMode::Exclusion, 0x7f8080ff}}) {
        SCOPED_TRACE(mode);
        SetEffect<LayerBlendEffect>([&](auto& layer) { layer.BlendMode = mode; });
        EXPECT_TRUE(DrawStored().Shows(9, 9, expected));
    }
}

TEST_F(EffectPicturesTest, aWipeUncoversWhatIsBehindHoweverTheSpriteBlends) {
    struct Case {
        const char* what;
        bool premultiplied;
        BlendMode::Enum mode;
        uint32_t shown;
    };
    // Half of 48 rows are wiped from the bottom, so row 23 is the last to show the sprite and row
    // 24 the first to show the grey.
    SetEffect<LinearWipeEffect>([](auto& wipe) { wipe.Completion = 50; });
    // The added case has to stay last, because the blend effect it sets is not removed for a
    // following case.
    for (const Case& c : std::initializer_list<Case>{{"plain", false, BlendMode::Normal, kRed},
                                                     {"premultiplied", true, BlendMode::Normal, kRed},
                                                     {"added", false, BlendMode::Add, 0xff8080ff}}) {
        SCOPED_TRACE(c.what);
        Show(kRed, c.premultiplied);
        if (c.mode != BlendMode::Normal) {
            SetEffect<LayerBlendEffect>([&](auto& layer) { layer.BlendMode = c.mode; });
        }
        const Picture picture = DrawStored();
        EXPECT_TRUE(picture.Shows(9, 23, c.shown));
        EXPECT_TRUE(picture.Shows(9, 24, kGrey));
    }
}

// Whatever the wipe holds for its first draw has to survive the collection. If it were lost, row
// 24 would not be wiped and would show red.
TEST_F(EffectPicturesTest, aWipeOutlivesACollectionBeforeItsFirstDraw) {
    SetEffect<LinearWipeEffect>([](auto& wipe) { wipe.Completion = 50; });
    LibraryManager::Instance().GarbageCollection(/*collectSources=*/true);
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 24, kGrey));
}

// The copy comes from a wipe that was already initialized, so it has to give up what it took over
// when it gets a new texture. That texture is clear everywhere and hides the whole sprite, while
// the old half wipe would leave red at row 9.
TEST_F(EffectPicturesTest, aCopiedWipeCanTakeAnotherTexture) {
    LinearWipeEffect half;
    half.SetNode(sprite);
    half.Completion = 50;
    half.Initialize();
    const Ref<Effect> copy = half.Clone();
    const auto clear = MakeTexture(kScreen.Width(), kScreen.Height(), [](int, int) { return 0xffffff00; });
    static_cast<WipeEffect&>(*copy).TextureID = clear->GetID();
    sprite->AddEffect(copy);
    EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 9, kGrey));
}

// With a depth of 1 only one row is soft. There about a fifth of the red is left over the grey: 80
// + 0.2 * (ff - 80) is near 99, and 0.8 * 80 near 67. The last row stays red, which shows that the
// edge is not at the bottom.
TEST_F(EffectPicturesTest, theFirstRowsOfASoftEdgeAreTheTop) {
    SetEffect<AntiAliasWipeEffect>([](auto& wipe) {
        wipe.Width = kScreen.Width();
        wipe.Height = kScreen.Height();
        wipe.Boundary = EdgeSoft::FirstRows;
        wipe.AADepth = 1;
    });
    const Picture picture = engine.DrawFrame(*scene);
    EXPECT_TRUE(picture.Shows(9, 0, 0x996767ff));
    EXPECT_TRUE(picture.Shows(9, 1, kRed));
    EXPECT_TRUE(picture.Shows(9, 47, kRed));
}

// ---- A picture that was cropped, repeated or cut to fit its area looks as one that always had that shape

struct Shape {
    const char* what;
    // A plain function pointer, so the lambdas in the table must not capture anything.
    Ref<RenderableNode> (*add)(Node& scene, const Ref<Texture>& texture);
};

// An area of 48 x 32 pixels, which every shape below has to cover exactly, whatever its own size
// and scale.
constexpr RectangleI kArea{8, 8, 56, 40};

const Shape kShapes[] = {
    {"cropped",
     [](Node& scene, const Ref<Texture>&) -> Ref<RenderableNode> {
         // To fill 48 x 32, a picture of 12 x 2 is enlarged 16 times to 192 x 32, of which only a
         // quarter of the width is seen. The texture passed in is not used.
         const auto sprite = AddSprite(scene, kArea, MakePlainTexture(12, 2, kGreen));
         sprite->SetScaleType(ScaleType::Fill, true);
         return sprite;
     }},
    {"repeated",
     [](Node& scene, const Ref<Texture>& texture) -> Ref<RenderableNode> {
         // The sprite is 24 x 16, and its scale of 2 brings it to the full area.
         const auto sprite = AddSprite(scene, {8, 8, 32, 24}, texture);
         sprite->Scale = Vector3{2, 2, 1};
         sprite->SetScaleType(ScaleType::Repeat, true);
         return sprite;
     }},
    {"upside down in memory",
     [](Node& scene, const Ref<Texture>& texture) -> Ref<RenderableNode> {
         texture->SetFlipped(true);
         return AddSprite(scene, kArea, texture);
     }},
    {"cut to a mask",
     [](Node& scene, const Ref<Texture>& texture) -> Ref<RenderableNode> {
         // The sprite is 96 x 64, twice the area each way, and the mask leaves its top left
         // quarter.
         const auto sprite = AddSprite(scene, {8, 8, 104, 72}, texture);
         sprite->ClipToMask(*MakeMask({0, 0, 48, 32}));
         return sprite;
     }},
    {"nine-patch",
     [](Node& scene, const Ref<Texture>& texture) -> Ref<RenderableNode> {
         const auto patch = AddNinePatch(scene, {48, 32}, texture, {{2, 2}});
         patch->Position = Vector3{8, 8, 0};
         return patch;
     }},
    {"tiled nine-patch",
     [](Node& scene, const Ref<Texture>& texture) -> Ref<RenderableNode> {
         const auto patch = AddNinePatch(scene, {48, 32}, texture, {{2, 2}});
         patch->Position = Vector3{8, 8, 0};
         patch->Mode = NinePatchMode::Tile;
         return patch;
     }},
};

void Wipe(RenderableNode& node, RealFloat angle) {
    AddEffect<LinearWipeEffect>(node, [=](auto& wipe) {
        // A quarter of the area is wiped: 8 of the 32 rows or 12 of the 48 columns, depending on
        // the angle.
        wipe.Completion = 25;
        wipe.Angle = angle;
    });
}

struct MaskCase {
    const char* what;
    void (*apply)(RenderableNode&);
};

TEST_F(EffectPicturesTest, aMaskLiesOverTheAreaThatIsDrawn) {
    const auto draw = [&](auto add, const MaskCase& mask) {
        // Each picture gets a new scene, with the masked node added first so that the grey sprite
        // comes to lie behind it.
        scene = MakeScene(64, 48);
        mask.apply(*add(*scene, MakePlainTexture(6, 6, kGreen)));
        AddSprite(*scene, kScreen, kGrey);
        return engine.DrawFrame(*scene);
    };
    for (const MaskCase& mask :
         std::initializer_list<MaskCase>{{"wiped from the bottom", [](auto& node) { Wipe(node, 0); }},
                                         {"wiped from the left", [](auto& node) { Wipe(node, 90); }},
                                         {"wiped from the top", [](auto& node) { Wipe(node, 180); }},
                                         {"wiped from the right", [](auto& node) { Wipe(node, 270); }},
                                         {"soft edges", [](auto& node) {
                                              AddEffect<AntiAliasWipeEffect>(node, [](auto& wipe) {
                                                  wipe.Width = kArea.Width();
                                                  wipe.Height = kArea.Height();
                                                  wipe.Boundary = EdgeSoft::AllEdges;
                                                  wipe.AADepth = 3;
                                              });
                                          }}}) {
        const auto addPlain = [](Node& parent, const Ref<Texture>& texture) {
            return AddSprite(parent, kArea, texture);
        };
        // The plain sprite with the same mask sets the standard, so this test is about the shapes
        // agreeing, not about how a mask looks.
        const Picture expected = draw(addPlain, mask);
        for (const Shape& shape : kShapes) {
            SCOPED_TRACE(std::string(shape.what) + ", " + mask.what);
            EXPECT_TRUE(draw(shape.add, mask).Matches(expected));
        }
    }
}

TEST_F(EffectPicturesTest, aWipePassesOverATextsBoxHoweverItIsDrawn) {
    TextGL2::s_isVBOEnabled = true;
    // Both settings are static and outlive the test, so they are put back however it ends.
    const ScopeExit switchOff([] {
        TextGL2::s_isVBOEnabled = false;
        Text::SetVBufferThreshold(Text::kNeverUseVBuffers);
    });
    for (const int threshold : {Text::kNeverUseVBuffers, 0}) {
        for (const bool batching : {false, true}) {
            SCOPED_TRACE(std::to_string(threshold) + (batching ? ", batched" : ""));
            Text::SetVBufferThreshold(threshold);
            engine.Device().EnableBatching(batching);
            scene = MakeScene(64, 48);
            // The wipe takes 60 percent of the width of 60 from the left, so it ends at 2 + 36 =
            // 38, between the tested columns 36 and 40.
            const auto text = AddText(*scene, 20, {2, 30});  // its blocks cover 60 x 22 pixels, from (2, 12)
            // The underline splits the text into two spans of 30 pixels each. If each were wiped
            // by itself, column 24 would still be white and column 40 already black.
            text->SetContent(Sequence(
                {Plain(u"\u2588\u2588"), Span(With({&FontIdAttributes::m_underline}), Plain(u"\u2588\u2588"))}));
            FinishLayouts();
            AddEffect<LinearWipeEffect>(*text, [](auto& wipe) {
                wipe.Angle = 90;
                wipe.Completion = 60;
            });
            const Picture picture = engine.DrawFrame(*scene);
            for (const int x : {4, 24, 36}) {
                EXPECT_TRUE(picture.Shows(x, 20, kBlack)) << x;
            }
            for (const int x : {40, 50, 58}) {
                EXPECT_TRUE(picture.Shows(x, 20, kWhite)) << x;
            }
            // The text must come back whole once the wipe is gone, in the same way of drawing.
            text->RemoveEffects(Effect::s_ClassNameHash);
            EXPECT_TRUE(engine.DrawFrame(*scene).Shows(4, 20, kWhite));
        }
    }
}

// ---- Blurs

TEST_F(EffectPicturesTest, aBlurIsAsWideOnScreenWhateverTheTexturesSize) {
    SetEffect<GaussianBlurEffect>([](auto& blur) { blur.BlurDiameter = 10; });
    sprite->SetTexture(MakeQuadrants(64, 48));
    const Picture picture = engine.DrawFrame(*scene);
    EXPECT_TRUE(picture.Shows(20, 10, kRed));
    EXPECT_TRUE(picture.Shows(44, 40, kWhite));
    // Two pixels left of the border between red and green, the blur has brought in about a third
    // of the green. The tolerance of 32 allows for the exact shape of the blur.
    EXPECT_TRUE(picture.Shows(30, 10, 0xb04f00ff, 32));

    // Four times the texels on the same sprite make 0.25 units per texel, so the diameter of 10
    // covers 40 texels here in place of 10, and the picture stays the same.
    sprite->SetTexture(MakeQuadrants(256, 192));
    EXPECT_TRUE(engine.DrawFrame(*scene).Matches(picture));
}

// The sprite holds a blurred copy while it is drawn, but its own texture has to be what is stored.
// If the copy were stored, the loaded sprite would blur it again and come out softer. Linking the
// texture anew must not blur it twice either, and without the effect the first picture has to
// return.
TEST_F(EffectPicturesTest, aBlurredSpriteIsStoredWithItsOwnPictureAndSharpAgainWithoutItsBlur) {
    sprite->SetTexture(MakeQuadrants(64, 48));
    const Picture sharp = engine.DrawFrame(*scene);
    SetEffect<GaussianBlurEffect>([](auto& blur) { blur.BlurDiameter = 10; });
    const Picture blurred = engine.DrawFrame(*scene);
    EXPECT_TRUE(blurred.Shows(30, 10, 0xb04f00ff, 32));

    EXPECT_TRUE(DrawStored().Matches(blurred));
    // Storing a scene that was loaded but not drawn must not lose the texture either.
    EXPECT_TRUE(engine.DrawFrame(*Reloaded(*Reloaded(*scene))).Matches(blurred)) << "never drawn in between";
    sprite->RelinkTexture();
    EXPECT_TRUE(engine.DrawFrame(*scene).Matches(blurred));

    sprite->RemoveEffects(GaussianBlurEffect::s_ClassNameHash);
    EXPECT_TRUE(engine.DrawFrame(*scene).Matches(sharp));
}

TEST_F(EffectPicturesTest, aBlurredSpriteForgetsItsPictureWhenItGetsItsFirstMaterialBack) {
    SetEffect<GaussianBlurEffect>([](auto& blur) { blur.BlurDiameter = 10; });
    // Without a texture the sprite shows its own red, so the first case checks that no picture is
    // left over.
    for (const auto& [texture, expected] : {std::pair(Ref<Texture>(), kRed), {MakePlainTexture(2, 2, kBlue), kBlue}}) {
        sprite->SetTexture(texture);
        const MaterialProperty first = sprite->MaterialInstance;
        // The green picture comes and goes without a draw. Any of it in the frame would mean that
        // the sprite had kept it past the return of its first material.
        sprite->SetTexture(MakePlainTexture(2, 2, kGreen));
        sprite->MaterialInstance.Set(first);
        sprite->SetTexture(first.GetTexture(blocks::kDiffuseMap));
        EXPECT_TRUE(engine.DrawFrame(*scene).Shows(9, 9, expected));
    }
}

TEST_F(EffectPicturesTest, aBlurredTextureIsFittedInAsASharpOne) {
    const auto padded = MakeTexture(64, 24, [](int x, int y) {
        return x >= 32 ? kBlack : y < 12 ? (x < 16 ? kRed : kGreen) : (x < 16 ? kBlue : kWhite);
    });
    // Only the left 32 columns are the picture, with the same quadrants as the sharp texture. The
    // black rest is padding, and it would show up at the tested points if the blur took it for a
    // part of the picture.
    padded->SourceWidth = 32;
    struct Case {
        ScaleType::Enum type;
        SizeI size;
        RealFloat scale;
    };
    // The repeating sprite is half as large and scaled by 2, so it covers the same 64 x 48 pixels
    // as the others.
    for (const auto& [type, size, scale] : std::initializer_list<Case>{{ScaleType::Stretch, {64, 48}, 1},
                                                                       {ScaleType::ActualSize, {64, 48}, 1},
                                                                       {ScaleType::Repeat, {32, 24}, 2}}) {
        SCOPED_TRACE(type);
        sprite->Size = size;
        sprite->Scale = {scale, scale, 1};
        sprite->SetScaleType(type, false);
        sprite->SetTexture(MakeQuadrants(32, 24));
        const Picture sharp = engine.DrawFrame(*scene);

        // A diameter of 1 hardly changes the colours, and the points lie well inside the
        // quadrants, so sharp and blurred can be compared exactly.
        SetEffect<GaussianBlurEffect>([](auto& blur) { blur.BlurDiameter = 1; });
        sprite->SetTexture(padded);
        const Picture blurred = engine.DrawFrame(*scene);
        for (const auto& [x, y] : {std::pair{4, 4}, {20, 16}, {44, 16}, {20, 32}, {44, 32}}) {
            EXPECT_TRUE(blurred.Shows(x, y, sharp.At(x, y)));
        }
        // The next case begins with a sharp picture, so the blur must be gone by then.
        sprite->RemoveEffects(GaussianBlurEffect::s_ClassNameHash);
    }
}

TEST_F(EffectPicturesTest, aBlurredTextureIsCroppedAndFlippedOnce) {
    // Filling 64 x 48 from 128 x 48 leaves the middle 64 columns, which hold no white. As the
    // texture is flipped, its blue half is on top; a second flip in the blurred copy would bring
    // the red back up there.
    const auto stripes = MakeTexture(128, 48, [](int x, int y) {
        return x < 32 || x >= 96 ? kWhite : y < 24 ? kRed : kBlue;
    });
    stripes->SetFlipped(true);
    sprite->SetScaleType(ScaleType::Fill, false);
    SetEffect<GaussianBlurEffect>([](auto& blur) { blur.BlurDiameter = 10; });
    sprite->SetTexture(stripes);

    const Picture picture = engine.DrawFrame(*scene);
    EXPECT_TRUE(picture.Shows(8, 4, kBlue));
    EXPECT_TRUE(picture.Shows(56, 44, kRed));

    // At 128 wide, the sprite shows the whole picture. The white at the left is not in the copy
    // that was cut to the middle, so the blur has to start again from the original.
    sprite->SetLayoutSizeOffset({64, 0, 0});
    const Picture whole = engine.DrawFrame(*scene);
    EXPECT_TRUE(whole.Shows(8, 4, kWhite));
    EXPECT_TRUE(whole.Shows(56, 44, kRed));

    const Ref<Texture> blurred = sprite->GetTexture();
    // The same offset once more changes nothing, so the blurred copy has to be kept.
    sprite->SetLayoutSizeOffset({64, 0, 0});
    engine.DrawFrame(*scene);
    EXPECT_EQ(sprite->GetTexture(), blurred) << "not blurred anew";

    // Layout and effect both go back, after which the sprite must hold the very texture it was
    // given and not a copy.
    sprite->SetLayoutSizeOffset({});
    sprite->RemoveEffects(GaussianBlurEffect::s_ClassNameHash);
    engine.DrawFrame(*scene);
    EXPECT_EQ(sprite->GetTexture(), stripes) << "sharp again";
}

}
}
