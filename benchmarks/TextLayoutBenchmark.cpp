// Laying out a paragraph whose glyphs are rendered already, beside HarfBuzz shaping it and nothing more.

#include "benchmarks/Ratio.h"
#include "content/Resource.h"
#include "platform/FontPath.h"
#include "testing/engine/Texts.h"
#include "testing/engine/ToolEngine.h"
#include "text/layout/LayoutICU.h"

#include <hb.h>

#include <cstdio>

namespace morvik::tilano {
namespace {

constexpr int kFontHeight = 20;

String MakeParagraph(int sentences) {
    String text = u"";
    // Each sentence has 69 characters with its final space, so 15 of them make 1,035 and 150 make
    // 10,350.
    for (int sentence = 0; sentence < sentences; ++sentence) {
        text += u"The quick brown fox jumps over the lazy dog, while five wizards box. ";
    }
    return text;
}

class Paragraph {
public:
    explicit Paragraph(int sentences)
        : m_root(MakeRef<RichTextSpan>(
              RichTextVisualAttributes(test::FindFont(kFontHeight)->GetAttributes(), Color::White),
              test::Plain(MakeParagraph(sentences)))),
          m_runs(m_root->GetLayoutRuns()) {}

    const String& Text() const { return m_runs->GetText(); }

    // Replaces the runs that Text() reads from, so a reference taken from it must not be kept
    // across this call.
    void ChooseFonts() { m_runs = m_root->GetLayoutRuns(); }

    // The last layout holds its glyphs meanwhile, as a node's does.
    void LayOut() {
        const auto layout = MakeRef<ListGlyphLayout>(Text().size());
        LayoutICU::Layout(*layout, *m_runs,
                          {.m_size = {600, 0}, .m_multiline = true, .m_mainFontFace = test::kTestFace});
        // A layout without glyphs would be quick and make the ratio meaningless.
        bench::Require(!layout->m_glyphs.empty(), "glyphs");
        m_layout = layout;
    }

private:
    const Ref<RichTextSpan> m_root;
    Ref<RichTextLayoutRuns> m_runs;
    Ref<ListGlyphLayout> m_layout;
};

// With the whole font file and HarfBuzz's own functions.
void CompareWithShaping(Paragraph& paragraph) {
    const String path = FontGetPath(String(test::kTestFace) + u".ttf");
    hb_blob_t* file = hb_blob_create_from_file(platform::FontPath(path.ToStdString()).c_str());
    hb_face_t* face = hb_face_create(file, 0);
    hb_font_t* font = hb_font_create(face);
    hb_buffer_t* buffer = hb_buffer_create();
    // Stays valid while timing, since LayOut leaves m_runs alone.
    const String& text = paragraph.Text();
    const auto shape = [&] {
        // Shaping turns the text in the buffer into glyphs, so each round starts by emptying it.
        // That also resets direction, script and language, which are then guessed anew.
        hb_buffer_clear_contents(buffer);
        hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.Pointer()), text.Length(), 0, -1);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(font, buffer, nullptr, 0);
    };
    bench::CompareWithYardstick("laying out a paragraph / HarfBuzz shaping it", 3, [&] { paragraph.LayOut(); }, shape);
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    hb_face_destroy(face);
    hb_blob_destroy(file);
}

void CompareLengths(Paragraph& shorter, Paragraph& tenTimes) {
    const auto doAll = [](Paragraph& paragraph) {
        // Captures the paragraph itself by reference, so it has to outlive the returned function;
        // both live in main.
        return [&paragraph] {
            paragraph.ChooseFonts();
            paragraph.LayOut();
        };
    };
    // Cost in step with the length gives about 10, and cost that grows with its square about 100.
    // The 12 lies just above the first.
    bench::CompareWithYardstick("fonts and layout of ten times the text / of the text", 12, doAll(tenTimes),
                                doAll(shorter));
    // The compiler may time the two in either order, which is fine because the runs exist from the
    // constructor on.
    std::printf("  %d characters take %.0f us to choose fonts for, and %.0f us to lay out\n", shorter.Text().Length(),
                bench::SecondsOf([&] { shorter.ChooseFonts(); }) * 1e6,
                bench::SecondsOf([&] { shorter.LayOut(); }) * 1e6);
}

}
}

int main() {
    // Comes first, so it is there before the paragraphs look up their font and is destroyed after
    // them.
    const morvik::test::ToolEngine engine;
    morvik::tilano::Paragraph paragraph(15);
    morvik::tilano::Paragraph tenTimes(150);
    morvik::tilano::CompareWithShaping(paragraph);
    morvik::tilano::CompareLengths(paragraph, tenTimes);
}
