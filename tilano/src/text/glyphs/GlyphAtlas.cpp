/*
 * Keeps the glyphs of a square grid of equal cells together with their pixels, and uploads these
 * as one alpha texture. A glyph takes the first free slot, and the slot number determines its
 * pixel area and texture coordinates. Writing pixels only marks the atlas dirty; a later commit
 * carries them to the texture. Glyphs without a holder stay until a collection frees them, which
 * leaves their pixels in place until the cell is used again.
 */
#include "text/glyphs/GlyphAtlas.h"

#include "graphics/Texture.h"

#include "core/diagnostics/Trace.h"
#include "core/math/RoundUp.h"

#include <algorithm>

namespace morvik::tilano {

// Allocated and not deleted, so that an atlas that ends during shutdown can still count itself
// out.
CountLog& stats::GlyphAtlas_Count = *new CountLog(StatCategory::Written, u"GlyphAtlas Count", StatRange::Running);

namespace {

// The empty pixels that follow each cell but the last, so that filtering picks up no neighbour.
constexpr uint32_t kGutter = 1;

// Five cells of 30 pixels need 5 * 31 - 1 = 154, as the last cell has no gutter.
constexpr uint32_t SideLength(uint32_t cells, uint32_t cellLength) {
    return cells * (cellLength + kGutter) - kGutter;
}

bool IsIdle(const std::unique_ptr<FontGlyph>& glyph) {
    return glyph && !glyph->IsHeld();
}

}

// Cells are at least one pixel in size, so that a glyph without pixels still gets a texture that
// is not empty. The row length is rounded up to a multiple of 4, from 154 to 156 for instance, and
// serves as the texture width.
GlyphAtlas::GlyphAtlas(uint32_t cellsPerSide, const SizeT<uint32_t>& cell)
    : m_cellsPerSide(cellsPerSide),
      m_cell{std::max(cell.width, 1u), std::max(cell.height, 1u)},
      m_pitch(RoundUp(SideLength(cellsPerSide, m_cell.width), 4)),
      m_rows(SideLength(cellsPerSide, m_cell.height)),
      m_pixels(size_t{m_pitch} * m_rows),
      m_slots(cellsPerSide * cellsPerSide) {
    stats::GlyphAtlas_Count.Increment();
}

GlyphAtlas::~GlyphAtlas() {
    stats::GlyphAtlas_Count.Decrement();
}

// ---- Filling

FontGlyph* GlyphAtlas::AddGlyph(std::unique_ptr<FontGlyph> glyph) {
    const auto slot = std::find(m_slots.begin(), m_slots.end(), nullptr);
    if (slot == m_slots.end()) {
        return nullptr;
    }
    // The slot must be entered before AreaOf is called, which looks it up by the glyph's index.
    m_slotOfGlyph[glyph->GetIndex()] = slot - m_slots.begin();
    const RectangleT<uint32_t> area = AreaOf(*glyph);
    // The coordinates are relative to the padded width, which is the width the texture is created
    // with.
    const auto width = static_cast<RealFloat>(m_pitch);
    const auto height = static_cast<RealFloat>(m_rows);
    glyph->m_atlas = this;
    glyph->m_uvs = {area.left / width, area.top / height, area.right / width, area.bottom / height};
    *slot = std::move(glyph);
    return slot->get();
}

FontGlyph* GlyphAtlas::FindGlyph(GlyphIndex index) const {
    const uint32_t slot = GetGlyphOffset(index);
    return slot < m_slots.size() ? m_slots[slot].get() : nullptr;
}

// The number of slots stands for "not here", and FindGlyph relies on it being out of range.
uint32_t GlyphAtlas::GetGlyphOffset(GlyphIndex index) const {
    const auto found = m_slotOfGlyph.find(index);
    return found == m_slotOfGlyph.end() ? m_slots.size() : found->second;
}

// With 5 cells of 30 x 40 per side, slot 7 is in column 2 and row 1, so it starts at (2 * 31, 1 *
// 41) = (62, 41). A glyph larger than its cell is clipped to it, so it cannot spill over a
// neighbour.
RectangleT<uint32_t> GlyphAtlas::AreaOf(const FontGlyph& glyph) const {
    const uint32_t slot = GetGlyphOffset(glyph.GetIndex());
    const uint32_t left = slot % m_cellsPerSide * (m_cell.width + kGutter);
    const uint32_t top = slot / m_cellsPerSide * (m_cell.height + kGutter);
    return {left, top, left + std::min<uint32_t>(m_cell.width, glyph.m_size.width),
            top + std::min<uint32_t>(m_cell.height, glyph.m_size.height)};
}

void GlyphAtlas::UpdateGlyphData(FontGlyph& glyph, const uint8_t* source, ptrdiff_t sourcePitch) {
    const RectangleT<uint32_t> area = AreaOf(glyph);
    for (uint32_t row = 0; row < m_cell.height; ++row) {
        uint8_t* cellRow = &m_pixels[OffsetOf(area.left, area.top + row)];
        std::fill_n(cellRow, m_cell.width, 0);  // of the glyph that was here before
        if (row < area.Height()) {
            std::copy_n(source + row * sourcePitch, area.Width(), cellRow);
        }
    }
    m_dirty = true;
}

void GlyphAtlas::CopyOutGlyphData(const FontGlyph& glyph, uint8_t* destination, size_t pitch) const {
    const RectangleT<uint32_t> area = AreaOf(glyph);
    for (uint32_t row = 0; row < area.Height(); ++row) {
        std::copy_n(&m_pixels[OffsetOf(area.left, area.top + row)], area.Width(), destination + row * pitch);
    }
}

// ---- Collecting

bool GlyphAtlas::UpdateSlot() {
    constexpr size_t kWorthWhileShare = 4;  // one in so many
    // The request is used up even if too few glyphs are idle; the next glyph to lose its last
    // holder raises it again.
    if (!m_slotCheck.exchange(false)) {
        return false;
    }
    const size_t idle = std::ranges::count_if(m_slots, IsIdle);
    // Of 20 glyphs, 4 idle ones are left alone (16 < 20), while 5 are freed (20 is not less than
    // 20).
    if (idle * kWorthWhileShare < m_slotOfGlyph.size()) {
        return false;
    }
    FreeIdleGlyphs();
    return true;
}

void GlyphAtlas::FreeIdleGlyphs() {
    for (std::unique_ptr<FontGlyph>& glyph : m_slots) {
        if (IsIdle(glyph)) {
            // The index is read from the glyph, so the entry has to go before the glyph does.
            m_slotOfGlyph.erase(glyph->GetIndex());
            glyph.reset();
        }
    }
}

// ---- The texture

bool GlyphAtlas::CommitGlyphData() {
    if (!m_dirty) {
        return false;
    }
    if (m_texture) {
        m_texture->Replace(m_pitch, m_rows, TextureFormat::Alpha8, m_pixels.data(), m_pitch);
    } else {
        m_texture = Texture::CreateTexture(m_pitch, m_rows, TextureFormat::Alpha8, m_pixels.data(), m_pitch);
    }
    // The atlas stays dirty after a failure, so the next commit tries again.
    if (!m_texture) {
        Debug::Trace(TraceLevel::Error, "Unable to create texture\n");
        return false;
    }
    m_dirty = false;
    return true;
}

// The pixels are kept in memory, so marking them dirty is enough for the next commit to fill the
// texture again.
void GlyphAtlas::ReleaseTexture() {
    if (m_texture) {
        m_texture->ReleaseTexture();
    }
    m_dirty = true;
}

Ref<Texture> GlyphAtlas::FindTargetTexture(uint32_t identityHash) const {
    return m_texture && m_texture->GetIdentityHash() == identityHash ? m_texture : nullptr;
}

void GlyphAtlas::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"GlyphAtlas");
    tracer->EmitAllocation(sizeof(*this) + m_pixels.size() + m_slots.size() * sizeof(m_slots[0]));
    if (m_texture) {
        m_texture->Name = u"GlyphAtlas";
        tracer->EmitObject(m_texture);
    }
    for (const std::unique_ptr<FontGlyph>& glyph : m_slots) {
        tracer->EmitObject(glyph.get());
    }
}

}
