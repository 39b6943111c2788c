/*
 * Gives a font a glyph cache, made over the font's generator when Initialize first succeeds; until
 * then, glyph and texture lookups return null.
 */
#include "text/fonts/BitmapFont.h"

#include "text/fonts/FontGenerator.h"
#include "text/glyphs/GlyphCache.h"

#include "graphics/Texture.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

BitmapFont::BitmapFont() = default;

// Defined here, where GlyphCache is a complete type, because m_cache has to delete it.
BitmapFont::~BitmapFont() = default;

void BitmapFont::GenerateID() {
    // Must come first, since it assigns ID anew and would wipe out the added letter.
    Font::GenerateID();
    if (Antialias.Value()) {
        ID.Reference() += u"A";
    }
}

bool BitmapFont::Initialize() {
    if (!Font::Initialize()) {
        return false;
    }
    // Initializing again keeps the cache, along with the name, flags, height and generator it was
    // made with.
    if (m_cache) {
        Debug::Trace(TraceLevel::Debug, "BitmapFont::Initialize: Avoiding creating new GlyphCache. this=%p, cache=%p\n",
                     this, m_cache.get());
    } else {
        m_cache = std::make_unique<GlyphCache>(FaceName.Value(), GetFontFlags(), Height.Value(), GetGenerator());
    }
    return true;
}

const Glyph* BitmapFont::GetGlyph(GlyphIndex index) {
    return m_cache ? m_cache->GetGlyph(index) : nullptr;
}

Ref<Texture> BitmapFont::FindTargetTexture(uint32_t identityHash) const {
    return m_cache ? m_cache->FindTargetTexture(identityHash) : nullptr;
}

void BitmapFont::Emit(MemoryTracer* tracer) {
    Font::Emit(tracer);
    tracer->EmitAllocation(sizeof(*this));
    tracer->EmitObject(m_cache.get());
}

}
