/*
 * Checks how a sprite places its texture, what it draws and how it survives cloning, saving and
 * loading. Most tests start from a sprite of 100 by 100 with a texture twice as wide as high,
 * change one thing, and compare two rectangles: Covered, the area the geometry takes up, and
 * Shown, the part of the texture on it. The rest deal with masks, draw passes, picking, a missing
 * texture and old file versions.
 */
#include "drawables/Sprite.h"

#include "drawables/LegacySprite.h"
#include "drawables/SpriteTextureLocation.h"

#include "content/LibraryManager.h"
#include "graphics/TextureLibrary.h"
#include "testing/engine/Content.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

constexpr RectangleF kWhole{0, 0, 1, 1};

::testing::AssertionResult IsNear(const RectangleF& actual, const RectangleF& expected) {
    for (const auto side : {&RectangleF::left, &RectangleF::top, &RectangleF::right, &RectangleF::bottom}) {
        // Written as a negated comparison so that NaN, which is less than nothing, counts as a
        // failure.
        if (!(std::abs(actual.*side - expected.*side) < 0.001f)) {
            return ::testing::AssertionFailure()
                   << actual.left << ", " << actual.top << " to " << actual.right << ", " << actual.bottom;
        }
    }
    return ::testing::AssertionSuccess();
}

RectangleF Covered(const Sprite& sprite) {
    const AABB box = sprite.GetAABounds(Matrix4::Identity);
    return {box.min.x, box.min.y, box.max.x, box.max.y};
}

// The texture coordinates at the first and the opposite corner of a quad.
RectangleF Shown(const Sprite& sprite) {
    // Relies on the vertices of an unclipped quad, where 0 and 2 are opposite corners. After
    // clipping, the order and number of vertices are no longer these.
    const List<Vector2>& uvs = sprite.Vertices.uvs;
    return {uvs[0].x, uvs[0].y, uvs[2].x, uvs[2].y};
}

// As a base class, Stage lends the tests its root, Step and Pick without a prefix, but it is also
// built before the members and destroyed after them.
class SpriteTest : public ::testing::Test, protected Stage {
protected:
    // This body runs while the members still exist. Without it, the nodes under the root would go
    // with the base class, after the engine and the host were gone.
    ~SpriteTest() override { root = nullptr; }

    Ref<Sprite> ReloadedSprite() {
        // The new scene replaces the old root. The sprite member still points to the old node
        // unless the test assigns the result to it.
        root = Reloaded(*root);
        return tilano_cast<Sprite>(root->GetChildren().front());
    }

    TestHost host;
    ToolEngine engine{&host};
    Ref<Texture> wide = MakeQuadrants(200, 100);
    Ref<Sprite> sprite = AddSprite(*root, {0, 0, 100, 100}, wide);
};

TEST_F(SpriteTest, eachScaleTypeShowsItsPartOfTheTextureOnItsPartOfTheSprite) {
    using H = HorizontalAlignment;
    using V = VerticalAlignment;
    struct Case {
        const char* what;
        int32_t type;
        SizeI size;
        RectangleF covered, shown;
        H::Enum horizontal = H::Center;
        RealFloat vertical = V::Center;
    };
    // The texture is 200 by 100. Fit scales it until it lies inside, so in a square it is 100 by
    // 50 and starts at 25; Fill scales it until nothing is left bare and crops the rest, so the
    // square shows the middle half. An alignment of 0.5 lies between centre and top, and the crop
    // starts at 0.125, between 0.25 and 0. Center ignores both alignments, and a type without a
    // meaning stretches.
    for (const Case& c : std::initializer_list<Case>{
             {"stretch", ScaleType::Stretch, {100, 100}, {0, 0, 100, 100}, kWhole},
             {"unknown type", 42, {100, 100}, {0, 0, 100, 100}, kWhole},
             {"fit", ScaleType::Fit, {100, 100}, {0, 25, 100, 75}, kWhole},
             {"fit by height, right", ScaleType::Fit, {400, 100}, {200, 0, 400, 100}, kWhole, H::Right},
             {"fill", ScaleType::Fill, {100, 100}, {0, 0, 100, 100}, {0.25f, 0, 0.75f, 1}},
             {"fill, left", ScaleType::Fill, {100, 100}, {0, 0, 100, 100}, {0, 0, 0.5f, 1}, H::Left},
             {"fill, bottom", ScaleType::Fill, {400, 100}, {0, 0, 400, 100}, {0, 0.5f, 1, 1}, H::Left, V::Bottom},
             {"fill, high", ScaleType::Fill, {400, 100}, {0, 0, 400, 100}, {0, 0.125f, 1, 0.625f}, H::Left, 0.5f},
             {"width leaves room", ScaleType::FitWidth, {100, 200}, {0, 75, 100, 125}, kWhole},
             {"width crops", ScaleType::FitWidth, {400, 100}, {0, 0, 400, 100}, {0, 0.25f, 1, 0.75f}},
             {"height leaves room", ScaleType::FitHeight, {400, 100}, {100, 0, 300, 100}, kWhole},
             {"height crops", ScaleType::FitHeight, {100, 100}, {0, 0, 100, 100}, {0.25f, 0, 0.75f, 1}},
             {"actual size", ScaleType::ActualSize, {300, 300}, {100, 200, 300, 300}, kWhole, H::Right, V::Bottom},
             {"centre overrules", ScaleType::Center, {300, 300}, {50, 100, 250, 200}, kWhole, H::Right, V::Bottom}}) {
        SCOPED_TRACE(c.what);
        sprite->Size = c.size;
        sprite->SetScaleType(static_cast<ScaleType::Enum>(c.type), false);
        sprite->SetTextureHorizontalAlignment(c.horizontal, false);
        sprite->SetTextureVerticalAlignment(c.vertical, true);
        EXPECT_TRUE(IsNear(Covered(*sprite), c.covered));
        EXPECT_TRUE(IsNear(Shown(*sprite), c.shown));
    }
}

TEST_F(SpriteTest, layoutMakesRoomForTheTextureAndDoesNotStretchIt) {
    using H = HorizontalAlignment;
    struct Case {
        const char* what;
        int32_t type;
        RectangleF covered, shown;  // in a cell that has grown from a width of 100 to 400
        H::Enum horizontal = H::Center;
    };
    // The cell is now 400 by 100, and the texture is placed in it afresh: Fit has 200 by 100 in
    // the middle, and Fill shows half the height. Repeat keeps the size of its pattern and shows
    // it four times.
    for (const Case& c :
         std::initializer_list<Case>{{"stretch", ScaleType::Stretch, {0, 0, 400, 100}, kWhole},
                                     {"fit", ScaleType::Fit, {100, 0, 300, 100}, kWhole},
                                     {"fit, right", ScaleType::Fit, {200, 0, 400, 100}, kWhole, H::Right},
                                     {"fill", ScaleType::Fill, {0, 0, 400, 100}, {0, 0.25f, 1, 0.75f}},
                                     {"centre", ScaleType::Center, {100, 0, 300, 100}, kWhole},
                                     {"repeat", ScaleType::Repeat, {0, 0, 400, 100}, {0, 0, 4, 1}}}) {
        SCOPED_TRACE(c.what);
        sprite->SetTextureHorizontalAlignment(c.horizontal, false);
        sprite->SetScaleType(static_cast<ScaleType::Enum>(c.type), true);
        const RectangleF asDesigned = Covered(*sprite);

        sprite->SetLayoutSizeOffset({300, 0, 0});
        Step();
        const AABB box = sprite->GetAABounds(sprite->GetWorldMatrix());
        EXPECT_TRUE(IsNear({box.min.x, box.min.y, box.max.x, box.max.y}, c.covered));
        EXPECT_TRUE(IsNear(Shown(*sprite), c.shown));
        // Taking the offset back must restore the geometry exactly as it was, so nothing that
        // layout did may have gone into the sprite's own size.
        sprite->SetLayoutSizeOffset({});
        EXPECT_TRUE(IsNear(Covered(*sprite), asDesigned));
    }
}

TEST_F(SpriteTest, layoutDoesNotReachItsClones) {
    sprite->SetScaleType(ScaleType::Fit, true);
    sprite->SetLayoutSizeOffset({300, 0, 0});
    // The clone is back at the designed 100 by 100, where the texture takes up the rows from 25 to
    // 75, although the original has been given 300 more.
    EXPECT_TRUE(IsNear(Covered(*tilano_cast<Sprite>(sprite->Clone())), {0, 25, 100, 75}));
}

TEST_F(SpriteTest, aPaddedTextureIsCroppedAboutTheMiddleOfItsPicture) {
    // The picture fills only the left half of its texture. The crop takes the middle half of the
    // picture, 0.25 to 0.75, and the extent of 0.5 shrinks that to 0.125 to 0.375. Cropping about
    // the middle of the texture would show padding.
    const TextureFit fit{
        .scaleType = ScaleType::Fill, .sprite = {100, 100}, .texture = {200, 100}, .extents = {0.5f, 1}};
    EXPECT_TRUE(IsNear(fit.GetTextureCoordinates(), {0.125f, 0, 0.375f, 1}));
}

TEST_F(SpriteTest, aRepeatingTextureFollowsTheScale) {
    sprite->SetScaleType(ScaleType::Repeat, false);
    EXPECT_EQ(wide->GetWrapMode(), TextureWrapMode::Repeat);
    const auto later = MakeQuadrants(200, 100);
    // The wrap mode belongs to the texture, not to the sprite, so a texture that arrives after the
    // scale type must be switched as well.
    sprite->SetTexture(later);
    EXPECT_EQ(later->GetWrapMode(), TextureWrapMode::Repeat);
    sprite->Scale = {2, 3, 1};
    // Scaling a repeating sprite shows more of the pattern instead of larger pictures: twice as
    // wide means two repeats across.
    EXPECT_TRUE(IsNear(Shown(*sprite), {0, 0, 2, 3}));
    EXPECT_EQ(sprite->GetBaseSize(), (Vector3{200, 300, 1}));
}

TEST_F(SpriteTest, itAndItsClonesFollowTheSizeOfTheirPresentTextureOnly) {
    sprite->SetScaleType(ScaleType::Fit, true);
    const auto clone = tilano_cast<Sprite>(sprite->Clone());
    // The temporary clone is destroyed at once, so the event below must not reach it any more.
    sprite->Clone();  // gone before the event
    // From here on the sprite has a texture of 100 by 20 and must ignore what happens to the old
    // one, which the clone still uses.
    SpriteTextureLocation(sprite, false).SetTexture(MakeQuadrants(100, 20));

    wide->SetPixels(50, 100, TextureFormat::RGBA8888, {});
    wide->SetFlipped(true);
    wide->OnDimensionsChanged();
    // 100 by 20 in the square covers the rows 40 to 60. The clone fits the new 50 by 100 into the
    // columns 25 to 75, and the flip swaps its top and bottom coordinates.
    EXPECT_TRUE(IsNear(Covered(*sprite), {0, 40, 100, 60}));
    EXPECT_TRUE(IsNear(Covered(*clone), {25, 0, 75, 100}));
    EXPECT_TRUE(IsNear(Shown(*clone), {0, 1, 1, 0}));
}

TEST_F(SpriteTest, itComesBackFromASizeOfZero) {
    sprite->SetScaleType(ScaleType::Fit, true);
    sprite->Size = {0, 30};
    sprite->UpdateGeometry();
    EXPECT_EQ(sprite->GetDrawPasses(), 0u);
    sprite->Size = {200, 50};
    // A new size scales the quad that was fitted at 100 by 100 and does not fit it again: the rows
    // 25 to 75 are halved to 12.5 to 37.5. A width of zero offers no ratio to scale back from, so
    // the earlier proportions must have been kept.
    EXPECT_TRUE(IsNear(Covered(*sprite), {0, 12.5f, 200, 37.5f}));
}

TEST_F(SpriteTest, anEmptyOneIsNotDrawn) {
    EXPECT_EQ(AddSprite(*root, {}, wide)->GetDrawPasses(), 0u);
}

TEST_F(SpriteTest, aStoredAnimationMayGrowItFromNothing) {
    sprite->SetScaleType(ScaleType::Fill, true);
    // The file is saved with the animation on the size, whose first key is zero. The sprite
    // therefore starts without an area and must still know how to crop its texture when it grows.
    Animate(sprite->Size, {{0, {0, 0}}, {10, {40, 40}}});
    sprite = ReloadedSprite();
    Step();
    EXPECT_EQ(sprite->GetDrawPasses(), 0u);
    Step(5);
    Step(5);
    EXPECT_TRUE(IsNear(Covered(*sprite), {0, 0, 40, 40}));
    EXPECT_TRUE(IsNear(Shown(*sprite), {0.25f, 0, 0.75f, 1}));
}

TEST_F(SpriteTest, itsPassesFollowWhatShowsThrough) {
    EXPECT_EQ(sprite->GetDrawPasses(), DrawPass::Opaque);
    sprite->AntiAliased = true;
    // The half-transparent colour does not take the opaque pass away while an opaque texture is
    // there. Once the texture is removed, the colour is what shows, and just the transparent pass
    // is left.
    sprite->SetColor({1, 1, 1, 0.5f});
    EXPECT_EQ(sprite->GetDrawPasses(), DrawPass::Opaque | DrawPass::Transparent);
    sprite->SetTexture(nullptr);
    EXPECT_EQ(sprite->GetDrawPasses(), DrawPass::Transparent);
    sprite->SetTexture(MakePlainTexture(1, 1, 0xffffff80));
    EXPECT_EQ(sprite->GetDrawPasses(), DrawPass::Transparent);
}

TEST_F(SpriteTest, aConvexMaskCutsItWhicheverWayItWinds) {
    struct Case {
        const char* what;
        List<Vector3> mask;
    };
    // The mask cuts at x = 50 and lies beyond the other sides. The last outline has a point in the
    // middle of a side, where the direction does not change; that must not be mistaken for a dent.
    for (const auto& [what, mask] : std::initializer_list<Case>{
             {"clockwise", {{50, -9, 0}, {200, -9, 0}, {200, 200, 0}, {50, 200, 0}}},
             {"anticlockwise", {{50, 200, 0}, {200, 200, 0}, {200, -9, 0}, {50, -9, 0}}},
             {"with a point on a side", {{50, -9, 0}, {200, -9, 0}, {200, 200, 0}, {50, 200, 0}, {50, 70, 0}}}}) {
        SCOPED_TRACE(what);
        sprite->SetScaleType(ScaleType::Fit, false);
        sprite->SetDefaultGeometry();
        sprite->RemoveAllMasks();
        sprite->AddMask(test::MakePolygonMask(mask));
        EXPECT_EQ(sprite->ClipToMasks(), Math::ClipResult::Clipped);
        EXPECT_EQ(sprite->ClipToMasks(), Math::ClipResult::Clipped);  // must not fit the texture in twice
        EXPECT_TRUE(IsNear(Covered(*sprite), {50, 25, 100, 75}));
        for (size_t index = 0; index < sprite->Vertices.size(); ++index) {
            // Clipping moves the texture coordinates along with the corners: the texture still
            // spans x from 0 to 100, so a new corner at 50 has to show its middle.
            EXPECT_NEAR(sprite->Vertices.uvs[index].x, sprite->Vertices.positions[index].x / 100, 0.001f);
        }
    }
}

TEST_F(SpriteTest, otherMasksLeaveItWhole) {
    // The last point lies inside the triangle of the other three, which makes the outline concave,
    // and such a mask is refused.
    const auto arrow = test::MakePolygonMask({{0, 0, 0}, {90, 50, 0}, {0, 90, 0}, {30, 50, 0}});
    EXPECT_EQ(sprite->ClipToMask(*arrow), Math::ClipResult::NotClipped);
    // This mask lies wholly beside the sprite. The call reports Clipped, yet the geometry keeps
    // its full area.
    EXPECT_EQ(sprite->ClipToMask(*MakeMask({500, 0, 600, 100})), Math::ClipResult::Clipped);
    EXPECT_TRUE(IsNear(Covered(*sprite), {0, 0, 100, 100}));
    EXPECT_EQ(MakeRef<Sprite>()->ClipToMask(*arrow), Math::ClipResult::NoGeometry);
}

TEST_F(SpriteTest, itIsHitWithinItsSize) {
    Step();
    EXPECT_EQ(Pick({50, 50}).size(), 1u);
    EXPECT_EQ(Pick({150, 50}).size(), 0u);
}

TEST_F(SpriteTest, aFittedAndClippedSpriteComesOutOfAFileAsItWentIn) {
    sprite->SetScaleType(ScaleType::Fit, true);
    sprite->ClipToMask(*MakeMask({50, 0, 200, 200}));
    // The fitted and clipped area must be stored as it is: fitting or clipping it once more on
    // loading would shift it. Saving must not change the original either.
    EXPECT_TRUE(IsNear(Covered(*ReloadedSprite()), {50, 25, 100, 75}));
    EXPECT_TRUE(IsNear(Covered(*sprite), {50, 25, 100, 75}));
}

TEST_F(SpriteTest, withoutItsTextureItIsInvisibleUntilItIsRelinked) {
    TextureLibrary& library = LibraryManager::Instance().GetCurrentTextureLibrary();
    sprite->SetScaleType(ScaleType::Fit, true);
    const auto loadWithoutTexture = [&] {
        // The fixture keeps its own reference to the texture, so it survives the removal and can
        // be put back under the same ID further down.
        library.Remove(wide->GetID());
        sprite = ReloadedSprite();
    };
    struct Case {
        const char* what;
        function<void()> change;
        bool appears;
    };
    // The order counts. A sprite hidden for want of its texture must reappear, also after being
    // cloned or saved in that state, but one hidden by the application must not. The last case
    // changes nothing itself: the sprite hidden in the case before is what gets saved and loaded,
    // so its file already says hidden.
    for (const auto& [what, change, appears] :
         std::initializer_list<Case>{{"as loaded", [] {}, true},
                                     {"a clone", [&] { sprite = tilano_cast<Sprite>(sprite->Clone()); }, true},
                                     {"saved and loaded", [&] { sprite = ReloadedSprite(); }, true},
                                     {"relinked in vain", [&] { sprite->RelinkTexture(); }, true},
                                     {"hidden by the application", [&] { sprite->SetVisible(false); }, false},
                                     {"hidden in its file", [] {}, false}}) {
        SCOPED_TRACE(what);
        loadWithoutTexture();
        change();
        // Checked while the texture is still missing, so a failed relink must not have made the
        // sprite visible.
        EXPECT_FALSE(sprite->Visible.Value());

        library.Add(wide, false);
        sprite->RelinkTexture();
        EXPECT_EQ(sprite->Visible.Value(), appears);
        EXPECT_TRUE(IsNear(Covered(*sprite), {0, 25, 100, 75}));
    }
}

TEST_F(SpriteTest, oldVersionsHoldVertexRecordsAndATextureId) {
    const auto oldSprite = [&](const auto& record) {
        return MakeContent([&](Serializer& out) {
            WriteProperty(out, "Vertices", record);
            WriteProperty(out, "DiffuseMap", wide->GetID());
        });
    };
    // In version 4 a record has an extra number between position and texture coordinates, the 99,
    // which must be skipped. Version 10 is without it, and reading it by the older layout would
    // shift what follows by one.
    const auto longRecord = oldSprite(std::array<RealFloat, 9>{1, 2, 3, 99, 4, 5, 6, 7, 8});
    const auto shortRecord = oldSprite(std::array<RealFloat, 8>{1, 2, 3, 4, 5, 6, 7, 8});
    for (const auto& [version, in] : {std::pair(4, longRecord), std::pair(10, shortRecord)}) {
        SCOPED_TRACE(version);
        SpriteVertexList vertices;
        LoadLegacySpriteVertices(*in, version, vertices);
        EXPECT_EQ(vertices.positions, (List<Vector3>{{1, 2, 3}}));
        EXPECT_EQ(vertices.uvs, (List<Vector2>{{4, 5}}));
        EXPECT_EQ(vertices.normals, (List<Vector3>{{6, 7, 8}}));

        MaterialProperty material;
        // Both versions report success, but the stored texture ID reaches the material in version
        // 4 alone.
        EXPECT_TRUE(LoadLegacySpriteTexture(*in, version, material));
        EXPECT_EQ(material.GetTexture(blocks::kDiffuseMap) == wide, version == 4);
    }
}

}
}
