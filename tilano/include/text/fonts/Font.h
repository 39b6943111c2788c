#pragma once

#include "content/Asset.h"
#include "core/math/Rectangle.h"
#include "text/fonts/FontIdAttributes.h"
#include "text/glyphs/Glyph.h"

#include <span>

namespace morvik::tilano {

class FontGenerator;
class Texture;
struct GlyphBatch;
struct GlyphInstance;

// The bytes of one of a font file's tables; empty for a table that it lacks.
using FontTable = std::span<const std::byte>;

// A face in one size and style, as an entry of the font library. Until Initialize has found its file, it has no
// metrics and no glyphs. Once it is in the library it is only read, by any thread, until a ReloadTimeline whose content
// has the font writes it anew.
class Font : public Asset<String> {
public:
    ~Font() override;

    StringProperty FaceName{u""};
    StringProperty FullFaceName{u""};  // the ID of the FontTTFData that holds its file, if the content brings one
    PrimitiveProperty<int> Height{0};  // of the em, in pixels
    PrimitiveProperty<bool> Bold{false};
    PrimitiveProperty<bool> Italic{false};
    PrimitiveProperty<bool> Underline{false};
    PrimitiveProperty<bool> Strikeout{false};
    PrimitiveProperty<bool> Antialias{true};

    // For authoring tools.
    StringProperty RangesIDs{u""};
    ListProperty<uint32_t> GlyphIndexTranslation;
    PrimitiveProperty<int> StyleID{0};

    // Face, height and style as one record. A file name in it is tried before the system's fonts.
    FontIdAttributes GetAttributes() const;
    void SetAttributes(const FontIdAttributes& attributes);
    FontFlags::Enum GetFontFlags() const { return FontFlags::Of(Bold.Value(), Italic.Value()); }

    // Names it after its attributes: "Sans24BA".
    virtual void GenerateID();

    // Opens the face; false when there is none.
    virtual bool Initialize();
    bool IsLayoutInfoValid() const { return m_generator != nullptr; }
    FontGenerator* GetGenerator() const { return m_generator; }

    // ---- In pixels. Ascent and descent are both positive.

    RealFloat GetXPixelsPerEm() const { return m_metrics.xPixelsPerEm; }
    RealFloat GetYPixelsPerEm() const { return m_metrics.yPixelsPerEm; }
    RealFloat GetScaleFactorX() const { return m_metrics.xScale; }
    RealFloat GetScaleFactorY() const { return m_metrics.yScale; }
    RealFloat GetLineHeight() const { return m_metrics.lineHeight; }
    RealFloat GetAscent() const { return m_metrics.ascent; }
    RealFloat GetDescent() const { return m_metrics.descent; }
    RealFloat GetStrikethroughPosition() const { return (GetAscent() - std::abs(GetDescent())) / 2; }

    // ---- In ems. Positions are above the baseline.

    RealFloat GetUnderlinePosition() const { return m_metrics.underlinePosition; }
    RealFloat GetUnderlineThickness() const { return m_metrics.underlineThickness; }
    RealFloat GetStrikethroughThickness() const { return GetUnderlineThickness(); }

    // ---- Tables, which live as long as the process

    FontTable GetTableGSUB() const;
    FontTable GetTableGPOS() const;
    FontTable GetTableGDEF() const;
    FontTable GetTableMORT() const;
    FontTable GetTableCMAP() const;
    FontTable GetTableKERN() const;

    // ---- Glyphs

    // Null when it cannot be rendered. Layout thread: unless it is held, it lives only until the next collection.
    virtual const Glyph* GetGlyph(GlyphIndex index) = 0;

    // Appends one for each character, without shaping.
    void GetGlyphs(const String& text, List<const Glyph*>& glyphs);

    // Brings the instances of each font and texture together, in the order in which these first appear.
    static void OrderGlyphs(List<GlyphInstance>& instances, List<GlyphBatch>& batches);

    // The texture of its own whose Texture::GetIdentityHash that is, or null.
    virtual Ref<Texture> FindTargetTexture(uint32_t identityHash) const = 0;

    void Emit(MemoryTracer* tracer) override;

protected:
    Font();

private:
    struct Metrics {
        RealFloat xPixelsPerEm = 0;
        RealFloat yPixelsPerEm = 0;
        RealFloat xScale = 0;
        RealFloat yScale = 0;
        RealFloat lineHeight = 0;
        RealFloat ascent = 0;
        RealFloat descent = 0;
        RealFloat underlinePosition = 0;
        RealFloat underlineThickness = 0;
    };

    String m_fileName = u"";  // tried first; afterwards the file that was opened
    Ref<FontGenerator> m_generator;
    Metrics m_metrics;
};

}
