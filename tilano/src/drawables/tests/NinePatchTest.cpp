/*
 * Follows a nine-patch from its binary chunk to the triangles of a sprite. The chunk yields spans
 * that may stretch and a content margin; NinePatchAxis cuts one axis at these spans and lays out
 * segments for a given size; the sprite crosses two such axes into quads. The tests take these
 * stages in turn, and the vertex and index counts of the sprite tell which layout it chose.
 */
#include "content/LibraryManager.h"
#include "drawables/ninepatch/NinePatchInfoExtractor.h"
#include "drawables/ninepatch/Res_png_9patch.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"
#include "testing/engine/ToolEngine.h"

#include <gmock/gmock.h>

namespace morvik::tilano {
namespace {

using namespace test;
using ::testing::FloatNear;
using ::testing::Pointwise;

// Four x divisions, three y divisions and a colour.
std::vector<std::byte> SampleChunk() {
    // Stored with the low byte first, the first word reads 0, then the counts 4, 3 and 1. The four
    // words after the two zeros are the padding in the order left, right, top, bottom.
    const int32_t words[] = {0x01030400, 0, 0, 4, 6, 2, 8, 0, /* x */ 2, 4, 10, 12, /* y */ 3, 7, 9, /* colour */ 1};
    const auto bytes = std::as_bytes(std::span(words));
    return {bytes.begin(), bytes.end()};
}

TEST(NinePatchChunk, givesSpansAndMargin) {
    const auto info = NinePatchInfoExtractor::ParseNinePatchChunk(SampleChunk());
    ASSERT_TRUE(info);
    EXPECT_THAT(info->NinePatchPairX.Value(), ::testing::ElementsAre(Vector2I{2, 2}, Vector2I{10, 2}));
    // Divisions come in pairs of start and end and turn into start and length: 3 and 7 give {3,
    // 4}. The third one, 9, has no partner and is dropped.
    EXPECT_THAT(info->NinePatchPairY.Value(), ::testing::ElementsAre(Vector2I{3, 4}));
    EXPECT_EQ(info->ContentMargin.Value(), (RectangleF{4, 2, 6, 8}));
}

TEST(NinePatchChunk, isRefusedWhenItsCountsClaimTooMuch) {
    // Five x divisions need one word more than the chunk has, which is the smallest excess there
    // can be.
    for (const int count : {5, 0xff}) {
        std::vector<std::byte> bytes = SampleChunk();
        bytes[1] = std::byte(count);
        EXPECT_FALSE(NinePatchInfoExtractor::ParseNinePatchChunk(bytes));
    }
    EXPECT_FALSE(NinePatchInfoExtractor::ParseNinePatchChunk({}));
}

TEST(NinePatchChunk, changesByteOrderAndSerializesWithoutItsOffsets) {
    std::vector<std::byte> bytes = SampleChunk();
    auto chunk = Res_png_9patch::deserialize(bytes);
    chunk->fileToDevice();
    EXPECT_EQ(chunk->xDivs()[0], 0x02000000);
    // Swapping twice restores the order, so the chunk can be compared with the sample. Only the
    // first byte, set when the chunk was deserialized, differs.
    chunk->fileToDevice();

    std::vector<std::byte> expected = SampleChunk();
    expected[0] = std::byte{1};
    EXPECT_EQ(chunk->serialize(), expected);
}

TEST(NinePatchInfo, hashesItsSpansAndWholeMargins) {
    NinePatchInfo info;
    info.NinePatchPairX = {{1, 2}};
    info.NinePatchPairY = {{3, 4}};
    info.ContentMargin = {-2.5f, 0.9f, 0, 0};
    // A fixed number, so that a change in how the hash is made shows up here. The margins have
    // fractions and a negative side on purpose.
    EXPECT_EQ(info.GetHash(), 1897582031u);
}

TEST(NinePatchAxis, keepsFixedTexelsAndFillsTheRest) {
    constexpr int kTextureSize = 30;
    struct Case {
        const char* what;
        NinePatchMode::Enum mode;
        List<Vector2I> spans;
        RealFloat size, scale;
        std::vector<RealFloat> ends, lastTexels;
    };
    using enum NinePatchMode::Enum;
    // Texels outside the spans keep their size, divided by the scale, and the spans share the rest
    // in proportion: of 90, 10 are fixed, and 80 split 5 to 15 into 20 and 60. At a scale of 0.5
    // the fixed parts would fill all 40, so they stay at 10 each. Spans that are empty or leave
    // the texture are ignored, also where start plus length would overflow.
    for (const Case& c : std::initializer_list<Case>{
             {"one span", Stretch, {{10, 10}}, 100, 1, {10, 90, 100}, {10, 20, 30}},
             {"scaled up", Stretch, {{10, 10}}, 100, 2, {5, 95, 100}, {10, 20, 30}},
             {"scaled below the picture", Stretch, {{10, 10}}, 40, 0.5f, {10, 30, 40}, {10, 20, 30}},
             {"spans at both edges", Stretch, {{0, 5}, {15, 15}}, 90, 1, {20, 30, 90}, {5, 15, 30}},
             {"no sound span", Stretch, {{5, 0}, {-1, 4}, {25, 6}, {1, INT_MAX}}, 90, 1, {90}, {30}},
             {"a last tile cut short", Tile, {{10, 10}}, 45, 1, {10, 20, 30, 35, 45}, {10, 20, 20, 15, 30}},
             {"a gap between tiles", Tile, {{0, 5}, {20, 10}}, 45, 1, {5, 10, 25, 35, 45}, {5, 5, 20, 30, 30}},
             {"too small to tile", Tile, {{10, 10}}, 15, 1, {10, 15}, {10, 30}},
             {"nothing to tile", Tile, {}, 45, 1, {}, {}}}) {
        SCOPED_TRACE(c.what);
        const CapturedTraces quiet;
        NinePatchAxis axis;
        axis.Cut(c.spans, kTextureSize);
        if (c.mode == Tile) {
            EXPECT_TRUE(axis.Tile(c.size, c.scale, 100));
        } else {
            axis.Stretch(c.size, c.scale);
        }
        std::vector<RealFloat> ends, lastTexels;
        for (const TileSegmentInfo& segment : axis.GetSegments()) {
            ends.push_back(segment.end);
            // Texture coordinates run from 0 to 1, so this turns them back into texels. Two tiles
            // in a row both end at texel 20, and one cut to half its width at 15.
            lastTexels.push_back(segment.textureEnd * kTextureSize);
        }
        EXPECT_THAT(ends, Pointwise(FloatNear(1e-4f), c.ends));
        EXPECT_THAT(lastTexels, Pointwise(FloatNear(1e-4f), c.lastTexels));
    }
}

class NinePatchSpriteTest : public ::testing::Test {
protected:
    ToolEngine engine;
    Stage stage;
    // Its corners are clear.
    Ref<Texture> texture = MakeTexture(3, 3, [](int x, int y) { return x != 1 && y != 1 ? 0 : colors::kWhite; });
    Ref<NinePatchSprite> patch = AddNinePatch(*stage.root, {5, 5}, texture, {{1, 1}});
};

TEST_F(NinePatchSpriteTest, blendsOnlyTheRegionsThatNeedIt) {
    // Tiling a side of 5 gives two fixed texels and three tiles, so 5 * 5 quads of six indices. In
    // both modes just the four corners are transparent.
    for (const auto& [mode, indices] : {std::pair{NinePatchMode::Stretch, 9 * 6u}, {NinePatchMode::Tile, 25 * 6u}}) {
        patch->Mode = mode;
        patch->Size = {5, 5};
        stage.Step();
        EXPECT_EQ(patch->GetIndices().size(), indices);
        EXPECT_EQ(patch->GetTransparentIndexCount(), 4 * 6u);
        EXPECT_EQ(patch->GetDrawPasses(), DrawPass::Transparent | DrawPass::Opaque);
    }
    patch->Opacity = 0.5f;
    stage.Step();
    EXPECT_EQ(patch->GetDrawPasses(), DrawPass::Transparent);
}

TEST_F(NinePatchSpriteTest, stretchesWhenTilesWouldBeTooMany) {
    patch->Mode = NinePatchMode::Tile;
    // Tiles do not share vertices: 128 * 128 quads of four make 65536. One more segment per side
    // goes beyond that, and the sprite falls back to the 4 * 4 shared points of a stretched patch.
    // The largest side must get there without overflowing the count.
    for (const auto& [side, vertices] : {std::pair{128, 65536u}, {129, 16u}, {INT_MAX, 16u}}) {
        patch->Size = {side, side};
        stage.Step();
        EXPECT_EQ(patch->GetVertices().size(), vertices);
    }
}

TEST_F(NinePatchSpriteTest, findsTheInfoOfItsTextureAfterACollection) {
    LibraryManager::Instance().GarbageCollection(/*collectSources=*/true);
    patch->SetTexture(texture);
    stage.Step();
    // Sixteen vertices mean that the spans were found; a patch without them has four.
    EXPECT_EQ(patch->GetVertices().size(), 16u);
}

TEST_F(NinePatchSpriteTest, showsATextureOfNoLibraryAlsoAfterItsInfoOrWithoutOne) {
    for (const auto& info : {Ref<NinePatchInfo>(), NinePatchInfoExtractor::ParseNinePatchChunk(SampleChunk())}) {
        const auto late = Add<NinePatchSprite>(*stage.root);
        late->Size = {20, 20};
        late->SetNinePatchInfo(info);
        late->SetTexture(MakeTexture(std::vector(12, colors::kWhite)));
        stage.Step();
        // The first vertex belongs to the first quad alone, once for each of its two triangles.
        // Triangles collapsed onto index 0 would raise the count.
        EXPECT_EQ(std::ranges::count(late->GetIndices(), 0), 2) << "triangles without an area";
    }
}

TEST_F(NinePatchSpriteTest, aLibraryTextureWithoutAnInfoIsStretchedWhole) {
    patch->SetTexture(MakeQuadrants(4, 4));
    stage.Step();
    EXPECT_EQ(patch->GetVertices().size(), 4u);
    EXPECT_EQ(patch->GetAABounds(Matrix4::Identity), (AABB{{0, 0, 0}, {5, 5, 0}}));
}

}
}
