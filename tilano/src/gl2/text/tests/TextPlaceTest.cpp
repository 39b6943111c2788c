// A text is hit, culled and framed where its pixels are, however it is laid out, placed and adorned.

#include "drawables/ninepatch/NinePatchSprite.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"
#include "testing/engine/Texts.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

constexpr int kWidth = 160;
constexpr int kHeight = 120;
constexpr int kTolerance = 3;  // in pixels: soft edges fade out

// One look of a text. dress runs before the layout is finished, changeAfterLayout after it, for
// changes that must move the text's bounds when the layout is already there; by default it does
// nothing.
struct Case {
    const char* what;
    std::function<void(Text&)> dress;
    std::function<void(Text&)> changeAfterLayout = [](Text&) {};
};

// The shadow is shifted along both axes, so the drawn area grows beyond the glyphs on two sides.
// Any colour but black would do, as DrawnArea counts whatever is not black.
void CastShadow(Text& text, RealFloat softness) {
    text.Shadow = true;
    text.ShadowDirection = Vector2{1, -1};
    text.ShadowDistance = 12;
    text.ShadowColor = Color{0, 0, 1, 1};
    text.ShadowOpacity = Text::kFullShadowOpacity;
    text.ShadowSoftness = softness;
}

// Unless a case replaces it, the content is two blocks, 30 wide at size 20. The cut box is only 20
// wide and cannot hold them; the scaled box of 40 by 50 becomes 60 by 40. The negative distance
// throws the shadow to the opposite side.
const Case kCases[] = {
    {"plain", [](Text&) {}},
    {"centred", [](Text& text) { text.HorzAlignment = TextHorzAlignment::Center; }},
    {"at the right", [](Text& text) { text.HorzAlignment = TextHorzAlignment::Right; }},
    {"two lines in the middle of a scaled box",
     [](Text& text) {
         text.String = u"\u2588\n\u2588\u2588";
         text.Multiline = true;
         text.VertAlignment = TextVertAlignment::Middle;
         text.Size = SizeF{40, 50};
         text.Scale = Vector3{1.5f, 0.8f, 1};
     }},
    {"cut", [](Text& text) { text.Size = SizeF{20, 50}, text.HorzAlignment = TextHorzAlignment::Center; }},
    {"scaled about a pivot",
     [](Text& text) { text.Scale = Vector3{0.5f, 1.5f, 1}, text.PivotPosition = Vector3{-20, 10, 0}; }},
    {"scaled later", [](Text&) {}, [](Text& text) { text.Scale = Vector3{1.8f, 0.7f, 1}; }},
    {"mirrored", [](Text& text) { text.Scale = Vector3{-1, 1, 1}; }},
    {"turned", [](Text& text) { text.Rotation = Turn(45); }},
    {"with a hard shadow", [](Text& text) { CastShadow(text, 0); }},
    {"with a soft shadow", [](Text& text) { CastShadow(text, 3); }},
    {"with a shadow that moves later", [](Text& text) { CastShadow(text, 0); },
     [](Text& text) { text.ShadowDistance = -20; }},
    {"a struck-out full stop",
     [](Text& text) { text.SetContent(Span(With({&FontIdAttributes::m_strikeout}), Plain(u"."))); }},
};

struct TextPlace : testing::Test {
    // Empties the scene first, so that whatever is drawn or hit belongs to this text. The default
    // string is set before dress, which may replace it, and the colour after it, so that every
    // case is white.
    Ref<Text> Dress(const Case& look) {
        scene->DetachAll();
        const Ref<Text> text = AddText(*scene, 20, {70, 60});
        text->String = u"\u2588\u2588";
        look.dress(*text);
        text->Color = Color::White;
        FinishLayouts();
        // No layout is finished here after this, so bounds remembered from the layout alone would
        // be out of date.
        look.changeAfterLayout(*text);
        return text;
    }

    // Around the points for which that holds.
    template <class Predicate>
    static RectangleI Around(Predicate holds) {
        // Starts inside out, so that the first point sets all four edges; right and bottom are
        // exclusive. A single point (5, 7) gives {5, 7, 6, 8}, and no point at all leaves a width
        // of -160.
        RectangleI area{kWidth, kHeight, 0, 0};
        for (int y = 0; y < kHeight; ++y) {
            for (int x = 0; x < kWidth; ++x) {
                if (holds(x, y)) {
                    area = {std::min(area.left, x), std::min(area.top, y), std::max(area.right, x + 1),
                            std::max(area.bottom, y + 1)};
                }
            }
        }
        return area;
    }

    RectangleI DrawnArea() {
        const Picture picture = engine.DrawFrame(*scene);
        return Around([&](int x, int y) { return picture.At(x, y) != colors::kBlack; });
    }

    static void ExpectNear(const RectangleI& area, const RectangleI& expected) {
        EXPECT_NEAR(area.left, expected.left, kTolerance);
        EXPECT_NEAR(area.top, expected.top, kTolerance);
        EXPECT_NEAR(area.right, expected.right, kTolerance);
        EXPECT_NEAR(area.bottom, expected.bottom, kTolerance);
    }

    GraphicsEngine engine{kWidth, kHeight};
    Ref<Timeline> scene = MakeScene(kWidth, kHeight);
};

TEST_F(TextPlace, isWhereItIsHit) {
    for (const Case& look : kCases) {
        SCOPED_TRACE(look.what);
        Dress(look);
        const RectangleI drawn = DrawnArea();
        // Picks at the centre of each pixel, hence the 0.5, in the same state that was drawn just
        // before.
        ExpectNear(Around([&](int x, int y) { return !Pick(engine.Device(), *scene, {x + 0.5f, y + 0.5f}).empty(); }),
                   drawn);
    }
}

TEST_F(TextPlace, isCulledOnlyOutOfSight) {
    engine.Device().EnableViewportCulling(true);
    for (const Case& look : kCases) {
        SCOPED_TRACE(look.what);
        const Ref<Text> text = Dress(look);
        const RectangleI drawn = DrawnArea();
        const RealFloat home = text->Position.GetX();
        // The two shifts bring the drawn area exactly out of view, to the left or to the right. If
        // it spans columns 70 to 100, they are -100 and 90. Six pixels less, -94 or 84, must leave
        // a strip in sight; six more, -106 or 96, must have the text culled.
        for (const int edge : {-drawn.right, kWidth - drawn.left}) {
            const int outwards = edge < 0 ? -1 : 1;
            text->Position.SetX(home + edge - outwards * 2 * kTolerance);
            EXPECT_GT(DrawnArea().Width(), 0) << "nearly out at " << edge;
            text->Position.SetX(home + edge + outwards * 2 * kTolerance);
            // Drawn for its effect on RenderEnabled; the area itself is not needed.
            DrawnArea();
            EXPECT_FALSE(text->RenderEnabled()) << "out at " << edge;
        }
    }
}

TEST_F(TextPlace, isWithinItsBackground) {
    constexpr RealFloat kMargin = 8;
    for (const Case& look : kCases) {
        SCOPED_TRACE(look.what);
        const Ref<Text> text = Dress(look);
        // Measured before the background is set, since afterwards the frame would count as drawn
        // too.
        const RectangleI drawn = DrawnArea();

        const auto background = AddNode<NinePatchSprite>(nullptr, u"Background");
        background->SetTexture(MakePlainTexture(8, 8, colors::kGreen));
        background->ContentMargin = RectangleF{kMargin, kMargin, kMargin, kMargin};
        text->SetBackground(background);
        const bool turned = text->Rotation.Value() != Quaternion();
        // On a turned text the corners of the frame stick out by the diagonal of the margin: 8
        // times the root of 2 is 11.3, cut to 11. Scaled texts are expected to keep the plain 8.
        const auto reach = static_cast<int>(turned ? kMargin * std::sqrt(2) : kMargin);
        ExpectNear(DrawnArea(), {drawn.left - reach, drawn.top - reach, drawn.right + reach, drawn.bottom + reach});

        // With no text the background must vanish as well, which leaves an area without points and
        // so a negative width.
        text->String = u"";
        FinishLayouts();
        EXPECT_LT(DrawnArea().Width(), 0) << "nothing is left to frame";
    }
}

}
}
