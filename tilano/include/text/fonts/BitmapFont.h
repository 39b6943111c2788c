#pragma once

#include "text/fonts/Font.h"

#include <memory>

namespace morvik::tilano {

class GlyphCache;

// The font that the class name "Font" makes: its glyphs are rendered when first needed, and kept in a glyph cache.
class BitmapFont final : public Font {
public:
    BitmapFont();
    ~BitmapFont() override;

    void GenerateID() override;
    bool Initialize() override;
    const Glyph* GetGlyph(GlyphIndex index) override;
    Ref<Texture> FindTargetTexture(uint32_t identityHash) const override;
    void Emit(MemoryTracer* tracer) override;

private:
    std::unique_ptr<GlyphCache> m_cache;
};

}
