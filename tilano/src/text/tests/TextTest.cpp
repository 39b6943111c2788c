/*
 * Runs the text node through its asynchronous layout and checks the results. A change to the node
 * queues work, FinishLayouts waits until the results have arrived, and only then are glyphs, sizes
 * and rectangles read. The fixture gives each test a host, an engine, a scene and one text node,
 * and counts the layouts that reach the node. The last test starts its own engines instead, to
 * check that the worker can be stopped and started again.
 */
#include "content/LibraryManager.h"
#include "settings/StyleSelector.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/Texts.h"
#include "testing/engine/ToolEngine.h"
#include "text/TextLayoutWorker.h"
#include "text/glyphs/GlyphCache.h"
#include "tilano/Engine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

constexpr RealFloat kLine = 23;  // of the test face at 20 pixels

// The order of the members matters: they are destroyed from the last to the first, so the text and
// the scene go before the engine, and the engine before the host it points to.
struct TextNode : testing::Test {
    // The members exist before this body runs, so the engine is already up when the graphics
    // start. Null graphics skip the graphics library but still create the default materials.
    TextNode() {
        Graphics::Initialize(/*nullGraphics=*/true);
        text = AddText(*scene);
        // Counts layouts that arrive at the node, not requests for them.
        text->OnLayout.connect([this](const SizeF&) { ++layouts; });
    }

    // Waits first, so that work still under way counts for the change that caused it, then resets
    // the count so that the next call starts from 0.
    int LayoutsSinceLastAsked() {
        FinishLayouts();
        return std::exchange(layouts, 0);
    }

    // The glyph's own position plus its origin gives the baseline. The text must have at least one
    // glyph, since front() of an empty list is undefined.
    RealFloat FirstBaseline() {
        FinishLayouts();
        const GlyphInstance& first = text->GetGlyphs().front();
        return first.m_position.y + first.m_glyph->m_origin.y;
    }

    // The fixture puts a single node into the scene, so the first child of the reloaded scene is
    // its text.
    Ref<Text> ReloadedText() { return tilano_cast<Text>(Reloaded(*scene)->GetChildren().front()); }

    TestHost host;
    ToolEngine engine{&host};
    Ref<Timeline> scene = MakeScene(100, 100);
    Ref<Text> text;
    int layouts = 0;
};

TEST_F(TextNode, onlyTextColourAndSizeAskForALayout) {
    struct Case {
        const char* what;
        std::function<void()> change;
        int layouts;
    };
    // The rows share one node and build on each other, so their order counts. The second row
    // repeats the "a" of the first, and the resumed row lays out the "b" that was set while
    // suspended. A new font alone asks for nothing, which is why other tests set the font first
    // and then the text or size.
    for (const auto& [what, change, expected] : std::initializer_list<Case>{
             {"a new text", [&] { text->String = u"a"; }, 1},
             {"the same text", [&] { text->String = u"a"; }, 0},
             {"the same content", [&] { text->SetContent(Plain(u"a")); }, 0},
             {"even the same colour", [&] { text->Color = Color::White; }, 1},
             {"the size", [&] { text->Size = SizeF{50, 50}; }, 1},
             {"the parent's layout", [&] { text->SetLayoutSizeOffset({5, 0, 0}); }, 1},
             {"the font", [&] { text->FontID = FindFont(30)->GetID(); }, 0},
             {"not while suspended", [&] { text->SuspendStringUpdate(), text->String = u"b"; }, 0},
             {"but afterwards", [&] { text->ResumeStringUpdate(); }, 1},
             {"not for the second libraries", [&] { host.modes = HOST_MODE_SECOND_LIBRARIES, text->String = u"c"; }, 0},
         }) {
        SCOPED_TRACE(what);
        change();
        EXPECT_EQ(LayoutsSinceLastAsked(), expected);
    }
}

TEST_F(TextNode, showsNoMoreWhenLayoutLeavesItNoRoom) {
    text->Multiline = true;
    text->Size = SizeF{100, 30};
    text->String = u"aaa\nb";
    struct Case {
        const char* what;
        Vector3 growth;
        size_t glyphs;
    };
    // Growth is added to the 100 by 30 box: -99 leaves a width of 1, -100 leaves 0, -29 leaves a
    // height of 1 and -40 leaves -10. Too little width still keeps one glyph, and too little
    // height still keeps the three of the first line.
    for (const auto& [what, growth, glyphs] : std::initializer_list<Case>{{"hardly any width", {-99, 0, 0}, 1},
                                                                          {"no width", {-100, 0, 0}, 1},
                                                                          {"hardly any height", {0, -29, 0}, 3},
                                                                          {"less than no height", {0, -40, 0}, 3}}) {
        SCOPED_TRACE(what);
        text->SetLayoutSizeOffset(growth);
        FinishLayouts();
        EXPECT_EQ(text->GetGlyphs().size(), glyphs);
    }
}

TEST_F(TextNode, ofManyChangesOnlyTheLastArrives) {
    // Lengths run from 200 down to 3, which makes 198 changes. One layout arrives, and its three
    // glyphs show that it belongs to the last of them.
    for (int length = 200; length > 2; --length) {
        text->String = std::u16string(length, u'i');
    }
    EXPECT_EQ(LayoutsSinceLastAsked(), 1);
    EXPECT_EQ(text->GetGlyphs().size(), 3u);
}

TEST_F(TextNode, neverEndsOnTheLayoutThread) {
    // Remembers the thread that made it and counts itself if it ends on that same thread. The
    // counter is atomic because a destructor running elsewhere would touch it from there.
    struct Watched : Text {
        explicit Watched(std::atomic<int>& endedHere) : endedHere(endedHere) {}
        ~Watched() override { endedHere += maker.IsCurrent(); }
        std::atomic<int>& endedHere;
        const ThreadId maker = ThreadId::Current();
    };
    constexpr int count = 2000;
    std::atomic<int> endedHere = 0;
    // Each node is dropped at the end of its round, when its layout may still be queued or
    // running. The many rounds give the two threads a chance to meet at different moments.
    for (int made = 0; made < count; ++made) {
        const auto node = MakeRef<Watched>(endedHere);
        node->FontID = text->FontID;
        node->String = u"a";
        TextLayoutWorker::Instance().Process_RenderThread();
    }
    // Nodes still held by pending work must end before the count is compared, and before the
    // counter they refer to goes out of scope.
    FinishLayouts();
    EXPECT_EQ(endedHere, count);
}

TEST_F(TextNode, theLastToEndTakesTheAtlasesAlong) {
    const int atlasesBefore = stats::GlyphAtlas_Count.GetCurrentValue();
    // The small box cuts off most of the sentence, so glyphs are involved that the finished text
    // does not show. They must not keep an atlas alive either.
    text->Size = SizeF{20, 20};
    text->String = u"glyphs that are cut off are held by nobody";
    FinishLayouts();
    EXPECT_GT(stats::GlyphAtlas_Count.GetCurrentValue(), atlasesBefore);

    // The scene and the fixture both hold the node, so both have to let go before it can end.
    scene->DetachAll();
    text = nullptr;
    FinishLayouts();
    EXPECT_EQ(stats::GlyphAtlas_Count.GetCurrentValue(), atlasesBefore);

    // A new node must be able to build up again what the last one took along: "again" has five
    // glyphs.
    text = AddText(*scene);
    text->String = u"again";
    FinishLayouts();
    EXPECT_EQ(text->GetGlyphs().size(), 5u);
}

TEST_F(TextNode, verticalAlignmentMovesTheBaselines) {
    struct Case {
        const char* what;
        int alignment, heightMode;
        RealFloat firstBaseline;
    };
    text->Multiline = true;
    text->String = u"a\nb";
    // Two lines of 23 are placed. Without a box, bottom puts the first baseline at -23 so that the
    // second lies at 0, and middle takes half of that, -11.5, as the whole number -11. In the box
    // of 100, bottom gives 100 - 46 = 54.
    for (const auto& [what, alignment, heightMode, expected] : std::initializer_list<Case>{
             {"the first lies at 0", TextVertAlignment::Top, TextHeightMode::MaxHeight, 0},
             {"the last lies at 0", TextVertAlignment::Bottom, TextHeightMode::Unlimited, -kLine},
             {"half way", TextVertAlignment::Middle, TextHeightMode::Unlimited, -11},
             {"at the bottom of the box", TextVertAlignment::Bottom, TextHeightMode::MaxHeight, 100 - 2 * kLine},
         }) {
        SCOPED_TRACE(what);
        text->VertAlignment = alignment;
        text->LabelHeightMode = heightMode;
        // Set last although it does not change, because assigning the size asks for a layout and
        // so brings in the alignment and height mode.
        text->Size = SizeF{100, 100};
        EXPECT_EQ(FirstBaseline(), expected);
    }
    text->Scale = Vector3{3, 3, 1};
    // Assigned again for the same reason. The baseline stays at 54 in the text's own units,
    // whatever the scale.
    text->Size = SizeF{100, 100};
    EXPECT_EQ(FirstBaseline(), 100 - 2 * kLine) << "the box is scaled with the text";
}

TEST_F(TextNode, inAFontThatIsNotInstalledStandsAsInThoseThatAreDrawn) {
    text->FontID = FindFont(20, u"Nowhere")->GetID();
    text->Multiline = true;
    // Each string differs from the one before, since assigning an equal text would not start a
    // layout. They cover the plain face, a mixed line and a second line in another face.
    for (const String& string : {u"a", u"a\u4e2d", u"a\n\u4e2d"}) {
        text->String = string;
        EXPECT_EQ(FirstBaseline(), 0);
    }

    text->FontID = FindFont(40, u"Nowhere")->GetID();
    text->LineHeightMode = TextLineHeightMode::Proportional;
    text->LineHeight = 1.1f;
    text->String = u"_\u4e2d";
    // A tolerance instead of 0, because 40 pixels with a line height of 1.1 bring in fractions
    // that are rounded.
    EXPECT_LT(FirstBaseline(), 1) << "the first glyph's place is rounded differently";
}

TEST_F(TextNode, aSingleWordFadesWhereSeveralWrap) {
    text->SingleWordFadeOut = true;
    text->Multiline = true;
    text->Size = SizeF{50, 100};
    text->String = u"Donaudampfer";
    FinishLayouts();
    EXPECT_EQ(text->GetLayoutSize().height, kLine);
    // A word too wide for the box of 50 stays on one line, and its last glyph is fully transparent
    // at the right edge.
    EXPECT_EQ(text->GetGlyphs().back().m_colors[Corner::TopRight].a, 0);

    text->String = u"the ship";
    FinishLayouts();
    // With a space to break at, the same settings wrap into two lines, 46 high.
    EXPECT_EQ(text->GetLayoutSize().height, 2 * kLine);
}

TEST_F(TextNode, theRenderRectangleCoversTheShadow) {
    text->String = u"Ag";
    FinishLayouts();
    const auto [left, top, right, bottom] = text->GetRenderRect();
    text->Shadow = true;
    text->ShadowDirection = Vector2{1, 0};
    text->ShadowDistance = 4;
    text->ShadowSoftness = 2;
    // Assigning a colour asks for a layout even if it is the same one, so the shadow settings
    // above are taken up.
    text->Color = Color::White;
    FinishLayouts();
    // The shadow lies 4 to the left and is softened by 2 on all sides. That adds 4 + 2 = 6 on the
    // left and 2 above and below, while its right edge stays inside the text's own.
    EXPECT_EQ(text->GetRenderRect(), (RectangleF{left - 6, top - 2, right, bottom + 2}));

    const Ref<Texture> shadow = text->GetSoftShadowTexture();
    const Ref<Texture> atlas = static_cast<const FontGlyph&>(*text->GetGlyphs().front().m_glyph).GetTexture();
    // The node draws from two textures, the soft shadow and the glyph atlas, and must find either
    // by its identity hash.
    EXPECT_EQ(text->FindTargetTexture(shadow->GetIdentityHash()), shadow);
    EXPECT_EQ(text->FindTargetTexture(atlas->GetIdentityHash()), atlas);
}

TEST_F(TextNode, clonesAndFilesLayOutAlike) {
    text->Multiline = true;
    text->ShadowSoftness = 1.5f;
    text->Size = SizeF{60, 100};
    text->Color = Color{1, 0, 0, 1};
    text->String = u"one two three";
    // Copied before the layout has finished, so the copies must arrive at the same result from
    // their properties alone.
    const Ref<Text> clone = tilano_cast<Text>(text->Clone());
    const Ref<Text> loaded = ReloadedText();
    FinishLayouts();
    for (const Text* copy : {clone, loaded}) {
        EXPECT_EQ(copy->GetLayoutSize(), text->GetLayoutSize());
        EXPECT_EQ(copy->GetShadowRect(), text->GetShadowRect());
        EXPECT_EQ(copy->GetGlyphs().front().m_colors[0], (Color{1, 0, 0, 1}));
    }

    const RichTextRef styled = Span(With({&FontIdAttributes::m_bold}), Plain(u"bold"));
    text->SetContent(styled);
    // The string property gives the plain text of styled content, while the clone below must keep
    // the styling itself.
    EXPECT_EQ(text->String.Value(), u"bold");
    EXPECT_TRUE(tilano_cast<Text>(text->Clone())->IsContentEqual(styled));
}

TEST_F(TextNode, loadingAppliesItsStyle) {
    const auto sheet = MakeRef<StyleSheet>();
    sheet->ParseContent(R"(<resources version="1" project="test"><text name="Loud">
        <textSize>30</textSize><bold>true</bold><textColor>#800000</textColor>
        <shadow>true</shadow><shadowDx>1</shadowDx><shadowDy>2</shadowDy><shadowRadius>3</shadowRadius>
    </text></resources>)");
    StyleSelector::Instance().InsertStyleSheet(sheet);
    text->StyleID = NameHash("Loud");
    // The style ID alone changes nothing while system style sheets are not loaded: the size stays
    // at 20.
    EXPECT_EQ(ReloadedText()->GetBaseFontSize(), 20);

    StyleSelector::Instance().SetLoadSystemStyleSheet(true);
    const Ref<Text> styled = ReloadedText();
    // The selector is shared by the whole process, so the switch goes back before any later test
    // loads a scene.
    StyleSelector::Instance().SetLoadSystemStyleSheet(false);
    EXPECT_EQ(styled->FontID.Value(), u"DejaVuSans30BA");
    EXPECT_EQ(styled->Color.Value(), (Color{0.5f, 0, 0, 1}));
    EXPECT_TRUE(styled->Shadow.Value());
    // A positive direction in the sheet becomes a negative offset, as in the render rectangle
    // test, where direction 1 widens the left side.
    EXPECT_EQ(styled->GetShadowOffset(), (Vector3{-3, -6, 0}));
    EXPECT_EQ(styled->GetShadowColor().a, 1);
}

TEST(TextLayoutWorker, runsWithEachEngineThatHasAHost) {
    TestHost host;
    // With a host, "word" gets its four glyphs, and without one no layout is made. The third round
    // shows that the worker starts again after it was stopped.
    for (IHostInterface* given : std::initializer_list<IHostInterface*>{&host, nullptr, &host}) {
        const ToolEngine engine(given);
        const Ref<Timeline> scene = MakeScene(100, 100);
        const Ref<Text> text = AddText(*scene);
        text->SingleWordFadeOut = true;
        text->String = u"word";
        FinishLayouts();
        EXPECT_EQ(text->GetGlyphs().size(), given ? 4u : 0u);
        // Not waited for on purpose: the node, the scene and then the engine end while this layout
        // may still be pending.
        text->String = u"still waiting when the engine stops";
    }
}

}
}
