/*
 * Shapes one run with HarfBuzz and appends its glyphs in text order, measured in pixels. Glyph
 * indices and advances reach HarfBuzz through callbacks into LEFontInstance, and kerning is the
 * one font table it can read. The face is made once per shaper and kept, the HarfBuzz font is made
 * for each call, and each thread fills a buffer of its own.
 */
#include "text/layout/Shaper.h"

#include "core/math/SaturatingCast.h"

#include <hb.h>

#include <algorithm>
#include <memory>

namespace morvik::tilano {
namespace {

// HarfBuzz counts in whole numbers: these are its units in a pixel.
constexpr float kUnitsPerPixel = 64;

constexpr uint32_t kKerningTable = MakeTableTag("kern");

// HarfBuzz asks for character 0 when it means none, and would take a glyph for a part of its Arabic ligatures.
constexpr CodePoint kNoCharacter = 0;

// Tabs and line breaks. HarfBuzz knows the direction marks itself.
constexpr bool IsLayoutControl(CodePoint c) {
    return (c >= '\t' && c <= '\r') || c == 0x2028 || c == 0x2029;
}

const LEFontInstance& AsFont(void* data) {
    return *static_cast<const LEFontInstance*>(data);
}

hb_bool_t GetNominalGlyph(hb_font_t*, void* font, hb_codepoint_t unicode, hb_codepoint_t* glyph, void*) {
    const auto character = static_cast<CodePoint>(unicode);
    if (character == kNoCharacter) {
        return false;
    }
    const GlyphIndex index = IsLayoutControl(character) ? kNoGlyph : AsFont(font).mapCharToGlyph(character);
    if (index != kMissingGlyph && !IsFiller(index)) {
        *glyph = index;
        return true;
    }
    *glyph = IsWhitespace(character) ? kNoGlyph : kMissingGlyph;
    // A blank that the font lacks counts as found, with no glyph to draw. For other characters the
    // answer is no, and HarfBuzz may then try to decompose them.
    return *glyph == kNoGlyph;
}

hb_position_t GetAdvance(hb_font_t*, void* font, hb_codepoint_t glyph, void*) {
    return SaturatingCast<hb_position_t>(AsFont(font).getGlyphAdvance(glyph).x * kUnitsPerPixel);
}

// There is none for extents: an accent that cannot be composed keeps its own place and only loses its width.
hb_font_funcs_t* GetFontFunctions() {
    static hb_font_funcs_t* const functions = [] {
        hb_font_funcs_t* created = hb_font_funcs_create();
        hb_font_funcs_set_nominal_glyph_func(created, GetNominalGlyph, nullptr, nullptr);
        hb_font_funcs_set_glyph_h_advance_func(created, GetAdvance, nullptr, nullptr);
        // All fonts share this one set, from whichever thread they are shaped, so it must not
        // change any more.
        hb_font_funcs_make_immutable(created);
        return created;
    }();
    return functions;
}

hb_face_t* CreateFace(const LEFontInstance& font) {
    const std::span<const std::byte> table = font.getFontTable(kKerningTable);
    // The blob only points at the font's bytes, so the table must outlive the face.
    hb_blob_t* kerning = hb_blob_create(reinterpret_cast<const char*>(table.data()), table.size(),
                                        HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    const auto getTable = [](hb_face_t*, hb_tag_t tag, void* blob) {
        // HarfBuzz releases the blob it gets here, so it needs a reference of its own; dropTable
        // gives up the first one along with the face.
        return tag == kKerningTable ? hb_blob_reference(static_cast<hb_blob_t*>(blob)) : nullptr;
    };
    const auto dropTable = [](void* blob) { hb_blob_destroy(static_cast<hb_blob_t*>(blob)); };
    hb_face_t* face = hb_face_create_for_tables(getTable, kerning, dropTable);
    // HarfBuzz would otherwise look for this in a table that it cannot get here, and would scale
    // the kerning wrongly.
    hb_face_set_upem(face, font.getUnitsPerEM());
    return face;
}

using HbFont = std::unique_ptr<hb_font_t, decltype(&hb_font_destroy)>;
using HbBuffer = std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)>;

HbFont CreateFont(hb_face_t* face, const LEFontInstance& instance) {
    HbFont font(hb_font_create(face), hb_font_destroy);
    hb_font_set_funcs(font.get(), GetFontFunctions(), const_cast<LEFontInstance*>(&instance), nullptr);
    // With 16 pixels and 2048 units to an em the scale is 1024, so kerning of -128 units becomes
    // -64, which is one pixel closer.
    hb_font_set_scale(font.get(), SaturatingCast<int>(instance.getXPixelsPerEm() * kUnitsPerPixel),
                      SaturatingCast<int>(instance.getYPixelsPerEm() * kUnitsPerPixel));
    return font;
}

// The thread's one buffer, which keeps its memory. It sees the whole paragraph, so that letters join across runs.
hb_buffer_t* FillBuffer(std::u16string_view paragraph, const StyleRun& run) {
    thread_local const HbBuffer buffer(hb_buffer_create(), hb_buffer_destroy);
    hb_buffer_reset(buffer.get());
    // Accents keep their own character and the order holds, so ParagraphLayout can tell them from
    // their letters.
    hb_buffer_set_cluster_level(buffer.get(), HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
    hb_buffer_set_invisible_glyph(buffer.get(), kNoGlyph);
    hb_buffer_set_direction(buffer.get(), run.rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer.get(), hb_script_from_string(uscript_getShortName(run.script), -1));
    // Clusters count from the start of the paragraph, not of the run, and so serve directly as
    // character positions.
    hb_buffer_add_utf16(buffer.get(), reinterpret_cast<const uint16_t*>(paragraph.data()),
                        static_cast<int>(paragraph.size()), run.start, run.limit - run.start);
    return buffer.get();
}

}

Shaper::~Shaper() {
    hb_face_destroy(m_face);
}

void Shaper::Shape(std::u16string_view paragraph, const StyleRun& run, std::vector<ShapedGlyph>& glyphs) {
    // The first run's font makes the face for good, so a shaper must serve one font only.
    std::call_once(m_faceCreated, [&] { m_face = CreateFace(*run.font); });
    hb_buffer_t* buffer = FillBuffer(paragraph, run);
    hb_shape(CreateFont(m_face, *run.font).get(), buffer, nullptr, 0);
    // HarfBuzz returns these runs in visual order, but GlyphAt needs ascending characters.
    if (run.rightToLeft) {
        hb_buffer_reverse(buffer);
    }
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    for (unsigned i = 0; i < count; ++i) {
        // After shaping, `codepoint` holds a glyph index. HarfBuzz's y axis points up, hence the
        // minus.
        glyphs.push_back({
            .font = run.font,
            .index = infos[i].codepoint,
            .character = static_cast<int>(infos[i].cluster),
            .advance = positions[i].x_advance / kUnitsPerPixel,
            .offset = {positions[i].x_offset / kUnitsPerPixel, -positions[i].y_offset / kUnitsPerPixel},
        });
    }
}

}
