/*
 * Checks rich text trees without drawing them: how they are normalised, compared, searched and cut
 * into layout runs. The helpers build small trees, and each test sets a tree's observable form
 * (its XML, plain text, equality or runs) against a written expectation. The table tests put a
 * name into every row, so that a failure tells which row broke. Tests that create textures or look
 * up fonts hold a ToolEngine for their whole length.
 */
#include "testing/engine/Sprites.h"
#include "testing/engine/Texts.h"
#include "testing/engine/ToolEngine.h"
#include "text/rich/RichTextImage.h"
#include "text/rich/RichTextLayoutRuns.h"
#include "text/rich/RichTextTags.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

constexpr auto bold = &FontIdAttributes::m_bold;
constexpr auto italic = &FontIdAttributes::m_italic;
constexpr Color red{1, 0, 0, 1};

// The child may be null: the first normalising case passes nullptr and still expects the tags
// element in the result.
RichTextRef Link(const RichTextRef& child, const String& target = u"there") {
    const auto tags = MakeRef<RichTextTags>(child);
    tags->SetTag(RichTextTags::UrlTagName, target);
    return tags;
}

// Leaving out the alignment passes the enum's zero value. The texture may be null too, and such an
// image vanishes when normalised.
RichTextRef Image(const Ref<Texture>& texture, RichTextImageVerticalAlignment::Enum alignment = {}) {
    return MakeRef<RichTextImage>(texture, alignment);
}

Ref<Texture> Square(uint32_t color) {
    return MakePlainTexture(2, 2, color);
}

TEST(RichText, normalisesToTheSimplestTreeThatLooksTheSame) {
    struct Case {
        const char* what;
        RichTextRef tree;
        const char* expected;
    };
    // The list type is spelled out because a bare braced list of braced rows gives the compiler
    // nothing to deduce Case from.
    for (const auto& [what, tree, expected] : std::initializer_list<Case>{
             {"strings join through sequences",
              Sequence({Plain(u"ab"), Plain(u""), Sequence({Plain(u"c"), Link(nullptr)})}),
              R"(abc<tags "URL"="there"/>)"},
             {"an inherited style is dropped", Span(With({bold}), Span(With({bold}), Plain(u"x"))),
              R"(<span bold="true">x</span>)"},
             {"spans in spans fold", Span(With({italic}), Span(With({bold}), Plain(u"x"))),
              R"(<span bold="true" italic="true">x</span>)"},
             {"equal neighbours merge", Sequence({Span(Colored(red), Plain(u"a")), Span(Colored(red), Plain(u"<"))}),
              R"(<span color="1.000000, 0.000000, 0.000000, 1.000000">a<</span>)"},
             {"others stay apart", Sequence({Span(With({bold}), Plain(u"a")), Span(With({italic}), Plain(u"b"))}),
              R"(<span bold="true">a</span><span italic="true">b</span>)"},
             {"a span that says nothing goes", Span({}, Plain(u"x")), "x"},
             {"tags stay without content", Link(Plain(u"")), R"(<tags "URL"="there"/>)"},
             {"nothing is left of nothing", Span(With({bold}), Sequence({Plain(u""), Image(nullptr)})), "null"},
         }) {
        SCOPED_TRACE(what);
        // Empty attributes mean that nothing is inherited from above. A span repeating an
        // inherited style is then dropped: bold inside bold leaves one bold span.
        const RichTextRef normal = tree->NormalizeInner({});
        // Normalising can leave no tree at all, so null is checked before ToXML and written as the
        // word the last row expects.
        EXPECT_EQ(normal ? normal->ToXML() : u"null", expected);
    }
}

TEST(RichText, coloursArePaintedOverEachOther) {
    const auto embed = [](const Color& parent, const Color& child) {
        return RichTextVisualAttributes::Embed(Colored(parent), Colored(child)).m_color;
    };
    EXPECT_EQ(embed(Color::White, red), red);
    // A child without a colour lets the parent's show through unchanged.
    EXPECT_EQ(embed(red, Color::None), red);
    // Half transparent red over black: 1 * 0.5 + 0 * 0.5 = 0.5 for red, and the result is opaque
    // because the parent is.
    EXPECT_EQ(embed(Color::Black, {1, 0, 0, 0.5f}), (Color{0.5f, 0, 0, 1}));
    EXPECT_EQ(embed(Color::None, Color::None), Color::None);
}

TEST(RichText, treesAreEqualWhenTheyShowTheSame) {
    // Declared before the textures and trees, so it is destroyed after them.
    const ToolEngine engine;
    // Created from a null pointer and zero bytes, so there are no pixels to compare. Such textures
    // are equal just when they are the same object, while two Square textures of one colour count
    // as equal.
    const Ref<Texture> uploaded = Texture::CreateTexture(2, 2, TextureFormat::RGBA8888, nullptr, 0);
    const Ref<Texture> otherUploaded = Texture::CreateTexture(2, 2, TextureFormat::RGBA8888, nullptr, 0);
    struct Case {
        const char* what;
        RichTextRef left, right;
        bool equal;
    };
    for (const auto& [what, left, right, equal] : std::initializer_list<Case>{
             {"built alike", Sequence({Span(Colored(red), Link(Plain(u"a")))}),
              Sequence({Span(Colored(red), Link(Plain(u"a")))}), true},
             {"one is longer", Sequence({Plain(u"a")}), Sequence({Plain(u"a"), Plain(u"b")}), false},
             {"another style", Span(With({bold}), Plain(u"a")), Span(With({italic}), Plain(u"a")), false},
             {"another link", Link(Plain(u"a")), Link(Plain(u"a"), u"here"), false},
             {"the same pixels", Image(Square(colors::kRed)), Image(Square(colors::kRed)), true},
             {"other pixels", Image(Square(colors::kRed)), Image(Square(colors::kBlue)), false},
             {"one texture without pixels", Image(uploaded), Image(uploaded), true},
             {"two textures without pixels", Image(uploaded), Image(otherUploaded), false},
             {"null", Plain(u"a"), nullptr, false},
         }) {
        SCOPED_TRACE(what);
        EXPECT_EQ(left->Equals(right), equal);
    }
}

TEST(RichText, itemsAreListedInTheOrderOfTheText) {
    const RichTextRef tree = Sequence({Link(Span({}, Link(Plain(u"a")))), Link(Plain(u"b"))});
    List<RichTextRef> links;
    tree->GetItemsInternal(links, RichTextNodeType::Tags);
    // The outer link and the one nested in its span both show "a", and the last shows "b". Joined,
    // that is "aab", so a link inside a link is listed as well and not swallowed by its parent.
    EXPECT_EQ(MakeRef<RichTextSequence>(links)->GetPlainText(), u"aab");
}

TEST(RichText, runsEndWhereFontOrColourChanges) {
    const ToolEngine engine;
    // Each piece forces a decision: the link must not end the run of "a", the Chinese character
    // needs another font, the lone surrogate is shown as a box, the tab has no font, and the image
    // stands in the text as U+FFFC.
    const RichTextRef content = Sequence({
        Plain(u"a"),
        Link(Plain(u"b\u4e2d\xd800\t")),
        Image(Square(colors::kRed), RichTextImageVerticalAlignment::Baseline),
        Plain(u"c"),
        Span(Colored(red), Plain(u"d")),
    });
    const Ref<Font> font = FindFont(20);
    // The outer span supplies the font and the white colour that the pieces inherit where they set
    // none.
    const auto runs =
        MakeRef<RichTextSpan>(RichTextVisualAttributes(font->GetAttributes(), Color::White), content)->GetLayoutRuns();

    std::vector<std::string> described;
    for (const auto& run : runs->GetRuns()) {
        const String face = run.font ? run.font->FaceName.Value() : u"none";
        described.push_back(Format("%s %s", runs->GetText().Sub(run.start, run.length), face).ToStdString());
    }
    EXPECT_EQ(described, (std::vector<std::string>{"ab DejaVuSans", "中 DroidSansFallback", "□ DejaVuSans", "\t none",
                                                   "\uFFFC none", "c DejaVuSans", "d DejaVuSans"}));
    // Run 4 is the image, after "ab", the Chinese character, the box and the tab. Aligned to the
    // baseline it reaches nothing below it, hence the negated descent of the font.
    EXPECT_EQ(runs->GetRuns()[4].imageDescent, -font->GetDescent());
    // "c" and "d" share a font, so colour alone separates the last two runs.
    EXPECT_EQ(runs->GetRuns().back().color, red);
}

}
}
