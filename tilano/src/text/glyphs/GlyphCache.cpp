/*
 * Hands out the glyphs of one face, style and size, rendering each on first use into an atlas with
 * room for it. The caches register in a common list, over which static methods collect idle glyphs
 * on the layout thread and upload changed atlases on the render thread. One lock guards that list
 * and the atlases of all caches. A glyph that nobody holds may vanish at the next collection, so a
 * pointer from GetGlyph has to be held to stay valid.
 */
#include "text/glyphs/GlyphCache.h"

#include "text/fonts/FontGenerator.h"

#include "graphics/Texture.h"
#include "scene/Dirty.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

// Atomic, as it is set without the lock. A change affects atlases made later, not those that
// exist.
std::atomic<uint32_t> s_glyphsPerTextureSide = 5;

// Under the lock.
List<GlyphCache*>& AllCaches() {
    static auto& s_allCaches = *new List<GlyphCache*>;
    return s_allCaches;
}

// The smallest of the three limits wins: a cell of 200 x 300 gives min(4, 2, 5) = 2. An empty cell
// is caught first, since it would divide by zero.
uint32_t CellsPerSide(const SizeT<uint32_t>& cell) {
    constexpr uint32_t kLongestSide = 800;
    if (cell.width == 0 || cell.height == 0) {
        return 0;
    }
    return std::min({kLongestSide / cell.width, kLongestSide / cell.height, s_glyphsPerTextureSide.load()});
}

}

// Allocated and not deleted, like the list it guards, so that caches which end during shutdown can
// still sign off.
Mutex& GlyphCache::GetLock() {
    static Mutex& s_allCachesLock = *new Mutex;
    return s_allCachesLock;
}

void GlyphCache::SetGlyphsPerTextureSide(uint32_t count) {
    Debug::Trace(TraceLevel::Debug, "Setting GlyphsPerTextureSide to: %u\n", count);
    s_glyphsPerTextureSide = count;
}

// The list stores the plain address, so the object must stay where it is until its destructor
// removes the entry.
GlyphCache::GlyphCache(const String& faceName, FontFlags::Enum flags, uint32_t size,
                       const Ref<FontGenerator>& generator)
    : m_faceName(faceName), m_flags(flags), m_size(size), m_generator(generator) {
    const AutoLock lock(GetLock());
    AllCaches().push_back(this);
}

GlyphCache::~GlyphCache() {
    const AutoLock lock(GetLock());
    AllCaches().Remove(this);
}

// ---- Glyphs

const Glyph* GlyphCache::GetGlyph(GlyphIndex index) {
    const AutoLock lock(GetLock());
    for (const auto& atlas : m_atlases) {
        if (const FontGlyph* glyph = atlas->FindGlyph(index)) {
            return glyph;
        }
    }
    return CreateGlyph(index);
}

// A glyph that cannot be rendered is not remembered, so the next request for it renders again. The
// rendered bitmap must live until its pixels are copied into the atlas.
const Glyph* GlyphCache::CreateGlyph(GlyphIndex index) {
    std::optional<FontGenerator::GlyphInfo> rendered;
    if (!m_generator->GenerateGlyph(index, m_size, rendered)) {
        return nullptr;
    }
    const Glyph metrics = rendered->GetMetrics();
    GlyphAtlas& atlas = GetAvailableAtlas(metrics);
    // Cannot come back null, because GetAvailableAtlas returns an atlas with a free slot.
    FontGlyph* glyph = atlas.AddGlyph(std::make_unique<FontGlyph>(index, metrics));
    atlas.UpdateGlyphData(*glyph, rendered->GetBitmapData(), rendered->GetBitmapPitch());
    return glyph;
}

GlyphAtlas& GlyphCache::GetAvailableAtlas(const Glyph& glyph) {
    const auto emptiest = std::ranges::max_element(m_atlases, {}, &GlyphAtlas::GetFreeSlots);
    if (emptiest != m_atlases.end() && (*emptiest)->GetFreeSlots() > 0) {
        return **emptiest;
    }
    const SizeT<uint32_t> cell = m_generator->GetGlyphExtents(m_size);
    // A grid is worth it from two cells per side; otherwise the glyph gets an atlas of its own,
    // cut to its size. This also covers a configured count of 0.
    if (const uint32_t cellsPerSide = CellsPerSide(cell); cellsPerSide > 1) {
        return *m_atlases.emplace_back(std::make_unique<GlyphAtlas>(cellsPerSide, cell));
    }
    const SizeT<uint32_t> ownCell{glyph.m_size.width, glyph.m_size.height};
    return *m_atlases.emplace_back(std::make_unique<GlyphAtlas>(1, ownCell));
}

// ---- Collecting

void GlyphCache::ProcessAll_LayoutThread() {
    RemoveAtlasesIf(UpdateAtlas);
}

void GlyphCache::ForceClearAllAtlas_LayoutThread() {
    RemoveAtlasesIf(ForceClearAtlas);
}

bool GlyphCache::UpdateAtlas(GlyphAtlas& atlas) {
    // The order matters: UpdateSlot does the freeing, and only then can the atlas turn out to be
    // empty.
    return atlas.UpdateSlot() && atlas.IsEmpty();
}

bool GlyphCache::ForceClearAtlas(GlyphAtlas& atlas) {
    atlas.FreeIdleGlyphs();
    return atlas.IsEmpty();
}

void GlyphCache::RemoveAtlasesIf(bool (*emptied)(GlyphAtlas&)) {
    // Declared before the lock because locals end in reverse order: the lock is released first,
    // then the atlases go.
    Atlases removed;  // they end outside the lock: a texture's end waits for the render thread's queue
    const AutoLock lock(GetLock());
    for (GlyphCache* cache : AllCaches()) {
        for (std::unique_ptr<GlyphAtlas>& atlas : cache->m_atlases) {
            if (emptied(*atlas)) {
                removed.push_back(std::move(atlas));
            }
        }
        // Moving an atlas out left a null pointer behind; erasing these after the loop keeps its
        // iterators valid.
        std::erase(cache->m_atlases, nullptr);
    }
}

// ---- Textures

bool GlyphCache::ProcessAll_RenderThread() {
    bool committed = false;
    const AutoLock lock(GetLock());
    for (GlyphCache* cache : AllCaches()) {
        committed |= cache->CommitAtlas();
    }
    if (committed) {
        Dirty::SetDirty();
    }
    return committed;
}

bool GlyphCache::CommitAtlas() {
    bool committed = false;
    for (const auto& atlas : m_atlases) {
        // Written with |= rather than ||, which would skip the remaining atlases after the first
        // upload.
        committed |= atlas->CommitGlyphData();
    }
    return committed;
}

// Each atlas is marked dirty by this, so the next ProcessAll_RenderThread uploads it again.
void GlyphCache::ReleaseAllTexture() {
    const AutoLock lock(GetLock());
    for (GlyphCache* cache : AllCaches()) {
        for (const auto& atlas : cache->m_atlases) {
            atlas->ReleaseTexture();
        }
    }
}

Ref<Texture> GlyphCache::FindTargetTexture(uint32_t identityHash) const {
    const AutoLock lock(GetLock());
    for (const auto& atlas : m_atlases) {
        if (Ref<Texture> texture = atlas->FindTargetTexture(identityHash)) {
            return texture;
        }
    }
    return nullptr;
}

void GlyphCache::Emit(MemoryTracer* tracer) {
    constexpr int kFlagsTag = 1;
    constexpr int kAtlasCountTag = 20;

    const AutoLock lock(GetLock());
    tracer->EmitTag(u"GlyphCache");
    tracer->EmitTag(static_cast<int>(m_flags), kFlagsTag);
    tracer->EmitTag(static_cast<int>(m_atlases.size()), kAtlasCountTag);
    tracer->EmitAllocation(sizeof(*this));
    tracer->EmitAllocation(m_faceName);
    tracer->EmitObject(m_generator);
    for (const auto& atlas : m_atlases) {
        tracer->EmitObject(atlas.get());
    }
}

}
