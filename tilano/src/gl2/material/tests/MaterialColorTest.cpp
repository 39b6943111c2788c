/*
 * Draws a quad with a built-in material and compares pixels with colours that follow from simple
 * arithmetic. Colours are written as red, green, blue and alpha bytes, and the usual backdrop is
 * opaque black, so a translucent colour shows up scaled by its alpha. Use, UseSolid and UseTexture
 * reset the property, which is why switches and parameters are set after them.
 */
#include "gl2/material/tests/MaterialDrawing.h"

namespace morvik::tilano {
namespace {

using MaterialColor = MaterialDrawing;

TEST_F(MaterialColor, whiteAtHalfAlphaOverBlackIsMidGrey) {
    UseTexture(MakeTexture({0xffffff80}));
    EXPECT_TRUE(Draws(0x808080ff)) << "straight";

    // Colour already multiplied by alpha must not be multiplied again: 0x80 stays 0x80, where a
    // second time would make it 0x40.
    property.SetTexture(blocks::kDiffuseMap, MakeTexture({0x80808080}, true));
    EXPECT_TRUE(Draws(0x808080ff)) << "premultiplied";

    property.SetEnabled(switches::kOpacity, true);
    property.SetFragmentParameter(blocks::kOpacity, 0.5f);
    EXPECT_TRUE(Draws(0x404040ff)) << "premultiplied and fading";

    // Opacity is still on from the case before, so half of 0x80 remains.
    property.SetTexture(blocks::kDiffuseMap, MakeTexture({0xffffff80}));
    EXPECT_TRUE(Draws(0x404040ff)) << "straight and fading";
}

// A shadow map is a framebuffer's texture, and all of those are premultiplied.
TEST_F(MaterialColor, aPremultipliedTextureThatGivesNoColourLeavesTheColourStraight) {
    const Ref<Texture> white = MakeTexture({0xffffffff}, true);
    // The colour is straight, so white at half alpha over black has to be 0x80. Were the shadow
    // map's flag taken for that of the colour, white would be added in full and give 0xff.
    UseSolid({1, 1, 1, 0.5f});
    property.SetEnabled(switches::kShadowMap, true);
    property.SetTexture(blocks::kShadowMap, white);
    EXPECT_TRUE(Draws(0x808080ff)) << "lit through a shadow map";

    Use(materials::kText);
    const Color colors[] = {Color::White, Color::White, Color::White, Color::White};
    property.SetPerVertexAttribute<Color>(blocks::kVertexColor, colors);
    // The map supplies only the glyph's alpha, 0x80. The white of the vertices stays straight and
    // must be multiplied by it when blending.
    property.SetTexture(blocks::kAlphaMap, MakeTexture({0x80808080}, true));
    EXPECT_TRUE(Draws(0x808080ff)) << "the edge of a glyph";
}

// One property goes through all modes, because a change of the mode must reach a variant that is already selected.
TEST_F(MaterialColor, blendModesTreatStraightAndPremultipliedTexturesAlike) {
    struct Case {
        const char* what;
        BlendMode::Enum mode;
        uint32_t expected;
    };
    for (const bool premultiplied : {false, true}) {
        // Both texels are the same colour: 0xff008080 times its alpha of one half is 0x80004080.
        UseTexture(MakeTexture({premultiplied ? 0x80004080 : 0xff008080}, premultiplied));
        // Take red, with s = 0.5 after multiplying by alpha and d = 0.25 in the backdrop. Normal
        // gives s + d * 0.5 = 0.625, or 0xa0; add gives 0.75, or 0xc0; multiply gives s * d + d *
        // 0.5 = 0.25, or 0x40; screen gives s + d * (1 - s) = 0.625; exclusion gives s * (1 - d) +
        // d * (1 - s) = 0.5, or 0x80. An unknown mode falls back to normal.
        for (const auto& [what, mode, expected] :
             std::initializer_list<Case>{{"normal", BlendMode::Normal, 0xa02040ff},
                                         {"add", BlendMode::Add, 0xc04040ff},
                                         {"multiply", BlendMode::Multiply, 0x402000ff},
                                         {"screen", BlendMode::Screen, 0xa04040ff},
                                         {"exclusion", BlendMode::Exclusion, 0x804040ff},
                                         {"unknown", BlendMode::Enum{-1}, 0xa02040ff}}) {
            property.SetBlendMode(mode);
            EXPECT_TRUE(Draws(expected, {0.25f, 0.25f, 0, 1})) << what << ", premultiplied " << premultiplied;
        }
    }
}

TEST_F(MaterialColor, anOverlayIsBlendedByItsAlgorithm) {
    struct Case {
        BlenderAlgorithm::Enum algorithm;
        uint32_t opaque, halfTransparent;
    };
    // Overlay and texture have the same numbers as source and backdrop in the blend mode test, so
    // the opaque results agree with those for the same modes.
    for (const auto& [algorithm, opaque, halfTransparent] :
         std::initializer_list<Case>{{BlenderAlgorithm::Normal, 0xa02040ff, 0x501020ff},
                                     {BlenderAlgorithm::Screen, 0xa04040ff, 0x502020ff},
                                     {BlenderAlgorithm::Multiply, 0x402000ff, 0x201000ff},
                                     {BlenderAlgorithm::Add, 0xc04040ff, 0x602020ff}}) {
        SCOPED_TRACE(algorithm);
        UseTexture(MakeTexture({0x404000ff}));
        property.SetEnabled(switches::kColorOverlay, true);
        property.SetFragmentParameter(blocks::kColorOverlay, Color{1, 0, 0.5f, 0.5f});
        property.SetBlenderAlgorithm(blocks::kApplyColorOverlay, algorithm);
        EXPECT_TRUE(Draws(opaque));

        // The same texture colour at half alpha, already multiplied. The overlay must keep the
        // texture's alpha, so over black each channel is half the opaque result: 0xa0 becomes
        // 0x50.
        property.SetTexture(blocks::kDiffuseMap, MakeTexture({0x20200080}, true));
        EXPECT_TRUE(Draws(halfTransparent));
    }
}

TEST_F(MaterialColor, hueSaturationAndLightnessAreAdjusted) {
    struct Case {
        const char* what;
        Color color;
        Vector3 adjust;
        uint32_t expected;
    };
    // Hue is counted in turns, so 4/3 ends at 1/3, which is green. Saturation and lightness act as
    // factors of one plus the adjustment: in the last case a lightness of 0.25 becomes 0.25 * 2 =
    // 0.5, where adding 1 would give white, and a saturation of 0 stays 0.
    for (const auto& [what, color, adjust, expected] :
         std::initializer_list<Case>{{"no change", {0.2f, 0.4f, 0.6f, 1}, {0, 0, 0}, 0x336699ff},
                                     {"half a turn", {1, 0, 0, 1}, {0.5f, 0, 0}, 0x00ffffff},
                                     {"the hue wraps", {1, 0, 0, 1}, {4 / 3.0f, 0, 0}, 0x00ff00ff},
                                     {"no saturation", {1, 0, 0, 1}, {0, -1, 0}, 0x808080ff},
                                     {"grey stays grey", {0.25f, 0.25f, 0.25f, 1}, {0.3f, 1, 1}, 0x808080ff}}) {
        UseSolid(color);
        property.SetEnabled(switches::kColorHSLAdjust, true);
        property.SetFragmentParameter(blocks::kColorHSLAdjust, adjust);
        EXPECT_TRUE(Draws(expected)) << what;
    }
}

TEST_F(MaterialColor, eachChannelHasItsOwnCurve) {
    UseSolid({1, 0, 1, 1});
    property.SetEnabled(switches::kColorCurve, true);
    // A channel's value is the position at which that same channel of the map is read. Red and
    // blue are 1 and take 0x80 and 0xa0 from the right texel; green is 0 and takes 0x20 from the
    // left one.
    property.SetTexture(blocks::kCurveMap, MakeTexture({0x102030ff, 0x8090a0ff}));

    EXPECT_TRUE(Draws(0x8020a0ff));
}

TEST_F(MaterialColor, ambientDiffuseAndSpecularLightAddUp) {
    const Vector3 normals[] = {{0, 0, 1}, {0, 0, 1}, {0, 0, 1}, {0, 0, 1}};
    // Has to be called after Use, which would discard these values. It also switches the gloss
    // off, so a test that wants gloss enables it afterwards.
    const auto light = [&](float z) {
        property.SetFragmentParameter(blocks::kDiffuseColor, Color{1, 0.5f, 0, 1});
        property.SetPerVertexAttribute<Vector3>(blocks::kNormal, normals);
        property.SetEnabled(switches::kLighting, true);
        property.SetEnabled(switches::kSpecular, false);
        property.SetFragmentParameter(blocks::kAmbientLightColor, Color{0.25f, 0.25f, 0.25f, 1});
        property.SetFragmentParameter(blocks::kDiffuseIntensity, 0.5f);
        property.SetFragmentParameter(blocks::kLightDirection, Vector3{0, 0, z});
    };
    Use(materials::kSolid);
    light(-1);
    // Just the ambient quarter is left: 1, 0.5 and 0 become 0.25, 0.125 and 0.
    EXPECT_TRUE(Draws(0x402000ff)) << "from behind";
    light(1);
    // Ambient and diffuse add up to 0.25 + 0.5 = 0.75 of the colour, so green is 0.375, or 0x60.
    EXPECT_TRUE(Draws(0xbf6000ff)) << "from the front";

    property.SetEnabled(switches::kSpecular, true);
    property.SetVertexParameter(blocks::kCameraPosition, Vector3{0, 0, 100});
    property.SetFragmentParameter(blocks::kShininess, 2.0f);
    property.SetFragmentParameter(blocks::kSpecularIntensity, 0.125f);
    // Gloss is added without the surface's colour: 0.125 on top of each channel, which lifts even
    // the blue from 0 to 0x20.
    EXPECT_TRUE(Draws(0xdf8020ff)) << "with gloss";

    Use(materials::kBackFaceLighting);
    property.SetEnabled(switches::kTexture, false);
    light(-1);
    // This material lights the side turned away, so light from behind gives what the solid one
    // shows from the front.
    EXPECT_TRUE(Draws(0xbf6000ff)) << "the back of a face, from behind";
}

TEST_F(MaterialColor, whatLiesBehindTheDepthInTheShadowMapIsDarkened) {
    UseSolid({1, 1, 1, 1});
    property.SetEnabled(switches::kShadowMap, true);
    // Moves the quad from z = 0 to a depth of 0.5, which lies between the two depths put into the
    // map below, 0.75 and 0.25.
    property.SetVertexParameter(blocks::kShadowMapTransform, Matrix4::Translation({0, 0, 0.5f}));
    property.SetFragmentParameter(blocks::kShadowDarkness, 0.25f);

    property.SetTexture(blocks::kShadowMap, MakeTexture({0xc00000ff}));
    EXPECT_TRUE(Draws(0xffffffff));
    property.SetTexture(blocks::kShadowMap, MakeTexture({0x400000ff}));
    // The darkness is the share of the colour that remains: white times 0.25 is 0x40.
    EXPECT_TRUE(Draws(0x404040ff));
}

TEST_F(MaterialColor, textAndDropShadowsTakeOnlyTheAlphaOfTheirTexture) {
    Use(materials::kDropShadow);
    property.SetTexture(blocks::kDiffuseMap, MakeTexture({0xff000080}));
    property.SetFragmentParameter(blocks::kDropShadowColor, Color{0, 1, 0, 0.5f});
    // The two alphas multiply: 0.5 * 0.5 leaves a quarter of the green. The red of the texture
    // must not show.
    EXPECT_TRUE(Draws(0x004000ff));

    const Color blue[] = {{0, 0, 1, 1}, {0, 0, 1, 1}, {0, 0, 1, 1}, {0, 0, 1, 1}};
    Use(materials::kText);
    property.SetTexture(blocks::kAlphaMap, MakeTexture({0xff000080}));
    property.SetPerVertexAttribute<Color>(blocks::kVertexColor, blue);
    EXPECT_TRUE(Draws(0x000080ff));
}

TEST_F(MaterialColor, theEdgesOfAnAntiAliasedQuadFadeByTheirFilter) {
    // The distance from each edge, for a pixel counted from the top left. Only the left and top ones come near.
    const Vector3 lines[] = {{0.25f, 0, 0}, {0, 0.25f, 0}, {0, 0, 1}, {0, 0, 1}};
    std::array<Vector3, 4> atCorners[4];
    Use(materials::kSolidAntiAliased);
    for (int edge = 0; edge < 4; ++edge) {
        // All four corners get the same line, so interpolation leaves it constant over the quad.
        // The last two lines give a distance of 1 everywhere and never fade anything.
        atCorners[edge].fill(lines[edge]);
        property.SetPerVertexAttribute<Vector3>(blocks::kEdges[edge], atCorners[edge].data());
    }
    property.SetFragmentParameter(blocks::kViewportHeight, RealFloat{kSize});
    property.SetTexture(blocks::kDistribution, MakeTexture({0x80, 0xff}));

    const test::Picture picture = Draw();

    // The edges multiply. The corner pixel is near both the left and the top edge, so 0x80 applies
    // twice and gives 0x40; the next pixel is near the left edge alone, and the last is near
    // neither.
    EXPECT_TRUE(picture.Shows(0, 0, 0x404040ff));
    EXPECT_TRUE(picture.Shows(0, 7, 0x808080ff));
    EXPECT_TRUE(picture.Shows(7, 7, 0xffffffff));
}

TEST_F(MaterialColor, anAlphaTextureMasksTheColor) {
    // Zero at all corners, so the whole quad reads the same texel.
    const Vector2 uvs[4] = {};
    UseSolid({1, 1, 1, 1});
    property.SetEnabled(switches::kAlphaTexture, true);
    property.SetPerVertexAttribute<Vector2>(blocks::kAlphaTextureUV, uvs);
    property.SetTexture(blocks::kAlphaTextureMap, MakeTexture({0x80}));

    EXPECT_TRUE(Draws(0x808080ff));
}

TEST_F(MaterialColor, aShadowMapGetsTheDepthThatTheZOffsetSets) {
    UseSolid({1, 0, 0, 1});
    property.SetEnabled(switches::kShadowWrite, true);
    property.SetEnabled(switches::kZOffset, true);
    property.SetVertexParameter(blocks::kZOffset, 0.25f);

    // The depth of 0.25 is written as a grey, and nothing of the red is left.
    EXPECT_TRUE(Draws(0x404040ff));
}

TEST_F(MaterialColor, theBlurSpreadsAnEdgeAndKeepsWhatIsEven) {
    constexpr uint32_t black = 0x000000ff;
    constexpr uint32_t white = 0xffffffff;
    Use(materials::kGaussianBlurMip);
    property.SetTexture(blocks::kDiffuseMap, MakeTexture({black, black, black, white, white, white, white, white}));
    // One pixel of the surface, which is also one texel, as the map is eight texels wide.
    property.SetVertexParameter(blocks::kSingleStepOffset, Vector2{1.0f / kSize, 0});

    const test::Picture picture = Draw();

    EXPECT_TRUE(picture.Shows(2, 0, 0x656565ff));  // the two taps on its right
    // White survives only if the weights add up to one and the taps beyond the right border do not
    // wrap round to the black texels.
    EXPECT_TRUE(picture.Shows(7, 0, white));
}

}
}
