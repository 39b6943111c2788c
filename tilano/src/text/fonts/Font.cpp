/*
 * Implements the font asset: its properties and ID, its metrics, its layout tables and the
 * grouping of glyphs for drawing. Attributes have to be set before Initialize, which obtains a
 * FontGenerator for them and derives the metrics from it. Until that has succeeded, the table
 * getters return empty tables. GetGlyphs turns text into glyphs, and OrderGlyphs sorts placed
 * glyphs into batches.
 */
#include "text/fonts/Font.h"

#include "text/fonts/FontGenerator.h"
#include "text/glyphs/GlyphInstance.h"
#include "text/layout/ICUFontInterface.h"

#include "core/math/SaturatingCast.h"

namespace morvik::tilano {
namespace {

using Table = FontGenerator::Table;

FontTable TableOf(const FontGenerator* generator, Table table) {
    return generator ? generator->GetTable(table) : FontTable();
}

}

Font::Font() : Asset("Font") {
    m_properties.Register("FaceName", &FaceName);
    m_properties.Register("FullFaceName", &FullFaceName);
    m_properties.Register("Height", &Height);
    m_properties.Register("Bold", &Bold);
    m_properties.Register("Italic", &Italic);
    m_properties.Register("Underline", &Underline);
    m_properties.Register("Strikeout", &Strikeout);
    m_properties.Register("Antialias", &Antialias);
    m_properties.Register("RangesIDs", &RangesIDs);
    m_properties.Register("GlyphIndexTranslation", &GlyphIndexTranslation);
    m_properties.Register("StyleID", &StyleID);
}

Font::~Font() = default;

FontIdAttributes Font::GetAttributes() const {
    const auto height = static_cast<RealFloat>(Height.Value());
    return {FaceName.Value(), height, Bold.Value(), Italic.Value(), Underline.Value(), Strikeout.Value()};
}

void Font::SetAttributes(const FontIdAttributes& attributes) {
    FaceName = attributes.m_faceName;
    Height = SaturatingCast<int>(attributes.m_height);
    Bold = attributes.m_bold;
    Italic = attributes.m_italic;
    Underline = attributes.m_underline;
    Strikeout = attributes.m_strikeout;
    // Has no property of its own. Initialize passes it on as the file to prefer and then replaces
    // it.
    m_fileName = attributes.m_fileName;
}

// Joins name, height and style letters in a fixed order, so equal attributes give equal IDs: Foo
// at 12, bold and underlined, becomes Foo12BU.
void Font::GenerateID() {
    const auto letter = [](const PrimitiveProperty<bool>& flag, const char* text) { return flag.Value() ? text : ""; };
    ID = Format(u"%s%d%s%s%s%s", FaceName.Value(), Height.Value(), letter(Bold, "B"), letter(Italic, "I"),
                letter(Underline, "U"), letter(Strikeout, "S"));
}

bool Font::Initialize() {
    const Ref<FontGenerator> generator =
        FontGenerator::Create(FaceName.Value(), FullFaceName.Value(), GetFontFlags(), m_fileName);
    if (generator != m_generator) {  // others may be reading a font that is tried again
        m_generator = generator;
    }
    if (!generator) {
        return false;
    }
    const int size = Height.Value();
    // May differ from the name asked for, as the generator may have found another file or been
    // opened earlier for another font.
    m_fileName = m_generator->GetFileName();
    // Ascent and descent come in ems, so they are multiplied by the height and rounded up: 0.905
    // at height 20 is 18.1 and becomes 19. The underline values stay in ems.
    m_metrics = {
        .xPixelsPerEm = m_generator->GetXPixelsPerEm(size),
        .yPixelsPerEm = m_generator->GetYPixelsPerEm(size),
        .xScale = m_generator->GetScaleFactorX(size),
        .yScale = m_generator->GetScaleFactorY(size),
        .lineHeight = m_generator->GetLineHeight(size),
        .ascent = std::ceil(m_generator->GetAscent() * size),
        .descent = std::ceil(m_generator->GetDescent() * size),
        .underlinePosition = m_generator->GetUnderlinePosition(),
        .underlineThickness = m_generator->GetUnderlineThickness(),
    };
    return true;
}

FontTable Font::GetTableGSUB() const {
    return TableOf(m_generator, Table::GSUB);
}

FontTable Font::GetTableGPOS() const {
    return TableOf(m_generator, Table::GPOS);
}

FontTable Font::GetTableGDEF() const {
    return TableOf(m_generator, Table::GDEF);
}

FontTable Font::GetTableMORT() const {
    return TableOf(m_generator, Table::MORT);
}

FontTable Font::GetTableCMAP() const {
    return TableOf(m_generator, Table::CMAP);
}

FontTable Font::GetTableKERN() const {
    return TableOf(m_generator, Table::KERN);
}

// Appends without clearing the list. Characters mapped to kNoGlyph are left out, so positions in
// the list need not match those in the text, and a null from GetGlyph is stored like any other
// result.
void Font::GetGlyphs(const String& text, List<const Glyph*>& glyphs) {
    const ICUFontInterface font(this, Color::Black);
    for (const CodePoint character : text) {
        if (const GlyphIndex index = font.mapCharToGlyph(character); index != kNoGlyph) {
            glyphs.push_back(GetGlyph(index));
        }
    }
}

// Groups in place, with one pass over the remaining instances for each distinct pair of font and
// batch id. Matches are swapped to the end of the current run: A, B, A becomes A, A, B with
// batches of 2 and 1. The swaps can change the order among the instances still waiting. Each
// instance needs a glyph, since its batch id is read unchecked.
void Font::OrderGlyphs(List<GlyphInstance>& instances, List<GlyphBatch>& batches) {
    batches.resize(0);
    // The first instance matches its own batch, so m_count is at least 1 and the loop advances.
    for (int first = 0; first < std::ssize(instances); first += batches.back().m_count) {
        GlyphBatch batch{instances[first].m_font, instances[first].m_glyph->GetBatchId(), first};
        for (GlyphInstance& instance : std::span(instances).subspan(first)) {
            if (instance.m_font == batch.m_font && instance.m_glyph->GetBatchId() == batch.m_batchId) {
                std::swap(instance, instances[first + batch.m_count++]);
            }
        }
        batches.push_back(std::move(batch));
    }
}

void Font::Emit(MemoryTracer* tracer) {
    enum { kHeightTag = 1, kFileNameTag, kFlagsTag };

    tracer->EmitType(MemoryType::Font);
    tracer->EmitTag(FaceName.Value());
    tracer->EmitTag(Height.Value(), kHeightTag);
    tracer->EmitTag(m_fileName, kFileNameTag);
    tracer->EmitTag(static_cast<int>(GetFontFlags()), kFlagsTag);
    for (const StringProperty* text : {&ID, &FaceName, &FullFaceName, &RangesIDs}) {
        tracer->EmitAllocation(text->Value());
    }
    tracer->EmitListAllocation(GlyphIndexTranslation.Value());
    tracer->EmitObject(m_generator);
    Asset::Emit(tracer);
}

}
