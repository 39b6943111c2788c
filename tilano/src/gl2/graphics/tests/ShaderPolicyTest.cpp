/*
 * Draws sprites and texts through their shader policies and checks pixels whose colours can be
 * worked out by hand. Most tests fill a render object, play it with the fixture's opaque node and
 * look at the picture; one also draws the same thing through a material and wants equal pictures.
 * State such as the overlay, the highlight and the z offset sits on the node and stays there
 * between draws, so loops set it anew for each case.
 */
#include "gl2/graphics/tests/Quads.h"

#include "gl2/graphics/textures/TextureGL2.h"

namespace morvik::tilano {
namespace {

struct ShaderPolicyTest : QuadTest {
    test::Picture DrawSprite(TransformNode& node, const Ref<Texture>& texture, const Color& color = Color::White) {
        SpriteRenderObjectGL2 sprite;
        sprite.color = color;
        // The item's vertices are white, so the tint comes from the sprite's colour alone.
        sprite.item = MakeItem(kSurface, texture);
        return engine.Draw([&] { EXPECT_TRUE(DrawWithPolicy(ShaderPolicyType::Sprite, node, sprite)); });
    }

    PlacedNode node{engine.PixelsToClipSpace()};
};

TEST_F(ShaderPolicyTest, aTranslucentSpriteLooksAsItDoesWithTheMaterialSystem) {
    constexpr RealFloat kOpacity = 0.5f;
    PlacedNode faded(engine.PixelsToClipSpace(), kOpacity);
    // Blue shows through wherever the sprite is not opaque, so wrong blending changes the picture.
    Device().SetClearColor(kBlueColor);
    for (const bool premultiplied : {false, true}) {
        SCOPED_TRACE(premultiplied);
        const Ref<Texture> texture = MakeTexture({kRed, 0x00800080, 0});
        texture->Premultiply = premultiplied;
        MaterialProperty material = MakeMaterial(materials::kTexture, texture);
        material.SetEnabled(switches::kOpacity, true);
        material.SetFragmentParameter(blocks::kOpacity, kOpacity);

        const test::Picture withMaterial = engine.Draw([&] { DrawWithMaterial(material, kSurface); });
        // Opaque red at opacity 0.5 over blue: half of the red and half of the blue, 0x80 each.
        EXPECT_TRUE(withMaterial.Shows(0, 0, 0x800080ff));
        EXPECT_TRUE(DrawSprite(faded, texture).Matches(withMaterial));
    }
}

TEST_F(ShaderPolicyTest, theOverlayFollowsTheNodesModeUnlessItIsHighlighted) {
    struct Case {
        const char* what;
        BlenderAlgorithm::Enum mode;
        bool highlighted;
        uint32_t expected;
    };
    node.SetHasOverlay(true);
    node.SetOverlayColor({0, 1, 0, 0.5f});
    // With green at alpha 0.5 over red, normal gives half of each, 0x808000. Multiply makes red
    // times green black and mixes that half and half with red, 0x800000. Screen leaves the sprite
    // as it is. The highlight keeps half of the red and adds the whole green, 0x80ff00, although
    // the mode is set to multiply.
    for (const auto& [what, mode, highlighted, expected] :
         std::initializer_list<Case>{{"normal", BlenderAlgorithm::Normal, false, 0x808000ff},
                                     {"multiply", BlenderAlgorithm::Multiply, false, 0x800000ff},
                                     {"a mode that only materials have", BlenderAlgorithm::Screen, false, kRed},
                                     {"highlighted", BlenderAlgorithm::Multiply, true, 0x80ff00ff}}) {
        node.SetOverlayMode(mode);
        node.m_hasHighlight = highlighted;
        EXPECT_TRUE(DrawSprite(node, nullptr, kRedColor).Shows(5, 5, expected)) << what;
    }
}

TEST_F(ShaderPolicyTest, aCompressedTextureTakesItsAlphaFromItsSecondImage) {
    // Two ETC1 blocks of one colour each: white, and the grey 0x88 + 2.
    constexpr uint8_t blocks[] = {0xff, 0xff, 0xff, 0, 0, 0, 0, 0, 0x88, 0x88, 0x88, 0, 0, 0, 0, 0};
    const auto texture = MakeRef<TextureGL2>();
    texture->SetPixels(4, 4, TextureFormat::ETC1WithAlpha, Binary(blocks, sizeof blocks));
    // The 4 by 4 image takes one block of 8 bytes, so the second block is the alpha image. White
    // with alpha 0x8a over black gives 0x8a in each channel.
    EXPECT_TRUE(DrawSprite(node, texture).Shows(5, 5, 0x8a8a8aff));
}

TEST_F(ShaderPolicyTest, drawnFrontToBackTheZOffsetDecidesWhatCovers) {
    // Both are needed: without depth writes, the blue drawn last would have nothing to be tested
    // against and would cover the rest.
    Device().SetDepthTestEnabled(true);
    Device().SetDepthWriteEnabled(true);
    SpriteRenderObjectGL2 sprite;
    sprite.renderOrder = RenderOrder::FrontToBack;
    sprite.item = MakeItem(kSurface, nullptr);
    const test::Picture picture = engine.Draw([&] {
        // The nearest is drawn in the middle: green at 0.25 has to cover the red at 0.5 before it
        // and hold out against the blue at 0.75 after it.
        for (const auto& [depth, color] : {std::pair{0.5f, kRedColor}, {0.25f, kGreenColor}, {0.75f, kBlueColor}}) {
            node.m_zOffset = depth;
            sprite.color = color;
            DrawWithPolicy(ShaderPolicyType::Sprite, node, sprite);
        }
    });
    EXPECT_TRUE(picture.Shows(5, 5, kGreen));
}

TEST_F(ShaderPolicyTest, aTextIsShadowGlyphsLinesAndImagesInThatOrder) {
    TextRenderObjectGL2 text;
    text.shadow = true;
    text.shadowOffset = {5, 5, 0};
    text.shadowColor = kBlueColor;
    // The texture is black and only its alpha counts for glyphs; the red comes from the vertices.
    text.glyphItems = {MakeItem({0, 0, 20, 20}, MakeTexture({0x000000ff}), kRedColor)};
    text.underlineItem = MakeItem({0, 16, 40, 18}, nullptr, kGreenColor);
    text.imageItems = {MakeItem({30, 0, 40, 20}, MakeTexture({0xff00ffff}))};
    const auto draw = [&] { EXPECT_TRUE(DrawWithPolicy(ShaderPolicyType::Text, node, text)); };

    const test::Picture picture = engine.Draw(draw);
    // Each point picks out one layer. (22, 22) is outside the items but inside the shadow, shifted
    // by 5. (10, 17) has the line over the glyph, and (35, 17) the image over the line.
    EXPECT_TRUE(picture.Shows(22, 22, kBlue));
    EXPECT_TRUE(picture.Shows(10, 10, kRed));
    EXPECT_TRUE(picture.Shows(10, 17, kGreen));
    EXPECT_TRUE(picture.Shows(35, 17, 0xff00ffff));

    // A soft shadow replaces the hard one, so (22, 22) turns black. The item is shifted too, to
    // (5, 35) to (15, 45), and its alpha of 0x80 halves the blue.
    text.softShadowItem = MakeItem({0, 30, 10, 40}, MakeTexture({0x00000080}));
    const test::Picture soft = engine.Draw(draw);
    EXPECT_TRUE(soft.Shows(22, 22, kBlack));
    EXPECT_TRUE(soft.Shows(12, 42, 0x000080ff));
}

TEST_F(ShaderPolicyTest, glyphsWithoutTheirTextureAreLeftOut) {
    TextRenderObjectGL2 text;
    text.glyphItems = {MakeItem(kSurface, nullptr)};
    // A sprite can do without a texture, but glyphs have their shape from it, so the policy
    // reports false and paints nothing.
    const auto draw = [&] { EXPECT_FALSE(DrawWithPolicy(ShaderPolicyType::Text, node, text)); };
    EXPECT_TRUE(engine.Draw(draw).Shows(5, 5, kBlack));
}

TEST_F(ShaderPolicyTest, policiesAndMaterialsTakeTurns) {
    SpriteRenderObjectGL2 sprite;
    sprite.color = kGreenColor;
    const test::Picture picture = engine.Draw([&] {
        // The second round starts 20 pixels further right, so earlier draws stay visible: green
        // from the first sprite at 15, red from the second fill at 25, green from the second
        // sprite at 35. State left over from one way of drawing would spoil the next.
        for (const RealFloat left : {0.0f, 20.0f}) {
            Fill({left, 0, 64, 48}, kRedColor);
            sprite.item = MakeItem({left + 10, 0, 64, 48}, nullptr);
            DrawWithPolicy(ShaderPolicyType::Sprite, node, sprite);
        }
    });
    EXPECT_TRUE(picture.Shows(15, 5, kGreen));
    EXPECT_TRUE(picture.Shows(25, 5, kRed));
    EXPECT_TRUE(picture.Shows(35, 5, kGreen));
}

}
}
