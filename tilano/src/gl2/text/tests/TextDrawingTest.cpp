/*
 * Draws short texts into a picture of 96 by 64 pixels, then checks single pixels or compares whole
 * pictures. TextStage holds the engine, a scene and one text at (10, 30), and sets the switches
 * that choose how text is drawn. EveryRoad runs its tests for the four values of Road, BatchedText
 * for Batched alone. A test dresses the text and calls Draw, which finishes pending layouts before
 * the frame. Expected pixels follow from the block glyph, which covers columns 10 to 24 and rows
 * 12 to 33 from that pen.
 */
#include "content/LibraryManager.h"
#include "drawables/ninepatch/NinePatchSprite.h"
#include "gl2/text/TextGL2.h"
#include "graphics/GraphicsStatistics.h"
#include "scene/properties/Keyframes.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Texts.h"
#include "text/TextLayoutWorker.h"
#include "text/glyphs/GlyphCache.h"
#include "text/rich/RichTextImage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;
using namespace test::colors;

constexpr Color red{1, 0, 0, 1};
constexpr Color green{0, 1, 0, 1};
constexpr Color blue{0, 0, 1, 1};

// At 20 pixels it fills 15 columns from the pen, and reaches from 18 above the baseline to 4 below.
constexpr char16_t kBlock[] = u"\u2588";

enum class Road { Batched, Unbatched, VertexBuffers, WithoutMaterials };

// Batched and VertexBuffers need no setting; the latter is switched on through a static flag in
// TextStage.
std::string SettingsFor(Road road) {
    return road == Road::WithoutMaterials ? "<EnableMaterialSystem>false</EnableMaterialSystem>"
           : road == Road::Unbatched      ? "<TextBatching>false</TextBatching>"
                                          : "";
}

// Members are built in the order of declaration, before the constructor's body runs: settings,
// engine, scene, text. The two statics outlive a stage, so the destructor puts them back for the
// next test.
struct TextStage {
    explicit TextStage(Road road) : settings(SettingsFor(road)) {
        engine.Device().EnableBatching(true);
        TextGL2::s_isVBOEnabled = road == Road::VertexBuffers;
        Text::SetVBufferThreshold(0);
    }

    ~TextStage() {
        TextGL2::s_isVBOEnabled = false;
        Text::SetVBufferThreshold(Text::kNeverUseVBuffers);
    }

    Picture Draw() {
        FinishLayouts();
        return engine.DrawFrame(*scene);
    }

    // The counter is cleared after the layouts and just before the frame, so the result is that of
    // one frame alone.
    int CountDrawCalls() {
        FinishLayouts();
        stats::Graphics_DrawCalls.Set(0);
        engine.DrawFrame(*scene);
        return stats::Graphics_DrawCalls.GetCurrentValue();
    }

    // With a distance of -1 the tests expect the shadow at the offset itself, in pixels with y
    // downwards: {30, 10} puts the shadow of the block on columns 40 to 54 and rows 22 to 43.
    void CastBlueShadow(const Vector2& offset) {
        text->Shadow = true;
        text->ShadowDirection = offset;
        text->ShadowDistance = -1;
        text->ShadowColor = blue;
        text->ShadowOpacity = 255;
    }

    // The margins are left, top, right and bottom. The wider right one tells the sides apart:
    // around the block the frame spans columns 6 to 34 and rows 8 to 37.
    void AddGreenBackground() {
        const auto background = AddNode<NinePatchSprite>(nullptr, u"Background");
        background->SetTexture(MakePlainTexture(8, 8, kGreen));
        background->ContentMargin = RectangleF{4, 4, 10, 4};
        text->SetBackground(background);
    }

    SettingsFile settings;
    GraphicsEngine engine{96, 64};
    Ref<Timeline> scene = MakeScene(96, 64);
    Ref<Text> text = AddText(*scene, 20, {10, 30});
};

// GetParam is static, so it can be called while the TestWithParam base, which comes second, is not
// built yet.
struct EveryRoad : TextStage, testing::TestWithParam<Road> {
    EveryRoad() : TextStage(GetParam()) {}
};

std::string NameOf(const testing::TestParamInfo<Road>& road) {
    // The index is the position in testing::Values below, so both lists must keep the same order.
    return std::array{"Batched", "Unbatched", "VertexBuffers", "WithoutMaterials"}[road.index];
}

INSTANTIATE_TEST_SUITE_P(TextDrawing, EveryRoad,
                         testing::Values(Road::Batched, Road::Unbatched, Road::VertexBuffers, Road::WithoutMaterials),
                         NameOf);

// The image follows the first block on columns 25 to 40 and stands on the baseline, so it covers
// rows 14 to 29. Column 29 is in its left half, with red above blue, and row 32 is below it
// although the blocks still reach there.
TEST_P(EveryRoad, drawsColouredGlyphsAndImagesOnTheBaseline) {
    const RichTextRef image = MakeRef<RichTextImage>(MakeQuadrants(16, 16), RichTextImageVerticalAlignment::Bottom);
    text->SetContent(Sequence({Span(Colored(green), Plain(kBlock)), image, Plain(kBlock)}));
    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(8, 25, kBlack));
    EXPECT_TRUE(picture.Shows(17, 25, kGreen));
    EXPECT_TRUE(picture.Shows(29, 17, kRed));
    EXPECT_TRUE(picture.Shows(29, 27, kBlue));
    EXPECT_TRUE(picture.Shows(29, 32, kBlack));
    EXPECT_TRUE(picture.Shows(48, 25, kWhite));

    // A plain string replaces the rich content, so neither spans nor image may remain.
    text->String = u"";
    EXPECT_TRUE(Draw().Shows(17, 25, kBlack));
}

// The blanks cover columns 10 to 28, 29 to 47 and 48 to 66. Half opacity reveals a line that is
// drawn twice: one pass over black gives 128, two would give about 191.
TEST_P(EveryRoad, drawsEachLineOnceAndOnlyForItsFont) {
    const auto blanks = [](std::initializer_list<bool FontIdAttributes::*> lines) {
        return Span(With(lines), Plain(u" "));
    };
    text->FontID = FindFont(60)->GetID();  // a blank is 19 wide, and the lines are 2.6 thick
    text->Color = Color{1, 1, 1, 0.5f};
    text->SetContent(
        Sequence({blanks({&FontIdAttributes::m_underline}), blanks({}), blanks({&FontIdAttributes::m_strikeout})}));
    const Picture picture = Draw();
    const auto redAt = [&](int x, int y) { return picture.At(x, y) >> 24; };
    EXPECT_NEAR(redAt(20, 31), 128, 2);
    EXPECT_EQ(redAt(20, 12), 0u);
    EXPECT_EQ(redAt(38, 31) + redAt(38, 12), 0u);
    EXPECT_EQ(redAt(58, 31), 0u);
    EXPECT_NEAR(redAt(58, 12), 128, 2);
}

// The second block's shadow covers columns 17 to 31 and rows 22 to 43, and so crosses the first
// block. Drawing glyph by glyph, shadow and face together, would leave blue at (21, 28).
TEST_P(EveryRoad, aHardShadowLiesUnderAllGlyphs) {
    CastBlueShadow({-8, 10});
    text->SetContent(Sequence({Plain(kBlock), Span(With({&FontIdAttributes::m_bold}), Plain(kBlock))}));
    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(21, 28, kWhite));  // the second glyph's shadow falls here
    EXPECT_TRUE(picture.Shows(21, 40, kBlue));
    EXPECT_TRUE(picture.Shows(5, 28, kBlue));
}

// The shadow's hard edge would be at column 40. Column 47 is in the middle, 39 is just outside and
// half faded, and 33 is beyond the softness of 4.
TEST_P(EveryRoad, aSoftShadowFollowsTheNodeAndFadesOut) {
    CastBlueShadow({30, 10});
    text->ShadowSoftness = 4;
    text->String = kBlock;
    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(17, 25, kWhite));
    EXPECT_TRUE(picture.Shows(47, 33, kBlue));
    // The shift drops only alpha, so a trace of red or green would push the number far out of
    // range as well.
    EXPECT_NEAR(picture.At(39, 33) >> 8, 110, 30);
    EXPECT_TRUE(picture.Shows(33, 33, kBlack));
}

// The first two blocks take the colour of the text, the bold one through a span that names no
// colour. The red span brings its own and stays opaque even at alpha 0, so a clear text must still
// be drawn. Half white over blue gives 0x8080ff.
TEST_P(EveryRoad, whatIsBehindShowsThroughAClearText) {
    AddSprite(*scene, {0, 0, 96, 64}, kBlue);
    const RichTextRef inheriting = Span(With({&FontIdAttributes::m_bold}), Plain(kBlock));
    text->SetContent(Sequence({Plain(kBlock), inheriting, Span(Colored(red), Plain(kBlock))}));
    for (const auto& [alpha, expected] : {std::pair{0.0f, kBlue}, {0.5f, 0x8080ffffu}, {1.0f, kWhite}}) {
        SCOPED_TRACE(alpha);
        text->Color = Color{1, 1, 1, alpha};
        const Picture picture = Draw();
        EXPECT_TRUE(picture.Shows(17, 25, expected));
        EXPECT_TRUE(picture.Shows(32, 25, expected));
        EXPECT_TRUE(picture.Shows(50, 25, kRed));
    }
}

// The text is not touched between the pictures, so its glyphs must come back without a change of
// its properties to prompt them.
TEST_P(EveryRoad, survivesATrimAndANewDevice) {
    text->String = u"Trim";
    const Picture before = Draw();
    GlyphCache::ReleaseAllTexture();
    GlyphCache::ProcessAll_RenderThread();
    EXPECT_TRUE(Draw().Matches(before));

    engine.RestartDevice();
    GlyphCache::ProcessAll_RenderThread();
    EXPECT_TRUE(Draw().Matches(before));
}

struct BatchedText : TextStage, testing::Test {
    BatchedText() : TextStage(Road::Batched) {}
};

// The shadow has to appear although it was invisible when the text was laid out. At half text
// alpha the full shadow drops to 0x80, so the two opacities multiply.
TEST_F(BatchedText, aSoftShadowFadesInWithoutALayoutAndOutWithItsText) {
    CastBlueShadow({30, 10});
    text->ShadowSoftness = 4;
    text->ShadowOpacity = 0;
    text->String = kBlock;
    EXPECT_TRUE(Draw().Shows(47, 33, kBlack));
    text->ShadowOpacity = 255;
    EXPECT_TRUE(Draw().Shows(47, 33, kBlue));
    text->Color = Color{1, 1, 1, 0.5f};
    EXPECT_TRUE(Draw().Shows(47, 33, 0x000080ff));
}

TEST_F(BatchedText, aSpanIsDrawnInTheFamilyThatItNames) {
    const auto drawIn = [this](const String& face) {
        RichTextVisualAttributes look;
        look.m_faceName = face;
        text->SetContent(Span(look, Plain(u"Rag")));
        return Draw();
    };
    const Picture bookman = drawIn(u"URW Bookman");
    EXPECT_TRUE(bookman.Matches(drawIn(u"URWBookman-Light")));  // its file
    // Without this check, a fallback to one and the same font for both names would pass too.
    EXPECT_FALSE(bookman.Matches(drawIn(kTestFace)));
}

TEST_F(BatchedText, textsOfOneAtlasShareADrawCall) {
    text->String = u"one";
    AddText(*scene, 20, {10, 55})->String = u"two";
    EXPECT_EQ(CountDrawCalls(), 1);
}

// Both blocks are red over blue: the normal one hides the blue, the added one sums with it to
// 0xff00ff.
TEST_F(BatchedText, keepsTheBlendModeOfEachNode) {
    const Ref<Text> added = AddText(*scene, 20, {40, 30});
    added->MaterialInstance.SetBlendMode(BlendMode::Add);
    for (Text* node : {text, added}) {
        node->Color = red;
        node->String = kBlock;
    }
    AddSprite(*scene, {0, 0, 96, 64}, kBlue);
    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(17, 25, kRed));
    EXPECT_TRUE(picture.Shows(47, 25, 0xff00ffff));
}

TEST_F(BatchedText, unchangedTextCostsNoLayoutAndNoUpload) {
    text->String = u"still";
    Draw();
    int layouts = 0;
    // Connected after the first Draw, so that only layouts caused by the repeated assignments are
    // counted.
    text->OnLayout.connect([&](const SizeF&) { ++layouts; });
    const auto* atlas = static_cast<const FontGlyph&>(*text->GetGlyphs().front().m_glyph).GetTexture();
    for (int frame = 0; frame < 3; ++frame) {
        text->String = u"still";
        FinishLayouts();
        EXPECT_FALSE(GlyphCache::ProcessAll_RenderThread());
        EXPECT_TRUE(atlas->Pixels.Value().empty());
        Draw();
    }
    EXPECT_EQ(layouts, 0);
}

// The keyframe at 0 holds the font of the picture and the one at 9 a font of another size, so the
// match shows which of them was taken.
TEST_F(BatchedText, aLoadedSceneShowsItInTheFirstFontOfItsKeyframes) {
    text->String = kBlock;
    const Picture picture = Draw();
    Animate(text->FontID, {{0, text->FontID.Value()}, {9, FindFont(30)->GetID()}});
    scene = Reloaded(*scene);
    EXPECT_TRUE(Draw().Matches(picture));
}

TEST_F(BatchedText, aBackgroundFramesTheTextAndFollowsIt) {
    AddGreenBackground();
    text->String = kBlock;
    const Picture picture = Draw();
    EXPECT_TRUE(picture.Shows(3, 25, kBlack));
    EXPECT_TRUE(picture.Shows(7, 25, kGreen));
    EXPECT_TRUE(picture.Shows(17, 25, kWhite));
    // Green only thanks to the right margin of 10; with 4 the frame would end at column 28.
    EXPECT_TRUE(picture.Shows(33, 36, kGreen));
    EXPECT_TRUE(picture.Shows(38, 25, kBlack));

    scene = Reloaded(*scene);
    // The reloaded scene has its own nodes, so the member must point to the new text before the
    // changes below.
    text = tilano_cast<Text>(scene->GetChildren().front());
    EXPECT_TRUE(Draw().Matches(picture));
    EXPECT_NE(tilano_cast<Text>(text->Clone())->GetBackground(), text->GetBackground());

    text->Position.SetX(50);
    EXPECT_TRUE(Draw().Shows(47, 25, kGreen));
    text->Visible = false;
    EXPECT_TRUE(Draw().Shows(47, 25, kBlack));

    text->EnableBackGround = false;
    EXPECT_FALSE(tilano_cast<Text>(Reloaded(*scene)->GetChildren().front())->GetBackground());
}

TEST_F(BatchedText, aBackgroundIsFrozenWithItsTextWhileBothAreOutOfSight) {
    engine.Device().EnableViewportCulling(true);
    const Ref<Timeline> clip = MakeScene(96, 64, scene);
    text = AddText(*clip, 20, {10, 30});
    AddGreenBackground();
    text->String = kBlock;
    const Picture live = Draw();

    // The clip is frozen once 500 to the right, outside the view with culling on, and once under a
    // parent at half opacity. Neither state may stick: with both put back, the frozen clip must
    // look like the live one. Thaw lets the second round freeze anew.
    for (const auto& [x, opacity] : {std::pair{500.0f, 1.0f}, {0.0f, 0.5f}}) {
        SCOPED_TRACE(x);
        clip->Position.SetX(x);
        scene->Opacity = opacity;
        clip->Freeze(1);
        Draw();
        clip->Position.SetX(0);
        scene->Opacity = 1;
        EXPECT_TRUE(Draw().Matches(live));
        clip->Thaw();
    }
}

// At four vertices a glyph, 17,000 full stops make 68,000, more than the 65,536 that a 16-bit
// index can tell apart. The block comes after them, so it shows only if the glyphs past that limit
// are drawn correctly.
TEST_F(BatchedText, drawsMoreGlyphsThanIndicesCanReach) {
    text->Multiline = true;
    text->LineHeightMode = 0;  // all lines lie on each other
    text->Size = SizeF{40, 0};
    text->SetContent(Sequence({Plain(std::u16string(17'000, u'.') + u"\n"), Plain(kBlock)}));
    text->Position = Vector3{10, 53, 0};
    engine.Device().EnableBatching(false);
    EXPECT_TRUE(Draw().Shows(17, 20, kWhite));
}

// The font sizes run from 8 to 30 and each string brings a new character from 0x4e00 upwards, so
// the changes keep asking for new glyphs.
TEST_F(BatchedText, theLastOfThousandsOfChangesIsWhatShows) {
    constexpr char16_t kLast[] = u"last";
    text->String = kLast;
    const Picture expected = Draw();

    Ref<Text> visitor;
    for (int change = 0; change < 3000; ++change) {
        text->FontID = FindFont(8 + change % 23)->GetID();
        text->ShadowSoftness = change % 3;
        text->String = Format(u"%d %s", change, std::u16string(1, 0x4e00 + change));
        // Every tenth round swaps the visitor, collects garbage and draws without FinishLayouts,
        // so frames also fall between changes whose layouts were not waited for.
        if (change % 10 == 0) {
            scene->Detach(visitor);
            visitor = AddText(*scene, 12, {0, 60});
            visitor->String = text->String;
            LibraryManager::Instance().GarbageCollection(true);
            TextLayoutWorker::Instance().Process_RenderThread();
            engine.DrawFrame(*scene);
        }
    }
    scene->Detach(visitor);
    // The expected picture was taken at size 20, so the font must go back before the comparison.
    text->FontID = FindFont(20)->GetID();
    text->String = kLast;
    EXPECT_TRUE(Draw().Matches(expected));
}

}
}
