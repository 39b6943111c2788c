/*
 * Checks that batching saves draw calls without changing the picture. The fixture's helpers put
 * single quads into the sprite or text batcher, and the tests read back pixels and compare a
 * counter of batched draw calls with its value at the start. The cases cover joining and splitting
 * by texture, material values that differ, the order among batched and unbatched draws, and more
 * vertices than one draw can hold.
 */
#include "gl2/graphics/tests/Quads.h"

#include "gl2/graphics/batching/BatchingManager.h"
#include "graphics/GraphicsStatistics.h"

namespace morvik::tilano {
namespace {

// A quad takes four vertices.
constexpr size_t kQuadsPerDraw = IBatcher::kMostVerticesPerDraw / 4;

struct BatchingTest : QuadTest {
    // The quad's place in the vertex arrays is first, while base is what its indices count from.
    // With base 4 the two triangles are 4, 5, 6 and 4, 6, 7.
    void BatchSprite(MaterialProperty& material, const RectangleF& area) {
        SpriteBatcher& batcher = Device().GetBatchingManager().GetSpriteBatcher();
        Device().GetBatchingManager().BeginBatch(Device(), batcher);
        const uint16_t base =
            batcher.BeginBatch(Device(), &material, material.GetTexture(blocks::kDiffuseMap), Color::White, 4);
        const size_t first = batcher.BatchVertices(4);
        std::ranges::copy(Corners(area), &batcher.GetVertices().positions[first]);
        std::ranges::copy(TextureCorners(), &batcher.GetVertices().uvs[first]);
        uint16_t* index = batcher.BatchIndices(6);
        for (const uint16_t corner : {0, 1, 2, 0, 2, 3}) {
            *index++ = base + corner;
        }
    }

    // The glyph comes last, after `emptyQuads` without area.
    void BatchGlyph(MaterialProperty& material, Texture* texture, const RectangleF& area, const Color& color,
                    size_t emptyQuads = 0) {
        TextVertexList glyphs;
        glyphs.Resize(4 * (emptyQuads + 1));
        std::ranges::copy(Corners(area), glyphs.positions.end() - 4);
        std::ranges::fill(glyphs.colors, color);
        TextBatcher& batcher = Device().GetBatchingManager().GetTextBatcher();
        Device().GetBatchingManager().BeginBatch(Device(), batcher);
        batcher.BeginBatch(Device(), &material);
        batcher.BatchGlyphs(texture, glyphs, glyphs.size());
    }

    int DrawCalls() const { return stats::Batch_DrawCalls.GetCurrentValue() - callsBefore; }

    // The counter runs on from test to test, and each test gets a new fixture, so this notes where
    // its own count begins.
    const int callsBefore = stats::Batch_DrawCalls.GetCurrentValue();
    // The middle stripe is half clear, so a change in the order of overlapping sprites would show.
    MaterialProperty stripes = MakeMaterial(materials::kTexture, MakeTexture({kRed, 0x00ff0080, kBlue}));
    MaterialProperty white = MakeMaterial(materials::kTexture, MakeTexture({kWhite}));
    MaterialProperty text = MakeMaterial(materials::kText);
    const Ref<Texture> solidGlyphs = MakeTexture({kWhite});
};

TEST_F(BatchingTest, spritesLookTheSameInFewerCalls) {
    const std::pair<MaterialProperty*, RectangleF> sprites[] = {{&stripes, {0, 0, 40, 20}},
                                                                {&stripes, {10, 10, 50, 30}},
                                                                {&white, {20, 20, 60, 40}},
                                                                {&stripes, {30, 30, 64, 48}}};
    const test::Picture unbatched = engine.Draw([&] {
        for (const auto& [material, area] : sprites) {
            DrawWithMaterial(*material, area);
        }
    });
    const test::Picture batched = engine.Draw([&] {
        for (const auto& [material, area] : sprites) {
            BatchSprite(*material, area);
        }
    });
    EXPECT_TRUE(unbatched.Shows(0, 0, kRed));
    EXPECT_TRUE(batched.Matches(unbatched));
    // The first two sprites share a call. The last has their material too, but overlaps the white
    // one drawn in between and so needs a third. The unbatched draws do not add to this counter.
    EXPECT_EQ(DrawCalls(), 3);
}

TEST_F(BatchingTest, glyphsTakeOneCallForEachTexture) {
    const Ref<Texture> faintGlyphs = MakeTexture({0xffffff80});
    const test::Picture picture = engine.Draw([&] {
        BatchGlyph(text, solidGlyphs, {0, 0, 10, 10}, kRedColor);
        BatchGlyph(text, faintGlyphs, {10, 0, 20, 10}, kGreenColor);
        BatchGlyph(text, solidGlyphs, {20, 0, 30, 10}, kBlueColor);
    });
    EXPECT_TRUE(picture.Shows(5, 5, kRed));
    // Full green at alpha 0x80 over black leaves green at 0x80.
    EXPECT_TRUE(picture.Shows(15, 5, 0x008000ff));
    EXPECT_TRUE(picture.Shows(25, 5, kBlue));
    // The glyphs do not overlap, so the third can join the first although another texture comes
    // between them.
    EXPECT_EQ(DrawCalls(), 2);
}

TEST_F(BatchingTest, aTextWithOtherValuesStartsANewBatch) {
    MaterialProperty moved = text;
    // Moves the glyph 20 pixels to the right, from 0..10 to 20..30. In a shared batch both glyphs
    // would get the same matrix and one of the two pixels below would be wrong.
    moved.SetVertexParameter(blocks::kWorldToView, Matrix4::Translation({20, 0, 0}) * engine.PixelsToClipSpace());
    const test::Picture picture = engine.Draw([&] {
        BatchGlyph(text, solidGlyphs, {0, 0, 10, 10}, kRedColor);
        BatchGlyph(moved, solidGlyphs, {0, 0, 10, 10}, kGreenColor);
    });
    EXPECT_TRUE(picture.Shows(5, 5, kRed));
    EXPECT_TRUE(picture.Shows(25, 5, kGreen));
}

TEST_F(BatchingTest, spritesTextAndUnbatchedDrawsKeepTheirOrder) {
    // Each draw starts further right than the one before and covers the rest, leaving a strip of
    // the earlier one to be seen. The last is unbatched, so what is still waiting in a batch has
    // to be drawn ahead of it.
    const test::Picture picture = engine.Draw([&] {
        BatchSprite(white, kSurface);
        BatchGlyph(text, solidGlyphs, {10, 0, 64, 48}, kRedColor);
        BatchSprite(white, {20, 0, 64, 48});
        Fill({30, 0, 64, 48}, kBlueColor);
    });
    EXPECT_TRUE(picture.Shows(15, 5, kRed));
    EXPECT_TRUE(picture.Shows(25, 5, kWhite));
    EXPECT_TRUE(picture.Shows(35, 5, kBlue));
}

TEST_F(BatchingTest, quadsBeyondTheReachOf16BitIndicesStillShow) {
    const test::Picture picture = engine.Draw([&] {
        // Quads without area fill up a whole draw, so the visible sprite lands in a second one.
        // The glyph has as many empty quads before it, which makes two draws for each batcher,
        // four in all.
        for (size_t quad = 0; quad < kQuadsPerDraw; ++quad) {
            BatchSprite(white, {});
        }
        BatchSprite(white, {0, 0, 10, 10});
        BatchGlyph(text, solidGlyphs, {10, 0, 20, 10}, kRedColor, kQuadsPerDraw);
    });
    EXPECT_TRUE(picture.Shows(5, 5, kWhite));
    EXPECT_TRUE(picture.Shows(15, 5, kRed));
    EXPECT_EQ(DrawCalls(), 4);
}

}
}
