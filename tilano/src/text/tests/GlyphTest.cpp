/*
 * Tests how glyph images share atlas textures: how cells are handed out, cleared and freed, when
 * textures are committed, and how instances are grouped into batches. A glyph is idle once no Ref
 * holds it, so the results hang on which Refs are still alive at a given line.
 */
#include "content/LibraryManager.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Texts.h"
#include "testing/engine/ToolEngine.h"
#include "text/glyphs/GlyphCache.h"
#include "text/glyphs/ImageGlyph.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

struct Glyphs : testing::Test {
    // Fills a glyph of the given size with one value. The atlas takes ownership, and the plain
    // pointer that comes back doesn't keep the glyph from being idle.
    static FontGlyph* AddBlock(GlyphAtlas& atlas, GlyphIndex index, uint16_t width, uint16_t height, uint8_t coverage) {
        FontGlyph* glyph = atlas.AddGlyph(std::make_unique<FontGlyph>(index, Glyph({width, height}, {}, {})));
        atlas.UpdateGlyphData(*glyph, std::vector<uint8_t>(width * height, coverage).data(), width);
        return glyph;
    }

    // The counter is not the fixture's own, so atlases from before the test are subtracted.
    int AtlasCount() const { return stats::GlyphAtlas_Count.GetCurrentValue() - atlasesBefore; }

    ToolEngine engine;
    // Members are initialized in the order of their declaration, so this is read once the engine
    // is up.
    const int atlasesBefore = stats::GlyphAtlas_Count.GetCurrentValue();
};

TEST_F(Glyphs, aReusedCellIsClearedAndNoOtherIsTouched) {
    GlyphAtlas atlas(2, {3, 2});
    // Cells of 3 by 2 pixels are kept apart by blank ones, which makes a texture of 8 by 5. Glyph
    // 2 is larger than its cell and gets cut.
    const Ref<const Glyph> held[] = {AddBlock(atlas, 1, 3, 2, 1), AddBlock(atlas, 2, 9, 9, 2),
                                     AddBlock(atlas, 3, 3, 2, 3)};
    // Nothing holds glyph 4, so its cell at the lower right goes to glyph 5. That one is smaller,
    // and no 4 may remain beside it.
    AddBlock(atlas, 4, 3, 2, 4);
    atlas.FreeIdleGlyphs();
    const FontGlyph* last = AddBlock(atlas, 5, 2, 1, 5);

    ASSERT_TRUE(atlas.CommitGlyphData());
    const Binary& pixels = atlas.GetTexture()->Pixels.Value();
    EXPECT_EQ(std::vector(pixels.begin(), pixels.end()), (std::vector<uint8_t>{1, 1, 1, 0, 2, 2, 2, 0,  //
                                                                               1, 1, 1, 0, 2, 2, 2, 0,  //
                                                                               0, 0, 0, 0, 0, 0, 0, 0,  //
                                                                               3, 3, 3, 0, 5, 5, 0, 0,  //
                                                                               3, 3, 3, 0, 0, 0, 0, 0}));
    EXPECT_EQ(last->GetUVs(), (RectangleF{4 / 8.0f, 3 / 5.0f, 6 / 8.0f, 4 / 5.0f}));
}

TEST_F(Glyphs, idleOnesAreFreedWhenTheyAreAQuarter) {
    GlyphAtlas atlas(10, {1, 1});
    std::vector<Ref<const Glyph>> held;
    while (held.size() < 40) {
        held.push_back(AddBlock(atlas, held.size(), 1, 1, 255));
    }
    // 9 idle of 40 are less than a quarter and stay. With 10 the quarter is reached, and the free
    // slots grow from 60 to 70.
    held.resize(31);
    EXPECT_FALSE(atlas.UpdateSlot());
    EXPECT_EQ(atlas.GetFreeSlots(), 60u);
    held.resize(30);
    EXPECT_TRUE(atlas.UpdateSlot());
    EXPECT_EQ(atlas.GetFreeSlots(), 70u);
}

TEST_F(Glyphs, aForcedClearSparesThoseThatAreHeld) {
    const Ref<Font> font = FindFont(200);  // each glyph has an atlas of its own
    Ref<const Glyph> held = font->GetGlyph(40);
    font->GetGlyph(41);
    EXPECT_EQ(AtlasCount(), 2);

    GlyphCache::ForceClearAllAtlas_LayoutThread();
    // Glyph 41 goes with its atlas, while 40 has to stay the very same object because held points
    // to it.
    EXPECT_EQ(AtlasCount(), 1);
    EXPECT_EQ(font->GetGlyph(40), held);

    held = nullptr;
    GlyphCache::ProcessAll_LayoutThread();
    EXPECT_EQ(AtlasCount(), 0);
}

TEST_F(Glyphs, atlasesAreCommittedOnceUntilTheyChangeOrAreReleased) {
    List<const Glyph*> glyphs;
    FindFont(200)->GetGlyphs(u" ", glyphs);  // it has no pixels, and still needs a texture
    EXPECT_TRUE(GlyphCache::ProcessAll_RenderThread());
    EXPECT_GT(static_cast<const FontGlyph*>(glyphs[0])->GetTexture()->Width.Value(), 0);

    FindFont(200)->GetGlyphs(u" ", glyphs);
    // The glyph was there already, so there is nothing new to commit. After the release the
    // texture has to be filled again.
    EXPECT_FALSE(GlyphCache::ProcessAll_RenderThread());
    GlyphCache::ReleaseAllTexture();
    EXPECT_TRUE(GlyphCache::ProcessAll_RenderThread());
}

TEST_F(Glyphs, instancesAreOrderedByFontAndTexture) {
    const Ref<Font> small = FindFont(10);
    const Ref<Font> large = FindFont(20);
    const auto image = MakeRef<ImageGlyph>(MakeQuadrants(2, 2));
    List<GlyphInstance> instances;
    for (const Ref<Font>& font : {small, large, Ref<Font>(), small, large}) {
        const Glyph* glyph = font ? font->GetGlyph(40 + instances.size()) : image.get();
        instances.push_back({font, glyph, {static_cast<RealFloat>(instances.size()), 0}, Color::White});
    }
    List<GlyphBatch> batches;
    Font::OrderGlyphs(instances, batches);

    ASSERT_EQ(batches.size(), 3u);
    // The fonts came as small, large, none, small, large. The first batch joins instances 0 and 3
    // in their old order, and the one without a font makes a batch of its own.
    EXPECT_EQ(batches[0].m_count, 2);
    EXPECT_EQ(instances[1].m_position.x, 3);
    for (const GlyphBatch& batch : batches) {
        for (const GlyphInstance& instance : std::span(instances).subspan(batch.m_first, batch.m_count)) {
            EXPECT_EQ(instance.m_font, batch.m_font);
        }
    }
    EXPECT_EQ(batches[2].m_first + batches[2].m_count, 5);
}

TEST_F(Glyphs, anInstanceMayBeTheLastToHoldItsFont) {
    GlyphInstance instance(FindFont(20), FindFont(20)->GetGlyph(40), {}, Color::White);
    LibraryManager::Instance().ClearAllLibraries();
    EXPECT_EQ(AtlasCount(), 1);
    // The instance alone still held the font, so letting go of it takes the atlas along.
    instance = GlyphInstance();
    EXPECT_EQ(AtlasCount(), 0);
}

}
}
