#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "core/math/Rectangle.h"
#include "text/glyphs/Glyph.h"

#include <atomic>

namespace morvik::tilano {

class GlyphAtlas;
class Texture;

// A rendered glyph in a cell of an atlas, which owns it. References only count its holders: one that has none may be
// collected by the layout thread. Whoever holds it must also hold its font, which owns the atlas.
class FontGlyph final : public Glyph, public ITraceable {
public:
    FontGlyph(GlyphIndex index, const Glyph& metrics) : Glyph(metrics), m_index(index) {}

    GlyphIndex GetIndex() const { return m_index; }
    const RectangleF& GetUVs() const { return m_uvs; }

    // Null until the atlas was first committed. Render thread.
    Texture* GetTexture() const;

    bool IsHeld() const { return m_holders > 0; }

    std::uintptr_t GetBatchId() const override { return reinterpret_cast<std::uintptr_t>(m_atlas); }
    void CopyOutContent(uint8_t* destination, size_t pitch) const override;
    int32_t AddRef() const override { return ++m_holders; }
    int32_t Release() const override;
    void Emit(MemoryTracer* tracer) override;

private:
    friend class GlyphAtlas;  // places it

    const GlyphIndex m_index;
    mutable std::atomic<int32_t> m_holders = 0;
    GlyphAtlas* m_atlas = nullptr;
    RectangleF m_uvs;
};

}
