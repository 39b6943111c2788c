#pragma once

#include "core/threads/Mutex.h"
#include "text/fonts/Font.h"
#include "text/fonts/FreeTypeLibraryScope.h"
#include "text/layout/Shaper.h"

#include <array>
#include <optional>

struct FT_Size_Metrics_;

namespace morvik::tilano {

// One open face, which measures and renders glyphs for the fonts of all sizes. There is one for each face name and
// style, and it lives as long as the process. May be used from any thread.
class FontGenerator final : public Referenced, public ITraceable {
public:
    enum class Table { GSUB, GPOS, GDEF, MORT, CMAP, KERN, Count };

    // The glyph that was rendered last. While this lives the generator is locked, and renders no other.
    class GlyphInfo {
    public:
        explicit GlyphInfo(FontGenerator& generator) : m_generator(generator), m_lock(generator.m_lock) {}

        // One byte of coverage a pixel.
        const uint8_t* GetBitmapData() const;
        int GetBitmapPitch() const;
        Glyph GetMetrics() const;

    private:
        const FontGenerator& m_generator;
        AutoMutex m_lock;
    };

    // Opens the content's font data of that name, or else the file, or else the system's font of the face name.
    // Null when there is none, or it has no character map.
    static Ref<FontGenerator> Create(const String& faceName, const String& dataName, FontFlags::Enum flags,
                                     const String& fileName);

    // Empty for font data.
    const String& GetFileName() const { return m_source.fileName; }
    FontTable GetTable(Table table) const { return m_tables[static_cast<size_t>(table)].Bytes(); }
    int GetUnitsPerEm() const;
    Shaper& GetShaper() { return m_shaper; }

    // ---- In ems

    RealFloat GetAscent() const;
    RealFloat GetDescent() const;
    RealFloat GetUnderlinePosition() const;
    RealFloat GetUnderlineThickness() const;

    // ---- For an em of `size` pixels; 0 for a size that the face refuses

    RealFloat GetXPixelsPerEm(uint32_t size);
    RealFloat GetYPixelsPerEm(uint32_t size);
    RealFloat GetScaleFactorX(uint32_t size);
    RealFloat GetScaleFactorY(uint32_t size);
    RealFloat GetLineHeight(uint32_t size);

    // Of a cell that holds any glyph.
    SizeT<uint32_t> GetGlyphExtents(uint32_t size);

    // False, with `info` empty, after a trace.
    bool GenerateGlyph(GlyphIndex index, uint32_t size, std::optional<GlyphInfo>& info);

    void Emit(MemoryTracer* tracer) override;

private:
    struct Source {
        Binary data;  // what the face reads, unless it has a file: kept, since the library may drop its entry
        String fileName = u"";
        FreeTypeLibraryScope::Face face;
    };

    FontGenerator(const String& faceName, FontFlags::Enum flags, Source source);

    static Source OpenData(const String& faceName, const Binary& data);
    static Source OpenFile(const String& faceName, FontFlags::Enum flags, const String& fileName);
    Binary LoadFontData(uint32_t tag) const;
    bool SetSize(uint32_t size);
    RealFloat ToEms(long fontUnits) const;
    FT_Size_Metrics_ GetSizeMetrics(uint32_t size);
    void TraceLoadFailure(GlyphIndex index, uint32_t size, int error);

    const String m_faceName;
    const FontFlags::Enum m_flags;
    const Source m_source;
    std::array<Binary, static_cast<size_t>(Table::Count)> m_tables;
    Shaper m_shaper;

    Mutex m_lock;  // for the face's size and glyph slot
    std::optional<uint32_t> m_size;
};

}
