#pragma once

#include "core/threads/Mutex.h"
#include "text/fonts/FontIdAttributes.h"
#include "text/glyphs/GlyphAtlas.h"

namespace morvik::tilano {

class FontGenerator;

// The rendered glyphs of one face, style and size. The layout thread renders and collects them, the render thread
// commits them to textures. One lock guards all caches of the process.
class GlyphCache final : public ITraceable {
public:
    GlyphCache(const String& faceName, FontFlags::Enum flags, uint32_t size, const Ref<FontGenerator>& generator);
    GlyphCache(const GlyphCache&) = delete;
    GlyphCache& operator=(const GlyphCache&) = delete;
    ~GlyphCache() override;

    // Renders it if need be; null when that fails. Unless it is held, it lives only until the next collection.
    const Glyph* GetGlyph(GlyphIndex index);

    Ref<Texture> FindTargetTexture(uint32_t identityHash) const;
    void Emit(MemoryTracer* tracer) override;

    // For the atlases that are made from now on.
    static void SetGlyphsPerTextureSide(uint32_t count);

    // The collection: frees glyphs that nobody holds where that is worth it, and the atlases that become empty.
    static void ProcessAll_LayoutThread();

    // The same, however few they are.
    static void ForceClearAllAtlas_LayoutThread();

    // Commits what has changed. True, and the engine is dirty, when there was something.
    static bool ProcessAll_RenderThread();

    // Frees the GPU's copies until the next commit.
    static void ReleaseAllTexture();

    // Recursive.
    static Mutex& GetLock();

private:
    using Atlases = std::vector<std::unique_ptr<GlyphAtlas>>;

    static bool UpdateAtlas(GlyphAtlas& atlas);
    static bool ForceClearAtlas(GlyphAtlas& atlas);
    static void RemoveAtlasesIf(bool (*emptied)(GlyphAtlas&));

    const Glyph* CreateGlyph(GlyphIndex index);
    GlyphAtlas& GetAvailableAtlas(const Glyph& glyph);
    bool CommitAtlas();

    const String m_faceName;
    const FontFlags::Enum m_flags;
    const uint32_t m_size;
    const Ref<FontGenerator> m_generator;
    Atlases m_atlases;
};

}
