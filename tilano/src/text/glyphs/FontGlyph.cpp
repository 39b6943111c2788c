#include "text/glyphs/FontGlyph.h"

#include "text/glyphs/GlyphCache.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

Texture* FontGlyph::GetTexture() const {
    return m_atlas->GetTexture();
}

void FontGlyph::CopyOutContent(uint8_t* destination, size_t pitch) const {
    m_atlas->CopyOutGlyphData(*this, destination, pitch);
}

int32_t FontGlyph::Release() const {
    for (int32_t holders = m_holders; holders > 1;) {
        if (m_holders.compare_exchange_weak(holders, holders - 1)) {
            return holders - 1;
        }
    }
    // Without a holder the glyph and its atlas could be collected at once: the lock keeps them until the atlas is told.
    const AutoLock lock(GlyphCache::GetLock());
    const int32_t holders = --m_holders;
    if (holders == 0) {
        m_atlas->SetSlotCheck(true);
    } else if (holders < 0) {
        Debug::Trace(TraceLevel::Error, "FontGlyph::Release but ref count incorrect\n");
    }
    return holders;
}

void FontGlyph::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"FontGlyph");
    tracer->EmitAllocation(sizeof(*this));
}

}
