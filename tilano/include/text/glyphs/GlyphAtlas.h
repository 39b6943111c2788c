#pragma once

#include "core/memory/Ref.h"
#include "core/statistics/CountLog.h"
#include "text/glyphs/FontGlyph.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace morvik::tilano {

namespace stats {
extern CountLog& GlyphAtlas_Count;
}

// A square of equal cells for glyphs, with an empty pixel between neighbours: as bytes, which the layout thread fills,
// and as the texture that the render thread makes of them. Used under GlyphCache::GetLock.
class GlyphAtlas final : public ITraceable {
public:
    // A cell has at least one pixel.
    GlyphAtlas(uint32_t cellsPerSide, const SizeT<uint32_t>& cell);
    ~GlyphAtlas() override;

    // ---- Layout thread

    uint32_t GetFreeSlots() const { return m_slots.size() - m_slotOfGlyph.size(); }
    bool IsEmpty() const { return m_slotOfGlyph.empty(); }

    // Puts it into the first free cell. Null when there is none.
    FontGlyph* AddGlyph(std::unique_ptr<FontGlyph> glyph);
    FontGlyph* FindGlyph(GlyphIndex index) const;

    // The number of the glyph's cell, counted row by row; the number of cells when it is not here.
    uint32_t GetGlyphOffset(GlyphIndex index) const;

    // Both are for a glyph of this atlas, and leave out what does not fit a cell.
    void UpdateGlyphData(FontGlyph& glyph, const uint8_t* source, ptrdiff_t sourcePitch);
    void CopyOutGlyphData(const FontGlyph& glyph, uint8_t* destination, size_t pitch) const;

    // Tells that a glyph has lost its last holder. Any thread.
    void SetSlotCheck(bool check) { m_slotCheck = check; }

    // After such news, frees the glyphs that nobody holds, if they are a quarter of all. True when it did.
    bool UpdateSlot();
    void FreeIdleGlyphs();

    // ---- Render thread

    // Hands changed pixels to the texture. True when it did.
    bool CommitGlyphData();

    // Frees the GPU's copy until the next commit.
    void ReleaseTexture();

    Texture* GetTexture() const { return m_texture; }
    Ref<Texture> FindTargetTexture(uint32_t identityHash) const;
    void Emit(MemoryTracer* tracer) override;

private:
    // The pixels that a glyph covers.
    RectangleT<uint32_t> AreaOf(const FontGlyph& glyph) const;
    size_t OffsetOf(uint32_t x, uint32_t y) const { return size_t{m_pitch} * y + x; }

    const uint32_t m_cellsPerSide;
    const SizeT<uint32_t> m_cell;
    const uint32_t m_pitch;  // also the texture's width
    const uint32_t m_rows;
    std::vector<uint8_t> m_pixels;
    std::vector<std::unique_ptr<FontGlyph>> m_slots;  // null for a free cell
    std::unordered_map<GlyphIndex, uint32_t> m_slotOfGlyph;
    std::atomic<bool> m_slotCheck = false;

    Ref<Texture> m_texture;
    bool m_dirty = false;
};

}
