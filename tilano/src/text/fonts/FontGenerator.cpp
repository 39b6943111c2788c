/*
 * Opens font faces with FreeType and supplies their tables, metrics and rendered glyphs. Create
 * keeps the generators in a process-wide registry, so fonts that differ in size alone share one
 * face. That face has a single current size and a single glyph slot, so calls that depend on a
 * size set it first, under m_lock. The layout tables are copied once at construction and need no
 * size.
 */
#include "text/fonts/FontGenerator.h"

#include "text/fonts/FontNameGenerator.h"
#include "text/fonts/FontTTFData.h"

#include "content/LibraryManager.h"

#include "core/diagnostics/Trace.h"

#include <freetype/freetype.h>
#include <freetype/tttables.h>

namespace morvik::tilano {
namespace {

// In the order of FontGenerator::Table.
constexpr uint32_t kTableTags[] = {MakeTableTag("GSUB"), MakeTableTag("GPOS"), MakeTableTag("GDEF"),
                                   MakeTableTag("mort"), MakeTableTag("cmap"), MakeTableTag("kern")};

// FreeType's two kinds of fixed-point numbers.
constexpr int kPixelFractionBits = 6;
// Lengths in pixels carry 6 fraction bits, so 64 units make a pixel.
constexpr int kPixel = 1 << kPixelFractionBits;
// Scale factors carry 16 fraction bits, so 65536 stands for 1.
constexpr RealFloat kScaleOne = 1 << 16;

// Content and applications may ask for any size, and a glyph is kept three times before it is drawn.
bool FitsATexture(const FT_Glyph_Metrics& glyph) {
    constexpr FT_Pos kLongestSide = 4096;
    // Glyph metrics are in 64ths of a pixel, which makes the limit 262144 units.
    return std::max(glyph.width, glyph.height) <= kLongestSide * kPixel;
}

// The lock covers the list and also the opening of faces, since FreeType does not allow two
// threads to open faces on one library at the same time.
struct Registry {
    Mutex lock;
    const Ref<FreeTypeLibraryScope> library = MakeRef<FreeTypeLibraryScope>();
    List<Ref<FontGenerator>> generators;
};

Registry& GetRegistry() {
    // Not destroyed at exit, so fonts still alive by then keep a working library.
    static Registry& registry = *new Registry;
    return registry;
}

}

// ---- Opening

Ref<FontGenerator> FontGenerator::Create(const String& faceName, const String& dataName, FontFlags::Enum flags,
                                         const String& fileName) {
    // Before the registry's lock is taken, so that no library's lock is ever taken under it.
    const Ref<FontTTFData> data = LibraryManager::Instance().GetCurrentFontTTFLibrary().FindRef(dataName);

    Registry& registry = GetRegistry();
    const AutoLock lock(registry.lock);
    for (const Ref<FontGenerator>& generator : registry.generators) {
        // Neither the file name nor the data is compared: whatever was loaded first for this name
        // and style serves later requests too.
        if (generator->m_flags == flags && generator->m_faceName.View() == faceName.View()) {
            return generator;
        }
    }
    // Data found in the library goes before any file.
    Source source = data ? OpenData(faceName, data->Data.Value()) : OpenFile(faceName, flags, fileName);
    if (!source.face) {
        return nullptr;
    }
    const Ref<FontGenerator> generator = new FontGenerator(faceName, flags, std::move(source));
    // Without a cmap no character could be mapped to a glyph. A generator refused here is not
    // registered, so the next request tries again.
    if (generator->GetTable(Table::CMAP).empty()) {
        Debug::Trace(TraceLevel::Error, "Unable to get the cmap font table of face: %s\n", faceName);
        return nullptr;
    }
    Debug::Trace(TraceLevel::Debug, "font face %s has been loaded\n", faceName);
    registry.generators.push_back(generator);
    return generator;
}

FontGenerator::Source FontGenerator::OpenData(const String& faceName, const Binary& data) {
    int error = 0;
    Source source{.data = data};
    // Opened from the copy in Source, which stays with the face, because FreeType reads a font in
    // memory from the given buffer for as long as the face lives.
    source.face = GetRegistry().library->OpenMemory(source.data, error);
    if (!source.face) {
        Debug::Trace(TraceLevel::Error, "Unable to create font %s, %d\n", faceName, error);
    }
    return source;
}

FontGenerator::Source FontGenerator::OpenFile(const String& faceName, FontFlags::Enum flags, const String& fileName) {
    List<String> paths;
    FontNameGenerator(faceName, flags).Generate(paths);
    if (!fileName.empty()) {
        // A file named by the caller is tried before the paths derived from the face name.
        paths.insert(size_t{0}, fileName);
    }
    for (const String& path : paths) {
        if (FreeTypeLibraryScope::Face face = GetRegistry().library->OpenFile(path)) {
            return {.fileName = path, .face = std::move(face)};
        }
    }
    return {};
}

FontGenerator::FontGenerator(const String& faceName, FontFlags::Enum flags, Source source)
    : m_faceName(faceName), m_flags(flags), m_source(std::move(source)) {
    // m_source is already set here, as LoadFontData needs. The tables land in the order of the
    // tags, which lets Table serve as the index.
    std::ranges::transform(kTableTags, m_tables.begin(), [this](uint32_t tag) { return LoadFontData(tag); });
}

Binary FontGenerator::LoadFontData(uint32_t tag) const {
    FT_Face face = m_source.face.get();
    Binary table;
    FT_ULong length = 0;
    // With a null buffer FreeType just reports the length, and the second call fills the allocated
    // bytes. A table that is absent, empty or unreadable gives an empty Binary.
    const bool loaded = FT_Load_Sfnt_Table(face, tag, 0, nullptr, &length) == FT_Err_Ok && length > 0 &&
                        table.Allocate(length) &&
                        FT_Load_Sfnt_Table(face, tag, 0, table.WritablePointer(), &length) == FT_Err_Ok;
    return loaded ? table : Binary();
}

// ---- Metrics

int FontGenerator::GetUnitsPerEm() const {
    return std::max<int>(m_source.face->units_per_EM, 1);  // a face without outlines has 0
}

RealFloat FontGenerator::ToEms(long fontUnits) const {
    // With 2048 units per em, 1536 units are 0.75 em, whatever the size.
    return static_cast<RealFloat>(fontUnits) / GetUnitsPerEm();
}

RealFloat FontGenerator::GetAscent() const {
    return ToEms(m_source.face->ascender);
}

RealFloat FontGenerator::GetDescent() const {
    // FreeType gives depths below the baseline as negative numbers, so this turns them positive.
    return ToEms(-m_source.face->descender);
}

RealFloat FontGenerator::GetUnderlinePosition() const {
    return ToEms(m_source.face->underline_position);
}

RealFloat FontGenerator::GetUnderlineThickness() const {
    return ToEms(m_source.face->underline_thickness);
}

// Expects the caller to hold m_lock. The size last set is remembered, so repeated calls for it
// cost nothing.
bool FontGenerator::SetSize(uint32_t size) {
    constexpr FT_UInt kPointIsPixel = 72;  // dots per inch
    if (size == m_size) {
        return true;
    }
    m_size.reset();  // a refusal may leave the face half changed
    // Size 20 becomes 1280. The width of 0 in the next call tells FreeType to use the height for
    // both.
    const FT_F26Dot6 height = FT_F26Dot6{size} * kPixel;
    if (const FT_Error error = FT_Set_Char_Size(m_source.face.get(), 0, height, kPointIsPixel, kPointIsPixel)) {
        Debug::Trace(TraceLevel::Error, "Unable to set character size, %d\n", error);
        return false;
    }
    m_size = size;
    return true;
}

// Returns a copy, so the result stays valid when another call changes the size. Size 0 or a
// refused size gives zeros.
FT_Size_Metrics FontGenerator::GetSizeMetrics(uint32_t size) {
    const AutoLock lock(m_lock);
    return size > 0 && SetSize(size) ? m_source.face->size->metrics : FT_Size_Metrics{};
}

RealFloat FontGenerator::GetXPixelsPerEm(uint32_t size) {
    return GetSizeMetrics(size).x_ppem;
}

RealFloat FontGenerator::GetYPixelsPerEm(uint32_t size) {
    return GetSizeMetrics(size).y_ppem;
}

RealFloat FontGenerator::GetScaleFactorX(uint32_t size) {
    // FreeType's scale leads from font units to 64ths of a pixel: 2048 units per em at 32 pixels
    // give 32 * 64 / 2048 = 1.
    return GetSizeMetrics(size).x_scale / kScaleOne;
}

RealFloat FontGenerator::GetScaleFactorY(uint32_t size) {
    return GetSizeMetrics(size).y_scale / kScaleOne;
}

RealFloat FontGenerator::GetLineHeight(uint32_t size) {
    return static_cast<RealFloat>(GetSizeMetrics(size).height) / kPixel;
}

SizeT<uint32_t> FontGenerator::GetGlyphExtents(uint32_t size) {
    const auto toPixels = [this](FT_Pos fontUnits, FT_Pos pixelsPerEm) {
        // Multiplied before the integer division, so just the final fraction is lost: 3000 units
        // at 20 pixels and 2048 units per em give 20 * 3020 / 2048 = 29.
        return static_cast<uint32_t>(pixelsPerEm * (fontUnits + pixelsPerEm) / GetUnitsPerEm());
    };
    const FT_Size_Metrics metrics = GetSizeMetrics(size);
    // In font units and independent of the size, so it is read without the lock.
    const FT_BBox& box = m_source.face->bbox;
    return {toPixels(box.xMax - box.xMin, metrics.x_ppem), toPixels(box.yMax - box.yMin, metrics.y_ppem)};
}

// ---- Rendering

bool FontGenerator::GenerateGlyph(GlyphIndex index, uint32_t size, std::optional<GlyphInfo>& info) {
    const AutoLock lock(m_lock);
    // Cleared first, so that info is empty after any failure.
    info.reset();
    if (!SetSize(size)) {
        return false;
    }
    FT_Face face = m_source.face.get();
    // Bitmaps that a face brings along may have fewer bits a pixel than those rendered here.
    if (const FT_Error error = FT_Load_Glyph(face, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) {
        TraceLoadFailure(index, size, error);
        return false;
    }
    // Checked between loading and rendering, before FreeType allocates a bitmap for an oversized
    // glyph.
    const bool fits = FitsATexture(face->glyph->metrics);
    FT_Error error = fits ? FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) : FT_Err_Raster_Overflow;
    // Readers of the bitmap count on one byte a pixel, which other pixel modes do not give.
    if (!error && face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) {
        error = FT_Err_Invalid_Glyph_Format;
    }
    if (error) {
        Debug::Trace(TraceLevel::Error, "Unable to render glyph index: %d, %d\n", index, error);
        return false;
    }
    // GlyphInfo reads the face's glyph slot in place, so the next glyph loaded on this face
    // replaces what it shows.
    info.emplace(*this);
    return true;
}

void FontGenerator::TraceLoadFailure(GlyphIndex index, uint32_t size, int error) {
    FT_Face face = m_source.face.get();
    Debug::Trace(TraceLevel::Error, "Unable to generate outline glyph index: %d, %d\n", index, error);
    Debug::Trace(TraceLevel::Error, "FT_Load_Glyph failed: family name: %s, height: %i\n", face->family_name, size);
    if (face->glyph) {
        const FT_Outline& outline = face->glyph->outline;
        Debug::Trace(TraceLevel::Error, "point number: %u, contour number: %u, mask: %i\n", outline.n_points,
                     outline.n_contours, outline.flags);
    }
    // Takes m_lock again while GenerateGlyph holds it, so the lock has to be recursive.
    Debug::Trace(TraceLevel::Error, "Can get lineHeight: %.2f\n", GetLineHeight(size));
    // Tried once more with bitmaps allowed, merely to trace whether that fails too. The glyph is
    // not used.
    if (const FT_Error again = FT_Load_Glyph(face, index, FT_LOAD_DEFAULT)) {
        Debug::Trace(TraceLevel::Error, "Unable to generate bitmap glyph index: %d, %d\n", index, again);
    }
}

const uint8_t* FontGenerator::GlyphInfo::GetBitmapData() const {
    return m_generator.m_source.face->glyph->bitmap.buffer;
}

// The step in bytes from one row to the next, which need not equal the width.
int FontGenerator::GlyphInfo::GetBitmapPitch() const {
    return m_generator.m_source.face->glyph->bitmap.pitch;
}

Glyph FontGenerator::GlyphInfo::GetMetrics() const {
    // Drops the fraction: an advance of 650 is a little over 10 pixels and becomes 10.
    const auto wholePixels = [](FT_Pos length) { return static_cast<int>(length >> kPixelFractionBits); };
    const FT_GlyphSlotRec& slot = *m_generator.m_source.face->glyph;
    return {{static_cast<uint16_t>(slot.bitmap.width), static_cast<uint16_t>(slot.bitmap.rows)},
            {slot.bitmap_left, slot.bitmap_top},
            {wholePixels(slot.advance.x), wholePixels(slot.advance.y)}};
}

void FontGenerator::Emit(MemoryTracer* tracer) {
    tracer->EmitType(MemoryType::Font);
    tracer->EmitTag(m_faceName);
    // Counts the face record alone, not what FreeType allocates behind it, so the sum is a lower
    // bound.
    tracer->EmitAllocation(sizeof(*this) + sizeof(FT_FaceRec) + m_source.data.Length());
    tracer->EmitAllocation(m_faceName);
    for (const Binary& table : m_tables) {
        tracer->EmitAllocation(table.Length());
    }
}

}
